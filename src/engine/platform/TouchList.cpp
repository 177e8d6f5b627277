/*
 * Plays input from a written list, as if somebody sat at the device. `Line` cuts a line into words
 * and checks them, `TouchListReader` turns them into events with a frame number, and `TouchList`
 * sorts these and runs them when their frame comes. Mistakes in the text throw while it is read,
 * with file and line number, and not in the middle of playing. Places stay shares and steps until
 * an event runs, so they fit the size the screen has at that moment.
 */
#include "engine/platform/TouchList.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/resources/Xml.h"

namespace {

// One coordinate, so that a list fits every screen: a share of the screen's size, and steps from there.
struct Coordinate {
    // The middle is where a bare number counts from.
    float anchor = 0.5f;  // 0: left or lower edge, 1: right or upper edge
    float steps = 0.0f;
    bool inPixels = false;

    // On a screen of 1280x720 a step is 720 / 768 = 0.9375 pixels. So "left+40" is 37.5 pixels
    // from the left, and "-120" is 640 - 112.5 = 527.5.
    float on(int size) const {
        constexpr float shorterSide = 768.0f;  // as in the game's layouts
        const auto pixels = static_cast<float>(std::min(Device::width(), Device::height()));
        const float pixelsPerStep = inPixels ? 1.0f : pixels / shorterSide;
        return anchor * static_cast<float>(size) + steps * pixelsPerStep;
    }
};

struct Place {
    Coordinate x, y;

    Vec2 pixels() const { return {x.on(Device::width()), y.on(Device::height())}; }
};

// No finger is a point: it rolls by two millimetres as it is laid down, to another side at each place, and trembles.
Vec2 underFingertip(Vec2 place, int frame) {
    constexpr float roll = 2.0f, tremble = 0.3f, inch = 25.4f;  // millimetres
    constexpr int framesToRoll = 3;
    // The direction comes from the place alone, so a list plays the same way each time on the same
    // screen.
    const Vec2 side(std::cos(place.x + place.y), std::sin(place.x + place.y));
    // The roll grows over three frames, to 0.67, 1.33 and 2 millimetres, and then stays.
    const float rolled = roll * static_cast<float>(std::min(frame, framesToRoll)) / framesToRoll;
    const float trembled = frame == 0 ? 0.0f : frame % 2 == 0 ? tremble : -tremble;
    // The tremble goes across the roll and changes sides with each frame. At 254 dots per inch the
    // full roll is 20 pixels; where the density is unknown (0), the finger stays a point.
    return place + (side * rolled + Vec2(-side.y, side.x) * trembled) * Device::density() / inch;
}

// In the order of Key; letters and digits follow, by their own names.
constexpr std::string_view keyNames[] = {"back", "space", "enter", "backspace", "tab",  "shift", "control",
                                         "left", "right", "up",    "down",      "home", "end",   "delete"};
// Stops the build when a key is added before the letters without a name here, which would shift
// the names behind it.
static_assert(std::size(keyNames) == static_cast<size_t>(Key::A));

std::optional<Key> keyNamed(std::string_view name) {
    const auto after = [](Key first, std::ptrdiff_t steps) {
        return static_cast<Key>(static_cast<std::ptrdiff_t>(first) + steps);
    };
    const auto known = std::ranges::find(keyNames, name);
    // The position in the table is the distance from the first key, just as "c" is two steps after
    // `Key::A` below. This needs letters, digits and F1 to F3 to be consecutive in the enum.
    if (known != std::end(keyNames)) return after(Key::Back, known - std::begin(keyNames));
    if (name == "f1" || name == "f2" || name == "f3") return after(Key::F1, name[1] - '1');
    if (name.size() != 1) return std::nullopt;
    if (name[0] >= 'a' && name[0] <= 'z') return after(Key::A, name[0] - 'a');
    if (name[0] >= '0' && name[0] <= '9') return after(Key::Digit0, name[0] - '0');
    return std::nullopt;
}

// The words of one line, each taken with what it should be.
class Line {
public:
    // One word is always read ahead, so that a command can look at it before it decides. An empty
    // word means the end of the line.
    Line(const std::string& text, std::string place) : place(std::move(place)), words(withoutComment(text)) {
        advance();
    }

