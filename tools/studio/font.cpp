/*
 * Turns .font texts and drawn letters into a page picture and a text that says where each letter
 * lies on it. addFonts reads each recipe at once, picks and recolours its letters and gives the
 * workshop a job that holds its own copies of them. The job, writeFont, renders, packs and writes.
 * The map of letters ties these steps together: images and their spots follow its sorted order, so
 * it must stay the same from rendering to the last char line.
 */
#include "font.h"

#include <cmath>
#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

constexpr int gap = 4;

struct Recipe {
    std::string folder;
    double scale = 1;
    double closer = 0;
    std::vector<std::string> colours;
};

Recipe readRecipe(const fs::path& file) {
    Recipe recipe;
    for (const std::string& line : readLines(file)) {
        const std::vector<std::string> words = splitWords(line);
        if (words[0] == "letters") {
            recipe.folder = words.at(1) + "/";
            for (size_t i = 2; i < words.size(); ++i) {
                if (words[i][0] == '#')
                    recipe.colours.push_back(words[i]);
                else
                    recipe.scale = std::stod(words[i]);
            }
        } else if (words[0] == "closer") {
            recipe.closer = std::stod(words.at(1));
        } else {
            throw std::runtime_error("unknown line: " + line);
        }
    }
    return recipe;
}

// A name is one of the words below or a single character that stands for itself: plus gives 43, 7
// gives 55. Longer names fail.
int codeOf(const std::string& name) {
    static const std::map<std::string, char> signs = {{"plus", '+'},  {"minus", '-'}, {"slash", '/'}, {"percent", '%'},
                                                      {"colon", ':'}, {"point", '.'}, {"comma", ','}};
    const auto sign = signs.find(name);
    if (sign != signs.end()) return sign->second;
    if (name.size() != 1) throw std::runtime_error("no letter is called " + name);
    return name[0];
}

void writeFont(const fs::path& file, const Recipe& recipe, const std::map<std::string, Cutting>& letters) {
    std::vector<Image> images;
    for (const auto& [name, letter] : letters) images.push_back(render(letter, recipe.scale));
    const Page page = packPage(images, gap);
    const std::string picture = file.stem().string() + ".png";
    writePng(file.parent_path() / picture, page.image, 1);

    std::ofstream out(file);
    out << "picture \"" << picture << "\"\n";
    // The first letter in map order sets the line height of the whole font.
    out << "line " << images.at(0).height << "\n";
    size_t at = 0;
    for (const auto& [name, letter] : letters) {
        const Image& image = images[at];
        // The advance carries the overlap, not the image width: a letter 60 units wide with closer
        // 12 and scale 1.5 moves on by (60 - 12) * 1.5 = 72 pixels.
        out << "char " << codeOf(name) << " " << page.spots[at].x << " " << page.spots[at].y << " " << image.width
            << " " << image.height << " 0 0 " << std::lround((letter.width - recipe.closer) * recipe.scale) << "\n";
        ++at;
    }
}

}  // namespace

void addFonts(Workshop& workshop, const Pictures& pictures) {
    for (const std::string& name : filesBelow(workshop.source, ".font")) {
        const fs::path source = workshop.source / (name + ".font");
        const Recipe recipe = readRecipe(source);
        std::map<std::string, Cutting> letters;
        std::string ingredients = readText(source);
        for (const auto& [picture, cutting] : pictures.all()) {
            // rfind from 0 tests the start alone. The folder ends in a slash, so digits/ doesn't
            // take digits2/7, and what follows it, as plus in digits/plus, becomes the name that
            // codeOf must know.
            if (picture.rfind(recipe.folder, 0) != 0) continue;
            Cutting& letter = letters[picture.substr(recipe.folder.size())] = cutting;
            for (const std::string& colour : recipe.colours) {
                const size_t arrow = colour.find('>');
                letter.body = replaced(letter.body, colour.substr(0, arrow), colour.substr(arrow + 1));
            }
            ingredients += letter.svg();
        }
        if (letters.empty()) throw std::runtime_error(source.string() + ": no drawings under " + recipe.folder);
        workshop.add(name + ".fnt", ingredients,
                     [file = workshop.target / (name + ".fnt"), recipe, letters] { writeFont(file, recipe, letters); });
    }
}
