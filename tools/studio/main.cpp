// Makes the game's pictures, figures, fonts and sounds from the texts and drawings in content/.
#include "pictures.h"

#include <fcntl.h>
#include <iostream>
#include <sys/file.h>

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "usage: studio CONTENT TARGET\n";
        return 2;
    }
    try {
        Workshop workshop(argv[1], argv[2]);
        std::filesystem::create_directories(workshop.target);
        // Both build trees share the target.
        flock(open((workshop.target / ".lock").c_str(), O_CREAT | O_RDWR, 0644), LOCK_EX);
        Pictures pictures(workshop.source);
        pictures.addTo(workshop);
        return workshop.run() ? 1 : 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
