#include "Classes/UI/Dialog/NetWaitingUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

NetWaitingUI* NetWaitingUI::getInstance() {
    static auto* only = new NetWaitingUI;
    return only;
}

NetWaitingUI::NetWaitingUI() {
    const auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->onTouchBegan = [](Touch&) { return true; };
    listener->setSwallowTouches(true);
    listener->holdsTapsBack = true;
    Input::get().add(listener, this);

    waitBackground = SpriteFactory::getInstance()->createImageView(ResourceName::pictureTipsBg);
    waitBackground->setInsets({10, 10, 10, 10});
    addChild(waitBackground);
    waitText = Text::create("", ResourceName::fontWQYWMH, 50);
    addChild(waitText);
    gear = SpriteFactory::getInstance()->createSprite("ui/common/waiting-gear.png");
    waitBackground->addChild(gear);
}

void NetWaitingUI::cover(const char* textKey) {
    hideUI();
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    const Size window = Director::get().getVisibleSize();
    setPosition(window.width / 2, window.height / 2);
    waitText->setString(getUIString(textKey));
    const Size text = waitText->getContentSize();
    waitBackground->setContentSize({text.width + 50, text.height + 30});
    gear->setPosition(text.width / 2 + 25, text.height + 95);
    gear->runAction(repeatForever(rotateBy(2, 360)));
    scene->addChild(this);
}

void NetWaitingUI::showUI() {
    NetWaitingUI* const waiting = getInstance();
    waiting->cover("STR_NET_WAIT");
    waiting->waitBackground->setVisible(false);
    waiting->waitText->setVisible(false);
    waiting->runAction(sequence(delay(0.5f), call([waiting] { waiting->showText(); })));
}

void NetWaitingUI::showLoadingUI() {
    getInstance()->cover("RESOURCE_LOADING");
    getInstance()->showText();
}

void NetWaitingUI::hideUI() { getInstance()->removeFromParent(); }

void NetWaitingUI::showText() {
    waitBackground->setVisible(true);
    waitText->setVisible(true);
}
