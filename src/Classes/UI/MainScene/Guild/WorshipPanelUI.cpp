#include "Classes/UI/MainScene/Guild/WorshipPanelUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "engine/widgets/key_mark.h"

// --- A kind ---

void WorshipItemUI::initFields() {
    panel->setTouchListener([this](Widget*, TouchType type) {
        if (type == TouchType::moved) return;
        card->setScale(type == TouchType::began ? 0.9f : 1);
        if (type == TouchType::ended) offer();
    });
}

void WorshipItemUI::setWorshipData(const qd::GuildWorship& worship, uint64_t member) {
    memberId = member;
    type = worship.type;
    const auto* goods = qd::getTemplate<qd::GoodsTemplate>(worship.goodsId);
    setVisible(goods && account().getVipLevel() >= goods->vipLevel);
    if (!goods) return logError("offering %d has no price", worship.type);
    energy->setString(std::to_string(worship.energy));
    energyShadow->setString(std::to_string(worship.energy));

    const bool costs = goods->moneyValue != 0;
    KeyMark::put(*panel, costs ? std::vector<int>{KeyMark::arrowsOnly} : std::vector<int>());
    price->setVisible(costs);
    moneyIcon->setVisible(costs);
    free->setVisible(!costs);
    freeLook->setVisible(!costs);
    const auto* money = costs ? qd::getTemplate<qd::MoneyTemplate>(goods->moneyType) : nullptr;
    const std::string currency = money ? money->typeName : "";
    if (!costs || currency == qd::FinanceName::gold || currency == qd::FinanceName::superMoney) {
        goldLook->setVisible(currency == qd::FinanceName::gold);
        gemsLook->setVisible(currency == qd::FinanceName::superMoney);
    }
    if (!costs) return;
    price->setString(std::to_string(goods->moneyValue));
    if (money) SpriteFactory::getInstance()->setTexture(moneyIcon, money->smallIcon);
}

void WorshipItemUI::offer() const {
    constexpr uint8_t lastPlainKind = 2;
    if (type > lastPlainKind && !isPatronOrHearsOfIt(qd::AccountGuild::getLuxuryWorshipOpenLevel())) return;
    if (guildAffairs().getWorshipCount() >= guildAffairs().getWorshipLimit()) return tellOfferingLimit();
    net().worship(type, memberId);
}

// --- The three kinds ---

void WorshipPanelUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    on(qd::ev::WorshipFinished, [](qd::MessageWorship& reply) {
        const auto* guild = myGuild();
        if (const auto* worship = guild ? guild->getGuildWorship(reply.type) : nullptr)
            raise(MsgName::enterWorshipRewardConfirmUI, uint32_t(worship->energy));
    });
}

void WorshipPanelUI::setMember(uint64_t account) {
    memberId = account;
    refresh();
}

void WorshipPanelUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
}

void WorshipPanelUI::refresh() {
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    if (!rules) return;
    auto worship = rules->worshipList.begin();
    for (const auto& item : items) {
        item->setVisible(worship != rules->worshipList.end());
        if (worship != rules->worshipList.end()) item->setWorshipData(worship++->second, memberId);
    }
}

// --- What they bring ---

void WorshipRewardConfirmUI::initFields() {
    backdrop->setTouchEnabled(true);  // a tap beside it must not reach the members
    tap(confirmButton, [this] { uiManager->hide(this); });
}

void WorshipRewardPanelUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(rewardButton, [] { net().getWorshipRewards(); });
    on(qd::ev::GetWorshipRewardsFinished, [this] { uiManager->hide(this); });
    refreshOn(qd::ev::GetMyGuildInfoFinished);
}

void WorshipRewardPanelUI::refresh() {
    const qd::AccountGuild& affairs = guildAffairs();
    const int limit = affairs.getWorshipLimit();
    mark->setVisible(affairs.isCanOperationRewardGold());
    rewardButton->setVisible(affairs.isCanOperationRewardGold());
    worshipCount->setString(outOf(std::max(0, limit - int(affairs.getWorshipCount())), limit));
    gold->setString(std::to_string(affairs.getWorshipRewardGold()));
}
