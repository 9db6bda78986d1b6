/*
 * Builds a figure's atlas page and skeleton from one SVG drawing. addFigures registers two jobs
 * for each kind of each drawing, along with the text that their results depend on. Each job makes
 * its own Figure, whose collect walks the groups: those with an id become joints, and the shapes
 * between them become pieces in painting order. writeAtlas then renders the pieces, while the
 * skeleton job reads the moves against the finished rig.
 */
#include "figure.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <fstream>
#include <sstream>

using tinyxml2::XMLElement;
using tinyxml2::XMLNode;
namespace fs = std::filesystem;

namespace {

constexpr double pixelsPerUnit = 2;  // figures stay crisp when the camera comes closer; data-pixels says else
constexpr int gap = 8;
constexpr const char* recipe = "3";  // raise it when the same figure gives other files

// Commas count as spaces, and reading stops at the first thing that is not a number: \"10,-4\"
// gives 10 and -4.
std::vector<double> numbersOf(const std::string& text) {
    std::vector<double> numbers;
    std::string plain = text;
    std::replace(plain.begin(), plain.end(), ',', ' ');
    std::istringstream in(plain);
    for (double number; in >> number;) numbers.push_back(number);
    return numbers;
}

// The numbers in "translate(…)", "rotate(…)" or "scale(…)" of a transform.
std::vector<double> operation(const std::string& transform, const std::string& name) {
    // From \"translate(10,-4) rotate(30)\" the name rotate gives 30; an operation that is missing
    // gives an empty list.
    const size_t at = transform.find(name + "(");
    if (at == std::string::npos) return {};
    const size_t open = at + name.size() + 1;
    return numbersOf(transform.substr(open, transform.find(')', open) - open));
}

Joint jointOf(const XMLElement& group, const std::string& parent) {
    Joint joint{group.Attribute("id"), parent};
    joint.alpha = group.DoubleAttribute("opacity", 1);
    const char* transform = group.Attribute("transform");
    if (!transform) return joint;
    if (auto place = operation(transform, "translate"); !place.empty()) {
        joint.x = place[0];
        joint.y = place.size() > 1 ? place[1] : 0;
    }
    if (auto angle = operation(transform, "rotate"); !angle.empty()) joint.angle = angle[0];
    if (auto scale = operation(transform, "scale"); !scale.empty()) {
        joint.scaleX = scale[0];
        // A single number holds for both directions, because it is the first and the last at once.
        joint.scaleY = scale.back();
    }
    return joint;
}

bool isJoint(const XMLNode& node) {
    const XMLElement* element = node.ToElement();
    return element && std::string(element->Name()) == "g" && element->Attribute("id");
}

// Looks at any depth, but not at the node itself.
bool holdsJoints(const XMLNode& node) {
    for (const XMLNode* child = node.FirstChild(); child; child = child->NextSibling()) {
        if (isJoint(*child) || holdsJoints(*child)) return true;
    }
    return false;
}

Figure::Picture pictureOf(const std::string& name, const std::string& defs, const std::string& look,
                          const std::string& shapes, const char* givenBox) {
    Figure::Picture picture{name, {}, {}};
    Cutting& cutting = picture.cutting;
    cutting.defs = defs;
    cutting.body = look + shapes;
    for (size_t at = 0; (at = look.find("<g", at)) != std::string::npos; ++at) cutting.body += "</g>";
    if (givenBox) {
        const std::vector<double> numbers = numbersOf(givenBox);
        // A data-box needs four numbers; with fewer, at() throws.
        picture.box = {numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3)};
    } else {
        const Box ink = inkOf(cutting);
        // Whole units with some room around the ink: x 2.5 and width 10.2 give a box from 1 with
        // width 14, so up to 15. Rounding the corner down can cost almost a unit, and the 3 still
        // leaves more than one at the far side.
        picture.box = {std::floor(ink.x - 1), std::floor(ink.y - 1), std::ceil(ink.width + 3),
                       std::ceil(ink.height + 3)};
    }
    std::ostringstream shift;
    // Outermost, so that the box's corner lands on 0 0, where the cutting's viewBox begins.
    shift << "<g transform=\"translate(" << -picture.box.x << " " << -picture.box.y << ")\">";
    cutting.body = shift.str() + cutting.body + "</g>";
    cutting.width = picture.box.width;
    cutting.height = picture.box.height;
    return picture;
}

// The text of a drawing and of all that it borrows from.
std::string drawingText(const fs::path& svg, const std::string& kind, int depth = 0) {
    const std::string own = replaced(readText(svg), "$", kind);
    const std::string mark = "data-like=\"";
    std::string text = own;
    // Follows at most four levels of lenders, which also ends the search when drawings borrow from
    // each other.
    for (size_t at = own.find(mark); at != std::string::npos && depth < 4; at = own.find(mark, at + 1)) {
        const size_t start = at + mark.size();
        text += drawingText(lenderOf(own.substr(start, own.find('"', start) - start), svg.parent_path()).file, kind,
                            depth + 1);
    }
    return text;
}

}  // namespace

const Figure::Picture* Figure::Piece::shown(const Turn& turn) const {
    const auto found = pictures.find(turn.picture);
    return found == pictures.end() ? nullptr : &found->second;
}

Figure::Figure(const fs::path& svg, const std::string& kind) {
    const Drawing drawing(svg, kind);
    density = drawing.root()->DoubleAttribute("data-pixels", pixelsPerUnit);
    mirrored = drawing.root()->Attribute("data-mirrored") != nullptr;
    // The root comes first, and the outermost joints hang on it.
    rig.joints.push_back({"root", ""});
    for (const XMLElement* group = drawing.root()->FirstChildElement("g"); group;
         group = group->NextSiblingElement("g")) {
        collect(drawing, *group, "root", "", false);
    }
}

