#include "figure.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

using tinyxml2::XMLElement;
using tinyxml2::XMLNode;
namespace fs = std::filesystem;

namespace {

constexpr double kPixelsPerUnit = 2;  // figures stay crisp when the camera comes closer; data-pixels says else
constexpr double kFrameRate = 30;
constexpr int kGap = 4;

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
    const size_t at = transform.find(name + "(");
    if (at == std::string::npos) return {};
    const size_t open = at + name.size() + 1;
    return numbersOf(transform.substr(open, transform.find(')', open) - open));
}

Figure::Joint jointOf(const XMLElement& group, const std::string& parent) {
    Figure::Joint joint{group.Attribute("id"), parent};
    const char* transform = group.Attribute("transform");
    if (!transform) return joint;
    if (auto place = operation(transform, "translate"); !place.empty()) {
        joint.x = place[0];
        joint.y = place.size() > 1 ? place[1] : 0;
    }
    if (auto angle = operation(transform, "rotate"); !angle.empty()) joint.angle = angle[0];
    if (auto scale = operation(transform, "scale"); !scale.empty()) {
        joint.scaleX = scale[0];
        joint.scaleY = scale.back();
    }
    return joint;
}

bool isJoint(const XMLNode& node) {
    const XMLElement* element = node.ToElement();
    return element && std::string(element->Name()) == "g" && element->Attribute("id");
}

bool holdsJoints(const XMLNode& node) {
    for (const XMLNode* child = node.FirstChild(); child; child = child->NextSibling()) {
        if (isJoint(*child) || holdsJoints(*child)) return true;
    }
    return false;
}

std::string quoted(const std::string& text) { return "\"" + text + "\""; }

// A JSON object or list, piece by piece.
class Json {
 public:
    explicit Json(char open) : close(open == '{' ? '}' : ']') { out << open; }
    Json& key(const std::string& name) {
        comma();
        out << quoted(name) << ":";
        fresh = true;
        return *this;
    }
    Json& text(const std::string& value) { return raw(quoted(value)); }
    Json& number(double value) {
        std::ostringstream number;
        number.precision(6);
        number << (std::abs(value) < 1e-6 ? 0 : value);
        return raw(number.str());
    }
    Json& raw(const std::string& value) {
        comma();
        out << value;
        return *this;
    }
    bool empty() const { return !any; }
    std::string str() const { return out.str() + close; }

 private:
    void comma() {
        if (any && !fresh) out << ",";
        any = true;
        fresh = false;
    }
    std::ostringstream out;
    char close;
    bool any = false;
    bool fresh = false;
};

std::string colour(double alpha) {
    char text[16];
    std::snprintf(text, sizeof text, "FFFFFF%02X", int(std::lround(std::clamp(alpha, 0.0, 1.0) * 255)));
    return text;
}

using Track = std::vector<std::pair<int, Turn>>;

// Angles take the shortest way between two keys, so half turns and more get keys on their way.
Track withSmallSteps(const Track& track) {
    Track steps;
    for (const auto& [frame, turn] : track) {
        if (!steps.empty()) {
            const auto [before, from] = steps.back();
            const int parts = std::min(int(std::abs(turn.angle - from.angle) / 120) + 1, std::max(1, frame - before));
            for (int part = 1; part < parts; ++part) {
                Turn middle = from;
                middle.angle += (turn.angle - from.angle) * part / parts;
                steps.emplace_back(before + (frame - before) * part / parts, middle);
            }
        }
        steps.emplace_back(frame, turn);
    }
    return steps;
}

std::string keysOf(const Track& track, bool smooth, void (*fill)(Json&, const Turn&)) {
    Json keys('[');
    for (const auto& [frame, turn] : track) {
        Json key('{');
        key.key("time").number(frame / kFrameRate);
        fill(key, turn);
        if (smooth) key.key("curve").raw("[0.37,0,0.63,1]");
        keys.raw(key.str());
    }
    return keys.str();
}

template <typename Member>
bool changes(const Track& track, Member get, double rest) {
    return std::any_of(track.begin(), track.end(),
                       [&](const auto& key) { return std::abs(get(key.second) - rest) > 1e-9; });
}

