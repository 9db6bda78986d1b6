#include "Classes/UI/MainSceneUIManager.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/CustomLoader.h"
#include "account/events.h"

namespace {

constexpr int zStep = 10;
constexpr int barBelowScreen = 5;
constexpr int leavingTag = 7001;  // of the action that takes a closed screen off the stage

KLWidget* prepared(KLWidget* screen, Str className) {
    if (!screen) return nullptr;
    screen->setName(className);
    screen->setAnchorPoint({0, 0});
    screen->setPosition(0, 0);
    screen->setScale(2);
    return screen;
}

// A closed screen stays on the stage until the next step, so that its own handlers can finish.
void leaveStage(KLWidget* screen) {
    if (screen->getParent()) screen->runAction(removeSelf())->setTag(leavingTag);
}

void leaveNowIfClosed(KLWidget* screen) {
    if (screen->getActionByTag(leavingTag)) screen->removeFromParent();
}

void tellPlayer(Str textKey) {
    std::string text = getUIString(textKey);
    raise(qd::ev::ShowSysMsg, &text);
}

}  // namespace

MainSceneUIManager* MainSceneUIManager::getInstance() {
    static auto* only = new MainSceneUIManager;
    return only;
}

void MainSceneUIManager::setMenuBar(Node* button, Node* panel) {
    menuButton = button;
    menuPanel = panel;
}

void MainSceneUIManager::hideMenuBar() {
    if (menuButton) menuButton->setVisible(false);
    if (menuPanel) menuPanel->setVisible(false);
}

// What can't be seen is neither painted nor touched.
void MainSceneUIManager::hideWhatPagesCover() {
    bool covered = false;
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
        (*screen)->setVisible(!covered);
        covered = covered || ((*screen)->getParent() && (*screen)->isPage());
    }
    for (const Weak<Node>& part : backdrop) {
        if (part) part->setVisible(!covered);
    }
}

// --- The stack ---

void MainSceneUIManager::put(KLWidget* screen) {
    zorder += zStep;
    rootNode->addChild(screen, zorder);
}

void MainSceneUIManager::focus(KLWidget* screen) {
    hideWhatPagesCover();
    screen->setFocused(true);
    screen->onGainFocus();
}

void MainSceneUIManager::show(KLWidget* screen) {
    if (!rootNode || !screen) return;
    const Ref<KLWidget> kept = screen;
    leaveNowIfClosed(screen);
    if (screen->getParent() || isCachKLWidget(screen)) return;
    if (!screens.empty()) {
        const Ref<KLWidget> last = screens.back();
        last->setFocused(false);
        last->onLoseFocus();  // a dialog leaves the stack here
    }
    put(screen);
    screens.push_back(kept);
    hideMenuBar();
    focus(screen);
}

void MainSceneUIManager::replaceShow(KLWidget* screen) {
    const Ref<KLWidget> kept = screen;
    hideAll();
    show(screen);
}

void MainSceneUIManager::hideOutermostLayer() {
    if (screens.empty()) return;
    leaveStage(screens.back());
    screens.pop_back();
    zorder -= zStep;
    if (screens.empty()) {
        hideWhatPagesCover();
        displayUpResourcebar();
        return raise(ev::onRuningNodesEmpty);
    }
    hideMenuBar();
    const Ref<KLWidget> top = screens.back();
    if (top->getParent()) {
        focus(top);
    } else if (rootNode) {  // it was waiting to be put back after a battle
        put(top);
        hideWhatPagesCover();
    }
}

void MainSceneUIManager::hide(KLWidget* screen) {
    const auto found = std::ranges::find(screens, screen, &Ref<KLWidget>::get);
    if (found == screens.end()) return;
    if (screen == screens.back()) return hideOutermostLayer();
    const Ref<KLWidget> kept = screen;
    for (const auto& above : std::vector(found + 1, screens.end())) {
        above->setLocalZOrder(above->getLocalZOrder() - zStep);
    }
    screens.erase(found);
    zorder -= zStep;
    screen->removeFromParent();
    screen->setVisible(true);
    hideWhatPagesCover();
}

void MainSceneUIManager::hideAll() {
    while (!screens.empty()) {
        leaveStage(screens.back());
        screens.pop_back();
        zorder -= zStep;
    }
    hideWhatPagesCover();
    raise(ev::onRuningNodesEmpty);
}

// From below, so that none of them is seen once more.
void MainSceneUIManager::hideFrom(KLWidget* screen) {
    const auto found = std::ranges::find(screens, screen, &Ref<KLWidget>::get);
    for (const auto& part : std::vector(found, screens.end())) hide(part);
}

// From below another page it comes without the dialogs that lay over it; they are closed.
void MainSceneUIManager::takeUp(KLWidget* screen) {
    const auto found = std::ranges::find(screens, screen, &Ref<KLWidget>::get);
    if (found == screens.end() || screen == screens.back()) return;
    const auto cover = std::find_if(found + 1, screens.end(), [](const auto& above) { return above->isPage(); });
    for (const auto& part : std::vector(found, cover == screens.end() ? found + 1 : cover)) hide(part);
}

