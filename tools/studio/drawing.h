#pragma once

#include <tinyxml2.h>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "image.h"

// A piece of SVG that stands on its own: its own size in drawing units and its text.
struct Cutting {
    double width = 0;
    double height = 0;
    int density = 0;  // pixels a point; 0: as usual for its folder
    std::string defs;
    std::string body;

    std::string svg(double scale = 1) const;
};

struct Box {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;
};

Image render(const Cutting& cutting, double scale);

// What the drawing covers, outlines included, measured around 0 0.
Box inkOf(const Cutting& cutting);

// One SVG file. Every group with an id and a data-size is a picture, cut out from 0 0.
// In a group with data-shade="6" each outlined surface gets its darker tone along the lower
// right, 6 units wide. A group with data-like="mara" holds all of mara.svg beside this file,
// one with data-like="../cover#sea" that outermost group of cover.svg. It may change what it borrows:
//     data-colours="#2a9d8f>#e5484d …"    other colours, with their shades
//     data-without="hat gun"              these groups are left out
//     data-outline="4"                    for a figure that the game shows larger
// and its own children go to the front of a borrowed group with data-into="head", or right behind one with data-behind.
// A drawing with data-kinds="fire ice" stands for one of each: the kind takes the place of the $ in what it borrows.
class Drawing {
 public:
    explicit Drawing(const std::filesystem::path& file, const std::string& kind = "");  // "": its first

    std::map<std::string, Cutting> pictures() const;
    Cutting whole() const;  // all that its viewBox shows
    // The groups that the drawing's data-face names, fitted into a portrait.
    std::optional<Cutting> face() const;
    const tinyxml2::XMLElement* root() const { return document.RootElement(); }
    const std::string& defs() const { return definitions; }

 private:
    void collect(const tinyxml2::XMLElement& parent, const std::string& inherited,
                 std::map<std::string, Cutting>& into) const;

    void borrow(tinyxml2::XMLElement& parent, const std::filesystem::path& folder);
    void shadeSurfaces(tinyxml2::XMLElement& parent, std::string depth);

    tinyxml2::XMLDocument document;
    std::string kind;
    int surfaces = 0;
    std::string definitions;
};

// The kinds of a drawing; a plain one has one, "".
std::vector<std::string> kindsOf(const std::filesystem::path& file);

// Where a data-like points.
struct Lender {
    std::filesystem::path file;
    std::string group;  // "": all of it
};
Lender lenderOf(const std::string& like, const std::filesystem::path& folder);

// The colour with 28 % ink, its darker tone.
std::string shadeOf(const std::string& colour);

// "#2a9d8f>#e5484d …": the text with other colours, and their shades with them.
std::string recoloured(std::string text, const std::string& changes);

// The element's look (fill, stroke and so on) as attributes for a group around what it holds.
std::string lookOf(const tinyxml2::XMLElement& element);
std::string textOf(const tinyxml2::XMLNode& node);
