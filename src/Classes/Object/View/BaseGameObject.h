#pragma once

#include "engine/engine.h"
#include "world/types.h"

using namespace engine;

struct CollisionBoxSize {
    float width = 0;
    float depth = 0;
    float height = 0;

    // The simulation keeps a box as (width, height, depth).
    static CollisionBoxSize of(const qd::GamePosition& size) { return {size.x, size.z, size.y}; }
};

// A view's place in game space: where it stands, which way it faces, and the box by which it hits and is hit.
class BaseGameObject {
 public:
    virtual ~BaseGameObject() = default;

    // On the screen, with the height above the ground as the third value.
    virtual qd::GamePosition getGameBoxWorldPosition();
    virtual qd::GameOrientation getOriginalOrientation() const { return originalOrientation; }
    virtual void setOriginalOrientation(qd::GameOrientation facing) { originalOrientation = facing; }
    virtual qd::GameOrientation getOrientation() const { return orientation; }
    virtual void setOrientation(qd::GameOrientation facing) { orientation = facing; }
    virtual float getFloatHeight() const { return floatHeight; }
    virtual void setFloatHeight(float height) { floatHeight = height; }
    virtual CollisionBoxSize getGameBoxSize() const { return gameBoxSize; }
    virtual void setGameBoxSize(const CollisionBoxSize& size) { gameBoxSize = size; }
    virtual bool getCollisionState() const { return collisionState; }
    virtual void setCollisionState(bool on) { collisionState = on; }
    virtual float getMass() const { return mass; }
    virtual void setMass(float value) { mass = value; }
    virtual CollisionBoxSize getBlockSize() const { return blockSize; }
    virtual void setBlockSize(const CollisionBoxSize& size) { blockSize = size; }
    virtual qd::GamePosition getGamePosition3D() const { return gamePosition3D; }
    virtual void setGamePosition3D(const qd::GamePosition&);

    // From the node's origin; of a turned view the other corner, so that mirroring maps the box onto itself.
    Vec2 getGameBoxPosition() const;
    void setGameBoxPosition(Vec2 offset) { gameBoxPosition = offset; }
    qd::GamePosition getGameBoxGamePosition();
    qd::GamePosition getPreviousGameBoxGamePosition() const;
    // Over x and height. Swept: with the way it came since the last step.
    Rect getGameCollisionRect(bool swept);
    bool intersectsObject(BaseGameObject* other);
    bool checkDistance(const BaseGameObject* other, float distance) const;  // on the ground

    qd::GamePosition previousGameBoxPosition;  // the view keeps it: getGameBoxWorldPosition() before its last step

    // --- Kept for other callers ---
    Rect getCollisionRect();  // on the screen
    void setAngle(float a, float b) { angle = {a, b}; }

 protected:
    // What getGameBoxWorldPosition() is for a view that is this node.
    qd::GamePosition boxWorldPositionOn(const Node&) const;

    float floatHeight = 0;
    CollisionBoxSize gameBoxSize;
    bool collisionState = true;
    float mass = 0;
    CollisionBoxSize blockSize;
    qd::GamePosition gamePosition3D;
    Vec2 gameBoxPosition;
    Vec2 angle;
    qd::GameOrientation orientation = -1;
    qd::GameOrientation originalOrientation = -1;  // as it was drawn
};
