/*
 * Turns an SVG file into pieces that stand on their own and draws them with librsvg and cairo. The
 * Drawing constructor does all the changing, in a fixed order: borrow from other files, gather the
 * definitions, shade the surfaces, hide the alternative pictures. After that whole, face and
 * pictures only read the document and cut text out of it, each piece with the gathered definitions
 * in front. render and inkOf parse such a piece afresh, so it must be complete SVG by then.
 * Unreadable files and missing groups end in a runtime_error.
 */
#include "drawing.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "workshop.h"

using tinyxml2::XMLElement;
using tinyxml2::XMLNode;

namespace {

using Handle = std::unique_ptr<RsvgHandle, void (*)(gpointer)>;

Handle parse(const std::string& svg) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    if (!handle) {
        // The message is copied before the error is freed, because the exception outlives it.
        std::string message = error->message;
        g_error_free(error);
        throw std::runtime_error("unreadable drawing: " + message);
    }
    return {handle, g_object_unref};
}

// Four significant digits are enough for small values: 12.3456 becomes 12.35. Larger ones would
// lose whole units, 12345.6 becoming 1.235e+04, so from 1000 on the value is rounded to an integer
// instead, here 12346.
std::string number(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.4g", value);
    return std::abs(value) < 1000 ? text : std::to_string(std::lround(value));
}

template <class Element>
Element& groupNamed(Element& within, const std::string& id) {
    // A depth-first search with its own stack, which begins with the element itself. The last
    // child is looked at first, which matters only if an id occurs twice.
    std::vector<Element*> open{&within};
    while (!open.empty()) {
        Element* const element = open.back();
        open.pop_back();
        if (element->Attribute("id", id.c_str())) return *element;
        for (Element* child = element->FirstChildElement(); child; child = child->NextSiblingElement())
            open.push_back(child);
    }
    throw std::runtime_error("the drawing has no group " + id);
}

// Makes a borrowed drawing the borrower's own.
void alter(XMLElement& borrower) {
    // Groups are left out before any child is moved, so a child cannot go into or behind a group
    // that is named here.
    if (const char* without = borrower.Attribute("data-without")) {
        for (const std::string& id : splitWords(without)) {
            XMLElement& group = groupNamed(borrower, id);
            group.Parent()->DeleteChild(&group);
        }
    }
    for (XMLElement* child = borrower.FirstChildElement(); child;) {
        // Inserting a child elsewhere in the same document unlinks it here, so its successor must
        // be taken first.
        XMLElement* const next = child->NextSiblingElement();
        if (const char* into = child->Attribute("data-into")) {
            groupNamed(borrower, into).InsertEndChild(child);
        } else if (const char* behind = child->Attribute("data-behind")) {
            // SVG paints in document order, so right behind a group means directly before it in
            // the text.
            XMLElement& other = groupNamed(borrower, behind);
            if (XMLNode* const before = other.PreviousSibling())
                other.Parent()->InsertAfterChild(before, child);
            else
                other.Parent()->InsertFirstChild(child);
        } else if (const char* outline = borrower.Attribute("data-outline"); outline && child->Attribute("stroke")) {
            // Reached only by direct children that are not moved and have a stroke of their own.
            child->SetAttribute("stroke-width", outline);
        }
        child = next;
    }
}

// Closer than inkOf, which puts a box around each turned shape's own box.
Box paintedPartOf(Cutting cutting) {
    // Shifts the ink to 0 0, draws it with its longer side at 96 pixels, and converts the box of
    // painted pixels back to drawing units. Ink of 200 by 100 gives a scale of 0.48, so a first
    // painted column of 12 lies 25 units to the right of ink.x.
    const Box ink = inkOf(cutting);
    cutting.body = "<g transform=\"translate(" + number(-ink.x) + " " + number(-ink.y) + ")\">" + cutting.body + "</g>";
    cutting.width = ink.width;
    cutting.height = ink.height;
    const double scale = 96 / std::max(ink.width, ink.height);
    const Image image = render(cutting, scale);
    Spot low{image.width, image.height};
    Spot high;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            // The top byte is the alpha; pixels less than half opaque, such as the soft rim of an
            // edge, do not count.
            if (image.at(x, y) >> 24 < 128) continue;
            low = {std::min(low.x, x), std::min(low.y, y)};
            // One past the pixel, so that high minus low is the full width and height.
            high = {std::max(high.x, x + 1), std::max(high.y, y + 1)};
        }
    }
    return {ink.x + low.x / scale, ink.y + low.y / scale, (high.x - low.x) / scale, (high.y - low.y) / scale};
}

// Adds exactly the attribute text that Figure::collect takes away again for the picture it cuts
// out, so the two must change together.
void hideOtherPictures(XMLElement& element) {
    if (element.Attribute("data-picture")) element.SetAttribute("display", "none");
    for (XMLElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
        hideOtherPictures(*child);
}

}  // namespace

