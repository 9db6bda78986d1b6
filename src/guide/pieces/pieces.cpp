#include "guide/pieces/pieces.h"

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/Widget/TalkConversation.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "engine/widgets/key_mark.h"

using namespace engine;

// --- They point at a widget ---

void UISpineClickForceGuide::onTapInside() {
    const std::string event = param("eventName").asText();
    complete();
    Events::get().dispatch(event);
}

void UIChooseStageForceGuide::onTapInside() {
    StageChoice choice{.stageId = param("stageTmpId").asInt()};
    complete();
    raise(MsgName::enterChooseLevelPage, choice);
}

void MainSceneButtonForceGuide::onTapInside() {
    const Ref<Node> kept = this;
    const std::string event = param("eventName").asText();
    int type = param("type").asInt();
    param("type").isNull() ? Events::get().dispatch(event) : Events::get().dispatch(event, &type);
    complete();
}

Rect CommonButtonForceGuide::measure(const Node& widget) const {
    if (appointed.width <= 0) return PointingPiece::measure(widget);
    const Size size{2 * appointed.width, 2 * appointed.height};
    const Vec2 origin = widget.toWorld(
        {-appointed.width * param("anchorNodeX").asFloat(), -appointed.height * param("anchorNodeY").asFloat()});
    return {origin.x, origin.y, size.width, size.height};
}

void CommonButtonForceGuide::onTapInside() {
    const Ref<GuideEvent> kept = step.get();
    if (!handler || !kept || std::exchange(isUsed, true)) return;
    setVisible(false);
    handler(kept);
}

// --- They explain ---

void CommonDescriptionForceGuide::doLayout() {
    const float direction = param("direction").isNull() ? -1 : param("direction").asFloat();
    if (Sprite* hand = SpriteFactory::getInstance()->createSprite("ui/guide/Image-Shou.png")) {
        const float width = hand->getContentSize().width;
        hand->setScale(2 * direction, 2);
        hand->setPosition(target.x + target.width / 2 + direction * width + param("offsetX").asFloat(),
                          target.y + target.height / 2 + param("offsetY").asFloat());
        const Vec2 to{-100 * direction, 0};
        hand->runAction(repeatForever(sequence(moveBy(0.5f, to), moveBy(0.5f, to * -1))));
        addChild(hand);
    }
    addRemindAndMessage();
}

void CommonTalkForceGuide::show() {
    addTalk(words());
    putOnStage();
}

void CommonTalkForceGuide::addTalk(const std::string& words) {
    talk = newWidget<TalkConversation>();
    talk->setData(param("name").asText(), words, param("path").asText(), param("direction").asInt());
    talk->setScale(2);
    KeyMark::put(*talk, {keyBack});
    addChild(talk, inFront);
}

std::string TeamNameTalkForceGuide::words() const { return format(param("words").asText(), {account().name}); }

UIGuideDialog* UIGuideDialog::create(int direction, const std::string& path, const std::string& name,
                                     const std::string& words) {
    auto* dialog = make<UIGuideDialog>();
    auto* talk = newWidget<TalkConversation>();
    const Size size{talk->getContentSize().width * 2, talk->getContentSize().height * 2};
    talk->setAnchorPoint({0, 0});
    talk->setScale(2);
    talk->setPosition(talk->getContentSize().width / 2, talk->getContentSize().height / 2);
    talk->setData(name, words, path, direction);
    dialog->setContentSize(size);
    dialog->addChild(talk);
    return dialog;
}

// --- In a battle ---

void UIGuideSketchMap::show() {
    BattleField* battle = BattleField::running;
    if (!battle) return;
    if (!param("pause").isNull()) {
        battle->standstill().setPauseLevel(Standstill::everythingPaused);
        battle->standstill().setGameInstancePauseLevel(Standstill::worldPaused);
        raise(ev::TimePause);
    }
    const Size size = getContentSize();
    addChild(ColorLayer::create({0, 0, 0, 128}));
    if (Sprite* sketch = SpriteFactory::getInstance()->createSprite(param("path").asText())) {
        sketch->setScale(param("scale").asFloat());
        sketch->setPosition(size.width * param("posXPercent").asFloat(), size.height * param("posYPercent").asFloat());
        addChild(sketch);
        addPlace(sketch->getBoundingBox());
        KeyMark::put(*place, {'\r', keyBack});
    }
    battle->sceneNode()->addChild(this, inFront + 1);
}

void UIGuideSketchMap::onTap(const Touch&) {
    if (BattleField* battle = BattleField::running; battle && !param("pause").isNull()) {
        battle->standstill().setPauseLevel(0);
        battle->standstill().setGameInstancePauseLevel(0);
        raise(ev::Resume);
    }
    complete();
}

Rect GIUG::ButtonForceGuide::measure(const Node& widget) const {
    Rect area = PointingPiece::measure(widget);
    area.x -= area.width * param("anchorX").asFloat();
    area.y -= area.height * param("anchorY").asFloat();
    return area;
}

void GIUG::ButtonForceGuide::doLayout() {
    const Size size = getContentSize();
    const auto share = [this](const char* key, float otherwise) {
        return param(key).isNull() ? otherwise : param(key).asFloat();
    };
    addHand();
    for (const char* key : {"bgPath", "contentPath"}) {
        if (param(key).isNull()) continue;
        Sprite* picture = SpriteFactory::getInstance()->createSprite(param(key).asText());
        if (!picture) continue;
        picture->setScale(2);
        picture->setPosition(size.width * share("percentX", 0.5f), size.height * share("percentY", 0.7f));
        addChild(picture);
    }
    addRemindAndMessage();
}

bool GIUG::ConversationGuide::init() {
    addTalk(param("word").asText());
    return CommonTalkForceGuide::init();
}

void GIUG::ConversationGuide::onTap(const Touch&) {
    if (BattleField::running) {
        BattleField::running->showUILayer();
        BattleField::running->standstill().setGameInstancePauseLevel(0);
    }
    complete();
}
