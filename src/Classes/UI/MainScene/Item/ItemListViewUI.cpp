#include "Classes/UI/MainScene/Item/ItemListViewUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/Utils/SkeletonResourceManager.h"

namespace {

constexpr const char* continueEventName = "itemOpen";
constexpr float popSeconds = 0.2f;
constexpr size_t lastUnscrolled = 4;
constexpr int flashSkeleton = 109706;
constexpr int zFighterCard = 100000;

void flash(Node* frame) {
    SkeletonNode* light = createSkeleton(flashSkeleton);
    if (!light) return;
    light->setPosition(47, 47.5f);
    light->setAnimation(0, "stand", false);
    light->onComplete = [light](int, int) { light->runAction(removeSelf()); };
    frame->addChild(light);
}

void showFighterCard(uint64_t fighterId) {
    auto* card = newWidget<NewPartnerUI>();
    card->setName(className<NewPartnerUI>);
    card->closeEvent = continueEventName;
    card->setData(fighterId, 0);
    card->setScale(2);
    Director::get().getRunningScene()->addChild(card, zFighterCard);
}

}  // namespace

ItemListViewUI* ItemListViewUI::create(int visibleCount) {
    auto* strip = make<ItemListViewUI>();
    strip->initListView(visibleCount);
    return strip;
}

void ItemListViewUI::initListView(int count) {
    visibleCount = count;
    listView = make<ListView>();
    listView->setDirection(Way::horizontal);
    listView->setAnchorPoint({0, 0});
    listView->setContentSize({(count + 0.5f) * 90, 95});
    listView->setMargin(-12);
    addChild(listView);
}

void ItemListViewUI::onEnter() {
    Node::onEnter();
    listeners.add(continueEventName, [this](Event&) {
        if (!std::exchange(showsCard, false)) return;  // it was another strip's card
        ++nextIndex;
        reloadData(entries);
    });
}

void ItemListViewUI::onExit() {
    Node::onExit();
    listeners.clear();
}

void ItemListViewUI::reloadData(std::vector<Entry> list) {
    entries = std::move(list);
    listView->setBounce(visibleCount < std::ssize(entries));
    for (size_t i = nextIndex; i < entries.size(); ++i) {
        // Those out of sight take twice as long, so that the strip can scroll to each.
        const int turn = static_cast<int>(i - nextIndex);
        const int outOfSight = std::max(0, turn - visibleCount);
        FrameWidget* frame = addFrame(entries[i]);
        frame->runAction(sequence(delay((turn + outOfSight) * popSeconds), scaleTo(popSeconds, 1),
                                  delay(outOfSight > 0 ? popSeconds : 0),
                                  call([this, frame, i] { onAppeared(frame, i); })));
        if (fighterOf(entries[i]) != 0) {
            nextIndex = i;
            return;
        }
    }
}

FrameWidget* ItemListViewUI::addFrame(const Entry& entry) {
    FrameWidget* frame = FrameWidget::createItemFrame(entry.itemId);
    frame->setShowHighlight(false);
    frame->setAnchorPoint({0.5f, 0.5f});
    frame->setScale(0);
    if (entry.count != 1) frame->setLabel(std::to_string(entry.count));
    frame->setMarkType(entry.mark);
    frame->setTips(TipsUI::create(frame, FrameWidget::item, qd::getTemplate<qd::ItemTemplate>(entry.itemId)));
    listView->insertItem(frame);
    return frame;
}

void ItemListViewUI::onAppeared(FrameWidget* frame, size_t index) {
    if (index >= entries.size()) return;
    if (index > lastUnscrolled) listView->scrollToPercent(percentOf(index + 1, entries.size()), 0, popSeconds);
    if (index + 1 == entries.size())
        listView->runAction(sequence(delay(1), call([this] { listView->scrollToPercent(0, 0, popSeconds); })));
    if (entries[index].mark != Entry::ordinary) flash(frame);
    if (const uint64_t fighter = fighterOf(entries[index])) {
        showsCard = true;
        showFighterCard(fighter);
    }
}

uint64_t ItemListViewUI::fighterOf(const Entry& entry) const {
    for (const auto* cards : {&partnerCards, &avatarCards}) {
        if (const auto found = cards->find(entry.itemId); found != cards->end()) return found->second;
    }
    return 0;
}