std::string Cutting::svg(double scale) const {
    // Only the outer size is scaled while the viewBox stays in drawing units, so the body needs no
    // change: 50 by 20 at scale 2 becomes 100 by 40 with the viewBox 0 0 50 20.
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + number(width * scale) + "\" height=\"" +
           number(height * scale) + "\" viewBox=\"0 0 " + number(width) + " " + number(height) + "\">" + defs + body +
           "</svg>";
}

Image render(const Cutting& cutting, double scale) {
    // Even a piece that rounds to nothing gets one pixel each way.
    Image image(std::max(1l, std::lround(cutting.width * scale)), std::max(1l, std::lround(cutting.height * scale)));
    Handle handle = parse(cutting.svg(scale));
    // Cairo paints straight into the image's own pixels, four bytes each with no padding between
    // rows. The image must therefore stay alive and keep its size until the surface is destroyed.
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<uint8_t*>(image.pixels.data()), CAIRO_FORMAT_ARGB32,
                                            image.width, image.height, image.width * 4);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle area{0, 0, double(image.width), double(image.height)};
    const bool drawn = rsvg_handle_render_document(handle.get(), cairo, &area, nullptr);
    // Both are released before the result is looked at, so a failed drawing does not leak them.
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    if (!drawn) throw std::runtime_error("cannot draw");
    return image;
}

Box inkOf(const Cutting& cutting) {
    // Without a size or viewBox nothing is scaled, so the box comes back in drawing units. Its
    // corner is negative when the shapes reach left of or above 0 0.
    Handle handle = parse("<svg xmlns=\"http://www.w3.org/2000/svg\">" + cutting.defs + cutting.body + "</svg>");
    RsvgRectangle ink{};
    const RsvgRectangle viewport{0, 0, 1000, 1000};
    rsvg_handle_get_geometry_for_layer(handle.get(), nullptr, &viewport, &ink, nullptr, nullptr);
    return {ink.x, ink.y, ink.width, ink.height};
}

std::string textOf(const XMLNode& node) {
    // The compact form adds no line breaks or indents. Others search this text for exact
    // attributes, such as opacity=\"0\" after a space, and borrow compares whole definitions by
    // it.
    tinyxml2::XMLPrinter printer(nullptr, true);
    node.Accept(&printer);
    return printer.CStr();
}

std::string lookOf(const XMLElement& element) {
    std::string look;
    for (const tinyxml2::XMLAttribute* a = element.FirstAttribute(); a; a = a->Next()) {
        const std::string name = a->Name();
        // These belong to the group itself and not to its look: a second id would clash, and a
        // figure's joints carry the transform and opacity separately. Each attribute kept starts
        // with a space, so the result can follow \"<g\" directly.
        if (name == "id" || name == "transform" || name == "opacity" || name.rfind("data-", 0) == 0) continue;
        look += " " + name + "=\"" + a->Value() + "\"";
    }
    return look;
}

std::vector<std::string> kindsOf(const std::filesystem::path& file) {
    tinyxml2::XMLDocument document;
    // An unreadable file counts as a plain one here; the error comes when its Drawing is built.
    if (document.LoadFile(file.c_str()) != tinyxml2::XML_SUCCESS || !document.RootElement()) return {""};
    const char* kinds = document.RootElement()->Attribute("data-kinds");
    return kinds && *kinds ? splitWords(kinds) : std::vector<std::string>{""};
}

Drawing::Drawing(const std::filesystem::path& file, const std::string& wanted)
    : kind(wanted.empty() ? kindsOf(file).front() : wanted) {
    if (document.LoadFile(file.c_str()) != tinyxml2::XML_SUCCESS || !root()) {
        throw std::runtime_error(file.string() + ": " + document.ErrorStr());
    }
    // Comes first, so that borrowed shapes are shaded and their alternative pictures hidden like
    // the drawing's own.
    borrow(*document.RootElement(), file.parent_path());
    for (auto* defs = root()->FirstChildElement("defs"); defs; defs = defs->NextSiblingElement("defs")) {
        definitions += textOf(*defs);
    }
    shadeSurfaces(*document.RootElement(), "");
    hideOtherPictures(*document.RootElement());
}

