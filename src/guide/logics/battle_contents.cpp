// What lessons do in a battle, and the way into their own one. Without a battle they do nothing.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "guide/GuideSystemManager.h"
#include "guide/logics/town.h"
#include "guide/pieces/pieces.h"
#include "hud/BattleUILayer.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameMonster.h"
#include "world/partner/CreateTemporaryPartnerFactor.h"
#include "world/partner/GamePartner.h"

namespace guide {
namespace {

std::string numbered(const char* key, int number) { return format(key, {number}); }

// Acts on the battle on the screen, and leaves nothing there.
Show inBattle(auto act) {
    return [act](GuideEvent& step) -> Node* {
        if (BattleFieldScene* battle = BattleFieldScene::getRuningInstance(); battle && battle->views().avatarView())
            act(*battle, step);
        return nullptr;
    };
}

// --- The way in ---

void enterStage(GuideEvent& step) {
    auto& world = *qd::GameWorld::getInstance();
    const auto stageId = static_cast<uint32_t>(step.getContentParam("stageId").asInt());
    qd::GameStage* stage = account().getGameStageByTmplId(stageId);
    if (!stage) stage = account().unlockStage(stageId);
    const qd::Id id = world.newId(qd::ObjectKind::Instance);
    qd::GameAvatar* hero = account().getCurrentGameAvatar();
    if (stage) stage->setInstanceDropBoxItems();
    const qd::StageTemplate* rules = stage ? stage->getTemplate() : nullptr;
    if (!rules || !hero ||
        !world.createAndAddGameInstance(id, rules->plotInstanceTmplId, stage->getId(), hero, rules->stageLevel,
                                        rules->monsterDictLevel, {}, false, false))
        return logError("EnterGuideInstanceContentLogic::run failed!");
    GuideSystemManager::getInstance()->setPushIntoInstance(true);
    GuideSystemManager::getInstance()->endsWithBattle(step.getOwnerBlock());
    world.setBattleEntranceData({});
    LoadingSence::enterInstance(rules->tmplId, rules->plotInstanceTmplId, id, hero->getId(), "", true);
}

// --- Pauses ---

void pause(BattleFieldScene& battle, bool on) {
    battle.standstill().setPauseLevel(on ? Standstill::everythingPaused : 0);
    battle.standstill().setGameInstancePauseLevel(on ? Standstill::worldPaused : 0);
    raise(on ? ev::TimePause : ev::Resume);
}

// --- The hero ---

void walk(BattleFieldScene& battle, GuideEvent& step) {
    const Ref<Avatar> hero = battle.views().avatarView();
    const Vec2 goal(step.getContentParam("posX").asFloat(), step.getContentParam("posY").asFloat());
    const auto arrive = [hero = Weak<Avatar>(hero), step = Weak<GuideEvent>(&step), goal] {
        if (!hero) return;
        hero->stand();
        hero->setGamePosition(ConvertPositionToGameSpace({goal.x, goal.y, hero->getGamePosition3D().y}));
        if (const Ref<GuideEvent> kept = step.get()) kept->onComplete();
    };
    const int facing = step.getContentParam("orientation").asInt();
    if (facing != 0 && facing != hero->getOrientation())
        hero->getGameAvatar()->setOrientation(static_cast<qd::GameOrientation>(facing));
    hero->resume();
    hero->walk();
    hero->runAction(sequence(moveTo(step.getContentParam("duration").asFloat(), goal), call(arrive)));
}

void lendSkills(BattleFieldScene& battle, GuideEvent& step) {
    qd::GameAvatar& hero = *battle.getGameAvatar();
    const auto lend = [&](const char* skill, const char* level, auto choose, auto get, int button) {
        if (step.getContentParam(skill).isNull()) return;
        (hero.*choose)(static_cast<uint32_t>(step.getContentParam(skill).asInt()));
        qd::GameSpell* lent = (hero.*get)();
        if (lent) lent->setSpellLevel(step.getContentParam(level).asInt());
        battle.getUILayer()->getSkillButton(button)->setSpell(lent);
    };
    using qd::GameAvatar;
    lend("skillTmplId1", "skillLevel1", &GameAvatar::setTempSkillFirstTmpId, &GameAvatar::getTempSkillFirst, 4);
    lend("skillTmplId2", "skillLevel2", &GameAvatar::setTempSkillSecondTmpId, &GameAvatar::getTempSkillSecond, 3);
}

// --- The field ---

void markGoal(BattleFieldScene&, GuideEvent& step) {
    const auto number = [&step](const char* key) { return step.getContentParam(key).asFloat(); };
    const Vec2 middle = ConvertFromWorldSpaceToGameSpace({number("offset_x"), number("offset_y")});
    Rect goal{middle.x - number("width") / 2, middle.y - number("height") / 2, number("width"), number("height")};
    raise(ev::OpenAddDynamicArrow, goal);
}

qd::GameSection* sectionOf(BattleFieldScene& battle, GuideEvent& step) {
    qd::GameScene* scene = battle.getCurrentGameScene();
    const auto id = static_cast<uint16_t>(step.getContentParam("sectionId").asInt());
    return scene ? scene->getGameSectionByTmplId(id) : nullptr;
}

void spawn(BattleFieldScene& battle, GuideEvent& step) {
    qd::GameSection* section = sectionOf(battle, step);
    if (!section) return;
    const qd::GamePosition hero = battle.getGameAvatar()->getGamePosition();
    const qd::GameScene& scene = *section->getScene();
    for (int i = 1; i <= step.getContentParam("count").asInt(); ++i) {
        const auto param = [&](const char* key) { return step.getContentParam(numbered(key, i)); };
        qd::MonsterSequence one;
        one.monsterTmplId = static_cast<uint32_t>(param("tmplId%d").asInt());
        one.amount = 1;
        one.camp = 2;
        const float depth = std::clamp(hero.z + param("posY%d").asFloat(), scene.getGroudDown(), scene.getGroudUp());
        const qd::Id id = qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster);
        if (qd::GameMonster* monster = section->spawnMonster(id, one, {hero.x + param("posX%d").asFloat(), depth}, 0))
            monster->setCollisionState(false);
    }
}

void showSign(BattleFieldScene&, GuideEvent& step) {
    const auto param = [&step](const char* key) { return step.getContentParam(key); };
    raise(qd::ev::ShowSpineInWindow, qd::ShowSpineInWindowMsg{.x = param("x").asFloat(),
                                                              .y = param("y").asFloat(),
                                                              .resourceId = param("resourceId").asInt(),
                                                              .animation = param("animation").asText(),
                                                              .tag = static_cast<int>(param("tag").asFloat()),
                                                              .repeat = param("repeat").asBool()});
}

// --- A partner for the time of the battle ---

void lendPartner(BattleFieldScene& battle, GuideEvent& step) {
    qd::GameAccount& account = *qd::getCurrentGameAccount();
    qd::GameInstance* instance = battle.getGameInstance();
    qd::GameScene* scene = battle.getCurrentGameScene();
    qd::GameAvatar& hero = *battle.getGameAvatar();
    const Ref<qd::GamePartner> partner = qd::CreateTemporaryPartnerFactor::getInstance()->createGamePartner(
        static_cast<uint32_t>(step.getContentParam("partnerTmplId").asInt()));
    if (!partner || !instance || !scene) return;
    account.addGamePartnerTemporary(partner);
    account.addGamePartner(partner);
    account.initPartnerLocation();
    partner->formationRole = qd::PARTNER_BATTLESTATE_ATTACK;

    instance->addGamePartner(partner);
    partner->camp = 1;
    partner->addFavorite(&hero, hero.getMyFavorite());
    hero.addFavorite(partner, partner->getMyFavorite());
    scene->enterScene(partner);
    instance->onEnter(partner);

    battle.views().createSinglePartner(partner->getId(), 0);
    hero.clearPartnerPosList();
    partner->setGamePosition(hero.getPartnerNearPos());
    battle.getUILayer()->setCurrentPartnerGroup(0, false);
    partner->stand();
    if (Partner* view = battle.views().getPartner(partner->getId())) view->setVisible(true);
}

Show forLentPartners(auto act) {
    return inBattle([act](BattleFieldScene&, GuideEvent&) {
        for (const auto& partner : qd::getCurrentGameAccount()->getTemporaryPartners()) act(*partner);
    });
}

// --- The HUD ---

Node* hudNode(const std::string& name) {
    BattleFieldScene* battle = BattleFieldScene::getRuningInstance();
    return battle && battle->getUILayer() ? KLUIHelper::seekNodeByName(battle->getUILayer(), name) : nullptr;
}

void showHud(BattleFieldScene&, GuideEvent& step) {
    for (int i = 1; i <= step.getContentParam("count").asInt(); ++i)
        if (Node* widget = hudNode(step.getContentParam(numbered("widgetName%d", i)).asText()))
            widget->setVisible(step.getContentParam("visible").asBool());
}

// Who has run past the place to be reached has to turn back. A skill is pointed at while it is ready: then it has a
// ring.
Node* pointedAt(const std::string& name, float goalX) {
    Node* widget = hudNode(name);
    if (auto* stick = dynamic_cast<PositionControlerUI*>(widget))
        return stick->whereToSteer(BattleField::running->getGameAvatar()->getGamePosition().x > goalX);
    const auto* skill = dynamic_cast<BattleSkillButtonUI*>(widget);
    return skill ? skill->getChild("imgFgBig") : widget;
}

template <class Piece>
Node* pointAtHud(GuideEvent& step) {
    const std::string name = step.getContentParam("widgetName").asText();
    const base::Value& place = step.getCompleteParam("offset_x");
    const float goalX = place.isNull() ? std::numeric_limits<float>::max() : place.asFloat();
    Node* widget = pointedAt(name, goalX);
    if (!widget) return nothingToShow(step);
    auto* piece = Piece::create(&step);
    piece->seekAlways([name, goalX] { return pointedAt(name, goalX); });  // keys and fingers have places of their own
    piece->bindToNode(widget);
    return piece;
}

Node* holdAndPointAtHud(GuideEvent& step) {
    BattleFieldScene* battle = BattleFieldScene::getRuningInstance();
    Node* piece = pointAtHud<GIUG::ButtonForceGuide>(step);
    if (battle && piece && !step.getContentParam("pause").isNull()) pause(*battle, true);
    return piece;
}

void letGo(GuideEvent& step) {
    BattleFieldScene* battle = BattleFieldScene::getRuningInstance();
    if (battle && !step.getContentParam("pause").isNull()) pause(*battle, false);
}

Node* pointWithinHud(GuideEvent& step) {
    const std::string name = step.getContentParam("widgetName").asText();
    const std::string child = step.getContentParam("childName").asText();
    Node* widget = hudNode(name);
    if (!widget) logError("%s can't not be found", name.c_str());
    Node* part = widget ? KLUIHelper::seekNodeByName(widget, child) : nullptr;
    if (widget && !part) logError("child %s can't not be found", child.c_str());
    if (!part) return nothingToShow(step);
    auto* piece = UIFunctionWidgetGuide::create(&step);
    piece->bindToNode(part);
    return piece;
}

Target autoFightButton(GuideEvent&) {
    return targetOf(dynamic_cast<SystemFunctionUI*>(hudNode("pause")), &SystemFunctionUI::getAutoFightButton,
                    &SystemFunctionUI::guideAutoFightButtonClick);
}

}  // namespace

