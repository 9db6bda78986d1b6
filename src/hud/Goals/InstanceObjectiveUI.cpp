#include "hud/Goals/InstanceObjectiveUI.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"
#include "world/events.h"
#include "world/instance/InstanceCondition.h"

namespace {

constexpr const char* objectiveIcon = "ui/framesets/portraitFramePlayer.png";
constexpr float letters = 48;
constexpr Size scrollerSize{600, 64};  // room for the foot of a g
constexpr float objectiveLineHeight = 36;
constexpr float objectiveIconScale = 0.2f;
constexpr Color3 objectiveInk{27, 31, 59};

}  // namespace

InstanceObjectiveUI::InstanceObjectiveUI() {
    listen(listeners, qd::ev::InstanceObjectiveActived, [this](qd::GameInstanceObjective& objective) {
        activated[objective.getStep()] = objective.getObjectiveTemplate()->description;
    });
    listen(listeners, qd::ev::InstanceObjectiveFinished,
           [this](qd::GameInstanceObjective& objective) { completed.insert(objective.getStep()); });
    schedule("play", [this](float seconds) { update(seconds); }, {.interval = 0.1f});
}

void InstanceObjectiveUI::update(float) {
    if (busy || !isShown()) return;
    for (const auto& [step, line] : listed) {
        if (completed.erase(step)) return cancelTaskTarget(step);
    }
    if (activated.empty()) return;
    const auto next = activated.extract(activated.begin());
    addTaskTarget(next.key(), next.mapped());
}

// --- A new objective ---

void InstanceObjectiveUI::buildBanner() {
    const Size design = Director::get().getDesignSize();
    const Vec2 middle = toLocal({design.width / 2, design.height / 2});
    banner = SpriteFactory::getInstance()->createImageView("ui/frame/main_namepanel.png");
    banner->setPosition(middle);
    addChild(banner);
    centreText = bannerText(banner, {banner->getContentSize().width / 2, banner->getContentSize().height / 2});

    auto* window = make<Panel>();
    window->setContentSize(scrollerSize);
    window->setClipping(true);
    window->setAnchorPoint({0.5f, 0.5f});
    window->setPosition(middle);
    addChild(window);
    scroller = make<Node>();
    window->addChild(scroller);

    pointer = SkeletonNode::createWithFiles("spine/common/target.json", "spine/common/target.atlas", 0);
    pointer->setVisible(false);
    pointer->onComplete = [this](int, int) { pointer->setVisible(false); };
    addChild(pointer);
}

Text* InstanceObjectiveUI::bannerText(Node* parent, Vec2 at) {
    Text* text = Text::create("", ResourceName::fontWQYWMH, letters);
    text->setPosition(at);
    parent->addChild(text);
    return text;
}

void InstanceObjectiveUI::addTaskTarget(int step, Str text) {
    busy = true;
    if (!banner) buildBanner();
    banner->setVisible(true);
    banner->setOpacity(255);
    centreText->setVisible(false);
    scroller->setVisible(true);
    scroller->runAction(sequence(scrollIn(text), delay(0.5f), call([this, step, text] {
                                     scroller->setVisible(false);
                                     centerFadeOutAction(step, text);
                                 })));
}

// The first one fades in; a later one pushes the one before it out.
Action InstanceObjectiveUI::scrollIn(Str text) {
    const Vec2 middle{scrollerSize.width / 2, scrollerSize.height / 2};
    const bool first = !older;
    if (first) {
        older = bannerText(scroller, middle);
        newer = bannerText(scroller, middle - Vec2{0, scrollerSize.height});
    }
    scroller->setY(0);
    older->setString(first ? text : newer->getString());
    older->setScale(1);
    older->setOpacity(0);
    older->runAction(fadeIn(0.5f));
    newer->setString(text);
    newer->setScale(0);
    newer->setOpacity(0);
    if (first) return delay(1);
    return sequence(delay(0.5f), call([this] {
                        older->runAction(together(scaleTo(1, 0), fadeOut(1)));
                        newer->runAction(together(scaleTo(1, 1), fadeIn(1)));
                    }),
                    moveBy(1, {0, scrollerSize.height}));
}

void InstanceObjectiveUI::centerFadeOutAction(int step, Str text) {
    centreText->setString(text);
    centreText->setVisible(true);
    banner->runAction(sequence(fadeOut(0.5f), vanish()));
    addLine(step, text);
}

void InstanceObjectiveUI::addLine(int step, Str text) {
    if (const auto again = listed.extract(step)) again.mapped().row->removeFromParent();
    Sprite* icon = SpriteFactory::getInstance()->createSprite(objectiveIcon);
    Node* row = make<Node>();
    row->setPosition(icon->getContentSize().width * objectiveIconScale + 5, -objectiveLineHeight * listed.size());
    addChild(row);

    icon->setAnchorPoint({1, 0.5f});
    icon->setScale(objectiveIconScale);
    icon->runAction(sequence(scaleTo(0.2f, 0.3f), scaleTo(0.2f, objectiveIconScale)));
    row->addChild(icon, 101, 101);

    Text* words = Text::create(text, ResourceName::fontWQYWMH, objectiveLineHeight);
    words->setOutline(objectiveInk, 3);
    words->setAnchorPoint({0, 0.5f});
    words->setOpacity(0);
    words->runAction(sequence(fadeIn(1), call([this] { busy = false; })));
    row->addChild(words);
    listed[step] = {row, words};

    pointer->setPosition(row->getPosition() + Vec2{words->getContentSize().width / 2, 0});
    pointer->setVisible(true);
    pointer->setAnimation(0, "stand", false);
}

// --- A completed one ---

void InstanceObjectiveUI::cancelTaskTarget(int step) {
    busy = true;
    const Line& line = listed[step];
    Sprite* stroke = SpriteFactory::getInstance()->createSprite("ui/common/task_over_line.png");
    stroke->setAnchorPoint({0, 0.5f});
    stroke->setScaleX(0);
    line.row->addChild(stroke);
    stroke->runAction(scaleTo(0.1f, ratio(line.text->getContentSize().width, stroke->getContentSize().width), 1));
    runAction(sequence(delay(completed.empty() ? 0.4f : 0.1f), call([this, step] { deleteLine(step); })));
}

void InstanceObjectiveUI::deleteLine(int step) {
    Node* gone = listed.extract(step).mapped().row;
    bool closingUp = false;
    for (const auto& [other, line] : listed) {
        if (line.row->getY() > gone->getY()) continue;
        line.row->runAction(moveBy(0.5f, {0, objectiveLineHeight}));
        closingUp = true;
    }
    gone->removeFromParent();
    runAction(sequence(delay(closingUp ? 0.5f : 0), call([this] { busy = false; })));
}
