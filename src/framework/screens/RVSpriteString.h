// A text: lays out its letters in lines, wraps words and aligns the whole about its own place.
//
//     label->alignment = stringAlignment::center;
//     label->lineWidth = 300.0f;
//     label->setString("MISSION COMPLETE", Palette::font_heading, Palette::gcol_btnBlue);
#pragma once

#include <limits>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/sprites/RVFontCharacterSprite.h"

enum class stringAlignment { left, center, right };
enum class stringVerticalAlignment { top, center, bottom };

// One line of a text; it starts at its own place.
class RVSpriteStringLine : public RVBaseObject {
public:
    void SetCharacter(RVFontCharacterSprite& letter, float xOffset, float yOffset);  // appends it
    void clearCharacters(int startIndex, bool destruct);                             // from there to the end
    void clearString() { clearCharacters(0, true); }
    void restart();  // empty as a new one; its letters live on
    void setColor(const Color& color);

    RVFontCharacterSprite* GetChar(int index) const;  // nothing outside
    RVFontCharacterSprite* GetLast() const { return GetChar(CharacterCount() - 1); }
    int CharacterCount() const { return static_cast<int>(_characters.size()); }

    bool visible() const override;
    void setVisible(bool visible) override;

    // Without letters a line has no size.
    float stringWidth() const;
    float stringHeight() const;
    float fieldHeight() const;
    float w() const override { return stringWidth(); }
    float h() const override { return fieldHeight(); }
    float borderLeft() const override;
    float lBorderLeft() const override;
    float borderRight() const override;
    float lBorderRight() const override;
    float borderTop() const override { return y() + fieldHeight() * 0.5f; }
    float lBorderTop() const override { return ly() + stringHeight() * 0.5f; }
    float borderBottom() const override { return y() - fieldHeight() * 0.5f; }
    float lBorderBottom() const override { return ly() - stringHeight() * 0.5f; }

private:
    void CalcDimensions();

    std::vector<Ref<RVFontCharacterSprite>> _characters;
    float _stringWidth = 0.0f;
    float _fieldTop = std::numeric_limits<float>::lowest();  // of all letters it ever had
    float _fieldBottom = std::numeric_limits<float>::max();
};

class RVSpriteString : public RVBaseObject {
public:
    // These three count from the next setString on.
    stringAlignment alignment = stringAlignment::left;
    stringVerticalAlignment vertAlignment = stringVerticalAlignment::top;
    float lineWidth = std::numeric_limits<float>::max();  // words that reach beyond it wrap

    // A text that is shown already stays as it is, even in another font or colour.
    void setString(std::string_view text, std::string_view font, const Color& color);
    void SetDigitSequence(float value, std::string_view font, const Color& color, int min, int max);
    void setColor(const Color& color);
    void fitInto(float width);  // draws a longer text smaller; the next one needs it again
    void clearString();
    void clearCharacters(int startIndex);  // lines from there to the end

    const std::string& currentString() const { return _currentString; }
    const std::vector<Ref<RVSpriteStringLine>>& lines() const { return _lines; }

    bool visible() const override;  // as its first line is; a new text always is
    void setVisible(bool visible) override;

    float stringWidth() const;                                      // of the widest line
    float stringHeight() const;                                     // from one line to the next
    float fieldHeight() const { return _fieldTop - _fieldBottom; }  // of all lines
    float ystack() const { return _yStack; }                        // where the last line lies; 0 for the first
    float w() const override { return stringWidth(); }
    float h() const override { return fieldHeight(); }
    float borderLeft() const override;
    float lBorderLeft() const override;
    float borderRight() const override;
    float lBorderRight() const override;
    float borderTop() const override { return y() + _fieldTop; }
    float lBorderTop() const override { return ly() + _fieldTop; }
    float borderBottom() const override { return y() + _fieldBottom; }
    float lBorderBottom() const override { return ly() + _fieldBottom; }

    // What every text shows in place of something else: anywhere in it, or only where it starts with it.
    using Replacements = std::vector<std::pair<std::string, std::string>>;
    inline static Replacements replacements, frontReplacements;

private:
    // A changed text shows its new letters with the objects of the old ones, as far as they reach.
    RVFontCharacterSprite* takeLetter(int character, std::string_view font, RVSpriteStringLine& line);
    void addLetter(int character, std::string_view font, const Color& color);
    void breakLine(float pitch);
    void wrapWord();
    void AddLine();
    RVSpriteStringLine& currentLine() const { return *_lines[static_cast<size_t>(_lineCount - 1)]; }
    void alignLines();
    const RVSpriteStringLine* widestLine() const;

    std::vector<Ref<RVSpriteStringLine>> _lines;
    std::vector<Ref<RVFontCharacterSprite>> _letters;  // of all lines
    int _lineCount = 0, _letterCount = 0;              // laid out so far
    std::string _currentString;
    float _xStack = 0.0f, _yStack = 0.0f;  // the pen
    float _yOffset = 0.0f;                 // from a line's place up to its letters
    int _wordStart = -1;                   // first letter of the current word in its line; -1 between words
    float _stringHeight = 0.0f;
    float _fieldTop = 0.0f, _fieldBottom = 0.0f;
    int longestLine = 0;
};
