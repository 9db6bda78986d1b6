#include "app/workshop/moves/TestStreet.h"

#include <algorithm>

#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "app/workshop/outfit.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"

namespace {

constexpr uint32_t stage = 102;
constexpr const char* emptyStreet = "training/template/tpl_scenes/102.json";  // its one section never begins

void layEmptyStreetOverStage() {
    const std::string file = Files::get().fullPath(emptyStreet);
    const std::string folder = file.substr(0, file.rfind("template/"));
    if (!Files::get().fullPath("template/tpl_scenes/102.json").starts_with(folder))
        Files::get().addSearchPath(folder, true);
}

qd::GameScene& street() { return *TestStreet::scene().getCurrentGameScene(); }
qd::Id newMonsterId() { return qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster); }

void teach(qd::GamePartner& partner, uint32_t tmplId) {
    auto* world = qd::GameWorld::getInstance();
    const auto spell = world->createGameSpell(world->newId(qd::ObjectKind::Spell), tmplId, &partner);
    world->addGameObject(spell);
    partner.addGameSpell(spell);
}

// A suit of clothes, a chip, and what the collection gives.
void dress(qd::GameAvatar& hero) {
    auto* world = qd::GameWorld::getInstance();
    qd::GameAccount& account = *hero.getOwner();
    for (const auto& [id, piece] : *qd::TemplateManager<qd::ClothesTemplate>::getInstance()) {
        if (hero.getGameClothesByPosition(piece->position)) continue;
        const auto clothes = qd::GameClothes::create(world->newId(qd::ObjectKind::Clothes), &hero, id);
        world->addGameObject(clothes);
        hero.addGameClothes(clothes);
    }
    constexpr uint32_t badge = 3001;
    const auto chip = qd::GameEquip::create(world->newId(qd::ObjectKind::Item), &account, badge, 1, false);
    chip->setBaseAttr({{0, {10, 10}}});
    world->addGameObject(chip);
    account.addGameItem(chip.get());
    constexpr int groupOfItsOwn = 1;  // a whole set would add its effects to what moves leave behind
    wearChips(account, groupOfItsOwn);
    account.chips().addGameEquip(groupOfItsOwn, chip);
    hero.calculateAvatarCollect();
}

size_t nodesOnField() {
    BattleFieldScene& scene = TestStreet::scene();
    return scene.landscape().logicLayer()->getChildren().size() +
           scene.landscape().underLogicLayer()->getChildren().size();
}

}  // namespace

void leaveNoLoot(uint32_t stage) {
    qd::TemplateManager<qd::StageTemplate>::getInstance()->getTemplate(stage)->notDropItem = true;
}

bool TestStreet::enter(qd::Lineup team) {
    leave();
    layEmptyStreetOverStage();
    team.level = std::max(team.level, 20);
    const auto fights = [] {
        return BattleField::running && scene().getSceneState() == BattleFieldScene::SceneState::fighting;
    };
    clock.alignClock();
    if (!battle.emplace().begin({stage, team})) return false;
    leaveNoLoot(stage);
    dress(*qd::getCurrentGameAccount()->getCurrentGameAvatar());
    if (!clock.passUntil(fights)) return false;
    clock.pass(1.5f);
    return true;
}

void TestStreet::leave() {
    ears.clear();
    watched.clear();
    dummies.clear();
    foe = nullptr;
    caster = nullptr;
    wanted = nullptr;
    quietNodes = 0;
    eachFrame = [] {};
    Director::get().replaceScene(make<Scene>());
    clock.frame();
    battle.reset();
}

bool TestStreet::meet(qd::Lineup team) {
    constexpr uint32_t harmless = 34;
    constexpr float ahead[][2] = {{240, 0}, {420, 40}, {640, -30}};
    if (!enter(std::move(team))) return false;
    for (const auto& [x, z] : ahead) {
        const qd::GamePosition& at = hero().getGamePosition();
        dummies.emplace_back(street().getGameSectionByX(0)->spawnMonster(
            newMonsterId(), {.monsterTmplId = harmless}, {at.x + x, at.z + z}, 0, "StandMonsterLogic", 1000));
        dummies.back()->positionLocked = true;
    }
    return true;
}

