#pragma once

#include "account/terms/prices.h"
#include "core/GameObject.h"
#include "core/attribute_map.h"

namespace qd {

class GameAccount;
class GameAvatar;
struct ClothesTemplate;

// A piece of an avatar's outfit. Its levels and steps cost gold and items and raise the attributes it gives.
class GameClothes : public GameObject {
 public:
    // Null without an avatar or the record.
    static Ref<GameClothes> create(Id id, GameAvatar* avatar, uint32_t tmplId);

    const ClothesTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    uint8_t getPosition() const;
    GameAvatar* getAvatar() const { return avatar; }
    int getLevelMax() const;
    int getStepMax() const;

    // An UpgradeCheck.
    int isCanUpgradeLevel() const;
    int isCanUpgradeStep() const;
    bool isCanUpgrade() const;
    // The server has agreed; false, and nothing changes, when the gold doesn't suffice here.
    bool upgradeLevel();
    bool upgradeStep();

    // Offsets of 1 show what the next level or step would give.
    void getClothesAttriList(AttributeMap& sum, int levelOffset, int stepOffset) const;

    const char* getObjectTypeString() const override { return "GameClothes"; }

    int level = 1;
    int step = 1;
    bool isNew = false;

 private:
    GameClothes(Id id, GameAvatar* avatar, const ClothesTemplate* tmpl);
    GameAccount* getAccount() const;
    bool pay(const Price& price);

    const ClothesTemplate* tmpl;
    Weak<GameAvatar> avatar;
};

}  // namespace qd
