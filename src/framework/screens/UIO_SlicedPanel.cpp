#include "framework/screens/UIO_SlicedPanel.h"

#include <algorithm>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"

namespace {

// The outer thirds keep their size, unless the frame is too small for both.
float capOf(float frameSize, float spriteSize) { return std::min(spriteSize / 3.0f, frameSize * 0.5f); }

}  // namespace

void UIO_SlicedPanel::initObject(std::string_view sprite, std::string_view title, float width, float height,
                                 const Color& color, float titleOffsetX, float titleOffsetY,
                                 std::string_view customTitleFont) {
    setW(width);
    setH(height);
    createPanel(sprite);
    _titleHeight = _panel->h() / 6.0f;
    _titleBarHeight = _panel->h() / 3.0f;
    BuildMesh();
    setColor(color);
    CreateTitle(title, color, titleOffsetX, titleOffsetY, customTitleFont);
}

void UIO_SlicedPanel::createPanel(std::string_view sprite) {
    _panel = uiScreen()->createSpriteNamed(sprite);
    _panel->object().setParent(&object());
    _panel->LPZ();
}

void UIO_SlicedPanel::CreateTitle(std::string_view title, const Color& color, float titleOffsetX, float titleOffsetY,
                                  std::string_view customTitleFont) {
    if (title.empty()) return;
    _objTitle = uiScreen()->createCustomObject<RVSpriteString>("objTitle");
    _objTitle->object().setParent(&_panel->object());
    constexpr float margin = 10.0f;
    _objTitle->object().setLocalPosition(
        {margin - w() * 0.5f + titleOffsetX, h() * 0.5f - _titleHeight + titleOffsetY, 0.0f});
    _objTitle->setString(title, customTitleFont.empty() ? Palette::font_subHeading : customTitleFont, color);
    _objTitle->fitInto(w() - 2.0f * margin);
}

void UIO_SlicedPanel::centerTextHorizontally() {
    if (_objTitle) _objTitle->setLx(_objTitle->w() * -0.5f);
}

void UIO_SlicedPanel::centerTextVertically() {
    if (_objTitle) _objTitle->setLy(0.0f);
}

void UIO_SlicedPanel::setColor(const Color& color) {
    if (_panel) RVMeshUtil::setMeshColorOnGameObject(_panel->object(), color);
}

std::vector<UIO_SlicedPanel::GridLine> UIO_SlicedPanel::thirds(float size, float spriteSize) {
    const float cap = capOf(size, spriteSize);
    return {{0.0f, 0.0f}, {cap, 1 / 3.0f}, {size - cap, 2 / 3.0f}, {size, 1.0f}};
}

void UIO_SlicedPanel::BuildMesh() { showGrid(thirds(w(), _panel->w()), thirds(h(), _panel->h())); }

void UIO_SlicedPanel::showGrid(const std::vector<GridLine>& columns, const std::vector<GridLine>& rows) {
    MeshRenderer* renderer = _panel->meshRenderer();
    if (!renderer) return;  // no sheet has the sprite
    Mesh& mesh = RVMeshUtil::ownMesh(*renderer);
    const Vec2 upperLeft = mesh.uvs().front(), lowerRight = mesh.uvs().back();

    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    for (const GridLine& row : rows) {
        for (const GridLine& column : columns) {
            corners.emplace_back(column.place - w() * 0.5f, h() * 0.5f - row.place, 0.0f);
            uvs.push_back(upperLeft + (lowerRight - upperLeft) * Vec2(column.share, row.share));
        }
    }
    std::vector<uint16_t> triangles;
    const size_t width = columns.size();
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
        for (size_t column = 0; column + 1 < width; ++column) {
            const auto above = static_cast<uint16_t>(row * width + column);
            const auto below = static_cast<uint16_t>(above + width);
            for (const int corner : {above + 0, above + 1, below + 0, above + 1, below + 1, below + 0})
                triangles.push_back(static_cast<uint16_t>(corner));
        }
    }
    mesh.setVertices(corners);
    mesh.setUVs(uvs);
    mesh.setTriangles(triangles);
}

void UIO_StretchedPanel::initObject(std::string_view sprite, std::string_view title, float width, const Color& color,
                                    float titleOffsetX, float titleOffsetY, std::string_view customTitleFont) {
    setW(width);
    createPanel(sprite);
    setH(_panel->h());
    _titleHeight = h() * 0.5f;
    setTitleBarHeight(h());
    BuildMesh();
    setColor(color);
    CreateTitle(title, color, titleOffsetX, titleOffsetY, customTitleFont);
}

void UIO_StretchedPanel::BuildMesh() { showGrid(thirds(w(), _panel->w()), {{0.0f, 0.0f}, {h(), 1.0f}}); }

void UIO_TiledPanel::BuildMesh() {
    // With an odd number of cells the last repetition ends where the far cap starts.
    const auto cells = [](float size, float spriteSize) {
        const float cap = capOf(size, spriteSize);
        const int count = std::max(static_cast<int>(size / cap) | 1, 3);
        const float step = (size - 2.0f * cap) / static_cast<float>(count - 2);
        std::vector<GridLine> lines{{0.0f, 0.0f}};
        for (int line = 1; line < count; ++line)
            lines.push_back({cap + step * static_cast<float>(line - 1), line % 2 == 1 ? 1 / 3.0f : 2 / 3.0f});
        lines.push_back({size, 1.0f});
        return lines;
    };
    showGrid(cells(w(), _panel->w()), cells(h(), _panel->h()));
}
