// The main scene's menu: the buttons that fold out of the lower right corner.
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Collection/events.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Menu/ExpandPanel.h"
#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"
#include "Classes/UI/MainScene/Menu/round_button.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Task/events.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/chips/AccountChips.h"
#include "account/names.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"

using namespace ResourceName;
namespace FunctionName = qd::FunctionName;

namespace {

constexpr int arrowTag = 1;
constexpr float arrowExpanded = 225;  // degrees
constexpr uint8_t storyTasks = 1;
constexpr uint8_t dailyTasks = 2;

bool isOpen(const char* feature) { return account().isOpenByFunctionName(feature); }

// A feature that has just opened gets its button when it has been announced.
bool isInMenu(const char* feature) { return isOpen(feature) && !account().isNewFunction(feature); }

void showDot(Node* button, bool visible, Vec2 share = {0.85f, 0.85f}) {
    UITools::addNotice(button, share.x, share.y);
    button->getChildByName("noticeIcon")->setVisible(visible);
}

// The face of somebody who can be called; without one, of nobody.
template <class Template>
void showNewcomer(Node* button, const std::vector<const Template*>& callable) {
    if (Node* before = button->getChildByName("newcomer")) before->removeFromParent();
    if (callable.empty()) return;
    constexpr float width = 34;
    Sprite* face = SpriteFactory::getInstance()->createSprite(callable.front()->icon);
    face->setName("newcomer");
    face->setScale(width / std::max(1.0f, face->getContentSize().width));
    face->setPosition(button->getContentSize().width * 0.15f, button->getContentSize().height * 0.85f);
    button->addChild(face);
}

Button* menuButton(Str name, Str picture, Str pressedPicture, Fn<> act) {
    Button* button = makeRoundButton(name, picture, pressedPicture, "UI_MENU_" + name);
    button->setClickListener([act = std::move(act)](Widget* tapped) {
        MainScene::removeNewsTip(tapped);
        act();
    });
    return button;
}

template <class Payload>
Fn<> raising(qd::Ev<Payload> event) {
    return [event] { raise(event); };
}

Fn<> openingBook(ev::BookMode mode) {
    return [mode]() mutable { raise(ev::partnerBookUI, &mode); };
}

}  // namespace

// --- Building ---

void MainScene::addMenu() {
    addExpandButton();
    expandPanel = ExpandPanel::create(expandButton);
    expandPanel->setPosition(expandButton->getPosition());
    expandPanel->setScale(2);
    root->addChild(expandPanel, uiManager->getMaxLocalZorder() - 1);
    uiManager->setMenuBar(expandButton, expandPanel);
    makeFunctionButtons();
    fillExpandPanel();

    on(ev::showFunctionButton, [this] { showFunctionButton(); });
    on(ev::showFunctionButtonWithAction, [this] { showFunctionButtonWithAction(); });
    on(ev::hideFunctionButtonWithAction, [this] { layMenu(); });
}

void MainScene::addExpandButton() {
    SpriteFactory::getInstance()->addSpriteFrames(pictureMenuNormal);
    expandButton = Button::create(pictureMenuNormal, pictureMenuNormal);
    const Size size = expandButton->getContentSize();
    const Size window = root->getContentSize();
    expandButton->setName("btnExpand");
    expandButton->setPosition(window.width - size.width - 27, window.height * 0.0655f - size.height / 2 + 50);
    expandButton->setScale(2);
    expandButton->setClickListener([this](Widget*) { onExpandClick(); });
    root->addChild(expandButton, uiManager->getMaxLocalZorder());

    Sprite* arrow = SpriteFactory::getInstance()->createSprite(pictureMenuDown);
    arrow->setPosition(size.width / 2, size.height / 2);
    arrow->setRotation(arrowExpanded);
    expandButton->addChild(arrow, 0, arrowTag);
}

void MainScene::makeFunctionButtons() {
    mallButton = menuButton("btnMall", pictureMainMall1, pictureMainMall2, [] { net().getMallShelfInfo(); });
    dailyTaskButton =
        menuButton("btnActivity", pictureMainActivity, pictureMainActivityDown, raising(MsgName::enterActivityPage));
    storyTaskButton = menuButton("btnQuest", pictureMainQuest, pictureMainQuestDown, raising(MsgName::enterTaskPage));
    storehouseButton =
        menuButton("btnStorehouse", pictureMainStorehouse, pictureMainStorehousetDown, raising(MsgName::enterBagPage));
    chipButton = menuButton("btnChip", pictureMainChip, pictureMainChipDown, [this] { toggleChipMenu(); });
    partnerButton =
        menuButton("btnPartner", pictureMainPartner, pictureMainPartnerDown, openingBook(ev::BookMode::partners));
    avatarButton =
        menuButton("btnAvatar", pictureMainAvatar, pictureMainAvatarDown, openingBook(ev::BookMode::avatars));
    collectButton =
        menuButton("btnCollect", pictureMainCollect, pictureMainCollectDown, raising(MsgName::enterCollectPage));

    const Size size = chipButton->getContentSize();
    chipMenu = newWidget<SubFunctionPanel>();
    chipMenu->setPosition(size.width / 2, size.height);
    chipMenu->setVisible(false);
    chipButton->addChild(chipMenu);
    chipButton->setLocalZOrder(500);  // its menu covers the neighbours
}

