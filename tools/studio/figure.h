#pragma once

#include "drawing.h"
#include "moves.h"
#include "workshop.h"

// A figure is a drawing whose groups hang in each other by their joints: a group with an id
// is a bone, the shapes right inside it are what the bone carries. content/spine/NAME.svg and
// NAME.moves become NAME.json, NAME.atlas and NAME.png.
class Figure {
 public:
    Figure(const std::filesystem::path& svg, const std::filesystem::path& moves);

    // One place of the drawing order: the shapes between two joints.
    struct Piece {
        std::string name;
        std::string bone;
        Cutting cutting;
        Box box;  // around the joint
    };
    struct Joint {
        std::string name;
        std::string parent;
        double x = 0;
        double y = 0;
        double angle = 0;
        double scaleX = 1;
        double scaleY = 1;
    };

    void write(const std::filesystem::path& target, const std::string& name) const;

    // Some moments of each animation in a row; without names all different ones.
    Image contactSheet(const std::vector<std::string>& names) const;

 private:
    void collect(const tinyxml2::XMLElement& group, const std::string& parent, const std::string& look);
    bool hasJoint(const std::string& name) const;
    std::vector<std::pair<int, Turn>> fadesOf(std::string bone, const Move& move) const;
    std::string skeletonText() const;
    Cutting posed(const Move& move, double frame) const;

    Drawing drawing;
    std::vector<Joint> joints;
    std::vector<Piece> pieces;
    Moves motion;
};

void addFigures(Workshop& workshop);
