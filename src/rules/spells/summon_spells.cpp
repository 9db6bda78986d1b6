// Spells that bring new fighters into the battle, or give those in it another shape.
#include <algorithm>

#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "rules/spells/spell_rules.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/fighter/likeness.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

constexpr int mostSummoned = 16;  // by one cast, whatever its row says

// The caster, if it is of that kind and stands in a scene.
template <class Fighter>
Fighter* casterOf(const GameSpell& spell) {
    // An owner of another kind, or no owner, gives null from the dynamic_cast. Since the scene is
    // checked too, code that got its caster here may use getScene() without a further test.
    auto* caster = dynamic_cast<Fighter*>(spell.getOwner());
    return caster && caster->getScene() ? caster : nullptr;
}

// One monster of the spell's "monsterTmpId", in its summoner's section.
Ref<GameMonster> summon(const GameMonster& summoner, const GameSpell& spell, const std::string& emergeMode,
                        const GamePosition& at, uint16_t eventId = 0) {
    // The summoner must stand in a scene, which casterOf has made certain. An empty result means
    // that no monster came, and callers have to check for it.
    GameSection* section = summoner.getScene()->getGameSection(summoner.sectionId);
    if (!section) return {};
    MonsterSequence row;
    row.monsterTmplId = whole(spell, "monsterTmpId");
    row.amount = 1;
    row.emergeMode = emergeMode;
    // Only x and z are handed on; the height of the given place is dropped. One call asks for one
    // monster, so each gets an id of its own.
    return section->spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {at.x, at.z}, eventId);
}

// Takes a summoned monster out of collision and keeps it from dropping anything.
void makePhantom(GameMonster& monster) {
    monster.setCollisionState(false);
    monster.dropEnabled = false;
}

GamePosition somewhereInSightOf(const GeneralGameObject& fighter) {
    const GameScene& scene = *fighter.getScene();
    // The x range is the ground in sight round the fighter, while z may fall anywhere between the
    // lower and upper edge of the scene's ground. The bounds are cut to whole numbers, and the
    // height is 0.
    const auto [left, right] = groundInSight(scene, fighter.getGamePosition().x);
    const int x = random_between(int(left), int(right));
    return {float(x), 0, float(random_between(int(scene.getGroudDown()), int(scene.getGroudUp())))};
}

// The caster dissolves into a swarm, and is out of reach until an effect brings it back.
struct ButterflySpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        auto* master = casterOf<GameMonster>(*spell);
        if (!master) return;
        // The watch must be in place before anything else happens: it carries the list of the
        // swarm, and its id goes to each butterfly. If it can't be applied, the caster simply
        // stays in the battle.
        const auto watch = newBuff(whole(*spell, "deathMonitorEffectInfoId"), master);
        if (!apply(watch, *master)) return;  // nothing would bring it back
        AnyArray swarm;
        for (int i = 0; i < std::min(whole(*spell, "monsterCount"), mostSummoned); ++i) {
            const auto butterfly = summon(*master, *spell, "specialEnter", master->getGamePosition());
            // One failed summon doesn't stop the others, and the list holds just the butterflies
            // that really came.
            if (!butterfly) continue;
            enchant(*butterfly, *spell, watch->getId());
            swarm.pushBack(butterfly->getId());
        }
        // The watch gets its list only now that the loop has filled it; then the caster leaves,
        // and a picture takes its place.
        watch->setVariable("monsterList", swarm);
        leaveBattle(*master);
        show(pictureAt(whole(*spell, "resId"), "stand", master->getGamePosition()));
    }

 private:
    // The two buffs are independent, and either may be missing. Both are made in the caster's name
    // and sit on the butterfly. The one from "deathEffectInfoId" also learns the id of the watch,
    // so that it can find the effect on the caster.
    static void enchant(GameMonster& butterfly, const GameSpell& spell, Id watchId) {
        makePhantom(butterfly);
        if (const auto death = newBuff(whole(spell, "deathEffectInfoId"), spell.getOwner())) {
            death->setVariable("spellId", spell.getId());
            death->setVariable("effectId", watchId);
            apply(death, butterfly);
        }
        if (const auto sting = newBuff(whole(spell, "damageEffectInfoId"), spell.getOwner())) {
            sting->setVariable("spellId", spell.getId());
            apply(sting, butterfly);
        }
    }
};

