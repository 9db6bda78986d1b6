/*
 * Collects the drawings of a content folder in a map by name, makes further pictures from them by
 * recipe, and hands a workshop the PNG files, the sheets and the list of sheets. The drawings are
 * read before the recipes, because a recipe is put together at once from what the map holds by
 * then. The work given to the workshop refers to the cuttings in the map and to the object itself,
 * so the Pictures must outlive that work and stay unchanged meanwhile.
 */
#include "pictures.h"

#include <algorithm>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

constexpr int sheetLimit = 700;  // pixels; larger pictures have a sheet of their own
constexpr int gap = 4;

bool isInterface(const std::string& name) { return name.rfind("ui/", 0) == 0 || name.rfind("kit/", 0) == 0; }

// The interface is drawn twice as large as its 960x540 units, everything else one to one.
int densityOf(const std::string& name, const Cutting& cutting) {
    // A density from the recipe wins; 0 means that none was given.
    return cutting.density ? cutting.density : isInterface(name) ? 2 : 1;
}

struct Frame {
    std::string name;
    Spot spot;
    int width = 0;
    int height = 0;
};

// Places and sizes are in points of the interface.
void writeSheet(const fs::path& plist, const std::vector<Frame>& frames) {
    // Halves pixels into points: a frame at 8,4 that is 100 wide is written with 4 2 and a width
    // of 50.
    constexpr double density = 2;
    std::ofstream out(plist);
    out << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">\n<dict>\n<key>frames</key>\n<dict>\n";
    for (const Frame& frame : frames) {
        const double width = frame.width / density, height = frame.height / density;
        out << "<key>" << frame.name << ".png</key><dict><key>rect</key><string>" << frame.spot.x / density << " "
            << frame.spot.y / density << " " << width << " " << height << "</string><key>size</key><string>" << width
            << " " << height << "</string></dict>\n";
    }
    out << "</dict>\n</dict>\n</plist>\n";
}

}  // namespace

Pictures::Pictures(const fs::path& content) {
    for (const std::string& name : filesBelow(content, ".svg")) {
        const Drawing drawing(content / (name + ".svg"));
        if (name.rfind("spine/", 0) == 0) {
            pictures["figure/" + name.substr(6)] = drawing.whole();
            if (const auto face = drawing.face()) pictures["faces/" + name.substr(6)] = *face;
        } else {
            for (auto& [id, cutting] : drawing.pictures()) pictures[name + "/" + id] = cutting;
        }
    }
    // A recipe can use every drawing, but the result of another recipe only if that one was read
    // before it.
    for (const std::string& name : filesBelow(content, ".names")) readNames(content / (name + ".names"));
}

void Pictures::readNames(const fs::path& file) {
    for (const std::string& line : readLines(file)) {
        try {
            // The first name that fails ends its line, with the names before it kept; the next
            // line is read all the same.
            for (const std::string& each : expand(line)) name(each);
        } catch (const std::exception& error) {
            std::cerr << file.string() << ": " << line << ": " << error.what() << "\n";
        }
    }
}

void Pictures::name(const std::string& line) {
    const size_t equals = line.find(" = ");
    if (equals == std::string::npos) throw std::runtime_error("expected NAME = DRAWING");
    std::string name = line.substr(0, equals);
    // The words aren't checked here. addSheet looks them up with at(), so they must be names as
    // the map has them, without ".png"; an unknown one throws there.
    if (name.rfind("sheet ", 0) == 0) {
        chosenSheets[name.substr(6)] = splitWords(line.substr(equals + 3));
        return;
    }
    if (name.size() > 4 && name.ends_with(".png")) name.resize(name.size() - 4);
    // A name that the map already has gets the new picture.
    pictures[name] = compose(line.substr(equals + 3));
}