std::string boneTimelines(const Track& track, bool smooth) {
    Json timelines('{');
    // The angle is always keyed: an animation takes hold of every part it mentions.
    timelines.key("rotate").raw(keysOf(withSmallSteps(track), smooth,
                                       [](Json& key, const Turn& turn) { key.key("angle").number(-turn.angle); }));
    if (changes(
            track, [](const Turn& t) { return std::abs(t.x) + std::abs(t.y); }, 0)) {
        timelines.key("translate").raw(keysOf(track, smooth, [](Json& key, const Turn& turn) {
            key.key("x").number(turn.x).key("y").number(-turn.y);
        }));
    }
    if (changes(
            track, [](const Turn& t) { return std::abs(t.scaleX - 1) + std::abs(t.scaleY - 1); }, 0)) {
        timelines.key("scale").raw(keysOf(track, smooth, [](Json& key, const Turn& turn) {
            key.key("x").number(turn.scaleX).key("y").number(turn.scaleY);
        }));
    }
    return timelines.str();
}

}  // namespace

Figure::Figure(const fs::path& svg, const fs::path& movesFile) : drawing(svg) {
    joints.push_back({"root", ""});
    for (const XMLElement* group = drawing.root()->FirstChildElement("g"); group;
         group = group->NextSiblingElement("g")) {
        collect(*group, "root", "");
    }
    if (fs::exists(movesFile)) motion = readMoves(movesFile);
    for (const auto& [name, point] : motion.points) {
        joints.push_back({name, hasJoint(point.part) ? point.part : "root", point.x, point.y});
    }
}

void Figure::collect(const XMLElement& group, const std::string& parent, const std::string& outer) {
    const std::string look = outer + "<g" + lookOf(group) + ">";
    const bool bone = isJoint(group);
    const std::string name = bone ? group.Attribute("id") : parent;
    if (bone) joints.push_back(jointOf(group, parent));

    std::string shapes;
    int count = 0;
    auto finish = [&] {
        if (shapes.empty()) return;
        Piece piece{count++ ? name + "-" + std::to_string(count) : name, name, {}, {}};
        piece.cutting.defs = drawing.defs();
        piece.cutting.body = look + shapes;
        for (size_t at = 0; (at = look.find("<g", at)) != std::string::npos; ++at) piece.cutting.body += "</g>";
        if (const char* box = group.Attribute("data-box")) {
            const std::vector<double> numbers = numbersOf(box);
            piece.box = {numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3)};
        } else {
            const Box ink = inkOf(piece.cutting);
            piece.box = {std::floor(ink.x - 1), std::floor(ink.y - 1), std::ceil(ink.width + 3),
                         std::ceil(ink.height + 3)};
        }
        std::ostringstream shift;
        shift << "<g transform=\"translate(" << -piece.box.x << " " << -piece.box.y << ")\">";
        piece.cutting.body = shift.str() + piece.cutting.body + "</g>";
        piece.cutting.width = piece.box.width;
        piece.cutting.height = piece.box.height;
        pieces.push_back(std::move(piece));
        shapes.clear();
    };
    for (const XMLNode* child = group.FirstChild(); child; child = child->NextSibling()) {
        if (isJoint(*child) || holdsJoints(*child)) {
            finish();
            collect(*child->ToElement(), name, look);
        } else if (child->ToElement()) {
            shapes += textOf(*child);
        }
    }
    finish();
}

bool Figure::hasJoint(const std::string& name) const {
    return std::any_of(joints.begin(), joints.end(), [&](const Joint& joint) { return joint.name == name; });
}

// A bone fades with those it hangs on.
std::vector<std::pair<int, Turn>> Figure::fadesOf(std::string bone, const Move& move) const {
    std::map<int, Turn> fades;
    std::vector<std::string> chain;
    while (!bone.empty()) {
        chain.push_back(bone);
        for (const auto& [frame, turn] : move.track(bone)) fades[frame] = {};
        bone =
            std::find_if(joints.begin(), joints.end(), [&](const Joint& joint) { return joint.name == bone; })->parent;
    }
    for (auto& [frame, turn] : fades) {
        for (const std::string& each : chain) turn.alpha *= move.at(each, frame).alpha;
    }
    return {fades.begin(), fades.end()};
}