void Figure::collect(const Drawing& drawing, const XMLElement& group, const std::string& parent,
                     const std::string& outer, bool light) {
    const std::string look = outer + "<g" + lookOf(group) + ">";
    const bool bone = isJoint(group);
    // A group without an id is no joint; its shapes go to the nearest joint above.
    const std::string name = bone ? group.Attribute("id") : parent;
    if (bone && rig.find(name)) throw std::runtime_error("two parts are called " + name);
    // Entered before its children are visited, so a parent stands ahead of them in the rig.
    if (bone) rig.joints.push_back(jointOf(group, parent));
    light |= group.Attribute("data-light") != nullptr;

    std::map<std::string, std::string> shapes;  // by picture
    // Closes the shapes gathered so far into a piece, so that the painting order survives a joint
    // between them. A head with a shape, the joint hat and another shape gives the pieces head,
    // hat and head.2.
    const auto finish = [&] {
        if (shapes.empty()) return;
        Piece piece{name, name, light, {}};
        for (int count = 2; std::ranges::count(pieces, piece.name, &Piece::name); ++count)
            piece.name = name + "." + std::to_string(count);
        for (const auto& [key, text] : shapes) {
            piece.pictures[key] = pictureOf(key.empty() ? piece.name : piece.name + ":" + key, drawing.defs(), look,
                                            text, group.Attribute("data-box"));
            if (!key.empty()) rig.pictures[name].push_back(key);
        }
        pieces.push_back(std::move(piece));
        shapes.clear();
    };
    for (const XMLElement* child = group.FirstChildElement(); child; child = child->NextSiblingElement()) {
        // A plain group around a joint must be walked through too, or the joint would be baked
        // into a picture.
        if (isJoint(*child) || holdsJoints(*child)) {
            finish();
            collect(drawing, *child, name, look, light);
        } else if (const char* picture = child->Attribute("data-picture")) {
            // Shapes of the same picture are joined, and the hiding that Drawing added is undone.
            shapes[picture] += replaced(textOf(*child), " display=\"none\"", "");
        } else {
            shapes[""] += textOf(*child);
        }
    }
    finish();
}

void Figure::writeAtlas(const fs::path& file) const {
    std::vector<std::string> names;
    std::vector<Image> images;
    for (const Piece& piece : pieces) {
        // Names, images and page spots share one index, so names and images must be filled in
        // step.
        for (const auto& [key, picture] : piece.pictures) {
            names.push_back(picture.name);
            images.push_back(render(picture.cutting, density));
        }
    }
    Page page = packPage(images, gap);
    if (density >= pixelsPerUnit) {  // of a page whose sides are powers of two the game keeps smaller copies
        page.image.height = int(std::bit_ceil(unsigned(page.image.height)));
        // Pixels lie row by row, so a height of 300 raised to 512 only adds rows at the end and
        // the spots still hold.
        page.image.pixels.resize(size_t(page.image.width) * page.image.height);
    }
    const fs::path png = fs::path(file).replace_extension(".png");
    writePng(png, page.image, 1);

    std::ofstream atlas(file);
    // Streaming a path puts it in quotes.
    atlas << "page " << png.filename() << "\n";
    for (size_t i = 0; i < images.size(); ++i) {
        const Image& image = images[i];
        atlas << "region \"" << names[i] << "\" " << page.spots[i].x << " " << page.spots[i].y << " " << image.width
              << " " << image.height << " 0 0 " << image.width << " " << image.height << " 0\n";
    }
}

fs::path movesFileOf(const fs::path& svg) {
    const fs::path own = fs::path(svg).replace_extension(".moves");
    tinyxml2::XMLDocument document;
    // Own moves win over those of the lender that the root names. An unreadable drawing yields its
    // own path, and the caller checks whether that exists.
    if (fs::exists(own) || document.LoadFile(svg.c_str()) != tinyxml2::XML_SUCCESS) return own;
    const char* like = document.RootElement()->Attribute("data-like");
    return like ? lenderOf(like, svg.parent_path()).file.replace_extension(".moves") : own;
}

// The page is drawn anew only for a changed drawing, the skeleton only for the moves that it uses.
static void addFigure(Workshop& workshop, const fs::path& svg, const std::string& kind, const std::string& made) {
    const fs::path script = movesFileOf(svg);
    // The recipe is part of both texts, so raising it changes them for every figure.
    const std::string drawing = recipe + drawingText(svg, kind);
    workshop.add(made + ".atlas", drawing,
                 [svg, kind, file = workshop.target / (made + ".atlas")] { Figure(svg, kind).writeAtlas(file); });
    workshop.add(made + ".json", drawing + movesText(script),
                 [svg, kind, script, file = workshop.target / (made + ".json")] {
                     Figure figure(svg, kind);
                     // The figure has to be built first, because the moves are read against its
                     // rig. Without a script it simply has no moves.
                     const Moves moves = fs::exists(script) ? readMoves(script, figure.rig, kind) : Moves();
                     std::ofstream(file) << skeletonText(figure, moves);
                 });
}

void addFigures(Workshop& workshop) {
    const fs::path folder = workshop.source / "spine";
    for (const std::string& name : filesBelow(folder, ".svg")) {
        const fs::path svg = folder / (name + ".svg");
        // The kind ice of pot becomes spine/pot-ice, while a plain drawing, with its one empty
        // kind, stays spine/pot.
        for (const std::string& kind : kindsOf(svg))
            addFigure(workshop, svg, kind, "spine/" + name + (kind.empty() ? "" : "-" + kind));
    }
}
