#include "Classes/UI/MainScene/Mail/MailInfoUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Mail/MailItemUI.h"
#include "Classes/UI/MainScene/Mail/WarningOverflowUI.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/mail/AccountMail.h"
#include "account/names.h"

namespace {

constexpr int itemsARow = 5;
constexpr float itemRowHeight = 90;
constexpr float itemScale = 0.9f;
constexpr float letterFoot = 5;
constexpr float moneyGap = 6;

// Stands the node on y, and answers where the next one may stand.
float stackOn(float y, Node* node) {
    node->setY(y);
    return y + node->getContentSize().height + 2;
}

}  // namespace

void MailInfoUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    sheet->setTouchEnabled(true);
    tap(takeButton, [this] { takeAttachments(); });
    tap(closeButton, [this] { closeAsRead(); });
    tap(backdrop, 1, [this] { closeAsRead(); });

    using namespace ResourceName;
    Node* bar = ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, view, ScrollBar::vertical);
    bar->setPosition(view->getX() + view->getContentSize().width + 10,
                     view->getY() + view->getContentSize().height / 2);
    bar->setOpacity(0);
    addChild(bar);
    view->setTouchListener([bar](Widget*, TouchType type) {
        if (type != TouchType::moved) bar->setOpacity(type == TouchType::began ? 255 : 0);
    });
    view->onScroll = [this](ScrollView*) { fade->setVisible(view->getContentOffset().y <= -0.5f); };
}

const qd::GameMail* MailInfoUI::mail() const { return account().mail().getGameMail(mailId); }

// --- The letter ---

bool MailInfoUI::setData(uint64_t id) {
    mailId = id;
    if (!mail()) return false;
    const bool hasGift = mail()->hasAttachments();
    title->setString(mail()->title);
    for (Node* part : std::initializer_list<Node*>{takeButton, attachedCaption, rule}) part->setVisible(hasGift);
    closeButton->setVisible(!hasGift);
    attachedCaption->setString(
        format(getUIString("UI_MAIL_ATTACHED"), {MailItemUI::dayInUtc(uint64_t(mail()->delTime))}));

    attached->removeAllChildren();
    float y = letterFoot;
    if (hasGift) y = stackOn(stackOn(layMoney(*mail(), layItems(*mail())), attachedCaption), rule);
    const float height = layText(*mail(), y);

    const Size room = view->getContentSize();
    view->setInnerContainerSize({room.width, height});
    letter->setY(std::max(0.f, room.height - height));  // a short one begins at the top
    fade->setVisible(height > room.height);
    return true;
}

float MailInfoUI::layItems(const qd::GameMail& shown) {
    const int rows = (int(shown.items.size()) + itemsARow - 1) / itemsARow;
    int placed = 0;
    for (const qd::MailItemInfo& item : shown.items) {
        const auto* kind = qd::getTemplate<qd::ItemTemplate>(item.itemId);
        if (!kind) continue;
        const int row = placed / itemsARow;
        const int column = placed++ % itemsARow;
        FrameWidget* frame = FrameWidget::createItemFrame(item.itemId);
        frame->setAnchorPoint({0, 0});
        frame->setScale(itemScale);
        frame->setPosition(attachedCaption->getX() - 18 + column * (frame->getContentSize().width * itemScale - 6),
                           (rows - 1 - row) * itemRowHeight + (row == 0 ? 10 : 5));
        frame->setLabel(std::to_string(item.count));
        frame->setTips(TipsUI::create(frame, FrameWidget::item, kind));
        attached->addChild(frame);
    }
    return rows * itemRowHeight + letterFoot;
}

float MailInfoUI::layMoney(const qd::GameMail& shown, float y) {
    float x = attachedCaption->getX();
    float height = 0;
    const auto add = [&](const qd::MoneyTemplate* money, uint64_t amount) {
        if (!money) return;
        Node* icon = SpriteFactory::getInstance()->createImageView(money->smallIcon);
        height = icon->getContentSize().height;
        Text* text = Text::create("X" + std::to_string(amount), "", int(height * 0.8f));
        text->setTextColor({0, 0, 0, 255});
        for (Node* part : std::initializer_list<Node*>{icon, text}) {
            part->setAnchorPoint({0, 0});
            part->setPosition(x, y);
            x += part->getContentSize().width + moneyGap;
            attached->addChild(part);
        }
    };
    if (shown.superMoney > 0) add(qd::getMoneyTmplByTypeName(qd::FinanceName::superMoney), shown.superMoney);
    for (const auto& [type, amount] : shown.finances) add(qd::getTemplate<qd::MoneyTemplate>(type), amount);
    return y + height + moneyGap;
}

float MailInfoUI::layText(const qd::GameMail& shown, float y) {
    sender->setString(shown.sender);
    content->setString("      " + shown.content);
    receiver->setString(shown.receiverName);
    return stackOn(stackOn(stackOn(y, sender), content), receiver);
}

// --- The buttons ---

void MailInfoUI::takeAttachments() {
    if (!mail()) {
        SystemMessageUI::showText(getUIString("UI_MAIL_GONE"));
    } else if (!mail()->surplusFor(account()).empty()) {
        return openScreen<WarningOverflowUI>([id = mailId](WarningOverflowUI& warning) {
            warning.setData(id);
            warning.show();
        });
    } else {
        net().getAttachment(qd::GameObject::getStringId(mailId));
    }
    close();
}

void MailInfoUI::closeAsRead() {
    if (mail() && mail()->isNew()) net().readMail(qd::GameObject::getStringId(mailId));
    close();
}
