// Whether a lesson's goal is met before it begins. Each looks for anybody or anything that meets it.
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/names.h"
#include "core/GameObjectManager.h"
#include "guide/logics/rows.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpell.h"
#include "world/partner/GamePartner.h"

namespace guide {
namespace {

using qd::GameAccount;
using qd::GameAvatar;
using qd::GameClothes;

int wanted(const GuideBlock& block, const char* key) { return block.getCompleteParam(key).asInt(); }

bool anyHero(const GameAccount& account, auto fits) {
    return std::ranges::any_of(account.getGameAvatarList(), [&](const auto& hero) { return fits(*hero); });
}

bool anyOwnWeapon(const GameAccount& account, auto fits) {
    return anyHero(account, [&](const GameAvatar& hero) {
        const qd::GameWeapon* weapon = hero.getPrivateWeapon();
        return weapon && fits(*weapon);
    });
}

bool anyClothes(const GameAccount& account, auto fits) {
    return anyHero(account, [&](const GameAvatar& hero) {
        for (int position = 1; position <= 6; ++position)
            if (const auto piece = qd::findObject<GameClothes>(hero.getGameClothesByPosition(position));
                piece && fits(*piece))
                return true;
        return false;
    });
}

bool isSpellRaised(const GameAccount& account, const GuideBlock& block) {
    return anyHero(account, [level = wanted(block, "spellLevel")](const GameAvatar& hero) {
        for (const int index : {1, 2})
            if (const qd::GameSpell* spell = hero.getGameSpellByIndex(index); spell && spell->getSpellLevel() >= level)
                return true;
        return false;
    });
}

bool isGeneFilled(const GameAccount& account, const GuideBlock&) {
    return anyHero(account, [](const GameAvatar& hero) {
        const qd::GameGene* gene = hero.getGameGene();
        if (!gene || !gene->getGeneTemplate()) return false;
        for (uint32_t slot = 0; slot < gene->getGeneTemplate()->geneEquipList.size(); ++slot)
            if (gene->isFilled(slot)) return true;
        return false;
    });
}

bool isRewardTaken(const GameAccount& account, const GuideBlock& block) {
    constexpr uint8_t story = 1;
    constexpr int inProgress = 0;
    if (!account.isOpenByFunctionName(qd::FunctionName::storyTask)) return false;
    return std::ranges::none_of(account.getTaskList(story), [&](const qd::TaskTmp& task) {
        return std::cmp_equal(task.taskId, wanted(block, "taskId")) && task.status == inProgress;
    });
}

}  // namespace

std::vector<BlockCompleteRow> blockCompleteLogics() {
    using A = const GameAccount&;
    using B = const GuideBlock&;
    return {
        {1, "BlockGuideFinishBlockCompleteLogic", [](A, B) { return false; }},
        {2, "StageFinishedBlockCompleteLogic",
         [](A account, B block) { return account.isStageFinished(wanted(block, "stageTmplId")); }},
        {3, "AvatarWeaponLevelMeetBlockCompleteLogic",
         [](A account, B block) {
             return anyOwnWeapon(account, [level = wanted(block, "weaponLevel")](const qd::GameWeapon& weapon) {
                 return weapon.getLevel() >= level;
             });
         }},
        {4, "GeneralWeaponLevelMeetBlockCompleteLogic",
         [](A account, B block) {
             const qd::GameWeapon* weapon = account.getGameWeaponByTmplId(wanted(block, "weaponTmplId"));
             return weapon && weapon->getLevel() >= wanted(block, "weaponLevel");
         }},
        {5, "AvatarSpellLevelBlockCompleteLogic", isSpellRaised},
        {6, "AvatarClothesLevelBlockCompleteLogic",
         [](A account, B block) {
             return anyClothes(account, [level = wanted(block, "clothesLevel")](const GameClothes& piece) {
                 return piece.level >= level;
             });
         }},
        {7, "PartnerEquipLevelBlockCompleteLogic",
         [](A account, B block) {
             const qd::GamePartner* partner = account.findGamePartner(wanted(block, "partnerTmplId"));
             const auto* piece = partner ? partner->getEquipByPosition(wanted(block, "equipPosition")) : nullptr;
             return piece && piece->getLevel() >= wanted(block, "equipLevel");
         }},
        {8, "PartnerLevelBlockCompleteLogic",
         [](A account, B block) { return account.getMaxLevelGamePartner() >= wanted(block, "partnerLevel"); }},
        {9, "PartnerWeaponLevelBlockCompleteLogic",
         [](A account, B block) {
             const qd::GamePartner* partner = account.findGamePartner(wanted(block, "partnerTmplId"));
             return partner && partner->getWeapon() && partner->getWeapon()->getLevel() >= wanted(block, "weaponLevel");
         }},
        {10, "AvatarGeneIndexHasEquipBlockCompleteLogic", isGeneFilled},
        {11, "TaskRewardHasGetedCompleteLogic", isRewardTaken},
        {12, "AvatarQualityBlockCompleteLogic",
         [](A account, B block) {
             return anyHero(account, [quality = wanted(block, "quality")](const GameAvatar& hero) {
                 return hero.getQuality() >= quality;
             });
         }},
        {13, "AvatarStarBlockCompleteLogic",
         [](A account, B) {
             return anyHero(account, [](const GameAvatar& hero) { return hero.getStar() > hero.getTemplate()->star; });
         }},
        {14, "SignInCountCompleteLogic",
         [](A account, B block) {
             return std::cmp_greater_equal(account.bonuses().getSignInCount(), wanted(block, "count"));
         }},
        {15, "AvatarWeaponRankMeetBlockCompleteLogic",
         [](A account, B block) {
             return anyOwnWeapon(account, [rank = wanted(block, "weaponRank")](const qd::GameWeapon& weapon) {
                 return weapon.getRank() >= rank;
             });
         }},
        {16, "AvatarEquipCommonWeaponCompleteLogic",
         [](A account, B) {
             return std::ranges::any_of(account.getGameWeaponList(), [](const auto& weapon) {
                 return !weapon->getTemplate()->isPrivate && weapon->getAvatarCount() > 0;
             });
         }},
        {17, "AvatarClothesRankBlockCompleteLogic",
         [](A account, B block) {
             return anyClothes(account, [rank = wanted(block, "clothesRank")](const GameClothes& piece) {
                 return piece.step >= rank;
             });
         }},
    };
}

}  // namespace guide
