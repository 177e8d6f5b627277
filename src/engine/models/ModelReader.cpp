/*
 * Walks XML shape elements from the outside in, handing each child the placement and paint of its
 * parent, and feeds the solids to one Sculptor, which makes the mesh at the end. Attributes go
 * through Given, which falls back to a default and notes each name asked for, so that unknown ones
 * can be reported afterwards. Groups and parts recurse into their children; a part loads another
 * file first. Paints are read once and shared by all readers until they are forgotten.
 */
#include "engine/models/ModelReader.h"

#include <algorithm>
#include <fmt/format.h>
#include <optional>
#include <utility>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"

namespace {

using Paints = std::map<std::string, Paint, std::less<>>;

// Empty means not read yet. A file without paints leaves an empty map instead, which is not read
// again before forgetPaints.
std::optional<Paints>& knownPaints() {
    static std::optional<Paints> paints;
    return paints;
}

constexpr std::string_view paintFile = "models/paints";

template <class Value>
Expected readText(std::string_view text, Value& value) {
    return readField(FieldText{text, Scene::root(), Scene::root()}, value);
}

// Parts between commas.
template <class Value>
Expected readText(std::string_view text, std::vector<Value>& values) {
    // Each part is read into a new last entry: "0 5,3 8" gives two Vec2, empty text an empty list.
    // A bad part ends the reading and leaves the list half filled, so the caller must drop it, as
    // Given::get does.
    while (!text.empty())
        if (const Expected expected = readText(takeUpTo(',', text), values.emplace_back()); !expected.empty())
            return expected;
    return {};
}

Paints readPaints() {
    Paints paints;
    const std::optional<XmlElement> root = Resources::xml(paintFile);
    if (!root) return paints;
    for (const XmlElement& element : root->children) {
        if (element.name != "paint")
            logError("{}:{}: expected <paint>, not <{}>", paintFile, element.line, element.name);
        std::string name;
        Paint paint;
        Fields given(element, paintFile, Scene::root(), Scene::root());
        given("name", name);
        given("color", paint.color);
        given("shine", paint.shine);
        given("glow", paint.glow);
        given.reportUnknown("a paint");
        // Of two paints with the same name the later one stays.
        paints.insert_or_assign(name, paint);
    }
    return paints;
}

// Reads the file at first use. The reference holds until forgetPaints.
const Paints& paints() {
    if (!knownPaints()) knownPaints() = readPaints();
    return *knownPaints();
}

// Its determinant is -1, by which Sculptor::add knows that it must reverse the corners of each
// face.
const Affine mirrorSideways{Mat3(Vec3(-1, 0, 0), Vec3(0, 1, 0), Vec3(0, 0, 1)), Vec3(0.0f)};

// A local point is scaled along its own axes, then turned, then moved. Scaling after the turn
// would shear a shape whose scale is uneven.
Affine placed(Vec3 at, Vec3 turn, Vec3 scale) {
    Mat3 basis = glm::mat3_cast(fromEuler(turn));
    for (int axis = 0; axis < 3; ++axis) basis[axis] *= scale[axis];
    return {basis, at};
}

// Degrees. The sides of a cylinder run into each other, its lids do not; those of the thinnest do so when they are told
// to.
constexpr float softEdges = 50.0f, softestEdges = 80.0f;

}  // namespace

// Ask for all attributes of an element before calling reportUnknown: a name not asked for by then
// counts as unknown.
struct ModelReader::Given {
    ModelReader& reader;
    const XmlElement& element;
    // Views, not copies: names passed to get must outlive this, as literals do.
    std::vector<std::string_view> known{};

    template <class Value>
    Value get(std::string_view name, Value otherwise) {
        known.push_back(name);
        const std::optional<std::string_view> text = element.attribute(name);
        if (!text) return otherwise;
        Value value{};
        const Expected expected = readText(*text, value);
        if (expected.empty()) return value;
        reader.complain(element, fmt::format("{} is \"{}\"; expected {}", name, *text, expected));
        return otherwise;
    }

    void reportUnknown() {
        for (const auto& [name, value] : element.attributes)
            if (std::ranges::find(known, name) == known.end())
                reader.complain(element, fmt::format("<{}> has no \"{}\"", element.name, name));
    }
};

std::shared_ptr<Mesh> ModelReader::read(const std::vector<Fields::Source>& sources, bool isWrapped) {
    // The coat is settled over all sources before a shape is added, so a variant's paint reaches
    // the template's shapes too. With paint="brass" in the first and shine="0.9" in the second,
    // shapes without a paint of their own are brass with shine 0.9.
    Paint coat;
    for (const auto& [element, name] : sources) {
        file = name;
        Given given{*this, *element};
        coat = paintOf(given, coat);
    }
    for (const auto& [element, name] : sources) {
        file = name;
        addChildren(*element, Affine(), coat);
    }
    return isWrapped ? sculptor.finishWrapped() : sculptor.finish();
}

void ModelReader::addChildren(const XmlElement& parent, const Affine& place, const Paint& paint) {
    for (const XmlElement& child : parent.children) addShape(child, place, paint);
}

