#include "framework/screens/RVSpriteString.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "framework/screens/RVCoreSystem.h"
#include "framework/tools/Utf8.h"

namespace {

constexpr float letterGap = 2.0f;
constexpr float lineGap = 1.0f;

template <class Kind>
void put(std::vector<Ref<Kind>>& list, int index, Kind& entry) {
    if (index < std::ssize(list))
        list[static_cast<size_t>(index)] = entry;
    else
        list.emplace_back(entry);
}

template <class Kind>
void endFrom(int start, std::vector<Ref<Kind>>& list) {
    const auto kept = static_cast<size_t>(std::max(start, 0));
    while (list.size() > kept) {
        if (list.back()) list.back()->destruct();
        list.pop_back();
    }
}

template <class Kind>
Kind* at(const std::vector<Ref<Kind>>& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list[static_cast<size_t>(index)].get() : nullptr;
}

void replaceIn(std::string& text) {
    for (const auto& [from, to] : RVSpriteString::replacements)
        for (size_t place = text.find(from); place != std::string::npos; place = text.find(from, place + to.size()))
            text.replace(place, from.size(), to);
    for (const auto& [from, to] : RVSpriteString::frontReplacements)
        if (text.starts_with(from)) text.replace(0, from.size(), to);
}

}  // namespace

void RVSpriteString::setString(std::string_view text, std::string_view font, const Color& color) {
    if (text == _currentString) return;
    const float lineHeight = RVBitmapFontLoader::GetLineHeight(font);
    if (lineHeight == -1.0f) logError("String height could not be obtained for the font: {}", font);
    _stringHeight = 0.5f * lineHeight;
    _yOffset = 0.3f * lineHeight;

    _currentString = text;
    replaceIn(_currentString);
    _xStack = _yStack = 0.0f;
    _wordStart = -1;
    _lineCount = _letterCount = 0;
    AddLine();
    for (std::string_view rest = _currentString; !rest.empty();) {
        const bool isFirst = rest.size() == _currentString.size();
        const int character = takeCodePoint(rest);
        if (character != '\n' && character != ' ') {
            addLetter(character, font, color);
        } else if (isFirst) {
            continue;
        } else if (character == '\n') {
            breakLine(stringHeight() + lineGap);
        } else {
            const auto space = RVBitmapFontLoader::getSpriteForKeycode(' ', font);
            _xStack += space ? 0.6f * space->xAdvance : 0.0f;
            _wordStart = -1;
        }
    }
    endFrom(_letterCount, _letters);
    endFrom(_lineCount, _lines);
    alignLines();
}

void RVSpriteString::addLetter(int character, std::string_view font, const Color& color) {
    RVSpriteStringLine& line = currentLine();
    RVFontCharacterSprite* letter = takeLetter(character, font, line);
    if (!letter) return;
    letter->setColor(color);
    if (_wordStart == -1) _wordStart = line.CharacterCount();
    line.SetCharacter(*letter, _xStack, _yOffset);
    _xStack += letter->w() + letterGap;
    if (line.stringWidth() > lineWidth) wrapWord();
}

RVFontCharacterSprite* RVSpriteString::takeLetter(int character, std::string_view font, RVSpriteStringLine& line) {
    RVFontCharacterSprite* letter = at(_letters, _letterCount);
    if (letter) {
        auto glyph = RVBitmapFontLoader::getSpriteForKeycode(character, font);
        if (!glyph) return nullptr;
        letter->createSpriteData(std::move(glyph));
        letter->setVisible(true);
        letter->object().setLayer(line.object().layer());
    } else {
        letter = parentSystem()->createFontCharacterFromKeycode(character, font, &line.object());
        if (!letter) return nullptr;
        put(_letters, _letterCount, *letter);
    }
    ++_letterCount;
    return letter;
}

void RVSpriteString::breakLine(float pitch) {
    _xStack = 0.0f;
    _yStack -= pitch;
    _wordStart = -1;
    AddLine();
}

// What follows counts as a new word, so one that is longer than a line breaks again and again.
void RVSpriteString::wrapWord() {
    RVSpriteStringLine& previous = currentLine();
    const int wordStart = _wordStart;
    breakLine(_stringHeight + lineGap);
    for (int index = wordStart; index < previous.CharacterCount(); ++index) {
        RVFontCharacterSprite& letter = *previous.GetChar(index);
        currentLine().SetCharacter(letter, _xStack, _yOffset);
        _xStack += letter.w() + letterGap;
    }
    previous.clearCharacters(wordStart, false);
}

void RVSpriteString::AddLine() {
    RVSpriteStringLine* line = at(_lines, _lineCount);
    if (line) {
        line->restart();
    } else {
        line = parentSystem()->createCustomObject<RVSpriteStringLine>("Line" + std::to_string(_lineCount));
        line->object().setParent(&object(), Reparent::KeepLocalPlace);
        put(_lines, _lineCount, *line);
    }
    ++_lineCount;
    line->object().setLocalPosition({0.0f, _yStack, 0.0f});
    line->object().setLocalScale(1.0f);
    line->object().setLayer(object().layer());  // a masked text stays masked
}

