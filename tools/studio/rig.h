#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

// A part of a figure as it is drawn: where it hangs in its parent, y downwards, degrees clockwise.
struct Joint {
    std::string name;
    std::string parent;
    double x = 0;
    double y = 0;
    double angle = 0;
    double scaleX = 1;
    double scaleY = 1;
    double alpha = 1;
};

// How far a part is from where the drawing has it: turned clockwise, moved, scaled; how solid it is, what it shows.
struct Turn {
    double angle = 0;
    double x = 0;
    double y = 0;
    double scaleX = 1;
    double scaleY = 1;
    double alpha = 1;
    std::string picture;  // "": the usual one
    bool flipped = false;

    bool operator==(const Turn&) const = default;
};

using Pose = std::map<std::string, Turn>;

// A part in the figure's space. As in the game, a scale is handed down along each part's own axes.
struct Place {
    double x = 0;
    double y = 0;
    double angle = 0;
    double scaleX = 1;
    double scaleY = 1;
    double alpha = 1;
    bool flipped = false;

    Place moved(double alongX, double alongY) const;
};

// What a pose asks of a part.
struct Wish {
    Turn turn;
    bool absolute = false;  // the angle is the figure's, whatever the parts above do

    // The two parts above bend until the joint is here.
    struct Goal {
        std::string part;  // "": from where the joint is drawn
        double x = 0;
        double y = 0;
    };
    std::optional<Goal> goal;
};

using Wishes = std::map<std::string, Wish>;

// The joints of a figure, each after its parent.
class Rig {
 public:
    std::vector<Joint> joints;
    std::map<std::string, std::vector<std::string>> pictures;  // what a part can show beside its usual picture

    const Joint* find(const std::string& name) const;
    Turn restOf(const std::string& name) const;
    Place placeOf(const std::string& name, const Pose& pose) const;
    Pose solve(const Wishes& wishes) const;

 private:
    void aim(const Wishes& wishes, Pose& pose) const;
    void reach(const Joint& end, const Wish::Goal& goal, Pose& pose) const;
    void point(const Joint& joint, double angle, Pose& pose) const;
};