void ModelReader::addShape(const XmlElement& element, const Affine& place, const Paint& outerPaint) {
    Given given{*this, element};
    const Affine own =
        placed(given.get("at", Vec3(0.0f)), given.get("turn", Vec3(0.0f)), given.get("scale", Vec3(1.0f)));
    const bool isMirrored = given.get("mirror", false);
    const int copies = std::max(given.get("ring", 1), 1);
    const Paint paint = paintOf(given, outerPaint);

    const bool isGroup = element.name == "group", isPart = element.name == "part";
    const bool isFlat = element.name == "box" || element.name == "plate";
    // A group or part is not asked for "smooth", so writing it there is reported. Boxes and plates
    // are flat by default. Neighbouring sides of a straight cylinder with 6 sides meet at 60
    // degrees: too sharp for the usual 50, but smooth="true" raises the limit to 80.
    const Sculptor::Look look{.paint = paint,
                              .smoothBelow = isGroup || isPart || !given.get("smooth", !isFlat) ? 0.0f
                                             : element.attribute("smooth")                      ? softestEdges
                                                                                                : softEdges,
                              .isCompact = element.name != "tube"};
    const std::string from = isPart ? given.get("from", std::string()) : std::string();
    // Built once for all copies. This also asks for the attributes of the shape's kind, so it has
    // to come before reportUnknown.
    const Solid solid = isGroup || isPart ? Solid() : solidOf(given);
    given.reportUnknown();

    for (int copy = 0; copy < copies; ++copy) {
        const float turned = 360.0f * static_cast<float>(copy) / static_cast<float>(copies);
        for (const bool mirrored : {false, true}) {
            if (mirrored && !isMirrored) continue;
            // Read from right to left: the shape is first placed by its own attributes, then
            // turned about the parent's y axis, then mirrored. So at="0 0 10" with ring="4" puts
            // the second copy at x = 10, and mirror="true" adds one at x = -10.
            const Affine around =
                place * (mirrored ? mirrorSideways : Affine()) * placed(Vec3(0.0f), {0, turned, 0}, Vec3(1.0f));
            if (isGroup)
                addChildren(element, around * own, paint);
            else if (isPart)
                addPart(element, from, around * own, paint);
            else
                sculptor.add(solid, around * own, look);
        }
    }
}

// Asks only for what the kind knows, so "sides" on a box is reported. "from" is a number here, but
// a path for a part.
Solid ModelReader::solidOf(Given& given) {
    const std::string& kind = given.element.name;
    const auto sides = [&] { return std::clamp(given.get("sides", 10), 3, 64); };
    if (kind == "box")
        return Solids::box(given.get("size", Vec3(10.0f)), given.get("bevel", 0.0f), given.get("taper", Vec2(1.0f)));
    if (kind == "cylinder") {
        // Read first, because the top is as wide as the bottom unless told otherwise.
        const float radius = given.get("radius", 5.0f);
        return Solids::cylinder(radius, given.get("top", radius), given.get("height", 10.0f), given.get("bevel", 0.0f),
                                sides());
    }
    if (kind == "ball")
        return Solids::ball(given.get("size", Vec3(10.0f)), sides(), given.get("from", 0.0f), given.get("to", 1.0f));
    if (kind == "capsule") return Solids::capsule(given.get("radius", 2.0f), given.get("length", 10.0f), sides());
    if (kind == "lathe") return Solids::lathe(given.get("profile", std::vector<Vec2>()), sides());
    if (kind == "plate")
        return Solids::plate(given.get("outline", std::vector<Vec2>()), given.get("depth", 2.0f),
                             given.get("bevel", 0.0f));
    if (kind == "tube")
        return Solids::tube(given.get("path", std::vector<Vec3>()), given.get("radius", std::vector<float>{1.0f}),
                            sides());
    complain(given.element,
             fmt::format(
                 "there is no shape <{}>; there are box, cylinder, ball, capsule, lathe, plate, tube, group and part",
                 kind));
    return {};
}

void ModelReader::addPart(const XmlElement& element, const std::string& path, const Affine& place, const Paint& paint) {
    constexpr int deepest = 8;
    // Depth starts at 0, so eight parts can lie within each other and a ninth is refused. That
    // ends a part that holds itself.
    const std::optional<XmlElement> part = depth < deepest ? Resources::xml(path) : std::nullopt;
    if (!part) return complain(element, fmt::format("there is no part '{}', or it holds itself", path));
    ++depth;
    // Complaints name the current file, so it changes before the part's own attributes are read
    // and is put back for the shapes that follow.
    const std::string outerFile = std::exchange(file, path);
    Given given{*this, *part};
    // Paint on the part's root element wins over paint on the element that asks for the part.
    addChildren(*part, place, paintOf(given, paint));
    file = outerFile;
    --depth;
}

// A named paint replaces the whole outer paint, then single attributes change it: paint="brass"
// shine="0.5" keeps the colour and glow of brass. An unknown name leaves the outer paint.
Paint ModelReader::paintOf(Given& given, const Paint& outer) {
    Paint paint = outer;
    std::string name = given.get("paint", std::string());
    // Noted before the exchange, since ShapeModel::onCreate compares these names with the left
    // sides of its repaints.
    if (!name.empty()) used.insert(name);
    // Exchanged once, not in a chain: with brass=copper and copper=gold, brass becomes copper.
    if (const auto other = exchanged.find(name); other != exchanged.end()) name = other->second;
    if (!name.empty()) {
        const auto found = paints().find(name);
        if (found == paints().end())
            complain(given.element, fmt::format("there is no paint '{}' in {}", name, paintFile));
        else
            paint = found->second;
    }
    paint.color = given.get("color", paint.color);
    paint.shine = given.get("shine", paint.shine);
    paint.glow = given.get("glow", paint.glow);
    return paint;
}

// The message holds file and line, so a ring of eight faulty copies logs one error, while the same
// fault on another line is still told.
void ModelReader::complain(const XmlElement& element, std::string_view text) {
    std::string message = fmt::format("{}:{}: {}", file, element.line, text);
    if (complaints.insert(message).second) logError("{}", message);
}

bool ModelReader::hasPaint(std::string_view name) { return paints().contains(name); }
void ModelReader::forgetPaints() { knownPaints().reset(); }
