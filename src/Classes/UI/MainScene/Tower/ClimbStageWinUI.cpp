#include "Classes/UI/MainScene/Tower/ClimbStageWinUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Item/ItemListViewUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "net/events.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr uint32_t goldCurrency = 1;
constexpr uint32_t notesCurrency = 5;
constexpr uint32_t tokensCurrency = 6;
constexpr int towerLightSkeleton = 109719;

std::string withBonus(int64_t amount, int bonus) {
    return bonus == 0 ? std::to_string(amount) : format("%d(+%d)", {amount, bonus});
}

}  // namespace

void ScoreDetailUI::initFields() {
    sheet->setTouchEnabled(true);
    tap(closeButton, 0.95f, [this] { setVisible(false); });
    tap(backdrop, 1, [this] { setVisible(false); });
}

void ScoreDetailUI::setData(const qd::StageEndReward& detail) {
    floorScore->setString(std::to_string(detail.layerScore));
    time->setString(minutesText(detail.time));
    timeScore->setString(std::to_string(detail.timeScore));
    revives->setString(std::to_string(detail.reviveCount));
    reviveScore->setString(std::to_string(detail.reviveScore));
}

void ClimbStageWinUI::initFields() {
    tap(detailButton, 0.8f, [this] { showScoreDetail(); });
    tap(returnButton, 0.8f, [this] {
        uiManager->insertRecoveryNode("ClimbMainUI");
        raise(qd::ev::ExitInstance);
    });
}

void ClimbStageWinUI::onEnter() {
    KLWidget::onEnter();
    OptionManager::playSound("VICTORY");
}

void ClimbStageWinUI::setData(const qd::StageEndMsg& end) {
    reward = end.reward;
    showTeam();
    score->setString(withBonus(reward.allScore, reward.buffScore));
    gold->setString(amountOf(goldCurrency));
    notes->setString(amountOf(notesCurrency));
    tokens->setString(amountOf(tokensCurrency));
    setReward();
    headline->setOpacity(0);
    headline->setScale(1.5f);
    headline->runAction(together(fadeIn(2), sequence(scaleTo(0.5f, 2), scaleTo(1.5f, 1))));
    showSkeleton(light, towerLightSkeleton, "stand");
}

void ClimbStageWinUI::showTeam() {
    const qd::GameClimbTower* tower = account().tower().getClimbTower();
    if (const qd::GameAvatar* hero = account().getCurrentGameAvatar()) {
        constexpr int full = qd::GameClimbTower::fullHp;
        avatar->setDataWithAvatar(hero);
        avatar->setHp(tower ? tower->getAvatarHp(hero->getId()) : full, full);
        levels[0]->setString(writtenLevel(hero->getLevel()));
    }
    for (int slot = 1; slot <= std::ssize(partners); ++slot) {
        const qd::GamePartner* partner = account().getSelectedPartner(slot);
        HeadButton* head = partners[slot - 1];
        head->setVisible(partner);
        levels[slot]->setVisible(partner);
        if (!partner) continue;
        head->setDataWithPartner(partner);
        head->setHp(static_cast<int>(partner->getHp()), static_cast<int>(partner->getMaxHp()));
        levels[slot]->setString(writtenLevel(partner->getLevel()));
    }
}

std::string ClimbStageWinUI::amountOf(uint32_t currency) const {
    if (!reward.finances.contains(currency)) return "0";
    return withBonus(reward.finances.at(currency),
                     reward.financeBuffs.contains(currency) ? reward.financeBuffs.at(currency) : 0);
}

void ClimbStageWinUI::setReward() {
    std::vector<ItemListViewUI::Entry> entries;
    for (const qd::ItemTmp& item : reward.items) {
        entries.push_back({static_cast<uint32_t>(item.itemId), static_cast<uint16_t>(item.stack)});
    }
    if (entries.empty()) itemsCaption->setString(getUIString("UI_TOWER_CHEST_WAITS"));
    ItemListViewUI* strip = ItemListViewUI::create(6);
    strip->reloadData(entries);
    items->addChild(strip);
}

void ClimbStageWinUI::showScoreDetail() {
    if (!detail) {
        const Size window = Director::get().getVisibleSize();
        detail = newWidget<ScoreDetailUI>();
        detail->setData(reward);
        detail->setPosition(window.width / 4, window.height / 4);
        addChild(detail);
    }
    detail->setVisible(true);
}