std::string Figure::skeletonText() const {
    Json bones('['), slots('['), skin('{'), events('{'), animations('{');
    for (const Joint& joint : joints) {
        Json bone('{');
        bone.key("name").text(joint.name);
        if (!joint.parent.empty()) bone.key("parent").text(joint.parent);
        bone.key("x").number(joint.x).key("y").number(-joint.y).key("rotation").number(-joint.angle);
        if (joint.scaleX != 1 || joint.scaleY != 1)
            bone.key("scaleX").number(joint.scaleX).key("scaleY").number(joint.scaleY);
        bones.raw(bone.str());
    }
    for (const Piece& piece : pieces) {
        slots.raw(Json('{')
                      .key("name")
                      .text(piece.name)
                      .key("bone")
                      .text(piece.bone)
                      .key("attachment")
                      .text(piece.name)
                      .str());
        const std::string region = Json('{')
                                       .key("type")
                                       .text("region")
                                       .key("x")
                                       .number(piece.box.x + piece.box.width / 2)
                                       .key("y")
                                       .number(-piece.box.y - piece.box.height / 2)
                                       .key("width")
                                       .number(piece.box.width)
                                       .key("height")
                                       .number(piece.box.height)
                                       .str();
        skin.key(piece.name).raw(Json('{').key(piece.name).raw(region).str());
    }
    std::map<std::string, std::string> cues;
    for (const auto& [name, move] : motion.moves) {
        Json boneKeys('{'), slotKeys('{'), eventKeys('[');
        for (const std::string& part : move.parts()) {
            if (!hasJoint(part)) continue;  // moves are shared between figures
            const Track track = move.track(part);
            boneKeys.key(part).raw(boneTimelines(track, move.smooth));
        }
        for (const Piece& piece : pieces) {
            const Track fading = fadesOf(piece.bone, move);
            if (changes(
                    fading, [](const Turn& t) { return t.alpha; }, 1)) {
                slotKeys.key(piece.name)
                    .raw("{\"color\":" +
                         keysOf(fading, move.smooth,
                                [](Json& key, const Turn& turn) { key.key("color").text(colour(turn.alpha)); }) +
                         "}");
            }
        }
        for (const Cue& cue : move.cues) {
            cues[cue.name] = "{}";
            Json key('{');
            key.key("time").number(cue.frame / kFrameRate).key("name").text(cue.name);
            if (!cue.text.empty()) key.key("string").text(cue.text);
            eventKeys.raw(key.str());
        }
        // A root key at the end gives the animation its length, also when it ends in a held pose.
        const std::vector<std::string> parts = move.parts();
        if (std::find(parts.begin(), parts.end(), "root") == parts.end()) {
            boneKeys.key("root").raw("{\"rotate\":[{\"time\":0,\"angle\":0},{\"time\":" +
                                     std::to_string(move.length / kFrameRate) + ",\"angle\":0}]}");
        }
        Json animation('{');
        animation.key("bones").raw(boneKeys.str());
        if (!slotKeys.empty()) animation.key("slots").raw(slotKeys.str());
        if (!eventKeys.empty()) animation.key("events").raw(eventKeys.str());
        animations.key(name).raw("\n" + animation.str());
    }
    for (const auto& [name, definition] : cues) events.key(name).raw(definition);
    return Json('{')
               .key("bones")
               .raw(bones.str())
               .key("slots")
               .raw(slots.str())
               .key("skins")
               .raw(Json('{').key("default").raw(skin.str()).str())
               .key("events")
               .raw(events.str())
               .key("animations")
               .raw(animations.str())
               .str() +
           "\n";
}

void Figure::write(const fs::path& target, const std::string& name) const {
    const double density = drawing.root()->DoubleAttribute("data-pixels", kPixelsPerUnit);
    std::vector<Image> images;
    for (const Piece& piece : pieces) images.push_back(render(piece.cutting, density));
    const Page page = packPage(images, kGap);
    writePng(target / (name + ".png"), page.image, 1);

    std::ofstream atlas(target / (name + ".atlas"));
    atlas << "page " << quoted(fs::path(name).filename().string() + ".png") << "\n";
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Image& image = images[i];
        atlas << "region " << quoted(pieces[i].name) << " " << page.spots[i].x << " " << page.spots[i].y << " "
              << image.width << " " << image.height << " 0 0 " << image.width << " " << image.height << " 0\n";
    }
    std::ofstream(target / (name + ".json")) << skeletonText();
}

