#include "Classes/Object/CutScene/cut_scene_actions.h"

#include <algorithm>
#include <utility>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/CutSceneManager.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/partner/GamePartner.h"

static const qd::GameAvatar* playersHero() {
    return BattleField::running ? BattleField::running->getGameAvatar() : account().getCurrentGameAvatar();
}

static bool isAboard(int partnerTmplId) {
    const qd::GameInstance* battle = BattleField::running ? BattleField::running->getGameInstance() : nullptr;
    return battle && std::ranges::any_of(battle->getGamePartnerList(), [&](const auto& partner) {
               return std::cmp_equal(partner->getTmplId(), partnerTmplId);
           });
}

void runCutSceneAction(const Value& step) {
    using namespace cutscene;
    const qd::GameAvatar* hero = playersHero();  // who needs no stand-in
    if (hero && std::cmp_equal(hero->getTmplId(), step["unlessHero"].asInt())) return;
    if (has(step, "with") && !isAboard(step["with"].asInt())) return;
    if (has(step, "without") && isAboard(step["without"].asInt())) return;
    static const ActionRows lists[] = {fighterActions(), propActions(), directionActions()};
    for (const ActionRows& rows : lists) {
        const auto row = std::ranges::find(rows, step["action"].asInt(), &ActionRow::code);
        if (row == rows.end() || !has(step, row->required)) continue;
        if (row->anywhere) row->anywhere(step);
        if (row->inBattle && BattleField::running) row->inBattle(step, *BattleField::running);
    }
}

