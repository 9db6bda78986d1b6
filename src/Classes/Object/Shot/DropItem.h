#pragma once

#include "Classes/Object/Spell/SpellObject.h"
#include "world/instance/GameDropItem.h"

namespace qd {
struct ItemTemplate;
}

// Loot on the field. It is thrown out towards the middle of the window and lies there until the simulation says that
// the hero has it. Its name can be read for a moment, and again when the hero is near; beneath a fighter it is faint.
class DropItem : public SpellObject {
 public:
    DropItem(qd::Id dropItemId, int skeletonId, const std::string& animationName);
    ~DropItem() override;

    qd::GameDropItem* getGameItem() const;
    void showItem(const qd::GamePosition& from);  // once it has its parent
    bool isInErrorPosition(const qd::GamePosition&, const qd::GameScene*) const;
    void collect(const qd::GamePosition& = {});
    void hideItem() { destroy(); }

 private:
    const qd::ItemTemplate* getRecord() const;
    qd::GamePosition chooseThrow(const qd::GamePosition& from) const;
    void showIconAndName(const qd::ItemTemplate&);
    void sendStar();
    void advance(float) override;
    bool liesOverSomebody(const Rect& part) const;  // a part of it, from where it lies
    bool isHeroNear() const;
    bool hasRoomForName() const;
    Rect nameBox() const;

    qd::Id dropItemId;
    std::string animationName;
    Weak<Text> nameLabel;
    float landsAt = 1e9f;  // by its age
};
