// What the samples of heroes, partners and weapons share.
#pragma once

#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "app/workshop/samples/samples.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

inline qd::GameAvatar& sampleHero() { return *account().findGameAvatar(1); }
inline qd::GamePartner& samplePartner() { return *account().findGamePartner(2); }

// As in the town, under the bar with money and energy.
template <class T>
void showUnderBar(Fn<T&> fill) {
    auto* bar = newWidget<ResourceBarUI>();
    bar->setScale(2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(bar);
    MainSceneUIManager::getInstance()->setResourceBar(bar);
    MainSceneUIManager::getInstance()->displayUpResourcebar();
    openScreen<T>([fill](T& page) {
        fill(page);
        page.show();
    });
}
