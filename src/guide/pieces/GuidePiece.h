#pragma once

#include <optional>
#include <vector>

#include "engine/engine.h"
#include "guide/GuideEvent.h"

// What a lesson puts before everything else on the screen, for one step: a layer that takes the touches it needs.
// The step's content parameters tune it, and its end removes it.
class GuidePiece : public engine::Layer {
 public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;
    using Value = engine::Value;
    static constexpr int inFront = 10000;

    explicit GuidePiece(GuideEvent* step);
    bool init() override;
    void onEnter() override;
    void onExit() override;

    virtual std::optional<Vec2> getWantedTap() const { return toWorld({getContentSize().width / 2, 100}); }
    virtual bool leadsOn() const { return true; }  // the player can see it, or will when he is back
    virtual bool speaks() const { return false; }  // the others wait until it has said its say
    virtual bool isFree() const { return false; }  // other touches go through
    static const std::vector<GuidePiece*>& onStage() { return shown; }
    static bool isLeadingByHand();                  // nothing but what it points at can be touched
    static std::optional<Vec2> findWantedTap();     // of the one in front that wants one
    static void dropPassedHints(const Node& page);  // the player has opened it, and they lead elsewhere
    static void remove(Node* piece);                // it may stand in one of its own functions

 protected:
    virtual bool isPassedHint(const Node&) const { return false; }
    virtual void noteTouch(Vec2) {}  // that begins there, whoever claims it
    virtual bool claims(Vec2) { return true; }
    virtual void onTap(const engine::Touch&) { complete(); }
    void setSwallowTouches(bool on) { fingers->setSwallowTouches(on); }

    const Value& param(const char* key) const;
    void complete() const;  // the step, and with it this piece
    void putOnStage();
    void addPlace(const engine::Rect& area);  // in the window, for the keys' ring: Enter taps there

    engine::Weak<GuideEvent> step;
    engine::Weak<Node> place;

 private:
    static inline std::vector<GuidePiece*> shown;
    engine::Ref<engine::TouchListener> fingers;
};

// Points at a widget and follows it. While something else covers that, or somebody speaks, the piece stands aside.
class PointingPiece : public GuidePiece {
 public:
    using GuidePiece::GuidePiece;
    void bindToNode(Node* goal);  // null: seekAlways() will find it
    // A screen may make its widgets anew; this finds the one that stands for the first, or null.
    void setFindAgain(std::function<Node*()> find) { findAgain = std::move(find); }
    // In a list each answer of the server may move it to another row.
    void seekAlways(std::function<Node*()> find) {
        findAgain = std::move(find);
        seeksAlways = true;
    }
    std::optional<Vec2> getWantedTap() const override;
    bool leadsOn() const override { return goal && goal->isOnStage() && !isUsed; }
    bool isFree() const override { return !param("free").isNull(); }
    void update(float dt) override;
    void onExit() override;

 protected:
    static constexpr int tapsBeforeOffer = 2;  // beside the target, until the player may skip the lesson

    virtual engine::Rect measure(const Node& widget) const;  // the target, in the window
    virtual void doLayout();
    virtual Vec2 besideWords() const;  // where the hand taps, from the target's middle towards its wrist
    void addHand();
    void addRemindAndMessage();

    bool isPassedHint(const Node& page) const override;
    void noteTouch(Vec2 point) override { isPassedBy = !isAside && !hits(point); }
    bool claims(Vec2 point) override;
    void onTap(const engine::Touch&) override;
    bool hits(Vec2 point) const;
    virtual void onTapInside() {}
    virtual bool countsStrayTaps() const { return true; }

    engine::Weak<Node> widget;  // the goal, or what leads there and takes its taps itself
    engine::Rect target;
    bool isAside = false;
    bool isLost = false;      // the widget has gone, or is out of sight
    bool isUsed = false;      // tapped, and waiting for what follows
    bool isPassedBy = false;  // the press that goes on is for something else

 private:
    bool isOnWay() const { return widget != goal; }
    void placeTarget();
    void follow();
    void arrange(const std::vector<engine::Node*>& shown);
    Vec2 tipOf(Vec2 corner) const;  // when the hand comes from there
    void placeHand();
    void lullWaysBack();
    void offerToSkip();

    engine::Weak<Node> goal;
    std::function<Node*()> findAgain;
    bool seeksAlways = false;
    engine::Weak<Node> hand;
    Vec2 handFrom{1, -1};
    engine::Weak<Node> words;
    engine::Weak<Node> cap;  // at its cuff, names the key while the ring lies there
    std::vector<engine::Weak<engine::Button>> asleep;
    int strayTaps = 0;
    float sinceLook = 0;
    float sinceShown = 0;
    Vec2 shownAt;
};