void MainSceneUIManager::adjustZordershow(KLWidget* screen) {
    const Ref<KLWidget> kept = screen;
    if (screen && screens.empty()) screen->addFrequency();
    takeUp(screen);
    show(screen);
}

void MainSceneUIManager::hideNodeByName(Str className) {
    if (KLWidget* open = findNode(className)) open->hide();
}

void MainSceneUIManager::closeNodeByName(Str className) {
    if (KLWidget* open = findNode(className)) open->close();
}

KLWidget* MainSceneUIManager::findNode(Str className) const {
    const auto found =
        std::ranges::find_if(screens, [&](const auto& screen) { return screen->getName() == className; });
    return found == screens.end() ? nullptr : found->get();
}

void MainSceneUIManager::refreshAll() {
    for (const auto& screen : std::vector(screens))
        if (screen->isOnStage()) screen->refresh();
}

bool MainSceneUIManager::isCachKLWidget(const KLWidget* screen) const {
    return std::ranges::find(screens, screen, &Ref<KLWidget>::get) != screens.end();
}

// --- Opening by class name ---

void MainSceneUIManager::registKLWidget(Str className, std::function<Object*()> creator) {
    ObjectFactory::get().registerClass(className, std::move(creator));
}

KLWidget* MainSceneUIManager::getNode(Str className) {
    return prepared(dynamic_cast<KLWidget*>(ObjectFactory::get().createObject(className)), className);
}

void MainSceneUIManager::loadNode(Str className, Fn<KLWidget*> callback, bool reuse) {
    raise(ev::showLoadUI);
    const auto deliver = [this, callback](KLWidget* screen) {
        const Ref<KLWidget> kept = screen;
        takeUp(screen);
        callback(screen);
        raise(ev::hideLoadUI);
    };
    if (KLWidget* open = reuse ? findNode(className) : nullptr) return deliver(open);

    const std::string layout = layoutPathOf(className);
    const auto failed = [className, layout] {
        logError("%s can't be opened from \"%s\"", className.c_str(), layout.c_str());
        raise(ev::hideLoadUI);
        tellPlayer("UI_SCREEN_BROKEN");
    };
    if (layout.empty()) return failed();

    const auto loaded = [this, className, reuse, deliver](KLWidget* screen) {
        KLWidget* openedMeanwhile = reuse ? findNode(className) : nullptr;
        deliver(openedMeanwhile ? openedMeanwhile : prepared(screen, className));
    };
    CustomLoader::createNodeAnsc(layout, loaded, failed);
}

void MainSceneUIManager::loadNodeAnsc(Str className, Fn<KLWidget*> callback, bool reuse) {
    raise(ev::showLoadUI);
    const auto open = [this, className, callback, reuse](float) {
        KLWidget* screen = reuse ? findNode(className) : nullptr;
        if (!screen) {
            const TimingBlock building(className);
            screen = getNode(className);
        }
        {
            const TimingBlock filling(className + "SetData");
            callback(screen);
        }
        logTimings();
        raise(ev::hideLoadUI);
    };
    Scheduler::get().schedule(this, "loadNode", open, {.calls = 1});
}

void MainSceneUIManager::doWithShowLoadUI(Fn<> act) {
    raise(ev::showLoadUI);
    const auto run = [act = std::move(act)](float) {
        act();
        raise(ev::hideLoadUI);
    };
    Scheduler::get().schedule(this, "doWithShowLoadUI", run, {.calls = 1});
}

// --- Across a battle ---

void MainSceneUIManager::insertRecoveryNode(Str className) {
    if (findNode(className)) return;
    KLWidget* screen = getNode(className);
    if (!screen) return;
    zorder += zStep;
    screens.push_back(screen);
}

void MainSceneUIManager::recoveryOpenWindows() {
    if (!rootNode) return;
    zorder -= zStep * getRuningNodesCount();
    for (const auto& screen : std::vector(screens)) {
        hideMenuBar();
        if (screen->getParent()) screen->removeFromParentAndCleanup(false);
        put(screen);
        focus(screen);
    }
}

void MainSceneUIManager::emitAllNeedEvents() {
    for (size_t i = 0; i < needed.size(); ++i) {
        const Fn<> act = needed[i];  // which may add more
        act();
    }
    needed.clear();
}

// --- The bar with money and energy ---

void MainSceneUIManager::displayUpResourcebar() {
    if (!resourceBar) return;
    const Size window = Director::get().getWindowSize();
    resourceBar->setVisible(true);
    resourceBar->setPosition(0.43f * window.width, window.height - 85);
    resourceBar->setLocalZOrder(getMaxLocalZorder());
}

void MainSceneUIManager::displayBelowResourcebar() {
    if (resourceBar) resourceBar->setLocalZOrder(zorder - barBelowScreen);
}

void MainSceneUIManager::hideResourcebar() {
    if (resourceBar) resourceBar->setVisible(false);
}
