/*
 * Draws the animations of a figure as captioned rows of still pictures on one sheet and saves it
 * as a PNG. A Sheet first collects strips of shots, each a pose with its measured extent, and only
 * when all are known does it choose a zoom, lay the strips out in lines and paint them with Cairo.
 * Replacements and animations therefore have to be added before draw, which sets the zoom, the
 * positions and the Cairo context that the painting methods read.
 */
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <stdexcept>

#include "figure.h"

namespace {

constexpr int sheetWidth = 1600;
constexpr double figureHeight = 90;  // pixels, unless few animations leave room for more
constexpr double captionHeight = 14;
constexpr double gap = 6;
constexpr const char* muzzleBone = "attachGunpoint";  // marked at each cue, with its height: shots fly from there

using Surface = std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>;

// Cairo uses the image's own pixels without a copy, so the image must outlive the surface and its
// pixels must stay where they are.
Surface surfaceOf(Image& image) {
    return {cairo_image_surface_create_for_data(reinterpret_cast<uint8_t*>(image.pixels.data()), CAIRO_FORMAT_ARGB32,
                                                image.width, image.height, image.width * 4),
            cairo_surface_destroy};
}

// A joint missing from a pose counts as at rest. Degrees and distances go into one sum: 12 degrees
// and a shift of 5 make 17, still alike. Angles are not wrapped, so 359 and 1 count as far apart.
bool looksAlike(const Pose& a, const Pose& b, const Rig& rig) {
    return std::ranges::all_of(rig.joints, [&](const Joint& joint) {
        const Turn one = a.contains(joint.name) ? a.at(joint.name) : rig.restOf(joint.name);
        const Turn other = b.contains(joint.name) ? b.at(joint.name) : rig.restOf(joint.name);
        return std::abs(one.angle - other.angle) + std::abs(one.x - other.x) + std::abs(one.y - other.y) < 20 &&
               std::abs(one.alpha - other.alpha) < 0.3 && one.picture == other.picture;
    });
}

// One moment of an animation.
struct Shot {
    Pose pose;
    std::string caption;
    // How far the pictures reach from the figure's origin, before zoom; y grows downwards, so top
    // is negative.
    double left = 0;
    double right = 0;
    double top = 0;
    bool isCued = false;
};

struct Strip {
    std::string title;
    std::vector<Shot> shots;
    double x = 0;
    double ground = 0;
    double top = 0;
};

class Sheet {
 public:
    explicit Sheet(const Figure& figure) : figure(figure) {}

    // Stored under the picture's name, where paint looks before it renders. There it is stretched
    // to the picture's box, so the PNG may have any size.
    void replace(const std::string& part, const std::string& png) {
        Surface surface(cairo_image_surface_create_from_png(png.c_str()), cairo_surface_destroy);
        if (cairo_surface_status(surface.get())) throw std::runtime_error("cannot read " + png);
        surfaces.insert_or_assign(part, std::move(surface));
    }

    void add(const std::string& title, const Move& move) {
        std::map<double, std::string> moments;
        for (const double moment : move.moments) moments[std::round(moment)];
        // The end of a loop is taken for its start and left out, unless a cue below brings it
        // back.
        if (move.loop) moments.erase(move.length);
        if (moments.empty()) moments[0];
        for (const Cue& cue : move.cues) {
            if (cue.name != "onPlaySound") moments[std::round(cue.frame)] += " " + cue.name;
        }
        Strip& strip = strips.emplace_back();
        strip.title = title;
        for (const auto& [frame, cues] : moments) {
            const Pose pose = move.at(frame);
            // Rest poses at either end and repeats of the last shot are dropped unless a cue marks
            // them. With more than two moments at least one lies between the ends, so a strip
            // never comes out empty.
            const bool atRest = moments.size() > 2 && (frame == 0 || frame == move.length) && !move.loop &&
                                looksAlike(pose, {}, figure.rig);
            if (cues.empty() && (atRest || (!strip.shots.empty() && strip.shots.back().pose == pose))) continue;
            strip.shots.push_back(measured(pose, std::to_string(int(frame)) + cues));
            strip.shots.back().isCued = !cues.empty();
        }
    }