// The drawing again, with its joints turned as the move has them.
Cutting Figure::posed(const Move& move, double frame) const {
    std::map<std::string, std::string> places;
    for (const Joint& joint : joints) {
        const Turn turn = move.at(joint.name, frame);
        std::ostringstream place;
        place << "translate(" << joint.x + turn.x << " " << joint.y + turn.y << ") rotate(" << joint.angle + turn.angle
              << ") scale(" << joint.scaleX * turn.scaleX << " " << joint.scaleY * turn.scaleY << ")";
        places[joint.name] = place.str();
    }
    tinyxml2::XMLDocument copy;
    drawing.root()->GetDocument()->DeepCopy(&copy);
    auto turn = [&](auto& self, XMLElement& element) -> void {
        if (isJoint(element)) {
            element.SetAttribute("transform", places[element.Attribute("id")].c_str());
            element.SetAttribute("opacity", move.at(element.Attribute("id"), frame).alpha);
        }
        for (XMLElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
            self(self, *child);
    };
    turn(turn, *copy.RootElement());
    Cutting cutting;
    cutting.body =
        "<g transform=\"" + places["root"] + "\" opacity=\"" + std::to_string(move.at("root", frame).alpha) + "\">";
    for (const XMLNode* child = copy.RootElement()->FirstChild(); child; child = child->NextSibling()) {
        cutting.body += textOf(*child);
    }
    cutting.body += "</g>";
    return cutting;
}

Image Figure::contactSheet(const std::vector<std::string>& names) const {
    constexpr int kMoments = 8;
    const std::vector<double> view = numbersOf(drawing.root()->Attribute("viewBox"));
    const double side = std::max(view.at(2), view.at(3)) * 1.3;
    Cutting sheet;
    sheet.width = side * kMoments;
    std::ostringstream body;
    double y = 0;
    std::vector<const Move*> shown;
    for (const auto& [name, move] : motion.moves) {
        const bool repeated = std::any_of(shown.begin(), shown.end(), [&](const Move* other) {
            return other->length == move.length && other->parts() == move.parts() &&
                   other->keys.size() == move.keys.size();
        });
        if (names.empty() ? repeated : std::find(names.begin(), names.end(), name) == names.end()) continue;
        shown.push_back(&move);
        for (int moment = 0; moment < kMoments; ++moment) {
            const double frame = move.length * moment / double(move.loop ? kMoments : kMoments - 1);
            const Cutting pose = posed(move, frame);
            body << "<g transform=\"translate(" << side * (moment + 0.5) << " " << y + side * 0.85 << ")\">"
                 << "<path d=\"M" << -side * 0.4 << " 0H" << side * 0.4 << "\" stroke=\"#8898bb\" stroke-width=\"2\"/>"
                 << pose.body << "</g>";
        }
        body << "<text x=\"4\" y=\"" << y + 18 << "\" font-size=\"16\" fill=\"#1b1f3b\">" << name << "</text>";
        y += side;
    }
    sheet.height = y;
    sheet.defs = drawing.defs();
    std::ostringstream ground;
    ground << "<rect width=\"" << sheet.width << "\" height=\"" << sheet.height << "\" fill=\"#acb8ce\"/>";
    sheet.body = ground.str() + body.str();
    return render(sheet, std::min(1.0, 1900 / sheet.width));
}

void addFigures(Workshop& workshop) {
    const fs::path folder = workshop.source / "spine";
    std::string allMoves;  // they may stand for each other
    for (const std::string& name : filesBelow(folder, ".moves")) allMoves += readText(folder / (name + ".moves"));
    for (const std::string& name : filesBelow(folder, ".svg")) {
        const fs::path svg = folder / (name + ".svg");
        const std::string text = readText(svg);
        std::string ingredients = text + allMoves;
        const std::string mark = "data-like=\"";
        for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + 1)) {
            const size_t start = at + mark.size();
            ingredients += readText(lenderOf(text.substr(start, text.find('"', start) - start), folder).file);
        }
        workshop.add("spine/" + name + ".json", ingredients, [&workshop, svg, name] {
            Figure(svg, fs::path(svg).replace_extension(".moves")).write(workshop.target, "spine/" + name);
        });
    }
}