void Drawing::borrow(XMLElement& parent, const std::filesystem::path& folder) {
    if (const char* like = parent.Attribute("data-like")) {
        // With the kind ice, data-like=\"pot-$\" borrows from pot-ice.svg.
        const auto [file, group] = lenderOf(replaced(like, "$", kind), folder);
        tinyxml2::XMLDocument other;
        if (other.LoadFile(file.c_str()) != tinyxml2::XML_SUCCESS)
            throw std::runtime_error("cannot read " + file.string());
        // Recolours the whole file before anything is taken from it, so its definitions change
        // along with its shapes.
        if (const char* colours = parent.Attribute("data-colours"))
            other.Parse(recoloured(textOf(other), colours).c_str());
        const XMLElement* lent = other.RootElement();
        if (!group.empty()) {
            const XMLElement* defs = lent->FirstChildElement("defs");
            // Two groups borrowed from one file need its definitions only once. Recoloured ones
            // differ in their text and are added again.
            if (defs && definitions.find(textOf(*defs)) == std::string::npos) definitions += textOf(*defs);
            lent = lent->FirstChildElement("g");
            while (lent && !lent->Attribute("id", group.c_str())) lent = lent->NextSiblingElement("g");
            if (!lent) throw std::runtime_error(file.string() + " has no group " + group);
        }
        for (const XMLNode* child = lent->FirstChild(); child; child = child->NextSibling()) {
            // Nodes belong to the document that made them, and the other document is gone after
            // this block, so copies are needed.
            parent.InsertEndChild(child->DeepClone(&document));
        }
        alter(parent);
    }
    // Runs after the insertion, so groups that came in by borrowing can borrow in turn.
    for (XMLElement* child = parent.FirstChildElement(); child; child = child->NextSiblingElement())
        borrow(*child, folder);
}

Lender lenderOf(const std::string& like, const std::filesystem::path& folder) {
    // \"../cover#sea\" gives cover.svg one folder up and the group sea. Without a mark, substr
    // takes the whole name.
    const size_t mark = like.find('#');
    return {folder / (like.substr(0, mark) + ".svg"), mark == std::string::npos ? "" : like.substr(mark + 1)};
}

void Drawing::shadeSurfaces(XMLElement& parent, std::string depth) {
    // The nearest data-shade holds for all that lies below it, and \"0\" switches the shading off
    // there.
    if (const char* own = parent.Attribute("data-shade")) depth = own;
    for (XMLElement* child = parent.FirstChildElement(); child;) {
        XMLElement* const next = child->NextSiblingElement();
        const char* fill = child->Attribute("fill");
        const char* stroke = child->Attribute("stroke");
        if (child->FirstChildElement()) {
            shadeSurfaces(*child, depth);
        } else if (!depth.empty() && depth != "0" && fill && fill[0] == '#' &&
                   !(stroke && std::string(stroke) == "none")) {
            // Shade, then the base tone moved to the upper left, then the outline.
            const std::string clip = "s" + std::to_string(std::hash<std::string>()(textOf(*child)) % 100000) + "-" +
                                     std::to_string(++surfaces);
            // The group takes the place of the child, which serves as the pattern for the copies
            // until it is deleted at the end.
            auto* const group = parent.InsertAfterChild(child, document.NewElement("g"))->ToElement();
            auto add = [&](XMLElement* to, const char* colour, const char* line) {
                XMLElement* const copy = child->DeepClone(&document)->ToElement();
                copy->SetAttribute("fill", colour);
                if (line) copy->SetAttribute("stroke", line);
                to->InsertEndChild(copy);
            };
            XMLElement* const shape = group->InsertNewChildElement("clipPath");
            // The running number keeps the ids apart even for two equal shapes in one drawing.
            shape->SetAttribute("id", clip.c_str());
            add(shape, fill, nullptr);
            add(group, shadeOf(fill).c_str(), "none");
            XMLElement* const inside = group->InsertNewChildElement("g");
            // The clip sits on the outer group and the shift on the inner one; on a single group
            // the clip would move along. With a depth of 6 the base tone goes 6 units up and left,
            // and the dark copy below shows as a strip at the lower right.
            inside->SetAttribute("clip-path", ("url(#" + clip + ")").c_str());
            XMLElement* const moved = inside->InsertNewChildElement("g");
            moved->SetAttribute("transform", ("translate(-" + depth + " -" + depth + ")").c_str());
            add(moved, fill, "none");
            // The outline comes last and unfilled, so that neither tone covers it.
            add(group, "none", nullptr);
            parent.DeleteChild(child);
        }
        child = next;
    }
}

std::string shadeOf(const std::string& colour) {
    constexpr int inkColour[] = {0x1b, 0x1f, 0x3b};
    char shade[8];
    int part[3];
    for (int i = 0; i < 3; ++i) {
        const int value = std::stoi(colour.substr(1 + 2 * i, 2), nullptr, 16);
        // Needs #rrggbb. For #2a9d8f the red part is 42 * 0.72 + 27 * 0.28 = 37.8, so 38, and the
        // whole is #267a77. The weights add up to 1, so a part never needs more than two digits.
        part[i] = std::lround(value * 0.72 + inkColour[i] * 0.28);
    }
    std::snprintf(shade, sizeof shade, "#%02x%02x%02x", part[0], part[1], part[2]);
    return shade;
}

