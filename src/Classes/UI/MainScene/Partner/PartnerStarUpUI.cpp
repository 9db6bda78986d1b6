#include "Classes/UI/MainScene/Partner/PartnerStarUpUI.h"

#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/UI/looks.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"

namespace {

constexpr int promotionLight = 109714;
constexpr float headScale = 1.25f;

// On the lower edge of the head.
void addStarsTo(Node* head, int count) {
    constexpr float starScale = 0.5f;
    Node* row = make<Node>();
    UITools::showStar(row, count);
    row->setScale(starScale);
    row->setY(-head->getContentSize().height * 0.5f * headScale + 8);
    head->getParent()->addChild(row, 11);
}

}  // namespace

void FighterResultUI::closeOn(Widget* backdrop) {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(backdrop);
    tap(backdrop, 1, [this] { close(); });
}

void FighterResultUI::onEnter() {
    KLWidget::onEnter();
    showSkeleton(light, promotionLight, "stand");
    celebrate(ribbon, after);
}

Node* FighterResultUI::showHead(Node* holder, const TeamMember& member, int quality) {
    FrameWidget* head = FrameWidget::createPartnerFrame(quality, member.icon);
    head->setAnchorPoint({0.5f, 0.5f});
    head->setShowHighlight(false);
    head->setTouchListener(nullptr);
    head->setScale(headScale);
    holder->removeAllChildren();
    holder->addChild(head, 10, 10);
    return head;
}

void PartnerStarUpUI::initFields() { closeOn(backdrop); }

void PartnerStarUpUI::setGameObject(uint64_t id) {
    const auto member = TeamMember::of(id);
    if (!member) return;
    addStarsTo(showHead(before, *member, member->quality), member->star - 1);
    addStarsTo(showHead(after, *member, member->quality), member->star);

    const qd::ProperGrowth old = member->growthAt(member->star - 1);
    const qd::ProperGrowth now = member->growthAt(member->star);
    const int level = member->level;
    wits.show(old.brainsRatio, now.brainsRatio, (now.brainsRatio - old.brainsRatio) * level);
    agility.show(old.agilityRatio, now.agilityRatio, (now.agilityRatio - old.agilityRatio) * level);
    strength.show(old.strengthRatio, now.strengthRatio, (now.strengthRatio - old.strengthRatio) * level);
    health.show(old.maxHpRatio, now.maxHpRatio,
                member->healthAt(member->star, level) - member->healthAt(member->star - 1, level));
    OptionManager::playSound("RANK_UPGRADE");
}

void PartnerStarUpUI::Rate::show(float old, float now, float more) const {
    before->setString(writtenValue(old, ""));
    after->setString(writtenValue(now, ""));
    gain->setString("+" + writtenValue(more, ""));
    placeBehind(brace, gain, 5);
}
