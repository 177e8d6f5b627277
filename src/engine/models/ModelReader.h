// Reads simple shapes from XML and builds them. docs/models.md tells how to write them.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/models/Sculptor.h"
#include "engine/resources/Xml.h"

class ModelReader {
public:
    // The file is named in messages. Paints can be exchanged for others: "brass=copper, red=blue".
    ModelReader(std::string file, std::string_view repaint);

    std::shared_ptr<Mesh> read(const XmlElement& model, bool isWrapped);  // see Sculptor::finishWrapped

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
    std::map<std::string, std::string, std::less<>> exchanged;
    std::set<std::string> complaints;  // a shape that is repeated has its faults reported once
    int depth = 0;                     // of parts within parts
    Sculptor sculptor;
};