namespace cutscene {

bool has(const Value& step, const std::vector<const char*>& keys) {
    return std::ranges::all_of(keys, [&](const char* key) { return has(step, key); });
}

int drawingOrderAt(float y) { return -static_cast<int>(y / groundFactor); }

namespace {

// --- The camera ---

void moveCamera(const Value& step, BattleField& battle) {
    Node* field = battle.landscape().battleField();
    const Size window = Director::get().getWindowSize();
    const Vec2 point = pointOf(step) * field->getScale();
    const Vec2 to{std::min(window.width / 2 - point.x, 0.0f), std::min(window.height / 2 - point.y, 0.0f)};
    const auto updateLayers = [&battle] { battle.landscape().updateLayers(); };
    field->runAction(sequence(call(updateLayers), moveTo(secondsOf(step), to), call(updateLayers)));
}

void zoomCamera(const Value& step, BattleField& battle) {
    const float scale = std::max(step["scale"].asFloat(), battle.landscape().getMinScreenScale());
    battle.landscape().battleField()->runAction(
        sequence(scaleTo(secondsOf(step), scale), call([&battle] { battle.landscape().resetSrcScale(); })));
}

void switchScene(const Value& step, BattleField& battle) {
    const auto change = [&battle, map = step["map"].asText()] {
        map.empty() ? battle.landscape().changeScene() : battle.landscape().changeSceneTo(map);
    };
    battle.sceneNode()->runAction(sequence(delay(secondsOf(step)), call(change)));
}

// --- Talk ---

// Who isn't named is the player's hero.
void converse(const Value& step, CutScene* player) {
    if (!player) return;
    const qd::GameAvatar* hero = has(step, "name") ? nullptr : playersHero();
    player->showConversation(hero ? hero->getTemplate()->name : step["name"].asText(), step["words"].asText(),
                             hero ? hero->getTemplate()->avatarIcon : step["path"].asText(), step["direction"].asInt());
    if (step["pause"].asBool()) {
        player->waitForTap();
    } else if (has(step, "duration")) {
        player->runAction(sequence(delay(secondsOf(step)), call([player] { player->hideConversation(); })));
    }
}

// In front of the numbers that rise from a fight, and of the HUD while that is there. It goes when nobody speaks any
// more.
Node* speechLayer(BattleField& battle) {
    constexpr const char* name = "speech";
    constexpr int inFrontOfNumbers = 5000;
    Node* hud = battle.getUILayer();
    Node* ground = hud->isVisible() ? hud : battle.landscape().logicLayer();
    if (Node* layer = ground->getChildByName(name)) return layer;
    Node* layer = make<Node>();
    layer->setName(name);
    layer->setScale(ground == hud ? 1 / hud->getScale() : 1);
    ground->addChild(layer, inFrontOfNumbers);
    const auto leaveWhenSilent = [layer] {
        const Ref<Node> kept = layer;
        if (layer->getChildren().empty()) layer->removeFromParent();
    };
    layer->runAction(repeatForever(sequence(delay(0.5f), call(leaveWhenSilent))));
    return layer;
}

void showChatPopo(const Value& step, BattleField& battle) {
    const int target = step["target"].asInt();
    AnimationObject* speaker = target == 1 ? battle.views().avatarView() : nullptr;
    if (target != 1 && target != 2 && has(step, "tag")) {
        speaker = dynamic_cast<AnimationObject*>(battle.landscape().logicLayer()->getChildByTag(step["tag"].asInt()));
    }
    if (speaker) speaker->showPopo(speechLayer(battle), step["words"].asText(), secondsOf(step));
}

void playBossShow(const Value& step, BattleField& battle) {
    CutScene* player = battle.standstill().cutScene();
    if (!player) return;
    player->showBossShow(step["id"].asInt());
    player->hold();
    player->runAction(sequence(delay(has(step, "duration") ? secondsOf(step) : 1), call([player] {
                                   player->hideBossShow();
                                   player->goOn();
                               })));
}

// --- The game ---

void send(const Value& step, auto data) { Events::get().dispatch(step["event"].asText(), &data); }

void enableTrigger(const Value& step, BattleField& battle) {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!instance) return;
    qd::GameScene* scene = has(step, "sceneId") ? nullptr : battle.getCurrentGameScene();
    for (const auto& each : instance->getGameSceneList())
        if (static_cast<int>(each->getSceneTemplateId()) == step["sceneId"].asInt()) scene = each;
    if (!scene) return;
    const auto trigger = static_cast<uint16_t>(step["triggerId"].asInt());
    step["type"].asInt() == 1 ? scene->enableTrigger(trigger) : scene->disableTrigger(trigger);
}

void activeInstanceObjective(const Value& step, BattleField& battle) {
    if (qd::GameInstance* instance = battle.getGameInstance()) {
        instance->activeInstanceObjective(static_cast<uint16_t>(step["step"].asInt()));
    }
}

// --- Sound ---

void playEffectAudio(const Value& step) {
    const std::string path = step["path"].asText();
    if (!path.empty()) OptionManager::playEffect(path.c_str());
}

void playMusic(const Value& step) {
    const std::string path = step["path"].asText();
    if (path.empty() || !OptionManager::isBackgroundMusicEnabled()) return;
    Audio::get().stopMusic();
    Audio::get().playMusic(path);
}

}  // namespace

ActionRows directionActions() {
    return {
        {10, "MoveCamera", {"x", "y", "duration"}, moveCamera},
        {11, "ZoomCamera", {"scale", "duration"}, zoomCamera},
        {17,
         "ShowConversation",
         {"words", "pause", "direction", "character"},
         [](const Value& step, BattleField& battle) { converse(step, battle.standstill().cutScene()); }},
        {19, "ShowChatPopo", {"duration", "words", "target"}, showChatPopo},
        {20, "SendGuideEvent", {"event"}, nullptr, [](const Value& step) { send(step, step["cutSceneId"].asInt()); }},
        {21, "EnableTrigger", {"triggerId", "type"}, enableTrigger},
        {22, "ActiveInstanceObjective", {"step"}, activeInstanceObjective},
        {23, "SendCusTomEvent", {"event"}, nullptr, [](const Value& step) { send(step, step["result"].asBool()); }},
        {26, "SwitchScene", {}, switchScene},
        {31, "PlayEffectAudio", {"path"}, nullptr, playEffectAudio},
        {32, "PlayBGMAudio", {"path"}, nullptr, playMusic},
        {33, "PlayBossShow", {"id"}, playBossShow},
        {100,
         "StageBeginShowConv",
         {"words", "pause", "path", "direction"},
         nullptr,
         [](const Value& step) {
             converse(step, dynamic_cast<CutScene*>(CutSceneManager::getInstance()->getCutScene()));
         }},
    };
}

}  // namespace cutscene