    bool isAtEnd() const { return word.empty(); }
    const std::string& peek() const { return word; }

    // Never returns, so callers may use a value right after the check that calls this.
    [[noreturn]] void fail(std::string_view expected) const {
        throw std::runtime_error(
            fmt::format("{}: expected {}, found {}", place, expected, word.empty() ? "the end" : "'" + word + "'"));
    }

    bool takeIf(std::string_view wanted) {
        if (word != wanted) return false;
        advance();
        return true;
    }

    void take(std::string_view wanted) {
        if (!takeIf(wanted)) fail(fmt::format("'{}'", wanted));
    }

    int takeInt(std::string_view expected) { return takeNumber(parseInt(word), expected); }
    float takeFloat(std::string_view expected) { return takeNumber(parseFloat(word), expected); }

    // "over 20", "for 20"
    int takeFrames(std::string_view preposition, int otherwise) {
        constexpr int most = 100'000;  // half an hour; each frame of a drag takes memory
        constexpr std::string_view expected = "a number of frames, at most 100000";
        if (!takeIf(preposition)) return otherwise;
        // Checked before the number is taken, so that the message can still show it. What isn't a
        // number passes here as 0 and fails in the next line.
        if (parseInt(word).value_or(0) > most) fail(expected);
        // "for 0" becomes 1: a finger or key then goes up in a later frame than it came down, and
        // `move()` doesn't divide by zero.
        return std::max(1, takeInt(expected));
    }

    Place takePlace() {
        const Coordinate x = takeCoordinate("left", "right");
        return {x, takeCoordinate("bottom", "top")};
    }

    // All that is left of the line.
    std::string takeText(std::string_view expected) {
        if (isAtEnd()) fail(expected);
        std::string rest;
        std::getline(words, rest);
        // The word read ahead is already out of the stream, so it is put back in front. Spaces
        // inside the text survive; those at its end go, as does the "\r" of a Windows line.
        std::string taken = word + rest;
        taken.erase(taken.find_last_not_of(" \t\r") + 1);
        word.clear();
        return taken;
    }

    Key takeKey() {
        const std::optional<Key> key = keyNamed(word);
        if (!key) fail("a key such as back, space, up, a or 1");
        advance();
        return *key;
    }

private:
    static std::string withoutComment(const std::string& text) {  // a "#" within a word belongs to it, as in addresses
        // Only a "#" at the start or after a blank begins a comment: "link a#b # c" becomes "link
        // a#b ". This holds for typed texts as well.
        size_t mark = text.find('#');
        while (mark != std::string::npos && mark > 0 && text[mark - 1] != ' ' && text[mark - 1] != '\t')
            mark = text.find('#', mark + 1);
        return text.substr(0, mark);
    }

    void advance() {
        // At the end of the stream the old word would stay as it is, and the line would never end.
        if (!(words >> word)) word.clear();
    }

    template <class Number>
    Number takeNumber(std::optional<Number> number, std::string_view expected) {
        if (!number) fail(expected);
        advance();
        return *number;
    }

    // Takes an edge, a number or both. "right-20px" is 20 pixels from the right edge, "top" alone
    // is the edge itself, and "300px" without an edge counts from the left or the bottom instead
    // of the middle.
    Coordinate takeCoordinate(std::string_view low, std::string_view high) {
        Coordinate made;
        std::string_view rest = word;
        for (const auto& [name, anchor] : {std::pair{low, 0.0f}, std::pair{high, 1.0f}})
            if (rest.starts_with(name)) {
                made.anchor = anchor;
                rest.remove_prefix(name.size());
            }
        // Must be asked before "px" is cut off, which shortens the rest too.
        const bool hasAnchor = rest.size() < word.size();
        if (rest.ends_with("px")) {
            made.inPixels = true;
            if (!hasAnchor) made.anchor = 0.0f;
            rest.remove_suffix(2);
        }
        const std::optional<float> steps = parseFloat(rest);
        if (!steps && !(hasAnchor && rest.empty()))
            fail(fmt::format("a place such as -120, {}+40, {}-40 or 300px", low, high));
        made.steps = steps.value_or(0.0f);
        advance();
        return made;
    }

