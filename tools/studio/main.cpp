// Makes the game's pictures, figures, fonts and sounds from the texts and drawings in content/.
// studio show content/spine/mara.svg mara.png draws a figure's animations on one picture.
#include <fcntl.h>
#include <sys/file.h>

#include <iostream>

#include "figure.h"
#include "font.h"
#include "pictures.h"
#include "sound.h"

namespace {

// FIGURE.svg#fire is one kind of a figure.
void show(const std::string& which, const std::filesystem::path& picture, const std::vector<std::string>& names) {
    const size_t mark = which.find('#');
    const std::filesystem::path svg = which.substr(0, mark);
    const std::string kind = mark == std::string::npos ? kindsOf(svg).front() : which.substr(mark + 1);
    Figure figure(svg, kind);
    const Moves moves = readMoves(movesFileOf(svg), figure.rig, kind);
    writeStrips(figure, moves, names, std::filesystem::absolute(picture));
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc >= 4 && std::string(argv[1]) == "show") {
            show(argv[2], argv[3], {argv + 4, argv + argc});
            return 0;
        }
        if (argc != 3) {
            std::cerr << "usage: studio CONTENT TARGET\n       studio show FIGURE.svg PICTURE.png [ANIMATION … "
                         "PART=PICTURE.png]\n";
            return 2;
        }
        Workshop workshop(argv[1], argv[2]);
        std::filesystem::create_directories(workshop.target);
        // Both build trees share the target.
        flock(open((workshop.target / ".lock").c_str(), O_CREAT | O_RDWR, 0644), LOCK_EX);
        Pictures pictures(workshop.source);
        pictures.addTo(workshop);
        addFigures(workshop);
        addFonts(workshop, pictures);
        addSounds(workshop);
        return workshop.run() ? 1 : 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
