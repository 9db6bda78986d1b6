#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "world/GameWorld.h"

namespace {

constexpr const DigitFont& resourceBarFont = digits::resourceBarChars;
constexpr DigitFont resourceBarOverFont{"ui/main/Text-caiDan-lv-"};
constexpr float digitSpacing = -1.5f;
constexpr float gapBeforeIcon = 5;
constexpr float secondsToReadTips = 4;

NumericLabel* addNumber(Node* holder, Align align = Align::right) {
    auto* label = make<NumericLabel>(align, &resourceBarFont, "1", digitSpacing);
    holder->addChild(label);
    return label;
}

void ask(qd::Ev<std::string> page, Str questionKey) {
    std::string question = getUIString(questionKey);
    raise(page, &question);
}

// A currency that can be bought, and the names by which the layout asks for that.
struct Offer {
    std::string_view currency;
    std::string_view clickName;
    std::string_view touchName;
    void (*open)();
};

constexpr Offer offers[] = {
    {qd::FinanceName::gold, "onMoneyDrawingClick", "onTouchBtnMoneyDrawing", [] { raise(ev::enterBuyGoldPage); }},
    {qd::FinanceName::superMoney, "onBuyDiamondClick", "onTouchBtnBuyDiamond", [] { raise(ev::eventVipPanelUI); }},
    {qd::FinanceName::energy, "onBuyVitClick", "onTouchBtnBuyVit",
     [] { ask(ev::enterBuyEnergyPage, "STR_BUY_ENERGY_TIPS"); }},
    {qd::FinanceName::vigour, "onBuyVigourClick", "onTouchBtnBuyVigour",
     [] { ask(ev::enterBuyVigourPage, "STR_BUY_VIGOUR_TIPS"); }},
};

const Offer* findOffer(std::string_view Offer::* key, std::string_view name) {
    const Offer* found = std::ranges::find(offers, name, key);
    return found == std::end(offers) ? nullptr : found;
}

const Offer* offerOf(uint32_t moneyId) {
    const auto* money = qd::getTemplate<qd::MoneyTemplate>(moneyId);
    return money ? findOffer(&Offer::currency, money->typeName) : nullptr;
}

}  // namespace

// --- A shop's currency ---

ResourceBarItem::ResourceBarItem(KLWidget* bar, Str path) : panel(bar, path) {
    bar->atBind([this, bar] {
        count = addNumber(countHolder);
        bar->tap(add, [this] { onTap(); });
        bar->tap(panel, 1, [this] { onTap(); });
    });
}

void ResourceBarItem::onTap() {
    if (const Offer* offer = offerOf(moneyId)) return offer->open();
    hideTips();
    const auto* money = qd::getTemplate<qd::MoneyTemplate>(moneyId);
    if (!money) return;
    tips = TipsUI::create(panel, FrameWidget::money, money);
    tips->show();
    tips->runAction(sequence(delay(secondsToReadTips), removeSelf()));
}

void ResourceBarItem::hideTips() {
    if (tips) tips->hide();
}

void ResourceBarItem::setMoneyId(const qd::GameAccount* account, uint32_t id) {
    if (id != moneyId) hideTips();
    moneyId = id;
    panel->setVisible(id != 0);
    if (id == 0) return;
    if (const auto* money = qd::getTemplate<qd::MoneyTemplate>(id)) {
        SpriteFactory::getInstance()->setTexture(icon, money->smallIcon);
    }
    countHolder->setX(icon->getX() - icon->getContentSize().width - gapBeforeIcon);
    add->setVisible(offerOf(id) != nullptr);
    if (account) updateMonay(*account);
}

void ResourceBarItem::updateMonay(const qd::GameAccount& account) {
    if (moneyId != 0) count->setString(std::to_string(account.getFinance(static_cast<uint8_t>(moneyId))));
}

// --- The bar ---

void ResourceBarUI::initFields() {
    setSwallowTouches(false);
    gold = addNumber(goldHolder);
    gems = addNumber(gemsHolder);
    for (Stock* stock : {&energy, &vigour}) {
        stock->amountLabel = addNumber(stock->amountHolder);
        stock->limitLabel = addNumber(stock->limitHolder, Align::left);
    }
    showEnergy();
    showNormalPanel();
    refreshOn(qd::ev::EventAccountFinanceChanged, qd::ev::AccountLevelUpgrade);
}

void ResourceBarUI::refresh() {
    gold->setString(std::to_string(account().getGold()));
    gems->setString(std::to_string(account().getSuperMoney()));
    energy.show(account().getEnergy(), account().getEnergyMax());
    vigour.show(account().getFinance(qd::FinanceName::vigour), account().getVigourMax());
    for (ResourceBarItem& special : specials) special.updateMonay(account());
}

void ResourceBarUI::Stock::show(uint64_t amount, int limit) {
    amountLabel->setFont(amount > static_cast<uint64_t>(limit) ? &resourceBarOverFont : &resourceBarFont);
    amountLabel->setString(std::to_string(amount));
    limitLabel->setString("/" + std::to_string(limit));
}

void ResourceBarUI::showSpecialPanel(const std::vector<uint32_t>& moneyIds) {
    normalPanel->setVisible(false);
    specialPanel->setVisible(true);
    for (size_t i = 0; i < std::size(specials); ++i) {
        specials[i].setMoneyId(qd::getCurrentGameAccount(), i < moneyIds.size() ? moneyIds[i] : 0);
    }
}

void ResourceBarUI::showNormalPanel() {
    normalPanel->setVisible(true);
    specialPanel->setVisible(false);
    for (ResourceBarItem& special : specials) special.setMoneyId(nullptr, 0);
}

void ResourceBarUI::showEnergy() {
    energy.panel->setVisible(true);
    vigour.panel->setVisible(false);
}

void ResourceBarUI::showVigour() {
    energy.panel->setVisible(false);
    vigour.panel->setVisible(true);
}

void ResourceBarUI::showVigourInTown(bool shown) {
    if (auto* bar = dynamic_cast<ResourceBarUI*>(MainSceneUIManager::getInstance()->getResourceBar()))
        shown ? bar->showVigour() : bar->showEnergy();
}

Widget::ClickHandler ResourceBarUI::onLocateClickCallback(Str name) {
    const Offer* offer = findOffer(&Offer::clickName, name);
    if (!offer) return {};
    return [offer](Widget*) { offer->open(); };
}

Widget::TouchHandler ResourceBarUI::onLocateTouchCallback(Str name) {
    const Offer* offer = findOffer(&Offer::touchName, name);
    return offer ? tapHandler(offer->open) : TouchHandler{};
}
