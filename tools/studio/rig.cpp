/*
 * Finds where the parts of a figure are and turns the wishes of a pose into plain turns. A place
 * is worked out from the root down through the parents, and solve uses such places to set absolute
 * angles and to bend limbs towards goals. Each step writes into the same pose and reads what the
 * steps before it left there, so their order matters.
 */
#include "rig.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace {

constexpr double degree = std::numbers::pi / 180;

double directionOf(double x, double y) { return std::atan2(y, x) / degree; }

}  // namespace

// A flip mirrors x alone. At angle 90 a move of 10,0 ends 10 lower.
Place Place::moved(double alongX, double alongY) const {
    const double cosine = std::cos(angle * degree);
    const double sine = std::sin(angle * degree);
    Place place = *this;
    place.x += (cosine * alongX * scaleX - sine * alongY * scaleY) * (flipped ? -1 : 1);
    place.y += sine * alongX * scaleX + cosine * alongY * scaleY;
    return place;
}

const Joint* Rig::find(const std::string& name) const {
    const auto found = std::ranges::find(joints, name, &Joint::name);
    return found == joints.end() ? nullptr : &*found;
}

// Alpha replaces the drawn value, unlike the other fields, which add to it or multiply it; so rest
// has to carry it.
Turn Rig::restOf(const std::string& name) const {
    Turn rest;
    if (const Joint* joint = find(name)) rest.alpha = joint->alpha;
    return rest;
}

Place Rig::placeOf(const std::string& name, const Pose& pose) const {
    const Joint* joint = find(name);
    // Ends the climb: a root's parent is no joint and gives the origin.
    if (!joint) return {};
    const auto posed = pose.find(name);
    const Turn turn = posed == pose.end() ? restOf(name) : posed->second;
    Place place = placeOf(joint->parent, pose).moved(joint->x + turn.x, joint->y + turn.y);
    place.angle += joint->angle + turn.angle;
    place.scaleX *= joint->scaleX * turn.scaleX;
    place.scaleY *= joint->scaleY * turn.scaleY;
    place.alpha *= turn.alpha;
    place.flipped ^= turn.flipped;
    return place;
}

Pose Rig::solve(const Wishes& wishes) const {
    Pose pose;
    for (const auto& [part, wish] : wishes) pose[part] = wish.turn;
    // A hand may hold on to what the other one carries, so the free goals come first.
    for (const bool onPart : {false, true}) {
        aim(wishes, pose);
        for (const auto& [part, wish] : wishes) {
            if (wish.goal && wish.goal->part.empty() != onPart) reach(*find(part), *wish.goal, pose);
        }
    }
    // Reaching turns the parts above, so absolute angles have to be set once more.
    aim(wishes, pose);
    return pose;
}

void Rig::aim(const Wishes& wishes, Pose& pose) const {
    // Parents come first, so the angle above is final when a child is aimed.
    for (const Joint& joint : joints) {
        const auto wish = wishes.find(joint.name);
        if (wish != wishes.end() && wish->second.absolute) point(joint, wish->second.turn.angle, pose);
    }
}

void Rig::point(const Joint& joint, double angle, Pose& pose) const {
    const double above = placeOf(joint.parent, pose).angle;
    // To point at 90 under a parent at 30, a part drawn at 10 turns by 50.
    pose.try_emplace(joint.name, restOf(joint.name)).first->second.angle = angle - above - joint.angle;
}

// The limb bends to the side to which it is bent in the drawing.
void Rig::reach(const Joint& end, const Wish::Goal& goal, Pose& pose) const {
    const Joint* lower = find(end.parent);
    const Joint* upper = lower ? find(lower->parent) : nullptr;
    if (!upper) throw std::runtime_error(end.name + " has no two parts above it to reach with");

    Place target = goal.part.empty() ? placeOf(end.name, {}) : placeOf(goal.part, pose);
    if (goal.part.empty()) target.angle = 0;
    target = target.moved(goal.x, goal.y);

    const Place start = placeOf(upper->name, pose);
    const double first = std::hypot(lower->x, lower->y) * start.scaleX;
    const double second = std::hypot(end.x, end.y) * start.scaleX;
    // Keeps corner from dividing by zero when the target lies on the start.
    const double way = std::max(0.01, std::hypot(target.x - start.x, target.y - start.y));
    const auto corner = [](double a, double b, double opposite) {
        // Law of cosines: sides 3 and 4 opposite 5 give 90. The clamp makes a limb whose target is
        // too far away stretch straight towards it.
        return std::acos(std::clamp((a * a + b * b - opposite * opposite) / (2 * a * b), -1.0, 1.0)) / degree;
    };
    const double upperAxis = directionOf(lower->x, lower->y);
    const double lowerAxis = directionOf(end.x, end.y);
    const double side = std::remainder(lower->angle + lowerAxis - upperAxis, 360) < 0 ? -1 : 1;
    const double line = directionOf(target.x - start.x, target.y - start.y);

    // The upper part goes first, because point measures the lower one against it.
    point(*upper, line - side * corner(first, way, second) - upperAxis, pose);
    pose[upper->name].angle = std::remainder(pose[upper->name].angle, 360);
    point(*lower, line + side * corner(second, way, first) - lowerAxis, pose);
    pose[lower->name].angle = std::remainder(pose[lower->name].angle, 360);
}