// DRAWING[*scale][@x,y] [#colour>#colour …] { + DRAWING … }: the first gives the size, the others lie centred on it.
Cutting Pictures::compose(const std::string& recipe) const {
    Cutting result;
    Cutting layer;
    double scale = 1, x = 0, y = 0;
    bool first = true;
    auto lay = [&] {
        if (first) {
            result.width = layer.width * scale;
            result.height = layer.height * scale;
        }
        // Centres the scaled layer, then moves it: a layer 40 wide at scale 0.5 on a picture 100
        // wide starts at (100 - 20) / 2 = 40, plus x.
        std::ostringstream place;
        place << "<g transform=\"translate(" << (result.width - layer.width * scale) / 2 + x << " "
              << (result.height - layer.height * scale) / 2 + y << ") scale(" << scale << ")\">";
        // Layers from the same drawing bring the same defs, which must not stand in the result
        // twice.
        if (result.defs.find(layer.defs) == std::string::npos) result.defs += layer.defs;
        result.body += place.str() + layer.body + "</g>";
        first = false;
    };
    for (const std::string& word : splitWords(recipe)) {
        if (word == "+") {
            lay();
        } else if (word.rfind("density=", 0) == 0) {
            result.density = std::stoi(word.substr(8));
        } else if (const size_t arrow = word.find('>'); word[0] == '#' && arrow != std::string::npos) {
            // Works on the layer as it is by now, so the colour has to follow its drawing, and a
            // later change also catches what an earlier one produced. Colours in the defs stay.
            const std::string from = word.substr(0, arrow), to = word.substr(arrow + 1);
            layer.body = replaced(replaced(layer.body, from, to), shadeOf(from), shadeOf(to));
        } else {
            // For "figure/mara*2@0,30" the name ends at the star, the scale is 2, x is 0 and y is
            // 30; stod stops at the first character that is no number. Without "@" the search for
            // the comma starts at npos and finds nothing, so y is 0.
            const size_t star = word.find('*'), at = word.find('@'), comma = word.find(',', at);
            scale = star == std::string::npos ? 1 : std::stod(word.substr(star + 1));
            x = at == std::string::npos ? 0 : std::stod(word.substr(at + 1));
            y = comma == std::string::npos ? 0 : std::stod(word.substr(comma + 1));
            const std::string name = word.substr(0, std::min(star, at));
            const auto found = pictures.find(name);
            if (found == pictures.end()) throw std::runtime_error("no drawing " + name);
            layer = found->second;
        }
    }
    // No "+" follows the last layer, so it is laid here.
    lay();
    return result;
}

void Pictures::addTo(Workshop& workshop) const {
    std::map<std::string, std::vector<std::string>> sheets;
    for (const auto& [name, cutting] : pictures) {
        const fs::path file = workshop.target / (name + ".png");
        const int density = densityOf(name, cutting);
        // The density goes into the ingredients because the SVG text alone doesn't tell it, though
        // the file depends on it.
        workshop.add(name + ".png", cutting.svg() + std::to_string(density),
                     [file, &cutting, density] { writePng(file, render(cutting, 1), density); });
        if (!isInterface(name)) continue;
        const bool large = std::max(cutting.width, cutting.height) > sheetLimit;
        const fs::path folder = fs::path(name).parent_path();
        // ui/fight/blue-1 goes to the sheet ui/fight/fight, while a large picture is a sheet under
        // its own name.
        sheets[large ? name : (folder / folder.filename()).string()].push_back(name);
    }
    std::string list;
    for (const auto& [sheet, names] : sheets) {
        addSheet(workshop, sheet, names);
        list += (list.empty() ? "" : ",\n") + ("{\"fileName\": \"" + sheet + ".plist\", \"static\": ") +
                (sheet == "kit/kit" || sheet == "ui/common/common" ? "true}" : "false}");
    }
    // Chosen sheets are made like the others, but don't appear in the list.
    for (const auto& [sheet, names] : chosenSheets) addSheet(workshop, sheet, names);
    const std::string listName = "template/tpl_allplistfiles.json";
    workshop.add(listName, list, [list, file = workshop.target / listName] {
        std::ofstream(file) << "[\n" << list << "\n]\n";
    });
}

void Pictures::addSheet(Workshop& workshop, const std::string& sheet, const std::vector<std::string>& names) const {
    const fs::path plist = workshop.target / (sheet + ".plist");
    std::string ingredients;
    for (const std::string& name : names) ingredients += name + pictures.at(name).svg();
    // Holds for a large picture, whose PNG addTo has already ordered under this very name. Just
    // the plist is missing, with one frame at 0,0.
    if (names.front() == sheet) {  // the picture's own file is the sheet's page
        const Cutting& only = pictures.at(sheet);
        workshop.add(sheet + ".plist", ingredients, [plist, sheet, width = int(only.width), height = int(only.height)] {
            writeSheet(plist, {{sheet, {}, width, height}});
        });
        return;
    }
    // Copies the names, since the lists in addTo are gone when it returns.
    workshop.add(sheet + ".plist", ingredients, [this, plist, names] {
        std::vector<Image> images;
        for (const std::string& name : names) images.push_back(render(pictures.at(name), 1));
        const Page page = packPage(images, gap);
        std::vector<Frame> frames;
        // Names, images and spots share one order, so the index ties them together.
        for (size_t i = 0; i < names.size(); ++i) {
            frames.push_back({names[i], page.spots[i], images[i].width, images[i].height});
        }
        // The page lies beside its plist under the same name, and its density has to match the one
        // in writeSheet.
        writePng(fs::path(plist).replace_extension(".png"), page.image, 2);
        writeSheet(plist, frames);
    });
}
