// What happens when the avatar walks into a trigger. They reach every scene of the instance.
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "rules/registration.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameTrigger.h"
#include "world/instance/scene_messages.h"
#include "world/strategies.h"

namespace qd {

namespace {

GameSection* findSection(const TriggerEvent* event, const GameTrigger* trigger) {
    const GameScene* here = trigger->getScene();
    const AnyValue& sceneId = trigger->getTriggerEventBaseParam("sceneId", event);
    const AnyValue& sectionId = trigger->getTriggerEventBaseParam("sectionId", event);
    if (!here || !here->getInstance() || sceneId.valueType() != value_t::Int || sectionId.valueType() != value_t::Int)
        return nullptr;
    for (const auto& scene : here->getInstance()->getGameSceneList())
        if (scene->getSceneTemplateId() == uint32_t(sceneId.getIntValue()))
            return scene->getGameSectionByTmplId(uint16_t(sectionId.getIntValue()));
    return nullptr;
}

struct TriggerCutSceneLogic : TriggerEventLogic {
    void onEvent(const TriggerEvent* event, GameTrigger* trigger) const override {
        const AnyValue& id = trigger->getTriggerEventBaseParam("cutsceneId", event);
        const auto* script = id.valueType() == value_t::Int ? getTemplate<CutSceneTemplate>(id.getIntValue()) : nullptr;
        CutSceneMsg message;
        if (script && trigger->getScene() && createCutSceneMsg(*script, message))
            emit(*trigger->getScene(), ev::StartCutScene, message);
    }
};

struct TriggerSectionLogic : TriggerEventLogic {
    void onEvent(const TriggerEvent* event, GameTrigger* trigger) const override {
        if (auto* section = findSection(event, trigger)) section->onEnable(false);
    }
};

struct TriggerUnlockSectionLogic : TriggerEventLogic {
    void onEvent(const TriggerEvent* event, GameTrigger* trigger) const override {
        if (auto* section = findSection(event, trigger)) section->onUnlock();
    }
};

}  // namespace

void registerTriggerEventLogics() {
    auto& events = Strategies<TriggerEventLogic>::getInstance();
    events.add<TriggerCutSceneLogic>("TriggerCutSceneLogic");
    events.add<TriggerSectionLogic>("TriggerSectionLogic");
    events.add<TriggerUnlockSectionLogic>("TriggerUnlockSectionLogic");
}

}  // namespace qd
