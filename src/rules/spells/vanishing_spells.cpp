// Spells whose caster vanishes and comes back elsewhere. Each stage hangs on a picture of the one before, and
// looks its spell and fighters up again; when one is gone, the caster comes back where it was.
#include <algorithm>
#include <cmath>

#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "rules/spells/spell_rules.h"
#include "world/GameWorld.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

void setShown(const GeneralGameObject& fighter, bool isShown) {
    auto* view = viewOf(fighter);
    // Hiding works for any fighter with a view, but one that has been sent off isn't shown again,
    // so a late picture can't bring it back to the screen.
    if (!view || (isShown && isSentOff(fighter))) return;
    view->setVisible(isShown);
    view->setUpdating(isShown);
}

// A monster that is away can't be hit either.
void setPresent(GameMonster& monster, bool isPresent) {
    // The collision state is set even when there is no view, or when the view stays hidden because
    // the monster was sent off.
    setShown(monster, isPresent);
    monster.setCollisionState(isPresent);
}

// Ends the absence: the monster is shown and can be hit again, then turned and moved to its new
// place.
void reappear(GameMonster& monster, const GamePosition& place, GameOrientation facing) {
    setPresent(monster, true);
    monster.setOrientation(facing);
    moveTo(monster, place);
}

// Shows the monster again even if it is no longer active, but gives collision back only to an
// active one. It goes to standing only from the attack state, so another state isn't broken off.
void giveUp(GameMonster& monster) {
    setShown(monster, true);
    if (!monster.isActive()) return;
    monster.setCollisionState(true);
    if (monster.getMonsterState() == MONSTERSTATE_ATTACK) monster.stand();
}

// The spell must have an owner. The result is null when the owner doesn't have the spell that
// "nextSpellTmpId" names, and callers have to check for it.
GameSpell* followUpOf(const GameSpell& spell) {
    return spell.getOwner()->findGameSpell(whole(spell, "nextSpellTmpId"));
}

void begin(GameSpell& followUp, GameMonster& monster, const GeneralGameObject& target) {
    // Set before the cast is announced, so whoever hears the event finds the follow-up already in
    // place.
    monster.castingSpell = &followUp;
    tell(Tell::target, &target, followUp);
}

// What a picture calls: the next stage, if spell and caster are still there.
template <class Caster, class Stage>
std::function<void()> later(const GameSpell& spell, Stage stage) {
    // Only the id is kept, since the spell may be gone before the picture calls. The caster is
    // held by a Ref while the stage runs. If it is missing or not of the kind asked for, the stage
    // is skipped silently.
    return [id = spell.getId(), stage] {
        const auto spell = findObject<GameSpell>(id);
        const Ref<Caster> caster(spell ? dynamic_cast<Caster*>(spell->getOwner()) : nullptr);
        if (caster) stage(*caster, *spell);
    };
}

// Just in front of the caster.
void flash(const GeneralGameObject& caster, const GameSpell& spell, std::function<void()> then = {}, int order = 1) {
    EffectShow light = pictureAt(whole(spell, "flashTmpId"), text(spell, "flashAnimation"), caster.getGamePosition());
    // Without a view there is no bone to ask, and the light stays at the caster's position with
    // its default offset.
    if (auto* view = viewOf(caster)) light.offset = view->bone("attachFront");
    light.order = order;
    light.onComplete = std::move(then);
    show(light);
}

