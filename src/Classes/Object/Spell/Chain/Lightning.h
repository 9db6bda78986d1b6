#pragma once

#include "Classes/Object/Spell/Chain/ChainView.h"

// Joins two fighters for "lightningTime" seconds. A little after half of them its spell acts on the target.
class Lightning : public ChainView {
 public:
    static Lightning* create(qd::GameAction* step) { return make<Lightning>(step); }
    using ChainView::ChainView;

    void drawLightning(qd::GeneralGameObject* source, qd::GeneralGameObject* target);

 private:
    void advance(float dt) override { autoDrawLightning(); }
    void autoDrawLightning();

    qd::Id sourceId = 0;
    qd::Id targetId = 0;
    Weak<Node> hitEffect;  // on the target's view
    bool hitDone = false;
};

// Joins the caster and a point object, which goes with it. It shocks the enemies along it every "damageInterval" ms.
class ElectricArc : public ChainView {
 public:
    static ElectricArc* create(qd::GameAction* step) { return make<ElectricArc>(step); }
    using ChainView::ChainView;

    void drawLightning(Node* pointNode);

 private:
    void advance(float dt) override { autoDrawLightning(dt); }
    void autoDrawLightning(float dt);

    Ref<Node> pointNode;
    float sinceShock = 0;  // ms
};

// One link of a net: two pieces between two monsters.
class LightningArc : public ChainView {
 public:
    static LightningArc* create(int skeletonId, float segmentLength);
    LightningArc(int skeletonId, float segmentLength);

    void drawLightning(qd::GeneralGameObject* a, qd::GeneralGameObject* b);
    bool isActive() const { return endOf(0) && endOf(1); }
    bool isEnoughLong() const;
    void autoDrawLightning();
    bool joins(qd::Id a, qd::Id b) const;
    const qd::GeneralGameObject* endOf(int which) const;  // null when it is dead

 private:
    float segmentLength;
    qd::Id ends[2] = {};
};

// A net between summoned monsters. A link shows and hurts while its pieces reach; the net goes with its last link.
class ElectricBallArc : public SpellNode {
 public:
    static ElectricBallArc* create(qd::GameAction* step) { return make<ElectricBallArc>(step); }
    using SpellNode::SpellNode;

    void drawLightning(const std::vector<qd::Id>& monsters);  // links each pair, once
    bool isConnected(qd::Id a, qd::Id b) const;

 private:
    void advance(float dt) override;
    void onAttack(const LightningArc&);

    std::vector<Ref<LightningArc>> arcs;
    float sinceShock = 0;  // ms
};
