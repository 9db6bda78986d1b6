#include "Classes/UI/MainScene/Hero/TeamMember.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/ResourceName.h"
#include "account/GameClothes.h"
#include "account/GamePartnerEquip.h"
#include "core/GameObjectManager.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int newGarmentLight = 109707;

TeamMember describeMember(auto& fighter, unsigned mainAttribute) {
    const auto& row = *fighter.getTemplate();
    return {.object = &fighter,
            .gene = fighter.getGameGene(),
            .id = fighter.getId(),
            .tmplId = row.tmplId,
            .name = row.name,
            .description = row.description,
            .attackType = row.attackTypeStr,
            .icon = row.icon,
            .cardIcon = row.cardIcon,
            .mainAttribute = mainAttribute,
            .starItemId = row.starItemId,
            .quality = fighter.getQuality(),
            .star = fighter.getStar(),
            .level = fighter.getLevel()};
}

qd::ProperGrowth ownGrowth(const TeamMember& member, int stars) {
    const unsigned tableId =
        member.visit([](auto& fighter) -> unsigned { return fighter.getTemplate()->upstarTmplId; });
    const auto* table = qd::getTemplate<qd::GrowUpStarTemplate>(tableId);
    return table && table->starGrowths.contains(stars) ? table->starGrowths.at(stars) : qd::ProperGrowth{};
}

// A partner wears other things than a hero.
std::string pictureOfLocked(const qd::GamePartner* partner, int position) {
    if (partner) {
        for (const unsigned id : partner->getTemplate()->equipTmplIds) {
            const auto* row = qd::getTemplate<qd::ClothesTemplate>(id);
            if (row && row->position == position && !row->stepList.empty())
                return row->stepList.begin()->second.stepClothesIcon;
        }
    }
    return ResourceName::equipLocks[position - 1];
}

void showLockedPlace(WeaponPositionUI& slot, Str picture, Str wearer, int opensAt) {
    slot.setWeaponIcon(picture);
    slot.setWeaponFrame(ResourceName::pictureItemLockFrame);
    slot.showLockIcon();
    slot.hideNewsMark();
    const std::string when = format(getUIString("UI_GARMENT_OPENS"), {wearer, opensAt});
    slot.setClickEvent([when](Widget*) { SystemMessageUI::showText(when); });
}

}  // namespace

const qd::StepTemplate& WornPiece::looks() const {
    static const qd::StepTemplate plain;
    const auto found = row->stepList.find(rank);
    return found == row->stepList.end() ? plain : found->second;
}

int WornPiece::checkLevel() const { return clothes ? clothes->isCanUpgradeLevel() : equipment->canUpLevel(); }
int WornPiece::checkRank() const { return clothes ? clothes->isCanUpgradeStep() : equipment->canUpRank(); }
bool WornPiece::canBeRaised() const { return clothes ? clothes->isCanUpgrade() : equipment->canOperation(); }

qd::AttributeMap WornPiece::attributes(int levelsMore, int ranksMore) const {
    if (equipment) return PartnerManager::getInstance()->getEquipNextAttr(*row, rank + ranksMore, level + levelsMore);
    qd::AttributeMap values;
    clothes->getClothesAttriList(values, levelsMore, ranksMore);
    return values;
}

std::optional<TeamMember> TeamMember::of(uint64_t id) {
    std::optional<TeamMember> member;
    if (const auto avatar = qd::findObject<qd::GameAvatar>(id)) {
        member = describeMember(*avatar, avatar->getTemplate()->mainAttribute);
        member->avatar = avatar.get();
    } else if (const auto partner = qd::findObject<qd::GamePartner>(id)) {
        member = describeMember(*partner, partner->getTemplate()->mainProp);
        member->partner = partner.get();
    }
    return member;
}

std::optional<WornPiece> TeamMember::wornAt(int position) const {
    if (avatar) {
        const auto clothes = qd::findObject<qd::GameClothes>(avatar->getGameClothesByPosition(position));
        if (!clothes) return {};
        return WornPiece{clothes.get(), nullptr, clothes->getTemplate(), clothes->level, clothes->step};
    }
    qd::GamePartnerEquip* equipment = partner->getEquipByPosition(position);
    if (!equipment) return {};
    return WornPiece{nullptr, equipment, equipment->getTemplate(), equipment->getLevel(), equipment->getRank()};
}

bool TeamMember::showWorn(WeaponPositionUI& slot, int position) const {
    const auto piece = wornAt(position);
    slot.setEquipPosition(position);
    slot.setSwallowTouches(true);
    slot.setIsShowLevel(piece.has_value());
    slot.setIsShowAmountBg(piece.has_value());
    if (!piece) {
        showLockedPlace(slot, pictureOfLocked(partner, position), name,
                        avatar ? avatar->getClothesUnlocklevelByPosition(position)
                               : partner->getEquipUnlockLevelByPosition(position));
        return false;
    }
    slot.hideLockIcon();
    slot.setWeaponIcon(piece->looks().stepClothesIcon);
    slot.setWeaponFrame(qualityOfRank(piece->rank).equipFrame);
    slot.setLevel(piece->level);
    piece->canBeRaised() ? slot.showNewsMark() : slot.hideNewsMark();
    slot.setNextStep(piece->canBeRaised());
    if (std::exchange(avatar ? piece->clothes->isNew : piece->equipment->isNew, false)) {
        slot.addAni(newGarmentLight, "stand");
    }
    return true;
}

// Health also lives on stamina, armour on strength and agility, resistance on wits; a partner's have nothing else.
qd::ProperGrowth TeamMember::growthAt(int stars) const {
    qd::ProperGrowth growth = ownGrowth(*this, stars);
    if (partner) growth.armorRatio = growth.resistRatio = 0;
    growth.armorRatio += growth.strengthRatio + growth.agilityRatio;
    growth.resistRatio += growth.brainsRatio / 10;
    growth.maxHpRatio = healthAt(stars, level + 1) - healthAt(stars, level);
    return growth;
}

float TeamMember::healthAt(int stars, int atThatLevel) const {
    const qd::ProperGrowth now = ownGrowth(*this, star), then = ownGrowth(*this, stars);
    const auto grown = [&](float rateNow, float rateThen) { return atThatLevel * rateThen - level * rateNow; };
    return healthWith(grown(now.maxHpRatio, then.maxHpRatio), grown(now.staminaRatio, then.staminaRatio));
}

float TeamMember::healthWith(float moreOfItsOwn, float moreStamina) const {
    const auto value = [this](const char* name) { return object->getNumber(name); };
    const auto health = [&](float own, float stamina) {
        return own * (1 + stamina / 100) * (1 + value("hpPercent")) * (1 + value("effectHpPercent"));
    };
    const float own = value("hp"), stamina = value("bodyPower");
    return value("hpMax") - health(own, stamina) + health(own + moreOfItsOwn, stamina + moreStamina);
}

int TeamMember::skillLevelDict(uint32_t spellId) const {
    const auto dictIn = [spellId](const auto& spells) {
        return spells.contains(spellId) ? int(spells.at(spellId).levelDictId) : 0;
    };
    return avatar ? dictIn(avatar->getTemplate()->spells) : dictIn(partner->getTemplate()->spellUnlocks);
}

int TeamMember::qualityThatTeaches(uint32_t spellId) const {
    const auto qualityIn = [spellId](const auto& spells) {
        return spells.contains(spellId) ? spells.at(spellId).unlockQuality : 0;
    };
    return avatar ? qualityIn(avatar->getTemplate()->spells) : qualityIn(partner->getTemplate()->spellUnlocks);
}
