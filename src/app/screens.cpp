#include "app/screens.h"

#include <algorithm>
#include <map>

#include "Classes/Template/loaders.h"
#include "Classes/UI/DisconnectUI.h"
#include "Classes/UI/NoticeUI.h"
#include "Classes/UI/PromptUI.h"
#include "Classes/UI/StarUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "Classes/UI/register_widgets.h"

namespace {

const Color3 dusk{81, 103, 158};

// A widget that is no screen, in the middle of one.
template <class T>
void place(Fn<T&> fill = [](T&) {}) {
    T* widget = newWidget<T>();
    fill(*widget);
    const Size window = Director::get().getWindowSize();
    widget->setAnchorPoint({0.5f, 0.5f});
    widget->setPosition(window.width / 2, window.height / 2);
    widget->setScale(2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(widget);
}

// Screens and widgets that their owner fills. Any other is only shown.
const std::map<std::string, void (*)()> openers = {
    {"DisconnectUI", [] { DisconnectUI::showUI(DisConnectType::noNetwork); }},
    {"NoticeUI",
     [] {
         qd::ev::LoginNotices notices{
             {"Fog over the harbour",
              "Good evening, lamplighter!\n\nThe long quay stays closed until the fog lifts. Whoever brings three "
              "flasks of oil to the workshop gets a new wick for nothing.\n\nThe market opens an hour earlier."}};
         NoticeUI::show(notices);
     }},
    {"PromptUI",
     [] {
         PromptUI::showWithCallback(
             "The lamp on the long quay has gone out. Wick can light it again, but the oil costs 200 gold.", [] {});
     }},
    {"StarUI", [] { place<StarUI>([](StarUI& stars) { stars.setStar(3); }); }},
    {"SwitchUI", [] { place<SwitchUI>(); }},
    {"SystemMessageUI",
     [] { place<SystemMessageUI>([](SystemMessageUI& message) { message.setText("Not enough gold"); }); }},
};

}  // namespace

void registerScreens() {
    static const bool once = [] {
        loadAllTemplates();
        loadTexts();
        registerCommonWidgets();
        return true;
    }();
    (void)once;
}

std::vector<std::string> screenNames() {
    std::vector<std::string> names;
    for (const auto& [name, layout] : classToResourcePath) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

bool isScreen(const std::string& name) { return !layoutPathOf(name).empty(); }

Scene* sceneOfScreen(const std::string& name) {
    Scene* scene = make<Scene>();
    scene->addChild(ColorLayer::create(dusk));
    Node* root = make<Node>();
    scene->addChild(root);
    MainSceneUIManager* screens = MainSceneUIManager::getInstance();
    screens->hideAll();
    screens->setRootNode(root);
    if (const auto opener = openers.find(name); opener != openers.end()) {
        scene->runAction(call(opener->second));  // some are added to the running scene
    } else {
        screens->loadNode(name, [](KLWidget* screen) { screen->show(); });
    }
    return scene;
}