// Smoke, an onion where it stood, smoke behind its target, and there it is.
struct OnionBladeLogic : Cast<Can::inBox, Tell::nobody> {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        auto* boss = dynamic_cast<GameMonster*>(spell->getOwner());
        if (!boss || !target) return false;
        // Both checks come before this, so a refused cast leaves the boss visible and open to
        // hits.
        setPresent(*boss, false);
        smoke(*spell, boss->getGamePosition(),
              [targetId = target->getId()](GameMonster& boss, GameSpell& spell) { growOnion(boss, spell, targetId); });
        return true;
    }

 private:
    static void smoke(const GameSpell& spell, const GamePosition& at, auto then) {
        EffectShow cloud = pictureAt(whole(spell, "smokeTmpId"), text(spell, "smokeAnimation"), at);
        // The next stage hangs on an event within the picture, not on its end, so the smoke's
        // animation has to raise one or the chain stops here.
        cloud.onEvent = later<GameMonster>(spell, then);
        show(cloud);
    }

    static void growOnion(GameMonster& boss, GameSpell& spell, Id targetId) {
        EffectShow onion = pictureAt(whole(spell, "onionTmpId"), text(spell, "onionAnimation"), boss.getGamePosition());
        onion.inPerspective = true;
        onion.onEvent = later<GameMonster>(
            spell, [targetId](GameMonster& boss, GameSpell& spell) { playNextStage(boss, spell, targetId); });
        show(onion);
    }

    static void playNextStage(GameMonster& boss, GameSpell& spell, Id targetId) {
        const auto target = findObject<GeneralGameObject>(targetId);
        // The boss hasn't been moved yet, so giving up shows it where it vanished.
        if (!target) return giveUp(boss);
        constexpr float behind = 400;
        const GameOrientation facing = target->getOrientation();
        // Facing is 1 or -1, so the place lies at the target's back: a target at x 1000 facing 1
        // gives 600, and one facing -1 gives 1400.
        const GamePosition place{target->getGamePosition().x - facing * behind, 0, target->getGamePosition().z};
        // Place and facing are copied now. If the target walks off during the smoke, the boss
        // still appears at the chosen spot.
        smoke(spell, place, [=](GameMonster& boss, GameSpell& spell) {
            const auto target = findObject<GeneralGameObject>(targetId);
            GameSpell* followUp = followUpOf(spell);
            // The target, the follow-up and the boss are checked once more, as each may have gone
            // while the smoke played. Only then is the boss moved.
            if (!target || !followUp || !boss.isActive()) return giveUp(boss);
            reappear(boss, place, facing);
            begin(*followUp, boss, *target);
        });
    }
};

// Appears "count" times somewhere on the screen. The animation of the spell it casts there finds this one by
// "linkSpell" and casts it again.
struct AirSuspendedBombLogic : Cast<Can::inBox, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        auto* boss = dynamic_cast<GameMonster*>(spell->getOwner());
        if (!boss) return false;
        // A Bool in "playing" marks a series under way. The first cast copies "count" from the
        // parameters, and repeated casts go on with what is left: a count of 3 goes to 2, 1 and 0.
        if (spell->getVariable("playing").valueType() != value_t::Bool) {
            copyParams(*spell, *spell, {"count"});
            spell->setVariable("playing", true);
        }
        spell->setVariable("count", spell->getVariable("count").getIntValue() - 1);
        setPresent(*boss, false);
        flash(*boss, *spell, later<GameMonster>(*spell, playNextStage));
        return true;
    }

 private:
    static void playNextStage(GameMonster& boss, GameSpell& spell) {
        if (boss.isActive() && !boss.getDefaultTarget()) boss.reCalDefaultTarget();
        // An inactive boss, or one without a scene, gets no target and so gives up below. This
        // also ensures that choosePlace finds a scene.
        const Ref<GeneralGameObject> target(boss.isActive() && boss.getScene() ? boss.getDefaultTarget() : nullptr);
        GameSpell* followUp = followUpOf(spell);
        if (!target || !followUp) {
            // Clears the mark of the series, so that the next cast loads a fresh count instead of
            // going on with the old one.
            spell.removeVariable("playing");
            return giveUp(boss);
        }
        const float targetX = target->getGamePosition().x;
        const GamePosition place = choosePlace(boss, spell, targetX);
        // The boss turns towards its target: to the right of it, it faces -1, otherwise 1.
        reappear(boss, place, place.x > targetX ? -1 : 1);
        flash(boss, spell);
        // Must be set before the follow-up is announced, because its animation uses the link to
        // find its way back to this spell.
        followUp->setVariable("linkSpell", spell.getId());
        begin(*followUp, boss, *target);
    }

    // Within "width" and "height" round the middle of the screen, on free ground.
    static GamePosition choosePlace(const GameMonster& boss, const GameSpell& spell, float targetX) {
        const GameScene& scene = *boss.getScene();
        const Point2D low = scene.getMovableLeftDownPoint(targetX);
        const Point2D high = scene.getMovableRightUpPoint(targetX);
        const auto [screenLeft, screenRight] = groundInSight(scene, targetX);
        const float width = real(spell, "width");
        const float height = real(spell, "height");
        // With the screen from 0 to 1000 and a width of 400, the strip begins at 300. If free
        // ground begins at 350, it begins there instead.
        const float left = std::max(low.x, (screenLeft + screenRight - width) / 2);
        const float bottom = std::max(low.y, (low.y + high.y - height) / 2);
        // The free edge limits the strip as well: from 350 with free ground up to 600, the draw
        // spans 250 instead of 400. Depth works alike, centred on the free ground.
        const float x = left + frandom_between(0, std::min(high.x - left, width));
        const float z = bottom + frandom_between(0, std::min(high.y - bottom, height));
        return {x, boss.getGamePosition().y, z};
    }
};

