/*
 * Builds one side of a battle from a Lineup, with no player data behind it. The caller first makes
 * a world with freshWorld and keeps it; recruitLineup then opens an account in it and adds the
 * avatar, weapons, spells and partners in that order. The helpers reach the world through
 * GameWorld::getInstance() and take their ids from it, so the order of creation also fixes the
 * ids. Level and star of the Lineup drive the rest: they set the weapon's rank and, through
 * talismanRank, which spells are taught.
 */
#include "rules/modes/practice.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/Platform.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// The avatar's special weapon wins. Otherwise it is the first private weapon in the order of the
// template map, whichever avatar asks, and 0 if there is none.
uint32_t ownWeapon(const AvatarTemplate& avatar) {
    if (avatar.specialWeaponId) return avatar.specialWeaponId;
    for (const auto& [id, weapon] : *TemplateManager<WeaponTemplate>::getInstance())
        if (weapon->isPrivate) return id;
    return 0;
}

// It decides which skills are known.
int talismanRank(const Lineup& lineup) {
    // The bounds belong to the higher rank: level 4 gives 1, level 5 gives 2, level 12 gives 3 and
    // level 25 gives 4.
    return lineup.level < 5 ? 1 : lineup.level < 12 ? 2 : lineup.level < 25 ? 3 : 4;
}

// A weapon kept as good as its owner's level allows.
void equip(GameWeapon& weapon, const Lineup& lineup) {
    // A lineup's default star of 0 is lifted to 1 here. The inner max keeps the upper bound from
    // falling below 1, since std::clamp is undefined when its bounds are crossed.
    WeaponInfo info{1, lineup.level, std::clamp(lineup.star, 1, std::max(1, weapon.getStarMax()))};
    // The last record that fits wins, so this counts on the map giving its ranks in rising order.
    // If none fits, the rank stays 1.
    for (const auto& [rank, record] : weapon.getTemplate()->rankInfoMap)
        if (record.minLevel <= lineup.level) info.rank = rank;
    // A highest level of 0 means the rank sets no limit. With a limit of 20, a lineup of level 30
    // gets a weapon of level 20.
    if (const int highest = weapon.getRankMaxLevel(info.rank)) info.level = std::min(info.level, highest);
    weapon.initWithWeaponInfo(info);
}

// Besides creating the account, this makes it the world's current one by setting accountId.
Ref<GameAccount> openAccount(const AccountTemplate& rules, int level) {
    GameWorld& world = *GameWorld::getInstance();
    const auto account = GameAccount::create(world.newId(ObjectKind::Account), "", "", &rules);
    world.addGameObject(account);
    world.accountId = account->getId();
    account->setLevel(level);
    account->initStage();
    return account;
}

// Registers the avatar twice, with the world and with the account, and makes it the account's
// current one. Null when the world can't create it.
Ref<GameAvatar> recruitAvatar(GameAccount& account, const Lineup& lineup) {
    GameWorld& world = *GameWorld::getInstance();
    const auto avatar = world.createGameAvatar(world.newId(ObjectKind::Avatar), lineup.avatar, &account);
    if (!avatar) return nullptr;
    avatar->watchEvents();
    avatar->watchEffectEvents();
    avatar->watchBattleEvents();
    avatar->setLevel(lineup.level);
    avatar->setStar(lineup.star);
    world.addGameObject(avatar);
    account.addGameAvatar(avatar);
    account.setCurrentGameAvatar(avatar->getId());
    return avatar;
}

// The owner may be null, as it is for the second weapon. The weapon gets its rank, level and star
// before the account receives it.
Ref<GameWeapon> buyWeapon(GameAccount& account, uint32_t tmplId, GameAvatar* owner, const Lineup& lineup) {
    GameWorld& world = *GameWorld::getInstance();
    const auto weapon = world.createGameWeapon(world.newId(ObjectKind::Weapon), tmplId, &account, owner);
    if (!weapon) return nullptr;
    equip(*weapon, lineup);
    account.addGameWeapon(weapon);
    return weapon;
}

void teachSpells(GameAvatar& avatar, const Lineup& lineup) {
    GameWorld& world = *GameWorld::getInstance();
    for (const auto& [spellId, unlock] : avatar.getTemplate()->spells) {
        // At level 10 the rank is 2, so a spell with an unlockQuality of 3 is left out.
        if (unlock.unlockQuality > talismanRank(lineup)) continue;
        const auto spell = world.createGameSpell(world.newId(ObjectKind::Spell), spellId, &avatar);
        if (!spell) continue;
        avatar.addGameSpell(spell, lineup.level, unlock._index + 1);
        world.addGameObject(spell);
    }
}

