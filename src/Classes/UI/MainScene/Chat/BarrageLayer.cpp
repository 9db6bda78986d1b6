#include "Classes/UI/MainScene/Chat/BarrageLayer.h"

#include <algorithm>

#include "Classes/Template/BarrageConfig.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/chat/events.h"

namespace {

constexpr int inFront = 3;
constexpr int behindThePage = -1;  // just before the scenery
constexpr float slowest = 10;      // units a second: a comment has to leave some time

}  // namespace

void BarrageLayer::beginBarrage() {
    if (queue.empty()) return;
    initBarrageLable();
    schedule("comments", [this](float) { initBarrageLable(); }, {.interval = static_cast<float>(interval) / 1000});
}

void BarrageLayer::initBarrageLable() {
    if (queue.empty()) return;
    const qd::Barrage comment = std::move(queue.front());
    queue.pop_front();
    const float scale = getParent()->getScale();
    const float start = Director::get().getWindowSize().width / scale;
    Text* label = Text::create("\"" + comment.text + "\"", ResourceName::fontWQYWMH, fontSize);  // somebody said it
    label->setTextColor(getColorFromInt(comment.color));
    label->setOutline(getColorFromInt(comment.colorSide), 2);
    label->setAnchorPoint({0, 1});
    label->setPosition(start, comment.height / scale);
    addChild(label, inFront);
    const float seconds = start / std::max(slowest, comment.speed);
    label->runAction(sequence(moveBy(seconds, {-start - label->getContentSize().width, 0}), removeSelf()));
}

StageComments::StageComments(KLWidget* page) : page(page) {
    page->on(qd::ev::GetBarrageFinished, [this] { begin(); });
}

void StageComments::show(int id, qd::GameBarrageManager::Page kind) {
    clear();
    if (!account().isOpenBarrage) return;
    key = qd::GameBarrageManager::getInstance()->makeStageId(id, kind);
    net().barrageGet(key);
}

void StageComments::clear() {
    if (layer) layer->removeFromParent();
    layer = nullptr;
}

void StageComments::begin() {
    const auto& manager = *qd::GameBarrageManager::getInstance();
    if (!manager.isSameStageId(key)) return;  // they are for another page
    clear();
    const qd::BarrageConfig& rules = *qd::barrageConfig();
    auto* comments = BarrageLayer::create();
    comments->interval = static_cast<int>(rules.timeInterval);
    comments->fontSize = static_cast<float>(rules.fontSize);
    for (const qd::Barrage& comment : manager.getBarrages()) comments->addBarrage(comment);
    page->addChild(comments, behindThePage);
    comments->beginBarrage();
    layer = comments;
}