// Every enemy is held and looks like a mosquito, whose picture is named "mosquito" and its place in
// "mosquitoList". The caster's animation eats one and frees the others.
struct ChangeMosquitoLogic : Cast<Can::always, Tell::self, false> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        // A list that is already there means the enemies have been changed, so acting again on the
        // same spell does nothing until the list is removed.
        if (!spell->getOwner() || !spell->getVariable("mosquitoList").isNull()) return;
        AnyArray changed;
        for (const auto& enemy : enemiesOf(*spell->getOwner())) {
            // The size is read before the id is added, so number and place in the list agree: the
            // first enemy has the picture "mosquito0" and index 0, the second "mosquito1" and
            // index 1.
            change(*enemy, *spell, changed.size());
            changed.pushBack(enemy->getId());
        }
        spell->setVariable("mosquitoList", changed);
        spell->setVariable("isWait", true);
        // The callback keeps the spell's id instead of a pointer, because the spell may be gone
        // when the time is up; then nothing is done.
        GameWorld::getInstance()->callLater(changeMs, [id = spell->getId()] {
            if (const auto spell = findObject<GameSpell>(id)) spell->setVariable("isWait", false);
        });
    }

 private:
    static constexpr int changeMs = 500;

    static void change(GeneralGameObject& enemy, const GameSpell& spell, unsigned number) {
        forceMove(enemy, "StopMoveControlLogic", {}, enemy.getId());
        EffectShow mosquito;
        mosquito.resId = whole(spell, "changeResId");
        mosquito.loop = "stand";
        mosquito.name = "mosquito" + std::to_string(number);
        mosquito.at = enemy.getGamePosition();
        mosquito.order = -1;
        mosquito.scale = real(spell, "changeScale");
        // callLater counts in milliseconds and the picture in seconds: 500 becomes 0.5, so the
        // picture's delay is as long as the spell's "isWait".
        mosquito.delay = changeMs / 1000.f;
        show(mosquito);
        // Without a running battle view the smoke is left out, and the enemy is held and listed
        // all the same.
        if (BattleView::running()) BattleView::running()->showSmoke(enemy.getGamePosition());
        if (auto* view = viewOf(enemy)) view->setVisible(false);
    }
};

struct MultipleSelfSpellLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        auto* boss = casterOf<GameMonster>(*spell);
        if (!boss) return;
        AnyArray copies;
        // The row's number is capped: a "monsterCount" of 40 still makes 16 copies at most, and 0
        // makes none.
        for (int i = 0; i < std::min(whole(*spell, "monsterCount"), mostSummoned); ++i) {
            const auto copy = summon(*boss, *spell, text(*spell, "emergeMode"), somewhereInSightOf(*boss));
            if (!copy) continue;
            makePhantom(*copy);
            // The copy knows its original by id, while the original's countdown buff below lists
            // the copies.
            copy->setVariable("bossId", boss->getId());
            takeAfter(*copy, *boss, "hpMax", real(*spell, "hpMaxRatio"));
            takeAfter(*copy, *boss, "speed", real(*spell, "speedRatio"));
            takeAfter(*copy, *boss, "damage", real(*spell, "damageRatio"));
            // Filled up only after "hpMax" has been changed, or the copy would keep hit points
            // that belong to its old maximum.
            copy->setHp(copy->getMaxHp(), true);
            copies.pushBack(copy->getId());
        }
        const auto countDown = newBuff(whole(*spell, "effectInfoId"), boss);
        // The list is stored before the buff is applied, so the buff has it from its first moment
        // on the caster.
        if (countDown) countDown->setVariable("monsterList", copies);
        apply(countDown, *boss);
    }
};

struct PartnerMultipleSelfSpellLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        auto* partner = casterOf<GamePartner>(*spell);
        if (!partner) return;
        AnyArray copies;
        for (int i = 0; i < std::min(whole(*spell, "partnerCount"), most); ++i) {
            const auto copy = makeCopy(*partner, *spell);
            if (!copy) continue;
            // A copy enters the fight only once it is fully made; one that couldn't be created is
            // neither entered nor listed.
            enterFight(*copy, *partner);
            copies.pushBack(copy->getId());
        }
        const auto countDown = effectOf(*spell, "effectInfoId");  // despite its name, an effect's record
        if (countDown) countDown->setVariable("partnerList", copies);
        apply(countDown, *partner);
    }

 private:
    static constexpr int most = 16;  // copies, and spells of each

    static PartnerGear gearOf(const GamePartner& partner) {
        PartnerGear gear;
        // A partner may be unarmed; the copy's weapon entry then keeps its default values.
        if (const auto* weapon = partner.getWeapon())
            gear.weapon = {weapon->getTmplId(), weapon->getLevel(), weapon->getRank(), weapon->getStar()};
        for (const auto* equip : partner.getEquips())
            gear.equips.push_back({equip->getTmplId(), equip->getLevel(), equip->getRank()});
        return gear;
    }

    static std::vector<PartnerSpell> spellsOf(const GamePartner& partner, const GameSpell& spell) {
        std::vector<PartnerSpell> spells;
        // Parameters are numbered from 1 but positions from 0, so "spellId1" takes position 0 and
        // "spellId2" position 1. The cap holds here as it does for the number of copies.
        for (int i = 1; i <= std::min(whole(spell, "spellCount"), most); ++i) {
            const uint32_t tmplId = whole(spell, "spellId" + std::to_string(i));
            // If the original knows the spell too, the copy gets it at the original's level,
            // otherwise at level 1.
            const GameSpell* own = partner.findGameSpell(tmplId);
            spells.push_back({tmplId, int(spells.size()), own ? own->getSpellLevel() : 1});
        }
        return spells;
    }

    static Ref<GamePartner> makeCopy(const GamePartner& partner, const GameSpell& spell) {
        auto* world = GameWorld::getInstance();
        const auto copy = world->createGamePartner(world->newId(ObjectKind::Partner), partner.getTmplId(),
                                                   spellsOf(partner, spell), partner.getStar(), partner.getLevel(), 0,
                                                   getCurrentGameAccount(), gearOf(partner));
        if (!copy) return {};
        copy->initGene();
        // The gene has to be set up by initGene before it can take a rank, and either partner may
        // be without one.
        if (copy->getGameGene() && partner.getGameGene()) copy->getGameGene()->setRank(partner.getQuality());
        takeAfter(*copy, partner, "hpMax", real(spell, "hpMaxRatio"));
        // The share of damage grows with the spell's level, and level 1 adds nothing. With
        // "damageRatio" 0.5 and "damagePerLevel" 0.1, level 3 gives 0.5 + 0.1 * 2 = 0.7.
        takeAfter(*copy, partner, "damage",
                  real(spell, "damageRatio") + real(spell, "damagePerLevel") * float(spell.getSpellLevel() - 1));
        // Comes after the change to "hpMax", so that the hit points start from the new maximum.
        copy->initHp();
        return copy;
    }

    // Puts a finished copy on its original's side: camp and avatar are taken over, and it starts
    // in the attacking role. The original must stand in a scene, because the copy joins that scene
    // and its place is chosen there.
    static void enterFight(GamePartner& copy, const GamePartner& original) {
        copy.camp = original.camp;
        copy.reviveLimit = 1;
        copy.deathOnSubvert = true;
        copy.avatarId = original.avatarId;
        copy.formationRole = PARTNER_BATTLESTATE_ATTACK;
        copy.setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
        copy.stand();
        GameWorld::getInstance()->addGameObject(&copy);
        copy.setScene(original.getScene());
        original.getScene()->addGamePartner(&copy);
        // The place is drawn at random round the original, so copies don't all start on one spot.
        copy.setGamePosition(somewhereInSightOf(original));
        if (BattleView::running()) BattleView::running()->temporaryPartner(copy.getId(), true);
    }
};