    Image draw() {
        // An extent starts out 40 wide, so a width of 40 means that no picture reaches further.
        // The zoom is still 1 while widths are compared here.
        Shot rest = measured({}, "");
        // An effect shows nothing at rest: its widest moment sets the size.
        if (rest.right - rest.left <= 40) {
            for (const Strip& strip : strips)
                for (const Shot& shot : strip.shots)
                    if (widthOf(shot) > widthOf(rest)) rest = shot;
        }
        restTop = rest.top;
        zoom = figureHeight / std::max(-rest.top, (rest.right - rest.left) * 0.7);
        // Below 266 pixels in height there is space to spare, so the zoom doubles. Every position
        // depends on it, hence the second layOut, which starts afresh.
        if (layOut() < sheetWidth / 6) zoom *= 2;
        Image image(sheetWidth, int(layOut()));
        const Surface surface = surfaceOf(image);
        cairo = cairo_create(surface.get());
        cairo_set_source_rgb(cairo, 0.67, 0.72, 0.81);
        cairo_paint(cairo);
        for (const Strip& strip : strips) draw(strip);
        cairo_destroy(cairo);
        return image;
    }

 private:
    // Measuring and painting both go through here, so they agree on what is visible: transparent
    // or nearly flat pictures are skipped. The order of the pieces decides which covers which.
    void forEachPicture(const Pose& pose, auto use) const {
        for (const Figure::Piece& piece : figure.pieces) {
            const Place place = figure.rig.placeOf(piece.bone, pose);
            const Figure::Picture* picture = piece.shown(pose.contains(piece.bone) ? pose.at(piece.bone) : Turn());
            if (picture && place.alpha > 0 && std::abs(place.scaleX * place.scaleY) > 0.02) use(piece, *picture, place);
        }
    }

    Shot measured(const Pose& pose, const std::string& caption) const {
        Shot shot{pose, caption, -20, 20, -20};
        forEachPicture(pose, [&](const Figure::Piece&, const Figure::Picture& picture, const Place& place) {
            const Box& box = picture.box;
            // The middles of the edges fit a tilted picture more tightly than its corners: a
            // square of 100 turned by 45 degrees reaches 35 from its centre, not 71.
            for (const auto& [u, v] : {std::pair{0.0, 0.5}, {1.0, 0.5}, {0.5, 0.0}, {0.5, 1.0}}) {
                const Place edge = place.moved(box.x + u * box.width, box.y + v * box.height);
                shot.left = std::min(shot.left, edge.x);
                shot.right = std::max(shot.right, edge.x);
                shot.top = std::min(shot.top, edge.y);
            }
        });
        return shot;
    }

    double widthOf(const Shot& shot) const { return (shot.right - shot.left) * zoom + gap; }

    // Strips follow each other like words. Returns the height of all.
    double layOut() {
        double x = gap;
        double top = 0;
        double height = 0;
        size_t first = 0;
        // The ground is known only when the line is full, as its tallest shot sets it for all
        // strips there. With height 90 the next line begins 90 + 28 + 6 = 124 pixels lower.
        const auto endLine = [&](size_t end) {
            for (; first < end; ++first) {
                strips[first].top = top;
                strips[first].ground = top + captionHeight + height;
            }
            top += height + 2 * captionHeight + gap;
            x = gap;
            height = 0;
        };
        for (size_t i = 0; i < strips.size(); ++i) {
            double width = 3 * gap;
            for (const Shot& shot : strips[i].shots) width += widthOf(shot);
            // A strip wider than the sheet gets a line to itself; without i > first an empty line
            // would come before it.
            if (x + width > sheetWidth && i > first) endLine(i);
            strips[i].x = x;
            x += width;
            // Counts at most 1.7 times the height at rest, so that one high jump does not push the
            // lines apart; it may reach into the line above.
            for (const Shot& shot : strips[i].shots)
                height = std::max(height, std::min(-shot.top * zoom, -1.7 * restTop * zoom));
        }
        endLine(strips.size());
        return top;
    }

    void write(const std::string& text, double x, double y, bool isTitle) {
        cairo_select_font_face(cairo, "sans", CAIRO_FONT_SLANT_NORMAL,
                               isTitle ? CAIRO_FONT_WEIGHT_BOLD : CAIRO_FONT_WEIGHT_NORMAL);
        cairo_set_font_size(cairo, isTitle ? 13 : 10);
        cairo_set_source_rgb(cairo, 0.1, 0.12, 0.23);
        cairo_move_to(cairo, x, y);
        cairo_show_text(cairo, text.c_str());
    }

