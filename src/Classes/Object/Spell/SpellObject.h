// The bases of all that a spell or a shot puts on the field for a while.
#pragma once

#include "Classes/Object/Spell/Cast.h"
#include "Classes/Object/Spell/field.h"
#include "Classes/Object/View/control_objects.h"

// Ends once, by destroy() or with the battle, and leaves nothing behind: no companion, no listener, no step.
template <class View>
class Fleeting : public View {
 public:
    using View::View;
    ~Fleeting() override {
        removeCompanions();
        cast.dropStep();
    }

    // May come before it has a parent: then it leaves on the stage (onEnter).
    virtual void destroy() {
        const Ref<Node> kept = this;
        if (!finish()) return;
        this->setVisible(false);
        this->unscheduleUpdate();
        this->removeFromParent();
    }
    bool isOver() const { return over; }
    void after(float seconds, Fn<> act) { this->runAction(sequence(delay(std::max(seconds, 0.f)), call(act))); }
    void endAfter(float seconds) {
        after(seconds, [this] { destroy(); });
    }
    // A shadow, a trail or a warning, wherever it stands: it goes when this does.
    template <class Companion>
    Companion* takeAlong(Companion* companion) {
        companions.emplace_back(companion);
        return companion;
    }

    void update(float dt) override {
        const Ref<Node> kept = this;
        age += dt;
        View::update(dt);
        if (!over) advance(dt);
    }
    // Its layer comes back with another map: what has ended on the way out doesn't.
    void onEnter() override {
        View::onEnter();
        if (over) this->runAction(removeSelf());
    }
    void onExit() override {
        View::onExit();
        finish();
    }

 protected:
    virtual void advance(float dt) {}  // each frame
    virtual void tidy() {}             // gives back what it holds of others

    Cast cast;
    float age = 0;  // seconds, without pauses
    Listeners listeners;

 private:
    bool finish() {
        if (std::exchange(over, true)) return false;
        listeners.clear();
        tidy();
        removeCompanions();
        return true;
    }
    void removeCompanions() {
        for (const Weak<Node>& companion : std::exchange(companions, {}))
            if (companion) companion->removeFromParent();
    }

    std::vector<Weak<Node>> companions;
    bool over = false;
};

// One that directs others and shows nothing itself.
class SpellNode : public Fleeting<ControlNode> {
 public:
    explicit SpellNode(Cast given) { cast = std::move(given); }
};

// A skeleton, drawn facing left. By itself it is a piece of scenery that pauses with the battle.
class SpellObject : public Fleeting<ControlAnimationObject> {
 public:
    static SpellObject* create(int skeletonId, qd::GameSpell* spell = nullptr) {
        return make<SpellObject>(skeletonId, spell);
    }
    explicit SpellObject(int skeletonId, Cast = {});  // an unknown skeleton shows nothing

    // Nearer things are drawn in front.
    virtual void setGamePosition(const qd::GamePosition&);
    void setOrientation(qd::GameOrientation) override;
    qd::GamePosition getGameBoxWorldPosition() override { return boxWorldPositionOn(*this); }
    void scaleForDepth();  // as large as a fighter standing there
    // How far it hurts. A skeleton's bone "area", drawn with a radius of 200, is fitted to that.
    void setReach(float radius) { reach = {radius, radius}; }
    void setReach(const Rect& ground) { reach = {ground.width / 2, ground.height / 2}; }
    Vec2 getReach() const { return reach; }
    // A mark on the ground that fills, by its animation, in a second: it takes that long instead, and is gone.
    void fillFor(float seconds) {
        timeScale = 1 / std::max(seconds, 0.1f);
        endAfter(seconds);
    }
    int getSkeletonId() const { return skeletonId; }

    // False, with one log line, when the skeleton has no such animation.
    bool start(const std::string& animation, bool loop = false);
    void startOrEnd(const std::string& animation, bool loop = false);

    void onAnimationEvent(int track, const SkeletonEvent&) override;
    void onAnimationComplete(int track, int loopCount) override;
    void draw(Batch&) override;

    // At the cue "onAttack", unless a handler is installed for it.
    virtual void onAttack() {}
    Fn<const std::string& /*animation*/> whenFinished;  // for one without a class of its own

 protected:
    void reportMissing(const std::string& animation, int trackKind) override;
    virtual void onFinished(const std::string& animation, int loopCount) {}
    void addTo(Node* layer);
    // Beside it in a layer; it follows each setGamePosition.
    void addShadow(Node* layer);
    void addShadowChild();
    Streak* addStreak(Node* layer, float fade, float minSegment, float width, const std::string& picture, int behind);
    void pointAlong(float degreesOnTheGround);
    bool hasPlayed();

    const int skeletonId;
    Weak<Node> shadow;

 private:
    void fit(Bone& area);

    Vec2 reach;
    bool played = false;
};

// One that is gone when its animation is over; also when its creator never gets one started.
class OneShotObject : public SpellObject {
 public:
    using SpellObject::SpellObject;

 protected:
    void onFinished(const std::string&, int) override { destroy(); }
    void advance(float) override;
};

// A piece of the cast that loops an animation under a parent.
SpellObject* addLoopingPiece(const Cast&, Node* parent, int skeletonId, const std::string& animation, Vec2 at = {});
