// Reads simple shapes from XML and builds them. docs/models.md tells how to write them.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/models/Sculptor.h"
#include "engine/resources/Xml.h"
#include "engine/scene/Fields.h"

using Repaint = std::map<std::string, std::string, std::less<>>;  // paints to exchange for others

class ModelReader {
public:
    explicit ModelReader(Repaint repaint) : exchanged(std::move(repaint)) {}

    // The shapes of a template and its variants, together. See Sculptor::finishWrapped.
    std::shared_ptr<Mesh> read(const std::vector<Fields::Source>& sources, bool isWrapped);
    const std::set<std::string>& paintsUsed() const { return used; }  // as they are written, before any exchange

    static bool hasPaint(std::string_view name);
    static void forgetPaints();  // they are read anew

private:
    struct Given;  // an element's attributes, read one by one

    void addChildren(const XmlElement& parent, const Affine& place, const Paint& paint);
    void addShape(const XmlElement& element, const Affine& place, const Paint& outerPaint);
    void addPart(const XmlElement& element, const std::string& path, const Affine& place, const Paint& paint);
    Solid solidOf(Given& given);
    Paint paintOf(Given& given, const Paint& outer);
    void complain(const XmlElement& element, std::string_view text);

    std::string file;
    Repaint exchanged;
    std::set<std::string> used;
    std::set<std::string> complaints;  // a shape that is repeated has its faults reported once
    int depth = 0;                     // of parts within parts
    Sculptor sculptor;
};