// A bubble round each enemy, wherever it stands. A partner turns on its own.
struct SummonBubbleLogic : Cast<Can::always, Tell::self, false> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        const auto* summoner = casterOf<GameMonster>(*spell);
        if (!summoner) return;
        for (const auto& enemy : enemiesOf(*summoner)) {
            const auto bubble = summon(*summoner, *spell, "specialEnter", enemy->getGamePosition());
            if (!bubble) continue;
            // From here on the bubble exists whether or not its buff can be made or applied.
            bubble->setControlled(true, 0);
            trap(*enemy, *bubble, *spell);
            // The cast gives null for an enemy that isn't a partner, which then gets the bubble
            // but no new target.
            if (auto* partner = dynamic_cast<GamePartner*>(enemy.get())) turnOn(*partner, *bubble);
        }
    }

 private:
    // The buff sits on the bubble, not on the enemy inside, which it knows only by "targetId". The
    // action is handed over before applying and taken back if the bubble refuses the buff.
    static void trap(const GeneralGameObject& enemy, GameMonster& bubble, GameSpell& spell) {
        const auto buff = newBuff(whole(spell, "effectInfoId"), spell.getOwner());
        if (!buff) return;
        buff->setVariable("targetId", enemy.getId());
        giveAction(*buff, spell);
        if (!apply(buff, bubble)) takeAction(*buff);
    }

    static void turnOn(GamePartner& partner, GameMonster& bubble) {
        constexpr int threat = 100000;
        // The order matters: the hatred is added first and the old target cleared, so that the new
        // choice is made with the bubble's threat already counted.
        partner.addHatred(&bubble, threat);
        partner.currentTargetId = 0;
        partner.reCalDefaultTarget();
    }
};

// A gourd takes the caster's place, in its wave too, for a time.
struct SummonPurpleGourdSpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        auto* caster = casterOf<GameMonster>(*spell);
        if (!caster) return false;
        const auto gourd =
            summon(*caster, *spell, text(*spell, "emergeMode"), caster->getGamePosition(), caster->sequenceIndex);
        // The caster is touched only after the gourd has come. If it fails to appear, the cast is
        // refused and the caster fights on.
        if (!gourd) return false;
        gourd->timingSetMonsterDeath(whole(*spell, "duration"));
        if (BattleView::running()) BattleView::running()->fadeAway(caster->getId());
        // The caster is put into its death state here, while the gourd carries its sequence index.
        caster->setMonsterState(MONSTERSTATE_DEATH);
        return true;
    }
};

// The target hides in a gourd, which lets it out again.
struct SummonPurpleGourdProtectSpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!target) return false;
        // The thrown gourd and the locked controls belong to the view and are skipped without one;
        // the target is stopped and the effect applied in either case.
        if (BattleView* view = BattleView::running()) {
            view->throwSpellObject(gourdFor(*target, *spell));
            view->enableControl(false);
        }
        target->setVelocity({0, 0});
        // Only an avatar has this protected state; another kind of target is just stopped and
        // hidden.
        if (auto* avatar = dynamic_cast<GameAvatar*>(target)) avatar->setAvatarState(AVATARSTATE_PROTECTED);
        if (auto* view = viewOf(*target)) view->setVisible(false);
        // The effect is made in the target's name but sits on the caster.
        applyToCaster(newEffect(whole(*spell, "effectTmpId"), target), *spell);
        return true;
    }

 private:
    // Describes the gourd to the view. It is placed where the target stands now and carries the
    // target's id, not a pointer to it.
    static SpellObjectShow gourdFor(const GeneralGameObject& target, const GameSpell& spell) {
        SpellObjectShow gourd;
        gourd.what = SpellObjectShow::gourd;
        gourd.resId = whole(spell, "resourceId");
        gourd.seconds = real(spell, "duration");
        gourd.targetId = target.getId();
        gourd.enter = text(spell, "enterAnimation");
        gourd.loop = text(spell, "standAnimation");
        gourd.at = target.getGamePosition();
        gourd.scale = real(spell, "scale");
        return gourd;
    }
};

}  // namespace

// Files the summoning rules under their text keys, as registerStrikeSpells does for the strikes.
// The helpers above stay private to this unit.
void registerSummonSpells() {
    auto& spells = Strategies<SpellLogic>::getInstance();
    spells.add<ButterflySpellLogic>("ButterflySpellLogic");
    spells.add<ChangeMosquitoLogic>("ChangeMosquitoLogic");
    spells.add<MultipleSelfSpellLogic>("MultipleSelfSpellLogic");
    spells.add<PartnerMultipleSelfSpellLogic>("PartnerMultipleSelfSpellLogic");
    spells.add<SummonBubbleLogic>("SummonBubbleLogic");
    spells.add<SummonPurpleGourdProtectSpellLogic>("SummonPurpleGourdProtectSpellLogic");
    spells.add<SummonPurpleGourdSpellLogic>("SummonPurpleGourdSpellLogic");
}

}  // namespace qd
