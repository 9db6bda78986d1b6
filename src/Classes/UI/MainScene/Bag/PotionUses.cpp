#include "Classes/UI/MainScene/Bag/PotionUses.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/terms/levels.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

int64_t lostOn(const TeamMember& pupil, int64_t exp) {
    int level = pupil.level;
    if (const qd::GameAvatar* hero = pupil.avatar) {
        const qd::AvatarTemplate& kind = *hero->getTemplate();
        uint64_t all = hero->getExp() + exp;
        return qd::gainLevels(level, all, qd::heroLevelLimit(kind, hero->getLevelLimit()), kind.levelExpDictId);
    }
    uint64_t all = pupil.partner->getExp() + exp;
    return qd::gainLevels(level, all, pupil.partner->getLevelLimit(), pupil.partner->getTemplate()->levelDictId);
}

}  // namespace

bool usePotion(uint64_t itemId, uint64_t fighterId) {
    const qd::GameItem* potions = account().getGameItem(itemId);
    if (!potions || !potions->canUse(fighterId, 1)) return false;
    const auto pupil = TeamMember::of(fighterId);
    const int64_t exp = std::atoll(potions->getTemplate()->getParam("exp").getStringValue().c_str());
    const int64_t lost = pupil ? lostOn(*pupil, exp) : 0;
    const auto use = [=] { net().useItem(fighterId, itemId, 1); };
    if (lost == 0) {
        use();
    } else {
        PromptUI::showWithCallback(format(getUIString("UI_EXP_LOST"), {pupil->name, exp - lost, exp}),
                                   getUIString("OK"), getUIString("CANCEL"), use, {});
    }
    return true;
}
