#include <algorithm>
#include <set>

#include "Classes/Object/Partner/Partner.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/UITools.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/meddling/Fray.h"
#include "hud/BattleUILayer.h"
#include "rules/fighting/combat.h"
#include "world/combat/GameEffect.h"
#include "world/instance/GameScene.h"
#include "world/partner/GamePartner.h"

namespace {

// --- The fight ---

bool isFree(Fray& fray) {
    const Standstill& pauses = fray.scene().standstill();
    return !pauses.cutScene() && !pauses.hasKing() && pauses.getPauseLevel() == 0 &&
           fray.scene().hands().takesInput() && Scheduler::get().getTimeScale() == 1;
}

bool goesOn(Fray& fray) {
    for (int second = 0; second < 25 && !isFree(fray); ++second) {
        if (fray.scene().standstill().cutScene()) fray.tap(keyFire);  // somebody may wait for it with his next line
        fray.pass(1);
    }
    return isFree(fray);
}

// --- Everybody ---

bool isDrawnWhereItStands(const AnimationObject& view, const qd::GeneralGameObject& fighter) {
    const Vec2 away = Vec2(ConvertFromGameSpaceToWorldSpace(fighter.getGamePosition())) - view.getPosition();
    return std::abs(away.x) + std::abs(away.y) < 1;
}

// Nothing: it is well.
std::string flawOf(const AnimationObject* view, const qd::GeneralGameObject& fighter) {
    if (!view) return "has no figure";
    if (!view->isVisible()) return "is hidden";
    if (view->isPaused() || fighter.paused) return "stands still";
    if (fighter.isBeExternalControl()) return "is held";
    if (fighter.getGamePosition().y > 1) return "is aloft";
    if (fighter.getHp() <= 0) return "has no health and is up";
    return isDrawnWhereItStands(*view, fighter) ? "" : "is drawn elsewhere";
}

bool isAtEase(Fray& fray, const AnimationObject* view, const qd::GeneralGameObject& fighter) {
    fray.detail = flawOf(view, fighter);
    return fray.detail.empty();
}

bool sheIsAtEase(Fray& fray) {
    return fray.within(12,
                       [&] { return isAtEase(fray, &fray.heroView(), fray.hero()) && fray.heroView().isShootable(); });
}

bool partnersAreAtEase(Fray& fray) {
    constexpr float longestFall = 30;
    return std::ranges::all_of(fray.scene().views().partnersInBattle(), [&](const auto& view) {
        return fray.within(longestFall,
                           [&] { return view->isActive() && isAtEase(fray, view.get(), *view->getGamePartner()); });
    });
}

bool creaturesAreAtEase(Fray& fray) {
    return std::ranges::all_of(fray.foes(), [&](const auto& foe) {
        return fray.within(
            12, [&] { return !foe->isActive() || isAtEase(fray, fray.scene().views().getEnemy(foe->getId()), *foe); });
    });
}

// --- Those who fought before fight again ---

bool fightsAgain(Fray& fray, const qd::GeneralGameObject& fighter) {
    const int& times = fray.casts[fighter.getId()];
    const int before = times;
    constexpr float longestMove = 20;
    return before == 0 ||
           fray.within(longestMove, [&] { return times > before || !fighter.isActive() || fray.foes().empty(); });
}

// Some moves last until all helpers have fallen.
bool creatureFights(Fray& fray) {
    if (fightsAgain(fray, *fray.creature)) return true;
    for (const auto& helper : fray.helpers()) fray.slay(*helper);
    return fightsAgain(fray, *fray.creature);
}

void standBeforeHer(Fray& fray) {
    const qd::GamePosition at = fray.hero().getGamePosition();
    const float width = fray.scene().getCurrentGameScene()->getWidth();
    for (float away = 160; const auto& dummy : fray.dummies) {
        const float x = at.x + float(fray.hero().getOrientation()) * (away += 80);
        qd::moveTo(*dummy, {std::clamp(x, 50.0f, width - 50), 0, at.z});
    }
}

bool partnersFight(Fray& fray) {
    standBeforeHer(fray);  // else nobody runs after those who were washed away
    return std::ranges::all_of(fray.scene().views().partnersInBattle(),
                               [&](const auto& view) { return fightsAgain(fray, *view->getGamePartner()); });
}

// From here on nobody disturbs her.
bool theFallenGo(Fray& fray) {
    return fray.within(20, [&] {
        auto others = fray.helpers();
        others.push_back(fray.creature);
        for (const auto& monster : others)
            if (monster->isCanAttacked()) fray.slay(*monster);
        return std::ranges::none_of(others,
                                    [&](const auto& one) { return fray.scene().views().getEnemy(one->getId()); });
    });
}

// --- What they bear ---

// What else came, as a stun's stars, must have gone again, and what lasts for good must still be there.
std::set<std::string> changesSince(std::map<std::string, int> before, const std::map<std::string, int>& now) {
    std::set<std::string> changes;
    for (const auto& [mark, count] : now)
        if (count > before[mark]) changes.insert(mark + " has come");
    for (const auto& [mark, count] : before)
        if (mark.starts_with("effect") && count > 0 && !now.contains(mark)) changes.insert(mark + " has gone");
    return changes;
}

// Each for itself: a partner may cast the next shield while a found gun's clock still runs.
bool theyBearWhatTheyBore(Fray& fray) {
    constexpr float longestBuff = 30;
    const auto isAsBefore = [&](const AnimationObject& view, const qd::GeneralGameObject& fighter) {
        const auto before = fray.marks.find(fighter.getId());
        if (before == fray.marks.end()) return true;
        std::set<std::string> lasting = changesSince(before->second, marksOf(view, fighter));
        const bool isOver = fray.within(longestBuff, [&] {
            const auto now = changesSince(before->second, marksOf(view, fighter));
            std::erase_if(lasting, [&](const std::string& change) { return !now.contains(change); });
            return lasting.empty() || !fighter.isActive();
        });
        if (!isOver) fray.detail = *lasting.begin();
        return isOver;
    };
    return isAsBefore(fray.heroView(), fray.hero()) &&
           std::ranges::all_of(fray.scene().views().partnersInBattle(),
                               [&](const auto& view) { return isAsBefore(*view, *view->getGamePartner()); });
}

// --- Her legs ---

bool walks(Fray& fray, int key, int direction) {
    const float from = fray.hero().getGamePosition().x;
    fray.tap(key, 0.5f);
    const float to = fray.hero().getGamePosition().x;
    fray.pass(0.3f);
    const bool hasStopped = std::abs(fray.hero().getGamePosition().x - to) < 5;
    return (to - from) * direction > 20 && fray.hero().getOrientation() == direction && hasStopped;
}

bool walksBothWays(Fray& fray) {
    constexpr float middle = 950;
    const bool isRight = fray.hero().getGamePosition().x > middle;
    return isRight ? walks(fray, keyLeft, -1) && walks(fray, keyRight, 1)
                   : walks(fray, keyRight, 1) && walks(fray, keyLeft, -1);
}

// --- Her guns ---

bool isQuiet(Fray& fray) {
    fray.pass(0.5f);
    fray.shots = 0;
    fray.pass(2);
    return fray.shots == 0;
}

// An aimed gun fires when the trigger comes up.
bool fires(Fray& fray) {
    constexpr float longestShot = 1.2f;
    const auto hasFired = [&] { return fray.shots > 0; };
    fray.shots = 0;
    fray.hold(keyFire, true);
    fray.within(longestShot, hasFired);
    fray.hold(keyFire, false);
    return fray.within(0.3f, hasFired);
}

bool isLoadedAtLast(Fray& fray) {
    return fray.within(15, [&] { return fray.hero().getWeaponReloadState() == qd::RELOAD_NONE; });
}

bool firesAtTheFirstPress(Fray& fray) { return isLoadedAtLast(fray) && fires(fray); }

bool firesAfterATurn(Fray& fray) {
    fray.tap(fray.hero().getOrientation() > 0 ? keyLeft : keyRight, 0.15f);
    return fires(fray);
}

bool isQuietWithAnotherGun(Fray& fray) {
    fray.hold(keyFire, true);
    fray.pass(0.4f);
    fray.tap('Q');
    fray.hold(keyFire, false);
    fray.pass(2);
    fray.tap('Q');
    fray.pass(1);
    return isQuiet(fray);
}

// An aimed gun needs a press for each shot.
double woundsDealt(Fray& fray) {
    constexpr int framesOfPress = 45;
    isLoadedAtLast(fray);
    fray.wounds = 0;
    fray.within(5, [&, frame = 0]() mutable {
        standBeforeHer(fray);
        fray.hold(keyFire, ++frame % framesOfPress != 0);
        return false;
    });
    fray.hold(keyFire, false);
    fray.pass(0.5f);
    return fray.wounds;
}

bool foundGunIsFair(Fray& fray) {
    if (fray.foes().empty()) return true;
    const double own = woundsDealt(fray);
    fray.findGatling();
    return woundsDealt(fray) <= 5 * own;  // all may have fallen meanwhile
}

// --- Her skills ---

// With the trigger held as she begins: it comes up before she has done.
bool casts(Fray& fray, int button, int key) {
    const BattleSkillButtonUI& shown = *fray.scene().getUILayer()->getSkillButton(button);
    const bool isMissed = fray.foes().size() < fray.dummies.size();  // some skills strike near her, some far away
    if (!shown.getSpell() || !shown.canCast() || isMissed) return true;
    fray.hold(keyFire, true);
    fray.pass(0.4f);
    fray.blows = 0;
    fray.tap(key, 0.2f);
    fray.hold(keyFire, false);
    const bool isSeen = fray.within(5, [&] {
        standBeforeHer(fray);
        return fray.blows > 0;
    });
    return isSeen && sheIsAtEase(fray);
}

bool castsBoth(Fray& fray) { return casts(fray, 3, '1') && casts(fray, 4, '2'); }

// --- The HUD ---

std::string figureAt(const char* place) {
    const Node* holder = sight::find(place);
    if (!holder) return "";
    for (const auto& child : holder->getChildren())
        if (const auto* label = dynamic_cast<const NumericLabel*>(child.get())) return label->getString();
    return "";
}

bool healthIsTrue(Fray& fray) {
    return figureAt("hpMp/Node_1") ==
           std::to_string(int64_t(fray.hero().getHp())) + "/" + std::to_string(int64_t(fray.hero().getMaxHp()));
}

bool bulletsAreTrue(Fray& fray) {
    const qd::GameWeapon& gun = *fray.hero().getCurrentWeapon();
    return gun.getAmmunitionCap() == -1 ||
           figureAt("bullet/nodeNum1") == std::to_string(std::max(0, gun.getBulletCount()));
}

bool skillButtonsAreTrue(Fray& fray) {
    return std::ranges::all_of(std::array{3, 4}, [&](int number) {
        const BattleSkillButtonUI& button = *fray.scene().getUILayer()->getSkillButton(number);
        return !button.getSpell() || button.canCast() == (button.getSpell()->getPowerCount() > 0);
    });
}

bool partnerButtonsAreTrue(Fray& fray) {
    return std::ranges::all_of(std::array{0, 1}, [&](int which) {
        const Partner* view = fray.scene().views().getActivePartner(which);
        return !view || fray.scene().getUILayer()->getSkillButton(1 + which)->canCast() ==
                            view->getGamePartner()->canBeUseActiveSkill();
    });
}

bool lentSkillIsTrue(Fray& fray) {
    return bool(sight::find("TempSkillButtonUI")) == bool(fray.hero().getTemporarySpell());
}

}  // namespace