void RVSpriteString::alignLines() {
    constexpr float shares[] = {0.0f, 0.5f, 1.0f};  // of the free space, by alignment
    const float across = shares[static_cast<int>(alignment)], down = shares[static_cast<int>(vertAlignment)];
    const float height = _yStack;
    longestLine = 0;
    for (int index = 0; index < std::ssize(_lines); ++index) {
        RVSpriteStringLine& line = *at(_lines, index);
        if (line.stringWidth() > at(_lines, longestLine)->stringWidth()) longestLine = index;
        line.setLx(line.lx() - across * line.stringWidth());
        line.setLy(line.ly() - down * height);
    }
    _fieldTop = _lines.front()->lBorderTop();
    _fieldBottom = _lines.back()->lBorderBottom();
}

void RVSpriteString::SetDigitSequence(float value, std::string_view font, const Color& color, int min, int max) {
    const float clamped = std::clamp(value, static_cast<float>(min), static_cast<float>(max));
    setString(std::to_string(static_cast<int>(clamped)), font, color);
}

void RVSpriteString::setColor(const Color& color) {
    for (const auto& line : _lines)
        if (line) line->setColor(color);
}

void RVSpriteString::fitInto(float width) {
    object().setLocalScale(1.0f);
    object().setLocalScale(std::min(1.0f, width / w()));
}

void RVSpriteString::clearString() {
    clearCharacters(0);
    _currentString.clear();
}

void RVSpriteString::clearCharacters(int startIndex) { endFrom(startIndex, _lines); }

bool RVSpriteString::visible() const {
    const RVSpriteStringLine* first = at(_lines, 0);
    return first && first->visible();
}

void RVSpriteString::setVisible(bool visible) {
    for (const auto& line : _lines)
        if (line) line->setVisible(visible);
}

const RVSpriteStringLine* RVSpriteString::widestLine() const { return at(_lines, longestLine); }

float RVSpriteString::stringWidth() const {
    const RVSpriteStringLine* line = widestLine();
    return line ? line->stringWidth() * object().localScale().x : 0.0f;
}

float RVSpriteString::stringHeight() const { return _stringHeight * object().localScale().y; }

float RVSpriteString::borderLeft() const { return widestLine() ? widestLine()->borderLeft() : 0.0f; }
float RVSpriteString::lBorderLeft() const { return widestLine() ? widestLine()->lBorderLeft() : 0.0f; }
float RVSpriteString::borderRight() const { return widestLine() ? widestLine()->borderRight() : 0.0f; }
float RVSpriteString::lBorderRight() const { return widestLine() ? widestLine()->lBorderRight() : 0.0f; }

// The lines.

void RVSpriteStringLine::SetCharacter(RVFontCharacterSprite& letter, float xOffset, float yOffset) {
    _characters.emplace_back(letter);
    const RVBitmapFontCharacter& data = *letter.charData();
    SceneObject& placed = letter.object();
    placed.setParent(&object(), Reparent::KeepLocalPlace);
    placed.setLocalScale(1.0f);
    const float top = 0.33f * data.lineHeight + yOffset - 0.5f * data.yOffset;
    placed.setLocalPosition({xOffset + letter.w2(), top - letter.h2(), 0.0f});
    _fieldTop = std::max(_fieldTop, letter.lBorderTop());
    _fieldBottom = std::min(_fieldBottom, letter.lBorderBottom());
    CalcDimensions();
}

void RVSpriteStringLine::CalcDimensions() {
    const RVFontCharacterSprite *first = GetChar(0), *last = GetLast();
    _stringWidth = first && last ? last->lBorderRight() - first->lBorderLeft() : 0.0f;
}

void RVSpriteStringLine::restart() {
    _characters.clear();
    _fieldTop = std::numeric_limits<float>::lowest();
    _fieldBottom = std::numeric_limits<float>::max();
    CalcDimensions();
}

void RVSpriteStringLine::clearCharacters(int startIndex, bool destruct) {
    if (destruct)
        endFrom(startIndex, _characters);
    else if (startIndex < CharacterCount())
        _characters.resize(static_cast<size_t>(startIndex));
    CalcDimensions();
}

void RVSpriteStringLine::setColor(const Color& color) {
    for (const auto& letter : _characters)
        if (letter) letter->setColor(color);
}

RVFontCharacterSprite* RVSpriteStringLine::GetChar(int index) const { return at(_characters, index); }

bool RVSpriteStringLine::visible() const {
    const RVFontCharacterSprite* first = GetChar(0);
    return first && first->visible();
}

void RVSpriteStringLine::setVisible(bool visible) {
    for (const auto& letter : _characters)
        if (letter) letter->setVisible(visible);
}

float RVSpriteStringLine::stringWidth() const { return _stringWidth * object().localScale().x; }
float RVSpriteStringLine::stringHeight() const { return fieldHeight() * object().localScale().y; }
float RVSpriteStringLine::fieldHeight() const { return std::max(_fieldTop - _fieldBottom, 0.0f); }

float RVSpriteStringLine::borderLeft() const { return GetChar(0) ? GetChar(0)->borderLeft() : 0.0f; }
float RVSpriteStringLine::lBorderLeft() const { return GetChar(0) ? GetChar(0)->lBorderLeft() : 0.0f; }
float RVSpriteStringLine::borderRight() const { return GetLast() ? GetLast()->borderRight() : 0.0f; }
float RVSpriteStringLine::lBorderRight() const { return GetLast() ? GetLast()->lBorderRight() : 0.0f; }