// A partner leaves a bomb where it stood, and lands outside the blast.
struct HavocFlashInitiative : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        const GeneralGameObject* partner = spell->getOwner();
        if (!partner) return false;
        // Only the view is hidden; unlike the monsters above, the partner keeps its collision
        // state.
        setShown(*partner, false);
        flash(*partner, *spell, later<GeneralGameObject>(*spell, playNextStage));
        return true;
    }

 private:
    static void playNextStage(GeneralGameObject& partner, GameSpell& spell) {
        // The partner is shown before the checks, so it doesn't stay hidden if it can't go on.
        setShown(partner, true);
        if (!partner.isActive() || !partner.getScene()) return;
        // The bomb takes the partner's position, so it has to be left before the partner is moved.
        leaveBomb(spell, partner.getGamePosition());
        moveTo(partner, choosePlace(partner, real(spell, "bombRadius")));
        partner.stand();
        flash(partner, spell, {}, 10);
    }

    static void leaveBomb(GameSpell& spell, const GamePosition& at) {
        // The bomb is an object of the view, so without a running view none is thrown and no step
        // is made for it.
        if (!BattleView::running()) return;
        SpellObjectShow bomb;
        bomb.what = SpellObjectShow::floatBomb;
        bomb.resId = whole(spell, "bombTmplId");
        bomb.enter = text(spell, "bombAnimation");
        bomb.actionId = newStep(spell)->getId();
        bomb.at = at;
        bomb.radius = real(spell, "bombRadius");
        BattleView::running()->throwSpellObject(bomb);
    }

    static GamePosition choosePlace(const GeneralGameObject& partner, float blast) {
        const GameScene& scene = *partner.getScene();
        const float from = partner.getGamePosition().x;
        const Point2D low = scene.getMovableLeftDownPoint(from);
        const Point2D high = scene.getMovableRightUpPoint(from);
        const auto [left, right] = groundInSight(scene, from);
        // The draw is no wider than the free ground or the visible ground, whichever is narrower.
        float x = left + frandom_between(0, std::min(high.x - low.x, right - left));
        const float z = low.y + frandom_between(0, high.y - low.y);
        // A place inside the blast is moved to its rim, to the left if there is room. From x 500
        // with a blast of 200 and the left edge at 0, a draw of 450 becomes 300; with the edge at
        // 400 it becomes 700.
        if (std::abs(x - from) < blast) x = from - left > blast ? from - blast : from + blast;
        return {x, 0, z};
    }
};

}  // namespace

// Files the three vanishing rules under their text keys; their follow-up spells are found through
// the caster, not here.
void registerVanishingSpells() {
    auto& spells = Strategies<SpellLogic>::getInstance();
    spells.add<AirSuspendedBombLogic>("AirSuspendedBombLogic");
    spells.add<HavocFlashInitiative>("HavocFlashInitiative");
    spells.add<OnionBladeLogic>("OnionBladeLogic");
}

}  // namespace qd