const std::vector<Question>& questions() {
    static const std::vector<Question> all{
        {"the fight stands still", goesOn, true},
        {"she isn't on her feet", sheIsAtEase, true},
        {"a partner isn't on his feet", partnersAreAtEase, true},
        {"a creature is hidden, held or aloft", creaturesAreAtEase, true},
        {"the creature doesn't fight any more", creatureFights},
        {"a partner doesn't fight any more", partnersFight},
        {"who has fallen stays", theFallenGo},
        {"she isn't on her feet even now", sheIsAtEase},
        {"somebody bears what is over, or lacks what lasts", theyBearWhatTheyBore},
        {"her gun fires by itself", isQuiet},
        {"she doesn't walk and turn", walksBothWays},
        {"she doesn't fire at the first press", firesAtTheFirstPress},
        {"she doesn't fire after a turn", firesAfterATurn},
        {"a gun that was put away fires by itself", isQuietWithAnotherGun},
        {"a skill doesn't come", castsBoth},
        {"a found gun outdoes her own", foundGunIsFair},
        {"the health bar lies", healthIsTrue},
        {"the bullets are miscounted", bulletsAreTrue},
        {"a skill's button lies", skillButtonsAreTrue},
        {"a partner's button lies", partnerButtonsAreTrue},
        {"the lent skill's button lies", lentSkillIsTrue},
    };
    return all;
}

std::map<std::string, int> marksOf(const AnimationObject& view, const qd::GeneralGameObject& fighter) {
    std::map<std::string, int> marks;
    for (const auto& child : view.getChildren())
        if (child->isVisible()) ++marks[sight::classOf(*child) + " " + std::string(child->getName())];
    for (const auto& effect : fighter.getGameEffectList())
        if (effect->getDuration() < 0) ++marks["effect " + std::to_string(effect->getTmplId())];
    return marks;
}

bool comesToAnEnd(Fray& fray) {
    constexpr const char* pages[] = {"WinUI", "LostUI", "StageLvlupUI", "AccountLvlupUI", "SurvivalEndUI"};
    const auto isShown = [&] {
        return fray.scene().ending().isResultShown() && std::ranges::any_of(pages, sight::find);
    };
    fray.letGo();
    for (int i = 0; i < 40 && !isShown(); ++i) {  // the chest, a talk and a card wait for the player
        fray.tap('\r');
        fray.tap(keyFire);
        if (fray.goesOn()) sheFalls(fray);  // one hero had got up again
        fray.within(2, isShown);
    }
    return isShown();
}