Ref<GamePartner> recruitPartner(GameAccount& account, uint32_t tmplId, const Lineup& lineup) {
    GameWorld& world = *GameWorld::getInstance();
    const auto* tmpl = getTemplate<PartnerTemplate>(tmplId);
    if (!tmpl) {
        ErrorLog("template/tpl_partner.json has no partner %u", tmplId);
        return nullptr;
    }
    std::vector<PartnerSpell> spells;
    // The position counts just the spells that were kept. If the second of three is still locked,
    // the third gets position 1 and no gap is left.
    for (const auto& known : tmpl->partnerSpellList)
        if (known.unlockQuality <= talismanRank(lineup)) spells.push_back({known.spellTmplId, int(spells.size()), 1});
    const auto partner = world.createGamePartner(world.newId(ObjectKind::Partner), tmplId, spells, lineup.star,
                                                 lineup.level, 0, &account);
    if (!partner) return nullptr;
    account.addGamePartner(partner);
    world.addGameObject(partner);
    return partner;
}

}  // namespace

// Whole division: level 7 has 1 star, level 8 has 2 and level 20 has 3. Avatar and weapons keep
// the defaults of Lineup.
Lineup fairLineup(int level) {
    constexpr int levelsForAStar = 8;
    return {.level = level, .star = 1 + level / levelsForAStar};
}

uint32_t storyStage(uint32_t number) {
    if (getTemplate<StageTemplate>(number)) return number;
    std::vector<uint32_t> story;
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance())
        for (const StageInfo& stage : chapter->stageChapter) story.push_back(stage.stageTmplId);
    // The test for 1 comes first because number is unsigned: 0 - 1 would wrap round to a huge
    // index.
    return number >= 1 && number <= story.size() ? story[number - 1] : 0;
}

// The caller owns the world. setInstance gets just a plain pointer, so the result must be kept for
// as long as anything works through GameWorld::getInstance().
std::unique_ptr<GameWorld> freshWorld(uint16_t serverId) {
    auto scheduler = std::make_unique<MessageScheduler>(std::make_unique<GeneralGameMessageDeliverer>());
    auto world = std::make_unique<GameWorld>(std::move(scheduler));
    world->setEventContainer(Platform::getInstance()->createEventContainer());
    world->serverId = serverId;
    GameWorld::setInstance(world.get());
    return world;
}

GameAvatar* recruitLineup(const Lineup& lineup) {
    const auto* rules = getTemplate<AccountTemplate>(1);
    const auto* avatarTmpl = getTemplate<AvatarTemplate>(lineup.avatar);
    // Checked before anything is created, so a failed lookup leaves the world as it was.
    if (!rules || !avatarTmpl) {
        ErrorLog("template/tpl_avatar.json has no avatar %u, or there are no account rules", lineup.avatar);
        return nullptr;
    }
    const auto account = openAccount(*rules, lineup.level);
    const auto avatar = recruitAvatar(*account, lineup);
    if (!avatar) return nullptr;
    const uint32_t firstWeapon = lineup.weapon ? lineup.weapon : ownWeapon(*avatarTmpl);
    // A first weapon that can't be made is passed over and the avatar goes on without it, while a
    // second weapon that was asked for and can't be made ends the call with null.
    if (const auto weapon = buyWeapon(*account, firstWeapon, avatar, lineup)) {
        avatar->addGameWeapon(weapon);
        avatar->setCurrentWeapon(weapon, false, false);
    }
    if (lineup.secondWeapon) {
        const auto second = buyWeapon(*account, lineup.secondWeapon, nullptr, lineup);
        if (!second) return nullptr;
        avatar->setGeneralWeapon(second->getId());
    }
    teachSpells(*avatar, lineup);
    // The slot moves on just for partners that were made. If the second of three ids is unknown,
    // the third partner takes slot 2.
    int slot = 0;
    for (const uint32_t tmplId : lineup.partners)
        if (const auto partner = recruitPartner(*account, tmplId, lineup))
            account->setSelectedPartener(partner, ++slot);
    // Comes last, when weapons, spells and partners are in place; what is added later isn't
    // covered by this calculation.
    avatar->calcEffectAttributes();
    return avatar;
}

}  // namespace qd