void TestStreet::sweep() {
    watched.clear();
    foe = nullptr;
    caster = nullptr;
    for (const auto& monster : street().getGameMonsterList())
        if (Enemy* shown = scene().views().getEnemy(monster->getId())) shown->destroy();
    hero().clearNonStaticGameEffects();
    if (quietNodes) within(15, [this] { return nodesOnField() <= quietNodes; });
    quietNodes = nodesOnField();
}

bool TestStreet::face(uint32_t monster, float distance) {
    constexpr float heroX = 600;
    if (!foe && !enter({})) return false;
    sweep();
    const float depth = (street().getGroudDown() + street().getGroudUp()) / 2;
    qd::moveTo(hero(), {heroX, 0, depth});
    pass(0.5f);  // for the camera
    foe =
        street().getGameSectionByX(0)->spawnMonster(newMonsterId(), {.monsterTmplId = monster, .emergeMode = "normal"},
                                                    {heroX + distance, depth}, 0, "RacingMonsterLogic");
    if (!foe || !within(1, [this] { return foe->isActive(); })) return false;
    foe->addHatred(&hero(), 100);
    foe->reCalDefaultTarget();
    caster = foe.get();
    beginWatch();
    return true;
}

bool TestStreet::prepare(const Move& move) {
    if (move.side == Side::monster) return face(move.owner, move.distance);
    const bool isHeros = move.side == Side::hero;
    if (!meet(isHeros ? qd::Lineup{.avatar = move.owner} : qd::Lineup{.partners = {move.owner}})) return false;
    caster = &hero();
    if (!isHeros) caster = scene().views().getActivePartner(0)->getGamePartner();
    if (!isHeros && !caster->findGameSpell(move.spell)) teach(*partner(), move.spell);
    pass(2);
    quietNodes = nodesOnField();
    return true;
}

bool TestStreet::provoke(uint32_t tmplId) {
    if (!foe) hero().setHp(hero().getMaxHp() / 2, false);  // for those who heal
    if (caster.get() == &hero()) {
        beginWatch();
        if (qd::getTemplate<qd::SpellTemplate>(tmplId)->castAnimation.empty()) {
            hero().setTemporaryTmpId(tmplId);
            scene().hands().onAvatarTemporarySkill();
            return true;
        }
        hero().setTempSkillFirstTmpId(tmplId);
        scene().hands().onAvatarSkill(hero().getTempSkillFirst());
        return true;
    }
    qd::GameSpell* spell = caster->findGameSpell(tmplId);
    if (!spell) return false;
    if (qd::GamePartner* helper = partner()) {
        const qd::GamePosition& line = hero().getGamePosition();
        qd::moveTo(*helper, {line.x + 90, 0, line.z});
        beginWatch();
        if (spell != helper->activeSpell) {
            wanted = spell;
            return within(20, [=] { return helper->lastSpell == spell; });
        }
        helper->addSkillAnger(1000, true);
        return scene().hands().onPartenerSkill(0);
    }
    const auto& phases = foe->getTemplate()->enemyPhase;
    spell->resetCoolDownTime();  // else another comes instead
    foe->currentTargetId = hero().getId();
    if (spell->getSpellType() == qd::SPELL_PASSIVE) {
        slay(*foe);
    } else if (!phases.empty() && uint32_t(phases[0].trigger_spell_tmpl_id) == tmplId) {
        foe->setHp(foe->getMaxHp() / 10, false);
    } else {
        foe->setNextSpell(spell);
        foe->attack(hero().getId());
    }
    return true;
}

// Time.

bool TestStreet::within(float seconds, const std::function<bool()>& done) {
    for (int i = 0; i < seconds * 60 && !done(); ++i) {
        holdBack();
        eachFrame();
        clock.frame();
        watch();
    }
    return done();
}

void TestStreet::pass(float seconds) {
    within(seconds, [] { return false; });
}

qd::GamePartner* TestStreet::partner() const { return dynamic_cast<qd::GamePartner*>(caster.get()); }