void MainScene::fillExpandPanel() {
    if (account().isOpenCollectSystem() == 0) expandPanel->addVButton(collectButton, -1);
    expandPanel->addVButton(mallButton, -1);

    std::vector<Node*> row;
    if (isInMenu(FunctionName::dailyTask)) row.push_back(dailyTaskButton);
    if (isInMenu(FunctionName::storyTask)) row.push_back(storyTaskButton);
    row.push_back(storehouseButton);
    if (isInMenu(FunctionName::chip)) row.push_back(chipButton);
    row.push_back(partnerButton);
    row.push_back(avatarButton);
    expandPanel->addButtons(row);
}

void MainScene::addButtonOfNewFunction(Str feature) {
    const std::pair<Button*, const char*> row[] = {{dailyTaskButton, FunctionName::dailyTask},
                                                   {storyTaskButton, FunctionName::storyTask},
                                                   {storehouseButton, ""},
                                                   {chipButton, FunctionName::chip}};
    int place = 0;
    for (const auto& [button, opener] : row) {
        if (!button->getParent() && feature == opener) expandPanel->addButton(button, place);
        if (button->getParent()) ++place;
    }
    if (!collectButton->getParent() && feature == FunctionName::collectSystem)
        expandPanel->addVButton(collectButton, 0);
}

// --- Folding ---

void MainScene::onExpandClick() {
    if (expandState != folded && expandState != expanded) return;
    isMenuFolded() = expandState == expanded;
    isMenuFolded() ? hideFunctionButtonWithAction() : showFunctionButtonWithAction();
}

// The town and the map over it each keep the menu as the player has left it there.
bool& MainScene::isMenuFolded() { return menusFolded[uiManager->getRuningNodesCount() > 0]; }

// At once: only the wheel moves it.
void MainScene::layMenu() {
    showFunctionButton();
    expandState = isMenuFolded() ? folded : expanded;
    expandPanel->stopAllActions();
    expandPanel->lay(expandState == expanded);
    Node* arrow = expandButton->getChildByTag(arrowTag);
    arrow->stopAllActions();
    arrow->setRotation(expandState == expanded ? arrowExpanded : 0);
    if (expandState == folded) chipMenu->setVisible(false);
    showNotice();
    raise(expandState == folded ? ev::hideFunctionButtonWithActionComplete : ev::showFunctionButtonWithActionComplete);
}

void MainScene::showFunctionButton() {
    expandButton->setVisible(true);
    expandPanel->setVisible(true);
    net().getTasksIsFinished();
}

void MainScene::showFunctionButtonWithAction() {
    showFunctionButton();
    if (expandState == expanded || expandPanel->hasActions()) return;
    removeNewsTip(expandButton);
    expandPanel->showAction();
    moveMenu(expanding, expanded, arrowExpanded, ev::showFunctionButtonWithActionComplete);
}

void MainScene::hideFunctionButtonWithAction() {
    showFunctionButton();
    if (expandState == folding || expandPanel->hasActions()) return;
    expandPanel->hideAction();
    chipMenu->setVisible(false);
    moveMenu(folding, folded, 0, ev::hideFunctionButtonWithActionComplete);
}

void MainScene::moveMenu(ExpandState moving, ExpandState end, float arrowDegrees, qd::Ev<qd::None> endEvent) {
    const float seconds = expandPanel->getSlideSeconds();
    const auto arrive = [this, end, endEvent] {
        expandState = end;
        showNotice();
        raise(endEvent);
    };
    expandState = moving;
    expandPanel->runAction(sequence(delay(seconds), call(arrive)));
    expandButton->getChildByTag(arrowTag)->runAction(rotateTo(seconds, arrowDegrees));
}

void MainScene::setHeadsUpVisible(bool visible) {
    headsUp->setVisible(visible);
    root->getChildByName("ResourceBarUI")->setVisible(visible);
    expandPanel->setVisible(visible);
}

void MainScene::toggleChipMenu() {
    chipMenu->setVisible(!chipMenu->isVisible());
    chipMenu->refreashData();
}

void MainScene::guideChipButtonClick(GuideEvent* step) {
    removeNewsTip(chipButton);
    toggleChipMenu();
    step->onComplete();
}

// --- Red dots ---

bool MainScene::isCanOperation() {
    return account().isGamePartnerCanOperation() || account().isGameAvatarCanOperation() ||
           (account().chips().isChipCanOperation() && isOpen(FunctionName::chip)) ||
           (account().isTaskCanOperation(storyTasks) && isOpen(FunctionName::storyTask)) ||
           (account().isTaskCanOperation(dailyTasks) && isOpen(FunctionName::dailyTask));
}

// A folded menu has one dot for all.
void MainScene::showMenuNotices() {
    const bool isFolded = expandState == folded || expandState == folding;
    showDot(expandButton, isFolded && isCanOperation(), {0.836f, 0.838f});
    if (isFolded) return;
    showDot(dailyTaskButton, account().isTaskCanOperation(dailyTasks));
    showDot(storyTaskButton, account().isTaskCanOperation(storyTasks));
    showDot(storehouseButton, false);
    showDot(chipButton, account().chips().isChipCanOperation());
    showDot(avatarButton, account().isGameAvatarCanOperation());
    showDot(partnerButton, account().isGamePartnerCanOperation());
    showNewcomer(avatarButton, PartnerManager::getInstance()->getAvatarBeckonTmplList(0));
    showNewcomer(partnerButton, PartnerManager::getInstance()->getBeckonTmplList(0));
    chipMenu->refreashData();
}

void MainScene::removeNewsTip(Node* button) {
    if (Node* dot = button->getChildByName("noticeIcon")) dot->removeFromParent();
}
