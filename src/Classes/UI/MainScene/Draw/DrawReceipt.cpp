#include "Classes/UI/MainScene/Draw/DrawReceipt.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/UI/MainScene/Draw/events.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/staging.h"
#include "account/terms/trade.h"
#include "core/GameObject.h"
#include "core/random.h"

namespace {

constexpr size_t mostPrizes = 10;
constexpr int prizeGlow = 109726, prizeFlash = 109727;

bool hasCard(const qd::BuyRewardItemInfo& prize) { return prize.partner || prize.avatar || prize.weapon; }

void showPrizeCard(const qd::BuyRewardItemInfo& prize) {
    if (const auto& weapon = prize.weapon) {
        auto* card = newWidget<WeaponCardUI>();
        card->setName("WeaponCardUI");
        card->setScale(2);
        card->closeEventName = ev::GetVendorReward.name;
        card->refreshCardInfo({{.type = qd::WeaponCardResult::WEAPON,
                                .weaponTmplId = int(weapon->weaponId),
                                .weaponId = int(weapon->weaponId),
                                .rank = weapon->rank,
                                .level = weapon->level,
                                .star = weapon->star}});
        return card->show();
    }
    auto* card = newWidget<NewPartnerUI>();
    card->setName("NewPartnerUI");
    card->setScale(2);
    card->closeEvent = ev::GetVendorReward.name;
    card->setData(prize.partner ? prize.partner->id : qd::GameObject::getObjectId(prize.avatar->gId),
                  prize.templateId != 0 ? prize.item.stack : 0);
    card->show();
}

void flashOnce(Node* holder, Fn<> then = [] {}) {
    holder->removeAllChildren();
    SkeletonNode* flash = createSkeleton(prizeFlash);
    if (!flash) return then();
    flash->setAnimation(0, "stand", false);
    flash->onComplete = [flash, then](int, int) {
        flash->runAction(removeSelf());
        then();
    };
    holder->addChild(flash);
}

// A prize grows around its middle, where its place in the layout is.
void hidePrize(ItemButtonUI& button, const qd::ItemTmp& item, int amount) {
    button.setItem(item.itemId, amount);
    const auto* kind = qd::getTemplate<qd::ItemTemplate>(item.itemId);
    if (auto* name = button.getParent()->getChild<Text>("name")) name->setString(kind ? kind->name : "");
    button.getParent()->setScale(0);
}

}  // namespace

DrawReceipt::DrawReceipt(KLWidget* owner, bool ten) : screen(owner), isTen(ten) {
    screen->atBind([this] {
        screen->tap(okButton, [this] {
            if (!screen->hasActions()) screen->close();  // else a card is about to come
        });
        screen->tap(againButton, [this] {
            if (screen->hasActions()) return;
            if (const uint32_t id = std::exchange(vendorId, 0)) net().getVendorBuy(id, isTen);
            screen->close();
        });
    });
}

bool DrawReceipt::show(uint32_t tmplId) {
    const auto* vendor = qd::getTemplate<qd::VendorTemplate>(tmplId);
    if (!vendor) return false;
    vendorId = tmplId;
    if (const auto* item = qd::getTemplate<qd::ItemTemplate>(vendor->vendItemId))
        nameText->setString(item->name + (isTen ? " x10" : ""));
    placeBehind(nameText, before, 5);
    placeBehind(after, nameText, 5);
    const float end = after->getX() + after->getContentSize().width;
    const float aside = (screen->getContentSize().width - before->getX() - end) / 2;
    for (Node* part : std::initializer_list<Node*>{before, nameText, after}) part->setX(part->getX() + aside);
    if (const auto* currency = qd::getTemplate<qd::MoneyTemplate>(vendor->consumeFinanceType))
        showPicture(money, currency->smallIcon);
    cost->setString(std::to_string(qd::drawPrice(*vendor, isTen)));
    return true;
}

// --- One turn ---

void VendorReward1UI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    showSkeleton(rays, feastLight, "stand", 0.5f);
    on(ev::GetVendorReward, [this] {
        if (std::exchange(waitsForCard, false)) reveal();
    });
}

void VendorReward1UI::setRewardData(const qd::MessageVendorBuy& draw) {
    const auto& entries = draw.reward.rewardItems;
    place->setVisible(receipt.show(draw.tmplId) && entries.size() > 1);
    if (!place->isVisible()) return;
    hidePrize(*prize, entries[1].item, entries[1].item.stack > 1 ? entries[1].item.stack : -1);
    for (const auto& entry : entries) {
        if (hasCard(entry)) showPrizeCard(entry);
        waitsForCard = entry.partner || entry.avatar;
        if (waitsForCard) return;
    }
    reveal();
}

void VendorReward1UI::reveal() {
    const auto flash = [this] { flashOnce(light, [this] { prize->showSpineEffect(prizeGlow); }); };
    place->runAction(sequence(backOut(scaleTo(0.5f, 1)), call(flash)));
}

// --- Ten turns ---

void VendorReward10UI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    showSkeleton(rays, feastLight, "stand", 0.5f);
    on(ev::GetVendorReward, [this] { showGetHero(); });
}

ItemButtonUI* VendorReward10UI::buttonOf(size_t index) {
    return getChild<ItemButtonUI>("place" + std::to_string(index + 1) + "/item");
}

void VendorReward10UI::setRewardData(const qd::MessageVendorBuy& draw) {
    prizes = draw.reward.rewardItems;
    if (!receipt.show(draw.tmplId)) prizes.clear();
    if (!prizes.empty()) prizes.erase(prizes.begin());
    for (int left = int(prizes.size()); left > 1; --left)
        std::swap(prizes[left - 1], prizes[qd::random_between(0, left - 1)]);
    prizes.resize(std::min(prizes.size(), mostPrizes));
    for (size_t i = 0; i < mostPrizes; ++i) {
        ItemButtonUI* button = buttonOf(i);
        if (!button) continue;
        button->setVisible(i < prizes.size());
        if (i < prizes.size()) hidePrize(*button, prizes[i].item, std::max(1, prizes[i].item.stack));
    }
    next = 0;
    announced.reset();
    showGetHero();
    flashOnce(shade);
}

void VendorReward10UI::showGetHero() {
    for (; next < prizes.size(); ++next) {
        const Action wait = delay(0.05f + 0.25f * float(next - announced.value_or(0)));
        if (next != announced && hasCard(prizes[next])) {
            announced = next;
            runAction(sequence(wait, call([prize = prizes[next]] { showPrizeCard(prize); })));
            return;
        }
        if (Node* button = buttonOf(next)) button->getParent()->runAction(sequence(wait, backOut(scaleTo(0.25f, 1))));
    }
}