// All at once, so that two colours can change places.
std::string recoloured(std::string text, const std::string& changes) {
    constexpr size_t length = 7;
    std::map<std::string, std::string> colours;
    for (const std::string& change : splitWords(changes)) {
        if (change.size() != 2 * length + 1) throw std::runtime_error("expected #rrggbb>#rrggbb, not " + change);
        const std::string from = change.substr(0, length);
        const std::string to = change.substr(length + 1);
        colours[from] = to;
        // Only fills a gap: a change that names the shade itself wins, whether it comes before or
        // after this one.
        colours.try_emplace(shadeOf(from), shadeOf(to));
    }
    for (size_t at = 0; (at = text.find('#', at)) != std::string::npos; ++at) {
        // Compares exact text, so upper and lower case differ. References like url(#name) are
        // tried too, but stay unless they match a colour.
        if (const auto found = colours.find(text.substr(at, length)); found != colours.end())
            text.replace(at, length, found->second);
    }
    return text;
}

Cutting Drawing::whole() const {
    Cutting cutting;
    double x = 0, y = 0;
    const char* view = root()->Attribute("viewBox");
    // The four numbers must be separated by spaces; commas end the scan early and count as no
    // viewBox.
    if (!view || std::sscanf(view, "%lf %lf %lf %lf", &x, &y, &cutting.width, &cutting.height) != 4) {
        throw std::runtime_error("a drawing without a viewBox");
    }
    cutting.defs = definitions;
    cutting.body = "<g transform=\"translate(" + number(-x) + " " + number(-y) + ")\">";
    for (const XMLNode* child = root()->FirstChild(); child; child = child->NextSibling())
        cutting.body += textOf(*child);
    cutting.body += "</g>";
    return cutting;
}

std::optional<Cutting> Drawing::face() const {
    constexpr double side = 96;
    constexpr double filled = 88;
    constexpr double outlineWidth = 2.8;
    const char* parts = root()->Attribute("data-face");
    if (!parts) return std::nullopt;
    std::string shapes;
    for (const std::string& id : splitWords(parts)) {
        const std::string group = textOf(groupNamed(*root(), id));
        // The named group's own tag loses its zero opacity, so that a part that starts invisible
        // still shows. Invisible parts inside it are taken out of display altogether.
        const size_t inside = group.find('>');
        shapes += replaced(group.substr(0, inside), " opacity=\"0\"", "") +
                  replaced(group.substr(inside), " opacity=\"0\"", " display=\"none\"");
    }
    const std::string look = "<g" + lookOf(*root()->FirstChildElement("g")) + ">";
    Cutting cutting{side, side, 0, definitions, look + shapes + "</g>"};
    const Box ink = paintedPartOf(cutting);
    // The longer side fills 88 of the 96 units. Ink of 44 by 22 at 10 0 gives a scale of 2 and a
    // shift of 48 - 32 * 2 = -16 and 48 - 11 * 2 = 26, which centres it.
    const double scale = filled / std::max(ink.width, ink.height);
    // The stroke width is scaled too, hence the division: at a scale of 0.4 it is 7, which shows
    // as 2.8. It never goes below 5 drawing units.
    cutting.body = look + "<g stroke-width=\"" + number(std::max(5.0, outlineWidth / scale)) +
                   "\" transform=\"translate(" + number(side / 2 - (ink.x + ink.width / 2) * scale) + " " +
                   number(side / 2 - (ink.y + ink.height / 2) * scale) + ") scale(" + number(scale) + ")\">" + shapes +
                   "</g></g>";
    return cutting;
}

std::map<std::string, Cutting> Drawing::pictures() const {
    std::map<std::string, Cutting> found;
    collect(*root(), "", found);
    return found;
}

void Drawing::collect(const XMLElement& parent, const std::string& inherited,
                      std::map<std::string, Cutting>& into) const {
    for (const XMLElement* group = parent.FirstChildElement("g"); group; group = group->NextSiblingElement("g")) {
        // Carries the looks of the outer groups but not their transforms, so a picture is cut out
        // from its own 0 0.
        const std::string look = inherited + "<g" + lookOf(*group) + ">";
        const char* id = group->Attribute("id");
        const char* size = group->Attribute("data-size");
        if (id && size) {
            Cutting cutting;
            std::sscanf(size, "%lf %lf", &cutting.width, &cutting.height);
            cutting.defs = definitions;
            cutting.body = look;
            for (const XMLNode* child = group->FirstChild(); child; child = child->NextSibling()) {
                cutting.body += textOf(*child);
            }
            // One closing tag for each group that the look opens.
            for (size_t at = 0; (at = look.find("<g", at)) != std::string::npos; ++at) cutting.body += "</g>";
            into[id] = std::move(cutting);
        }
        // Goes on below a picture as well, so one picture can lie within another and be cut out
        // separately.
        collect(*group, look, into);
    }
}
