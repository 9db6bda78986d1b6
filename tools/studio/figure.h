#pragma once

#include "drawing.h"
#include "moves.h"
#include "workshop.h"

// A figure is a drawing whose groups hang in each other by their joints: a group with an id
// is a bone, the shapes right inside it are what the bone carries. content/spine/NAME.svg and
// NAME.moves become NAME.json, NAME.atlas and NAME.png. A bone's group may say
//     opacity="0"            unseen until a pose gives it ~1
//     data-light=""          it and all that hangs on it add their colour to what lies behind
//     data-box="x y w h"     the size of its picture, for a slot that the game fills with others
// and hold groups with data-picture="open": what it shows in place of its shapes when a pose says :open.
// A drawing with data-kinds becomes NAME-KIND.json and so on, for each; in its moves too a $ stands for the kind.
struct Figure {
    explicit Figure(const std::filesystem::path& svg, const std::string& kind = "");

    struct Picture {
        std::string name;
        Cutting cutting;
        Box box;  // around the joint
    };
    // One place of the drawing order: the shapes between two joints.
    struct Piece {
        std::string name;
        std::string bone;
        bool light = false;
        std::map<std::string, Picture> pictures;  // by what a pose calls them; "": the usual one

        const Picture* shown(const Turn& turn) const;  // or null
    };

    Rig rig;
    std::vector<Piece> pieces;
    double density = 0;     // pixels a unit: data-pixels of the drawing
    bool mirrored = false;  // data-mirrored: drawn facing right, it faces left in the game, as fighters must

    void writeAtlas(const std::filesystem::path& file) const;

 private:
    void collect(const Drawing& drawing, const tinyxml2::XMLElement& group, const std::string& parent,
                 const std::string& look, bool light);
};

// NAME.moves; a figure that is all borrowed and has none moves like its lender.
std::filesystem::path movesFileOf(const std::filesystem::path& svg);

// The figure as the game reads it.
std::string skeletonText(const Figure& figure, const Moves& moves);

// Each animation as a strip of its poses, with its cues; without names all that differ.
// A name like gun=FILE.png shows that picture on the part.
void writeStrips(const Figure& figure, const Moves& moves, const std::vector<std::string>& names,
                 const std::filesystem::path& file);

void addFigures(Workshop& workshop);