    std::string place;
    std::istringstream words;
    std::string word;
};

}  // namespace

// Turns lines into events; a line such as a drag becomes several.
class TouchListReader {
public:
    // The events go straight into the caller's list, which must outlive the reader.
    explicit TouchListReader(std::vector<TouchList::Event>& events) : events(events) {}

    void read(Line& line) {
        if (line.isAtEnd()) return;
        // Looked at before the number is taken, since the sign is gone afterwards.
        const bool isRelative = line.peek().starts_with('+');
        const int number = line.takeInt("a frame, such as 120 or +10");
        frame = isRelative ? lastFrame + number : number;
        // Set back even if this line lies earlier than the one before. `at()` then moves it on to
        // the line's last event: after "10 tap 0 0 for 4" it is 14, and "+10" means frame 24.
        lastFrame = frame;
        readCommand(line);
        if (!line.isAtEnd()) line.fail("the end of the line");
    }

private:
    void readCommand(Line& line) {
        if (line.takeIf("tap")) {
            const Place place = line.takePlace();
            layFinger(place, line.takeFrames("for", 4));
        } else if (line.takeIf("drag")) {
            const Place from = line.takePlace();
            line.take("to");
            const Place to = line.takePlace();
            const int frames = line.takeFrames("over", 10);
            // "over 10" lays the finger down in frame 0, moves it in frames 1 to 10 and lifts it
            // in 11. Taps and drags use finger 0 without noting it in `places`, so "move" and
            // "release" can't refer to them.
            touch(0, 0, from, TouchPhase::Began);
            move(1, 0, from, to, frames);
            touch(frames + 1, 0, to, TouchPhase::Ended);
        } else if (line.takeIf("press")) {
            const int finger = line.takeInt("a finger's number");
            // The place is noted for the "move" or "release" that follows. This happens while
            // reading, so the lines of one finger must stand in the order in which they are to
            // happen.
            touch(0, finger, places[finger] = line.takePlace(), TouchPhase::Began);
        } else if (line.takeIf("move")) {
            const int finger = takePressedFinger(line);
            const Place to = line.takePlace();
            // Hands out the old place as the start and notes the new one, from which the next
            // "move" or "release" goes on.
            move(0, finger, std::exchange(places[finger], to), to, line.takeFrames("over", 1));
        } else if (line.takeIf("release")) {
            const int finger = takePressedFinger(line);
            touch(0, finger, places[finger], TouchPhase::Ended);
            // From here on, moving or releasing this finger is an error until it is pressed again.
            places.erase(finger);
        } else if (line.takeIf("key")) {
            const Key key = line.takeKey();
            at(0, [=] { Input::reportKey(key, true); });
            at(line.takeFrames("for", 1), [=] { Input::reportKey(key, false); });
        } else if (line.takeIf("type")) {
            type(line.takeText("a text"));
        } else if (line.takeIf("link")) {
            const std::string address = line.takeText("an address");
            at(0, [=] { Window::openLink(address); });
        } else if (line.takeIf("point")) {
            const Place place = line.takePlace();
            at(0, [=] { Input::reportPointer(place.pixels()); });
        } else if (line.takeIf("wheel")) {
            const float steps = line.takeFloat("a number of steps");
            at(0, [=] { Input::reportWheel(steps); });
        } else if (line.takeIf("focus")) {
            const bool isLost = line.takeIf("lost");
            if (!isLost) line.take("back");
            at(0, [=] { Window::changeFocus(!isLost); });
        } else if (line.takeIf("resize")) {
            const int width = line.takeInt("a width in pixels");
            const int height = line.takeInt("a height in pixels");
            at(0, [=] { Window::resize(width, height); });
        } else if (line.takeIf("quit")) {
            at(0, [] { Device::quit(); });
        } else {
            line.fail("tap, drag, press, move, release, key, type, link, point, wheel, focus, resize or quit");
        }
    }

