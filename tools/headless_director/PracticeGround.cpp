/*
 * Builds a complete account, avatar, weapon, spells and partners from a Lineup and plays story
 * stages with them on a hand-moved clock. recruit() throws away the previous run and world and
 * fills a new one, start() puts a director on the stage, and play() steps that director until the
 * run is over or the time is spent. The program's own world is remembered at construction and put
 * back at destruction. Objects are held by id, with 0 for nobody.
 */
#include "headless_director/PracticeGround.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "base/files.h"
#include "core/Platform.h"
#include "rules/automatic/auto_fight.h"
#include "rules/registration.h"
#include "world/EngineGameWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// The avatar's special weapon comes first, then the first private weapon in the manager's order,
// whoever it belongs to; 0 when there is neither.
uint32_t ownWeapon(const AvatarTemplate& avatar) {
    if (avatar.specialWeaponId) return avatar.specialWeaponId;
    for (const auto& [id, weapon] : *TemplateManager<WeaponTemplate>::getInstance())
        if (weapon->isPrivate) return id;
    return 0;
}

// A weapon kept as good as its owner's level allows.
void equip(GameWeapon& weapon, const Lineup& lineup) {
    // The inner max keeps the upper bound from falling below 1, as std::clamp is undefined with
    // crossed bounds. Star 5 on a weapon with at most 3 gives 3; a maximum of 0 gives 1.
    WeaponInfo info{1, lineup.level, std::clamp(lineup.star, 1, std::max(1, weapon.getStarMax()))};
    // The last entry in the map's order that the level reaches wins.
    for (const auto& [rank, record] : weapon.getTemplate()->rankInfoMap)
        if (record.minLevel <= lineup.level) info.rank = rank;
    // The cap depends on the rank, so it follows the loop; a cap of 0 means the level is left as
    // it is.
    if (const int highest = weapon.getRankMaxLevel(info.rank)) info.level = std::min(info.level, highest);
    weapon.initWithWeaponInfo(info);
}

}  // namespace

// Integer division gives one more star at every eighth level: level 7 has 1 star, level 8 has 2,
// level 20 has 3.
Lineup fairLineup(int level) {
    constexpr int levelsForAStar = 8;
    return {.level = level, .star = 1 + level / levelsForAStar};
}

// Takes either a stage's template id or its place in the story, counted from 1. An existing id
// wins, whatever its difficulty. Otherwise the stages of difficultyType 1 are sorted by id: with
// 101, 102 and 103, the number 2 gives 102. Zero or a number past the end gives 0.
uint32_t storyStage(uint32_t number) {
    if (getTemplate<StageTemplate>(number)) return number;
    std::vector<uint32_t> story;
    for (const auto& [id, stage] : *TemplateManager<StageTemplate>::getInstance())
        if (stage->difficultyType == 1) story.push_back(id);
    std::ranges::sort(story);
    return number >= 1 && number <= story.size() ? story[number - 1] : 0;
}

PracticeGround::PracticeGround(std::vector<std::string> folders, uint32_t number) {
    base::Clock::set(&clock);
    base::Files::get().setSearchPaths(std::move(folders));
    registerAllRules();
    // Asked before the platform is initialised: a world that already exists means the texts are
    // not loaded again.
    if (!GameWorld::getInstance()) loadTexts();
    EnginePlatform::initializeInstance(1, InitializeGameWorld);
    programsWorld_ = GameWorld::getInstance();
    seed(number);
}

PracticeGround::~PracticeGround() {
    finish();
    dismiss();
    // world_ outlives this body as a member, so the global pointer is moved off it before it is
    // destroyed.
    GameWorld::setInstance(programsWorld_);
    base::Clock::set(nullptr);
}

void PracticeGround::seed(uint32_t number) { base::Random::get().seed(number); }

GameAccount* PracticeGround::account() const { return findObject<GameAccount>(account_); }
GameAvatar* PracticeGround::avatar() const { return findObject<GameAvatar>(avatar_); }

void PracticeGround::dismiss() {
    GameWorld::getInstance()->removeAllGameObject();
    GameWorld::getInstance()->accountId = account_ = avatar_ = 0;
}

// Ids steer monsters a little, so a run repeats only in a world that counts them from the start.
void PracticeGround::renewWorld() {
    auto scheduler = std::make_unique<MessageScheduler>(std::make_unique<GeneralGameMessageDeliverer>());
    // This destroys the previous world_, which may still be the global instance until
    // setInstance() below, so the lines between go through world_. The caller must have run
    // dismiss() first.
    world_ = std::make_unique<GameWorld>(std::move(scheduler));
    world_->setEventContainer(Platform::getInstance()->createEventContainer());
    world_->serverId = programsWorld_->serverId;
    GameWorld::setInstance(world_.get());
}

