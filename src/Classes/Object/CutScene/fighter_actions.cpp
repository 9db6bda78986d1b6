// What a cut scene has the hero, the partners and monsters do.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/cut_scene_actions.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/CreateTemporaryPartnerFactor.h"
#include "world/partner/GamePartner.h"

namespace cutscene {
namespace {

// --- What all fighters do alike ---

template <class View>
void placeAt(View* view, Vec2 point, float height = 0) {
    view->setGamePosition({point.x, height, (point.y - height) / groundFactor});
    view->setLocalZOrder(drawingOrderAt(point.y - height));
}

void turn(qd::GeneralGameObject* fighter, const Value& step) {
    const int direction = step["direction"].asInt();
    if (fighter && direction != 0 && direction != fighter->getOrientation()) fighter->setOrientation(direction);
}

template <class View>
void walk(View* view, Vec2 to, float seconds, Fn<> arrived = {}) {
    view->resume();
    view->walk();
    view->runAction(sequence(moveTo(seconds, to), call([view, to, arrived] {
                                 view->stand();
                                 placeAt(view, to, std::is_same_v<View, Partner> ? 0 : view->zCoordinate);
                                 if (arrived) arrived();
                             })));
}

// Whether it was an animation of its own name, which only one of a group plays.
template <class View>
bool act(View* view, const Value& step) {
    const std::string name = step["animation"].asText();
    const bool full = name != "stun" && name != "death" && step["isFullAnimation"].asBool();
    view->resume();
    if (name == "stun") {
        view->stun();
    } else if (name == "death" || full) {
        view->clearExtraTracks();
        view->play(name);
        if (name == "death") view->play("emDeath");
    } else {
        view->stand();
    }
    return full;
}

// --- The hero ---

void moveAvatar(const Value& step, Avatar& hero) {
    turn(hero.getGameAvatar(), step);
    walk(&hero, pointOf(step), secondsOf(step));
}

void playAvatarAnimation(const Value& step, Avatar& hero) {
    if (step["animation"].asText() != "victory") return static_cast<void>(act(&hero, step));
    hero.resume();
    hero.showPrivateWeapon();
    hero.clearExtraTracks();
    hero.play("emCool");
    hero.play("victory");
}

void setAvatarPosition(const Value& step, Avatar& hero) { placeAt(&hero, pointOf(step), hero.zCoordinate); }

void showAvatar(const Value&, Avatar& hero) { hero.setVisible(true); }

void hideAvatar(const Value&, Avatar& hero) {
    if (Weapon* weapon = hero.getCurrentWeapon()) weapon->setState(static_cast<qd::WeaponState>(4));
    hero.stand();
    hero.setVisible(false);
}

template <void (*run)(const Value&, Avatar&)>
void onHero(const Value& step, BattleField& battle) {
    if (Avatar* hero = battle.views().avatarView()) run(step, *hero);
}

// --- Monsters ---

void moveMob(const Value& step, BattleField& battle) {
    if (Enemy* view = battle.views().getEnemy(step["enemyId"].asInt64())) walk(view, pointOf(step), secondsOf(step));
}

void setMonsterPosition(const Value& step, BattleField& battle) {
    const qd::GameScene* scene = battle.getCurrentGameScene();
    if (!scene) return;
    for (const auto& monster : scene->getGameMonsterList()) {
        Enemy* view = battle.views().getEnemy(monster->getId());
        if (view && std::cmp_equal(monster->getTmplId(), step["monsterTmplId"].asInt())) placeAt(view, pointOf(step));
    }
}

// --- Partners, numbered from 1; "x1", "y1" … are their places ---

using Troupe = std::vector<std::pair<int, Partner*>>;

bool isWaiting(const qd::GamePartner& partner) {
    return partner.getPartnerBattleState() == qd::PARTNER_BATTLESTATE_ASSIST;
}

Troupe lentPartners(BattleField& battle) {
    Troupe troupe;
    int number = 0;
    for (const auto& partner : account().getTemporaryPartners()) {
        ++number;
        if (Partner* view = battle.views().getPartner(partner->getId())) troupe.emplace_back(number, view);
    }
    return troupe;
}

Troupe selectedPartners(BattleField& battle, int slots) {
    Troupe troupe;
    for (int slot = 1; slot <= slots; ++slot) {
        const qd::GamePartner* partner = account().getSelectedPartner(slot);
        if (Partner* view = partner ? battle.views().getPartner(partner->getId()) : nullptr)
            troupe.emplace_back(slot, view);
    }
    return troupe;
}

// Scripts reach as many of the player's own partners as the stage has lent.
Troupe scriptedPartners(BattleField& battle) {
    Troupe troupe = selectedPartners(battle, account().getTemporaryPartners().size());
    std::erase_if(troupe, [](const auto& member) { return isWaiting(*member.second->getGamePartner()); });
    return troupe;
}

std::optional<Vec2> placeOf(const Value& step, int number) {
    const Value& x = step["x" + std::to_string(number)];
    const Value& y = step["y" + std::to_string(number)];
    if (x.isNull() || y.isNull()) return {};
    return Vec2{x.asFloat(), y.asFloat()};
}

void setPartnerPosition(const Value& step, BattleField& battle) {
    for (const auto& [slot, view] : selectedPartners(battle, account().getPartnerPositionSize())) {
        const auto place = placeOf(step, slot);
        if (!place) continue;
        view->stopAllActions();
        view->stand();
        view->setVisible(true);
        placeAt(view, *place);
    }
}

void movePartners(const Value& step, const Troupe& troupe, bool lent) {
    for (const auto& [number, view] : troupe) {
        const auto place = placeOf(step, number);
        if (!place) continue;
        turn(view->getGamePartner(), step);
        walk(view, *place, secondsOf(step), [view = view, step, lent] {
            if (!lent) return;
            view->stopAllActions();
            view->setVisible(true);
            view->runAction(call([view, step] { turn(view->getGamePartner(), step); }));
        });
    }
}

void playPartnersAnimation(const Value& step, const Troupe& troupe) {
    for (const auto& [number, view] : troupe) {
        if (act(view, step)) return;
    }
}

void showPartners(BattleField& battle, bool shown) {
    for (int slot = 0; slot < 8; ++slot) {
        Partner* view = battle.views().getPartnerWithPosForUI(slot);
        if (view && view->getGamePartner() && !isWaiting(*view->getGamePartner())) view->setVisible(shown);
    }
}

template <class A, class B>
void befriend(A& one, B& other) {
    one.addFavorite(&other, other.getMyFavorite());
    other.addFavorite(&one, one.getMyFavorite());
}

void createPartnerTemporary(const Value& step, BattleField& battle) {
    qd::GameScene* scene = battle.getCurrentGameScene();
    if (!scene || !battle.views().avatarView()) return;
    qd::GamePartner* partner =
        qd::CreateTemporaryPartnerFactor::getInstance()->createGamePartner(step["partnerId"].asInt());
    if (!partner) return;
    account().addGamePartnerTemporary(partner);
    account().addGamePartner(partner);
    account().initPartnerLocation();
    const int location = account().getTmpPartnerLocation(partner->getId());
    if (location < 0) return;

    qd::GameAvatar& hero = *battle.views().avatarView()->getGameAvatar();
    partner->camp = 1;
    befriend(*partner, hero);
    for (const auto& [slot, view] : scriptedPartners(battle)) befriend(*partner, *view->getGamePartner());

    Partner* view = battle.views().createSinglePartner(partner->getId(), location);
    scene->enterScene(partner);
    partner->setPartnerBattleState(qd::PARTNER_BATTLESTATE_ATTACK);
    partner->stand();
    if (!view) return;
    view->setGamePosition(hero.getPartnerNearPos());
    view->setVisible(true);
}

}  // namespace

ActionRows fighterActions() {
    using Step = const Value&;
    return {
        {1, "MoveAvatar", {"x", "y", "duration"}, onHero<moveAvatar>},
        {2, "SetAvatarPosition", {"x", "y"}, onHero<setAvatarPosition>},
        {5, "CreateMob", {}},
        {6, "MoveMob", {"enemyId", "x", "y", "duration"}, moveMob},
        {14, "PlayAvatarAnimation", {"animation"}, onHero<playAvatarAnimation>},
        {15, "PlayMobAnimation", {}},
        {24, "SetPartnerPosition", {}, setPartnerPosition},
        {25, "SetMonsterPosition", {"x", "y", "monsterTmplId"}, setMonsterPosition},
        {27, "HidePartners", {}, [](Step, BattleField& battle) { showPartners(battle, false); }},
        {28, "ShowPartners", {}, [](Step, BattleField& battle) { showPartners(battle, true); }},
        {29,
         "PlayPartnersAnimation",
         {"animation"},
         [](Step step, BattleField& battle) { playPartnersAnimation(step, scriptedPartners(battle)); }},
        {30,
         "MovePartners",
         {},
         [](Step step, BattleField& battle) { movePartners(step, scriptedPartners(battle), false); }},
        {34,
         "MoveTempPartners",
         {},
         [](Step step, BattleField& battle) { movePartners(step, lentPartners(battle), true); }},
        {35,
         "PlayTempPartnerAnimation",
         {"animation"},
         [](Step step, BattleField& battle) { playPartnersAnimation(step, lentPartners(battle)); }},
        {36, "ShowAvatar", {}, onHero<showAvatar>},
        {37, "HideAvatar", {}, onHero<hideAvatar>},
        {38, "CreatePartnerTemporary", {"partnerId"}, createPartnerTemporary},
    };
}

}  // namespace cutscene