    void draw(const Strip& strip) {
        double x = strip.x;
        for (const Shot& shot : strip.shots) {
            const double origin = x - shot.left * zoom;
            cairo_set_source_rgb(cairo, 0.45, 0.52, 0.68);
            cairo_rectangle(cairo, x, strip.ground, widthOf(shot), 2);
            cairo_rectangle(cairo, origin - 1, strip.ground, 2, 6);
            cairo_fill(cairo);
            forEachPicture(shot.pose, [&](const auto& piece, const auto& picture, const Place& place) {
                // Cairo applies these to the picture in reverse: it is scaled, turned, mirrored
                // and then moved, so the mirror also reverses the turn.
                cairo_save(cairo);
                cairo_translate(cairo, origin + place.x * zoom, strip.ground + place.y * zoom);
                cairo_scale(cairo, place.flipped ? -1 : 1, 1);
                cairo_rotate(cairo, place.angle * std::numbers::pi / 180);
                cairo_scale(cairo, place.scaleX * zoom, place.scaleY * zoom);
                paint(picture, piece.light, place.alpha);
                cairo_restore(cairo);
            });
            if (shot.isCued && figure.rig.find(muzzleBone)) {
                const Place muzzle = figure.rig.placeOf(muzzleBone, shot.pose);
                write("× " + std::to_string(int(-muzzle.y)), origin + muzzle.x * zoom - 4,
                      strip.ground + muzzle.y * zoom + 4, true);
            }
            write(shot.caption, x, strip.ground + captionHeight, false);
            x += widthOf(shot);
        }
        write(strip.title, strip.x, strip.top + captionHeight, true);
    }

    void paint(const Figure::Picture& picture, bool light, double alpha) {
        // Rendered once, at twice the zoom, and then reused. The surface works on the pixels kept
        // in images, whose map entries do not move when others are added.
        if (!surfaces.contains(picture.name))
            surfaces.emplace(picture.name, surfaceOf(images[picture.name] = render(picture.cutting, zoom * 2)));
        cairo_surface_t* const surface = surfaces.at(picture.name).get();
        cairo_translate(cairo, picture.box.x, picture.box.y);
        cairo_scale(cairo, picture.box.width / cairo_image_surface_get_width(surface),
                    picture.box.height / cairo_image_surface_get_height(surface));
        cairo_set_source_surface(cairo, surface, 0, 0);
        cairo_set_operator(cairo, light ? CAIRO_OPERATOR_ADD : CAIRO_OPERATOR_OVER);
        cairo_paint_with_alpha(cairo, alpha);
    }

    const Figure& figure;
    std::vector<Strip> strips;
    std::map<std::string, Image> images;
    // Declared after images, so that the surfaces are destroyed before the pixels they use.
    std::map<std::string, Surface> surfaces;
    cairo_t* cairo = nullptr;
    double zoom = 1;
    double restTop = 0;
};

// The same poses, be they played faster or with other cues.
bool looksAlike(const Move& a, const Move& b, const Rig& rig) {
    // Unequal numbers of moments make them differ; the times themselves are not compared.
    return std::ranges::equal(a.moments, b.moments,
                              [&](double first, double second) { return looksAlike(a.at(first), b.at(second), rig); });
}

}  // namespace

void writeStrips(const Figure& figure, const Moves& moves, const std::vector<std::string>& names,
                 const std::filesystem::path& file) {
    Sheet sheet(figure);
    std::vector<const Move*> shown;
    for (const std::string& name : names) {
        // A part=file.png entry does not count as an animation, so with nothing else given all
        // animations are still considered below.
        if (const size_t equals = name.find('='); equals != std::string::npos) {
            sheet.replace(name.substr(0, equals), name.substr(equals + 1));
            continue;
        }
        if (!moves.contains(name)) throw std::runtime_error("there is no animation " + name);
        sheet.add(name, *shown.emplace_back(&moves.at(name)));
    }
    if (shown.empty()) {
        for (const auto& [name, move] : moves) {
            // Only here are lookalikes left out, and the first one met stays; animations asked for
            // by name are shown regardless.
            if (std::ranges::any_of(shown, [&](const Move* other) { return looksAlike(move, *other, figure.rig); }))
                continue;
            sheet.add(name, *shown.emplace_back(&move));
        }
    }
    writePng(file, sheet.draw(), 1);
}
