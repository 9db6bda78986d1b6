#include "guide/logics/town.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Town.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Menu/ExpandPanel.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/cover.h"
#include "account/GameAccount.h"
#include "world/instance/GameInstance.h"

namespace guide {

MainScene* shownTown() {
    Scene* scene = MainScene::getMainScene();
    auto* town = scene ? scene->getChild<MainScene>("mainScene") : nullptr;
    return town && town->isOnStage() ? town : nullptr;
}

bool isTownLoaded() {
    const MainScene* town = shownTown();
    return town && town->isLoadComplete() && account().getSystemNotices().empty() &&
           account().getNewFunctionTmplId() == 0;
}

bool isOnlyMapOpen() {
    const MainSceneUIManager& screens = *MainSceneUIManager::getInstance();
    const int open = screens.getRuningNodesCount();
    return open == 0 || (open == 1 && screens.findNode("StageChooseUI"));
}

Node* wayTo(Node* goal) {
    for (Node* around = shownTown() ? goal : nullptr; around; around = around->getParent()) {
        if (auto* town = dynamic_cast<Town*>(around); town && goal->isShown()) return town->wayTo(goal);
        if (dynamic_cast<ExpandPanel*>(around) && !goal->isShown())
            return KLUIHelper::seekNodeByName(MainScene::getMainScene(), "btnExpand");
    }
    return goal;
}

// The wheel is there in the town and on the map.
bool isCovered() {
    const Node* wheel = KLUIHelper::seekNodeByName(MainScene::getMainScene(), "btnExpand");
    return wheel && sight::coverOf(*wheel, sight::middleOf(*wheel), sight::shownNodes());
}

bool isInInstance(int instanceTmplId) {
    const qd::GameInstance* instance = BattleField::running ? BattleField::running->getGameInstance() : nullptr;
    return instance && std::cmp_equal(instance->getTemplate()->tmplId, instanceTmplId);
}

bool isOthersPage(uint32_t heroTmplId) {
    const qd::GameAvatar* hero = account().findGameAvatar(heroTmplId);
    const auto* page =
        dynamic_cast<AvatarPanelUI*>(MainSceneUIManager::getInstance()->findNode(className<AvatarPanelUI>));
    return page && hero && !page->isOf(hero->getId());
}

qd::GameAvatar* heroOfBattle() {
    Avatar* view = BattleField::running ? BattleField::running->views().avatarView() : nullptr;
    return view ? view->getGameAvatar() : nullptr;
}

bool isPageOf(const Wait& wait) {
    if (wait["childName"].isNull()) return true;
    KLWidget* screen = MainSceneUIManager::getInstance()->findNode(wait["widgetName"].asText());
    return screen && seekShown(screen, wait["childName"].asText());
}

void waitForMapPage(Wait& wait) {
    wait.until(ev::StageChooseUIScrollToPage, [&wait](const MapPage& page) {
        return page.elite == wait["isElite"].asBool() && page.chapter == wait.number("chapterId");
    });
}

}  // namespace guide