    int takePressedFinger(Line& line) const {
        const std::optional<int> finger = parseInt(line.peek());
        if (!finger || !places.contains(*finger)) line.fail("the number of a finger that was pressed");
        // The number has just been parsed, so this can't fail and needs no words for it.
        return line.takeInt("");
    }

    void at(int framesLater, std::function<void()> happen) {
        // Nothing happens yet: the action waits here until `play()` reaches its frame.
        events.push_back({frame + framesLater, std::move(happen)});
        lastFrame = std::max(lastFrame, frame + framesLater);
    }

    void type(const std::string& text) {                                                  // a letter each frame
        constexpr auto isInsideLetter = [](char byte) { return (byte & 0xc0) == 0x80; };  // of UTF-8
        int framesLater = 0;
        // Cuts between letters and not between bytes: "é" has two bytes in UTF-8, the second of
        // which belongs to the first, and both arrive in one event.
        for (size_t start = 0, end = 0; start < text.size(); start = end) {
            for (end = start + 1; end < text.size() && isInsideLetter(text[end]);) ++end;
            at(framesLater++, [letter = text.substr(start, end - start)] {
                // Only a warning; the letter is reported all the same.
                if (!Input::isTyping()) logWarning("touches: nobody listens while '{}' is typed", letter);
                Input::reportText(letter);
            });
        }
    }

    void layFinger(Place place, int frames) {
        // With 4 frames the finger begins at step 0, moves at 1 to 3 and ends at 4. The step also
        // tells `underFingertip()` how far the finger has rolled.
        for (int step = 0; step <= frames; ++step) {
            const TouchPhase phase = step == 0        ? TouchPhase::Began
                                     : step == frames ? TouchPhase::Ended
                                                      : TouchPhase::Moved;
            at(step, [=] { Input::reportTouch(0, underFingertip(place.pixels(), step), phase); });
        }
    }

    void touch(int framesLater, int finger, Place place, TouchPhase phase) {
        at(framesLater, [=] { Input::reportTouch(finger, place.pixels(), phase); });
    }

    void move(int framesLater, int finger, Place from, Place to, int frames) {
        for (int step = 0; step < frames; ++step) {
            // Counted from 1, so the first event already moves and the last one lies exactly on
            // the goal: over 4 frames the shares are 0.25, 0.5, 0.75 and 1.
            const float share = static_cast<float>(step + 1) / static_cast<float>(frames);
            at(framesLater + step,
               [=] { Input::reportTouch(finger, glm::mix(from.pixels(), to.pixels(), share), TouchPhase::Moved); });
        }
    }

    std::vector<TouchList::Event>& events;
    std::map<int, Place> places;  // where the pressed fingers are
    int frame = 0, lastFrame = 0;
};

TouchList::TouchList(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error("cannot read the touches in " + file.string());
    read(std::string(std::istreambuf_iterator<char>(stream), {}), file.string());
}

TouchList::TouchList(std::string_view text, std::string_view fileName) { read(text, fileName); }

void TouchList::read(std::string_view text, std::string_view fileName) {
    // One reader for all lines, since relative frames and pressed fingers carry over from line to
    // line.
    TouchListReader reader(events);
    std::istringstream lines{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        Line words(line, fmt::format("{}:{}", fileName, ++number));
        reader.read(words);
    }
    // Lines may overlap or stand out of order in time. Events of the same frame must keep the
    // order of the text, or a finger could be lifted before its last move.
    std::ranges::stable_sort(events, {}, &Event::frame);
}

void TouchList::play(int64_t frame) {
    // Catches up if frames were skipped: after 9, a call with 12 runs what belongs to 10, 11 and
    // 12, in that order. `next` only moves forward, so no event runs twice.
    for (; next < events.size() && events[next].frame <= frame; ++next) events[next].happen();
}
