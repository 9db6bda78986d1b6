#include "Classes/UI/MainScene/Result/ExpCounter.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"

namespace {

constexpr int barLightSkeleton = 109712;
constexpr uint64_t mostSteps = 120;

}  // namespace

Node* addBarLight(Node* bar, Str animation) {
    Node* holder = make<Node>();
    holder->setName("spineNode");
    holder->setPosition(bar->getContentSize().width / 2, bar->getContentSize().height / 2);
    showSkeleton(holder, barLightSkeleton, animation);
    bar->addChild(holder);
    return holder;
}

ExpCounter::ExpCounter(const Child<Node>& pennant, Str levelName, Str gainName)
    : levelText(pennant, levelName),
      gainText(pennant, gainName),
      gainLabel(pennant, "textExp"),
      bar(pennant, "loadingBarBg/loadingBar"),
      fullFrame(pennant, "loadingBarBg/loadingBarFrame"),
      fullNote(pennant, "fullNote") {}

void ExpCounter::start(Standing before, Standing now, unsigned expByLevelDict, Str lightAnimation) {
    shown = std::min(before, now);
    goal = now;
    expByLevel = expByLevelDict;
    uint64_t taken = goal.exp - shown.exp;  // what a full one can't take is nobody's gain
    for (int level = shown.level; level < goal.level; ++level) taken += neededAt(level);
    pace = 1 + taken / mostSteps;
    if (!light) light = addBarLight(bar, lightAnimation);
    draw();

    gainText->setString(std::to_string(taken));
    for (Node* text : std::initializer_list<Node*>{gainText, gainLabel}) {
        text->setVisible(taken);
        text->runAction(together(moveBy(1, {0, 10}), fadeOut(1)));
    }
}

void ExpCounter::explainFull(Str why) {
    if (goal.exp < neededAt(goal.level)) return;
    fullNote->setString(why);
    fullNote->setVisible(true);
    fullNote->setOpacity(0);
    fullNote->runAction(sequence(delay(1), fadeIn(0.3f)));
}

bool ExpCounter::step() {
    if (shown >= goal) {
        if (light) std::exchange(light, nullptr)->removeFromParent();
        return false;
    }
    for (uint64_t point = 0; point < pace && shown < goal; ++point) {
        if (++shown.exp < neededAt(shown.level) || shown.level >= goal.level) continue;
        shown = {shown.level + 1, 0};
        OptionManager::playSound("LEVEL_UPGRADE");
    }
    draw();
    return true;
}

uint64_t ExpCounter::neededAt(int level) const { return std::max(0LL, qd::getCommonDictValue(expByLevel, level)); }

void ExpCounter::draw() {
    const bool full = shown.exp >= neededAt(shown.level);
    bar->setPercent(full ? 100 : percentOf(shown.exp, neededAt(shown.level)));
    fullFrame->setVisible(full);
    levelText->setString(writtenLevel(shown.level));
}
