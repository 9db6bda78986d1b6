#include "Classes/UI/MainScene/Activity/reward_rows.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/activities/GameActivity.h"
#include "account/activities/events.h"

namespace {

constexpr Color3 reachedColour{200, 100, 60};
constexpr Color3 missedColour{255, 255, 255};
constexpr uint8_t farAway = 110;

void layReward(Node* holder, int rewardId) {
    constexpr size_t mostIcons = 3;
    holder->removeAllChildren();
    RewardPieces pieces = piecesOfReward(rewardId);
    if (pieces.size() > mostIcons) pieces.resize(mostIcons);
    for (float x = 0; const RewardPiece& piece : pieces) {
        auto* slot = newWidget<ItemButtonUI>();
        piece.isMoney ? slot->setMoney(piece.tmplId, piece.amount) : slot->setItem(piece.tmplId, piece.amount);
        slot->setAnchorPoint({0, 0});
        slot->setPosition(x, 0);
        holder->addChild(slot);
        x += slot->getContentSize().width * slot->getScaleX();
    }
}

}  // namespace

// --- For a place ---

void RankRewardPanelUI::initFields() {
    range = addNumber(this, digits::competitionChars, rangePlace->getAnchorPoint());
    range->setPosition(rangePlace->getPosition());
    rangePlace->setVisible(false);
}

void RankRewardPanelUI::freshData(const qd::RankingBoardRewardTemplate& prize, const qd::GameActivity* contest) {
    range->setString(writtenRanks(prize.min, prize.max));
    ownMark->setVisible(contest && prize.min <= contest->ranking && contest->ranking <= prize.max);
    layReward(icons, prize.itemId);
}

// --- For points ---

void RewardPanelUI::initFields() {
    tap(claimButton, [this] { net().getActScoreReward(activityId, rewardId); });
    on(qd::ev::showGetActScoreRewardOK, [this](uint32_t& received) {
        if (received == rewardId) setReceived(true);
    });
}

void RewardPanelUI::setReceived(bool received) {
    claimButton->setTouchEnabled(!received);
    receivedStamp->setVisible(received);
}

void RewardPanelUI::freshData(const qd::ScoreRewardTemplate& step, const qd::GameActivity* contest, bool isReceived) {
    if (!contest) return;
    activityId = contest->getTmplId();
    rewardId = step.itemId;
    const bool reached = contest->score >= step.value;
    needed->setString(std::to_string(step.value));
    needed->setTextColor(reached ? reachedColour : missedColour);
    reachedMark->setVisible(reached);
    claimButton->setOpacity(reached ? 255 : farAway);
    setReceived(isReceived);
    layReward(icons, step.itemId);
}