std::vector<ContentRow> battleContents() {
    using Battle = BattleFieldScene&;
    using Step = GuideEvent&;
    const auto flag = [](Step step, const char* key) { return step.getContentParam(key).asBool(); };
    return {
        {1, "EnterGuideInstanceContentLogic",
         [](Step step) -> Node* {
             enterStage(step);
             return nullptr;
         }},
        {2, "BattleMoveArrowContentLogic", inBattle(markGoal)},
        {3, "SetBattleUIVisibleContentLogic", inBattle(showHud)},
        {4, "BattleJoyStickContentLogic", [](Step) -> Node* { return nullptr; }},
        {5, "BattleButtonClickContentLogic", [](Step) -> Node* { return nullptr; }},
        {9, "InstanceFunctionUIForceLogic", pointWithinHud},
        {14, "AvatarOrientationContentLogic", inBattle([](Battle battle, Step step) {
             const bool toLeft = step.getContentParam("orientation").asInt() == -1;
             battle.getGameAvatar()->setOrientation(static_cast<qd::GameOrientation>(toLeft ? -1 : 1));
         })},
        {15, "SpawnMonsterContentLogic", inBattle(spawn)},
        {16, "MoveAvatarContentLogic", inBattle(walk)},
        {17, "EnableAvatarMoveContentLogic",
         inBattle([flag](Battle battle, Step step) { battle.hands().enableMove(flag(step, "enableMove")); })},
        {18, "BattleMonsterPauseContentLogic", inBattle([flag](Battle battle, Step step) {
             battle.standstill().handlerMonsterPauseStatus(flag(step, "resume"));
         })},
        {19, "GuideInstanceButtonForceGuideContentLogic", holdAndPointAtHud, letGo},
        {20, "AvatarTempSkillContentLogic", inBattle(lendSkills)},
        {21, "DestroyAvatarTempSkillsContentLogic",
         inBattle([](Battle battle, Step) { battle.getGameAvatar()->destroyTempSkills(); })},
        {22, "SetSectionLockContentLogic", inBattle([flag](Battle battle, Step step) {
             if (qd::GameSection* section = sectionOf(battle, step))
                 flag(step, "unlock") ? section->onUnlock() : section->onLock();
         })},
        {23, "SetGoGoGoVisibleContentLogic", inBattle(showSign)},
        {24, "AddTempPartnerContentLogic", inBattle(lendPartner)},
        {25, "GuideInstanceButtonUnForceGuideContentLogic", pointAtHud<GIUG::ButtonUnForceGuide>},
        {26, "FullTempPartnerAngerContentLogic", forLentPartners([](qd::GamePartner& partner) {
             partner.addSkillAnger(qd::ServerConfigTemplate::getInstance()->partnerSkillAnger, false);
         })},
        {27, "SetTempPartnerStayContentLogic", forLentPartners([](qd::GamePartner& partner) { partner.stay(); })},
        {28, "SetBattlePauseLevelContentLogic",
         inBattle([flag](Battle battle, Step step) { pause(battle, flag(step, "pause")); })},
        {98, "AutoFightClickContentLogic", Pointer(autoFightButton)},
    };
}

}  // namespace guide