// All spells of dummies and partner but the wanted one are kept cooling down.
void TestStreet::holdBack() {
    const auto coolDown = [](qd::GameSpell* spell) { spell->updateLastCastTime(); };
    for (const auto& dummy : dummies)
        if (dummy->isActive()) dummy->forEachGameSpell(coolDown);
    qd::GamePartner* helper = partner();
    if (!helper) return;
    helper->forEachGameSpell(coolDown);
    if (helper->lastSpell == wanted) wanted = nullptr;
    if (!wanted) return;
    wanted->resetCoolDownTime();
    helper->setNextSpell(wanted);
}

// What a move does.

void TestStreet::beginWatch() {
    doneTo.clear();
    watched.clear();
    const auto add = [this](qd::GeneralGameObject& fighter, std::string name) {
        watched.push_back({qd::Ref<qd::GeneralGameObject>(&fighter), std::move(name),
                           fighter.getGameEffectList().size(), fighter.getHpPercent(), fighter.getGamePosition()});
    };
    add(*caster, "itself");
    if (caster.get() != &hero()) add(hero(), "hero");
    for (size_t i = 0; i < dummies.size(); ++i) add(*dummies[i], "dummy " + std::to_string(i + 1));

    ears.clear();
    listen(ears, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        for (const Watched& one : watched)
            if (one.fighter.get() == attack.getTarget() && one.fighter->camp != caster->camp && attack.getDamage() > 0)
                doneTo[hurts].insert(one.name);
    });
    listen(ears, qd::ev::MonsterCreated, [this](qd::MonsterMade& made) {
        if (const auto helper = qd::findObject<qd::GameMonster>(made.monsterId))
            doneTo[summons].insert(helper->getTemplate()->name);
    });
}

void TestStreet::watch() {
    for (Watched& one : watched) {
        qd::GeneralGameObject& fighter = *one.fighter;
        const bool isFriend = fighter.camp == caster->camp;
        const auto note = [&](bool happens, Deed deed) {
            if (happens) doneTo[deed].insert(one.name);
        };
        const float health = fighter.getHpPercent();
        note(!isFriend && fighter.isBeExternalControl(), holds);
        note(fighter.getGameEffectList().size() > one.effects, isFriend ? strengthens : marks);
        note(isFriend && health > std::exchange(one.health, health) + 0.005f, heals);
        note(&fighter == caster.get() && qd::groundDistance(fighter.getGamePosition(), one.place) > 100, moves);
        note(&fighter == foe.get() && !foe->isLive(), dies);
    }
    if (foe) hero().setHp(hero().getNumber("hpMax"), false);
}

int TestStreet::deeds() const {
    int all = 0;
    for (const auto& [deed, names] : doneTo) all |= deed;
    return all;
}

// Its end.

void TestStreet::slay(qd::GameMonster& monster) {
    monster.setCollisionState(true);
    qd::post(new qd::NoCalBattleAttack(&hero(), &monster, monster.getMaxHp()));
    if (monster.isLive()) monster.setMonsterState(qd::MONSTERSTATE_DEATH);
}

void TestStreet::slayHelpers() {
    for (const auto& monster : street().getGameMonsterList())
        if (foe && monster != foe && monster->isActive()) slay(*monster);
}

AnimationObject* TestStreet::casterView() const {
    if (foe) return foeView();
    return partner() ? static_cast<AnimationObject*>(scene().views().getActivePartner(0)) : &heroView();
}

bool TestStreet::isCasterAtEase() const {
    AnimationObject* view = casterView();
    if (!view) return true;
    if (!view->isVisible() || view->isPaused() || !caster->getCollisionState()) return false;
    if (foe) return foe->getMonsterState() == qd::MONSTERSTATE_STAND;
    return view->getCollisionState() && !caster->isBeExternalControl() && !view->isSkillLooping &&
           !view->getAnimationGroupState(0)->getSpell() && !hero().isPlayingSpell() && !heroView().isPaused();
}

bool TestStreet::isQuiet() const {
    return isCasterAtEase() && nodesOnField() <= quietNodes + (foeView() ? 1 : 0) && heroView().isVisible() &&
           !hero().isBeExternalControl();
}
