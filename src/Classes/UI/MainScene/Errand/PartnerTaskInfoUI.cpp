#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"

#include <algorithm>
#include <utility>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskRewardUI.h"
#include "Classes/UI/MainScene/Errand/events.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/UI/reveal_row.h"
#include "account/GameAccount.h"
#include "account/errands/AccountErrands.h"
#include "account/errands/events.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr Color3 errandRust{200, 100, 60};

const qd::GamePartnerTask* errandOfPartner(uint32_t tmplId) {
    return findErrand(account().errands().getPartnerTaskId(tmplId));
}

// Those who are here come first, the strongest before the others.
std::vector<uint64_t> partnersForErrands() {
    auto all = account().getGamePartnerList();
    std::ranges::stable_sort(all, {}, [](const auto& partner) {
        return std::pair(errandOfPartner(partner->getTmplId()) != nullptr, -partner->getPower());
    });
    std::vector<uint64_t> ids;
    for (const auto& partner : all) ids.push_back(partner->getId());
    return ids;
}

}  // namespace

void PartnerTaskPartnerItem::initFields() {
    on(ev::PartnerTaskPartnerSelecX, [this](uint64_t& id) {
        if (id == getPartnerId()) updateTaskStatus(false);
    });
}

void PartnerTaskPartnerItem::initWithGamePartner(const qd::GamePartner* partner) {
    head->setDataWithPartner(partner);
    nameText->setString(partner ? partner->getTemplate()->name : "");
    strengthText->setString(partner ? std::to_string(partner->getPower()) : "");
    busyTime->setString("");
}

void PartnerTaskPartnerItem::updateTaskStatus(bool chosen) {
    const qd::GamePartnerTask* away = errandOfPartner(head->getTmplId());
    selected = chosen || away;
    chosenMark->setVisible(chosen && !away);
    for (Node* mark : std::initializer_list<Node*>{busyMark, busyTime, shade}) mark->setVisible(away);
    statusText->setTextColor(away ? Color3{71, 71, 71} : errandRust);
    statusText->setString(getUIString(away     ? "STR_PARTNERTASK_TXT4"
                                      : chosen ? "STR_PARTNERTASK_TXT7"
                                               : "STR_PARTNERTASK_TXT8"));
    if (away) busyTime->setString("(" + errandTimeLeft(away->getSecondsLeft(), false) + ")");
}

// --- The errand ---

void PartnerTaskInfoUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    rateLabel = addNumber(luckHolder, digits::partnerTaskMFRatioFont);

    partners.addScrollBar(true);
    partners.fill = [this](PartnerTaskPartnerItem& row, uint64_t id) {
        row.initWithGamePartner(account().getGamePartner(id));
        row.updateTaskStatus(slotWith(id));
        if (auto* area = row.getChild<Widget>("panel-click")) tap(area, 1, [this, id] { toggle(id); });
    };
    for (HeadButton* slot : slots) tap(slot->getButton(), 1, [this, slot] { emptySlot(*slot); });
    tap(luckPanel, 0.95f, [this] { showPossibleRewards(); });
    tap(refreshButton, [this] { offerAnother(); });
    tap(startButton, [this] { start(); });
    on(qd::ev::PartnerTaskUpdated, [this](qd::GamePartnerTask& task) { onTaskUpdated(task); });
}

void PartnerTaskInfoUI::onEnter() {
    KLWidget::onEnter();
    partners.show(partnersForErrands());
}

void PartnerTaskInfoUI::initWithTask(const qd::GamePartnerTask* task) {
    if (!task) return;
    const qd::PartnerTaskData& errand = task->getTaskData();
    chapterId = task->getTmplId();
    slotCount = std::min(errand.recommendPartnerList.size(), qd::mostErrandPartners);
    title->setString(task->getName());
    showPicture(rank, task->getQualityIcon());
    timeText->setString(hoursOfErrand(errand));
    showErrandPay(pay, errand);
    for (size_t i = 0; i < qd::mostErrandPartners; ++i) {
        const bool isUsed = i < slotCount;
        const auto* advised = isUsed ? qd::getTemplate<qd::PartnerTemplate>(errand.recommendPartnerList[i]) : nullptr;
        names[i]->setVisible(isUsed);
        names[i]->setString(advised ? advised->name : "");
        slots[i]->setVisible(isUsed);
        slots[i]->setDataWithPartner(isUsed && i < errand.taskPartnerList.size()
                                         ? account().findGamePartner(errand.taskPartnerList[i])
                                         : nullptr);
    }
    updateSelectedPartner();
    showChoiceInRows();
}

void PartnerTaskInfoUI::onTaskUpdated(const qd::GamePartnerTask& task) {
    if (task.getTmplId() != chapterId) return;
    if (task.getTaskData().status != qd::errandOffered) return void(runAction(call([this] { close(); })));
    initWithTask(&task);
    pulse(rank);
}