// Returns null when the account rules or the avatar are missing; avatar_ then stays 0 and start()
// refuses. A missing weapon, spell or partner is skipped and the rest of the lineup still stands.
GameAvatar* PracticeGround::recruit(const Lineup& lineup) {
    finish();
    dismiss();
    renewWorld();
    const auto* rules = getTemplate<AccountTemplate>(1);
    const auto* avatarTmpl = getTemplate<AvatarTemplate>(lineup.avatar);
    if (!rules || !avatarTmpl) {
        ErrorLog("template/tpl_avatar.json has no avatar %u, or there are no account rules", lineup.avatar);
        return nullptr;
    }
    const auto account = GameAccount::create(GameWorld::getInstance()->newId(ObjectKind::Account), "", "", rules);
    GameWorld::getInstance()->addGameObject(account);
    GameWorld::getInstance()->accountId = account_ = account->getId();
    account->setLevel(lineup.level);
    account->initStage();

    const auto avatar = GameWorld::getInstance()->createGameAvatar(GameWorld::getInstance()->newId(ObjectKind::Avatar),
                                                                   lineup.avatar, account);
    if (!avatar) return nullptr;
    avatar->watchEvents();
    avatar->watchEffectEvents();
    avatar->watchBattleEvents();
    avatar->setLevel(lineup.level);
    avatar->setStar(lineup.star);
    GameWorld::getInstance()->addGameObject(avatar);
    account->addGameAvatar(avatar);
    account->setCurrentGameAvatar(avatar->getId());
    avatar_ = avatar->getId();

    // A weapon id of 0 in the lineup asks for the avatar's own.
    const auto weapon = GameWorld::getInstance()->createGameWeapon(
        GameWorld::getInstance()->newId(ObjectKind::Weapon), lineup.weapon ? lineup.weapon : ownWeapon(*avatarTmpl),
        account, avatar);
    if (weapon) {
        equip(*weapon, lineup);
        account->addGameWeapon(weapon);
        avatar->addGameWeapon(weapon);
        avatar->setCurrentWeapon(weapon, false, false);
    }
    int slot = 0;
    for (const auto& [spellId, unlock] : avatarTmpl->spells) {
        const auto spell = GameWorld::getInstance()->createGameSpell(GameWorld::getInstance()->newId(ObjectKind::Spell),
                                                                     spellId, avatar);
        if (!spell) continue;
        // Spell places count from 1 while _index counts from 0, so index 0 goes to place 1.
        avatar->addGameSpell(spell, lineup.level, unlock._index + 1);
        GameWorld::getInstance()->addGameObject(spell);
    }
    for (const uint32_t tmplId : lineup.partners) {
        const auto* tmpl = getTemplate<PartnerTemplate>(tmplId);
        if (!tmpl) {
            ErrorLog("template/tpl_partner.json has no partner %u", tmplId);
            continue;
        }
        std::vector<PartnerSpell> spells;
        // The size before the push serves as the spell's position, giving 0, 1, 2 in the
        // template's order.
        for (const auto& known : tmpl->partnerSpellList) spells.push_back({known.spellTmplId, int(spells.size()), 1});
        const auto partner =
            GameWorld::getInstance()->createGamePartner(GameWorld::getInstance()->newId(ObjectKind::Partner), tmplId,
                                                        spells, lineup.star, lineup.level, 0, account);
        if (!partner) continue;
        account->addGamePartner(partner);
        GameWorld::getInstance()->addGameObject(partner);
        // The slot advances only for a partner that was really made, so a missing one leaves no
        // gap: of three with the second unknown, the others take slots 1 and 2.
        account->setSelectedPartener(partner, ++slot);
    }
    // Comes last, when weapon, spells and partners are in place to be counted.
    avatar->calcEffectAttributes();
    return avatar;
}

bool PracticeGround::start(uint32_t stageTmplId) {
    finish();
    director = std::make_unique<HeadlessDirector>(clock);
    // The order matters: without an avatar the account is never touched, and the stage is unlocked
    // before it is entered.
    if (!avatar() || !account()->unlockStage(stageTmplId) || !GameWorld::getInstance()->enterStoryInstance(stageTmplId))
        return false;
    director->enter(GameWorld::getInstance()->getRunningInstance()->getId(), avatar());
    return true;
}

void PracticeGround::fightAlone() {
    // An avatar that already has a blackBoard keeps it, so calling this again merely switches
    // automatic fighting on. An avatar must have been recruited.
    if (!avatar()->blackBoard) giveAutomaticFighting(*avatar());
    avatar()->setAutoFight(true);
}

bool PracticeGround::play(int seconds, int frameMs) {
    // The check comes before each step, so a run already over is not stepped further. Time is
    // counted in whole frames: 2 seconds at 300 ms make 7 steps, or 2100 ms.
    for (int ms = 0; ms < seconds * 1000 && !director->isOver(); ms += frameMs) director->step(frameMs);
    return director->isOver();
}

void PracticeGround::finish() {
    if (!director) return;
    // The director has to leave the stage while the world still holds it, which is why recruit()
    // and the destructor call finish() before dismiss(). With no director this does nothing, so it
    // can be called repeatedly.
    director->close();
    director.reset();
}

}  // namespace qd
