#include "framework/widgets/UIO_WebPicture.h"

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <utility>

#include "engine/log/Log.h"
#include "engine/pictures/Decoder.h"
#include "engine/routines/Later.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/PixelGrid.h"

void UIO_WebPicture::build(Vec2 newRoom, PictureFit newFit) {
    room = newRoom;
    fit = newFit;
    _w = room.x;
    ground = uiScreen()->createSpriteNamed("gWhiteSquare");
    ground->object().setParent(&object());
    ground->LPZ();
    Color calm = Palette::gcol_btnTextLabelDarkBlue;
    calm.a = 0.4f;
    RVMeshUtil::setMeshColorOnGameObject(ground->object(), calm);
    setHeight(room.y);
}

void UIO_WebPicture::setHeight(float height) {
    constexpr float spriteSize = 5.0f;
    _h = height;
    ground->object().setLocalScale({_w / spriteSize, _h / spriteSize, 1.0f});
}

void UIO_WebPicture::showFile(std::shared_ptr<const std::string> content) {
    file = std::move(content);
    isBroken = false;
    letGo();  // of another one
    read();
}

void UIO_WebPicture::setVisible(bool visible) {
    if (visible == this->visible()) return;
    RVBaseObject::setVisible(visible);
    ground->setVisible(visible && !picture);
    read();
}

void UIO_WebPicture::onEnable() { read(); }
void UIO_WebPicture::onDisable() { letGo(); }

void UIO_WebPicture::onStep() {
    if (!file || isBroken || !visible()) return;
    if (const float scale = isNearScreen(*this) ? pixelsPerUnit(*this) : 0.0f; readScale != scale) read();
}

void UIO_WebPicture::letGo() {
    reading.stop();
    readScale = 0.0f;
    if (picture) picture->object().destroy();
    if (ground) ground->setVisible(visible());
}

void UIO_WebPicture::read() {
    if (!file || isBroken || !visible() || !isAwake() || !isNearScreen(*this)) return letGo();
    reading.stop();
    readScale = pixelsPerUnit(*this);
    reading = startRoutine(*this, readInBackground());
}

// No larger than it is shown: a photograph would take more memory than the whole game.
Routine UIO_WebPicture::readInBackground() {
    constexpr float longPicture = 8.0f, cutOff = 2.0f;  // times the room
    const Vec2 most = room * readScale *
                      (fit == PictureFit::Width     ? Vec2(1.0f, longPicture)
                       : fit == PictureFit::Filling ? Vec2(cutOff)
                                                    : Vec2(1.0f));
    const auto image = std::make_shared<std::optional<Image>>();
    const auto work = [=, file = file] { *image = decodePicture(std::as_bytes(std::span(*file)), most); };
    co_await inBackground(work);
    if (!*image) {
        isBroken = true;
        logWarning("A picture from the net can't be shown");
        if (onFailed) onFailed();
        co_return;
    }
    while (!maySend(**image)) co_await nextFrame();
    show(std::move(**image));
}

void UIO_WebPicture::show(Image image) {
    const Vec2 size(image.width, image.height);
    const float width = room.x / size.x, height = room.y / size.y;
    const float scale = fit == PictureFit::Width     ? width
                        : fit == PictureFit::Filling ? std::max(width, height)
                                                     : std::min(width, height);
    const Vec2 shown = fit == PictureFit::Filling ? room : size * scale;
    const Vec2 half = shown * 0.5f, part = shown / (size * scale) * 0.5f;

    if (picture) picture->object().destroy();
    picture = SceneObject::create("webPicture", &object()).add<MeshRenderer>();
    picture->material = Material::create("webPicture", "Custom/RVBasic_VColor_TexAlphaMask");
    picture->material->setTexture("_MainTex", Texture::fromImage("webPicture", std::move(image)));
    picture->mesh = Mesh::create();
    picture->mesh->setVertices(
        std::array{Vec3(-half.x, half.y, 0.0f), Vec3(half, 0.0f), Vec3(-half, 0.0f), Vec3(half.x, -half.y, 0.0f)});
    picture->mesh->setUVs(std::array{Vec2(0.5f - part.x, 0.5f + part.y), Vec2(0.5f) + part, Vec2(0.5f) - part,
                                     Vec2(0.5f + part.x, 0.5f - part.y)});
    picture->mesh->setTriangles(quadTriangles);
    picture->mesh->setColor(Palette::white);
    ground->setVisible(false);
    if (fit == PictureFit::Width) setHeight(shown.y);
    if (onShown) onShown();
}