// --- Who goes ---

HeadButton* PartnerTaskInfoUI::slotWith(uint64_t partnerId) const {
    for (size_t i = 0; i < slotCount; ++i)
        if (slots[i]->getFighterId() == partnerId) return slots[i];
    return nullptr;
}

void PartnerTaskInfoUI::toggle(uint64_t partnerId) {
    const qd::GamePartner* partner = account().getGamePartner(partnerId);
    if (!partner || errandOfPartner(partner->getTmplId())) return;
    if (HeadButton* held = slotWith(partnerId)) return emptySlot(*held);
    HeadButton* empty = slotWith(0);
    if (!empty) return SystemMessageUI::showText(getUIString("UI_ERRAND_FULL"));
    empty->setDataWithPartner(partner);
    pulse(empty);
    pulse(luckHolder);
    showChoiceInRows();
    updateSelectedPartner();
}

void PartnerTaskInfoUI::emptySlot(HeadButton& slot) {
    uint64_t partnerId = slot.getFighterId();
    if (!partnerId) return;
    slot.setDataWithPartner(nullptr);
    raise(ev::PartnerTaskPartnerSelecX, &partnerId);
    updateSelectedPartner();
}

void PartnerTaskInfoUI::showChoiceInRows() {
    for (PartnerTaskPartnerItem* row : partners.inSight()) row->updateTaskStatus(slotWith(row->getPartnerId()));
}

void PartnerTaskInfoUI::updateSelectedPartner() {
    const qd::GamePartnerTask* task = findErrand(chapterId);
    if (!task) return;
    const qd::PartnerTaskData& errand = task->getTaskData();
    qd::ErrandParty party;
    for (Text* name : names) name->setTextColor(errandRust);
    for (size_t i = 0; i < qd::mostErrandPartners; ++i) {
        const qd::GamePartner* partner = account().getGamePartner(slots[i]->getFighterId());
        plusMarks[i]->setVisible(i < slotCount && !partner);
        if (!partner) continue;
        ++party.partners;
        party.strength += partner->getPower();
        for (size_t k = 0; k < std::min(slotCount, errand.recommendPartnerList.size()); ++k) {
            if (errand.recommendPartnerList[k] != partner->getTmplId()) continue;
            names[k]->setTextColor(Color3{0, 255, 0});
            ++party.recommended;
        }
    }
    KeyMark::putEnter(*startButton, std::cmp_equal(party.partners, slotCount));
    strengthText->setString(std::to_string(party.strength));
    rateLabel->setString(std::to_string(qd::errandLuck(*task->getTemplate(), errand.quality, party)) + "%");
}

// --- Its buttons ---

void PartnerTaskInfoUI::start() {
    std::vector<uint32_t> going;
    for (size_t i = 0; i < slotCount; ++i) {
        if (slots[i]->getFighterId())
            going.push_back(slots[i]->getTmplId());
        else
            SystemMessageUI::showText(getUIString("STR_PARTNERTASK_TXT11"));
    }
    net().startPartnerTask(chapterId, going, true);
}

void PartnerTaskInfoUI::offerAnother() {
    const qd::GamePartnerTask* task = findErrand(chapterId);
    const auto goodsId = task ? qd::errandRefreshGoods(task->getTaskData().refreshTimes + 1) : std::nullopt;
    if (!goodsId) return;
    offerRestock(qd::getTemplate<qd::GoodsTemplate>(*goodsId), "STR_PARTNERTASK_TXT6",
                 [id = chapterId] { net().refreshPartnerTask(id, true); });
}

void PartnerTaskInfoUI::showPossibleRewards() const {
    openScreen<PartnerTaskPossibleRewardUI>([id = chapterId](PartnerTaskPossibleRewardUI& screen) {
        screen.initWithTask(findErrand(id));
        screen.show();
    });
}

// --- The tutorial ---

PartnerTaskPartnerItem* PartnerTaskInfoUI::getPartnerItem(int partnerTmplId) {
    const qd::GamePartner* partner = account().findGamePartner(partnerTmplId);
    const auto& ids = partners.getItems();
    return partner ? revealRow(partners, int(std::ranges::find(ids, partner->getId()) - ids.begin())) : nullptr;
}

// Whoever is free fills the other places, so that the errand can begin.
void PartnerTaskInfoUI::guidePartnerItemClick(PartnerTaskPartnerItem* row, GuideEvent* step) {
    if (row) toggle(row->getPartnerId());
    for (const auto& partner : account().getGamePartnerList())
        if (slotWith(0) && !slotWith(partner->getId()) && !account().errands().getPartnerTaskId(partner->getTmplId()))
            toggle(partner->getId());
    step->onComplete();
}
