#pragma once

#include "Classes/Template/loaders.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/events.h"
#include "Classes/UI/register_widgets.h"
#include "engine/finger.h"

// A running scene with an empty window stack, the game's layouts, and a folder for layouts of the test's own.
struct ScreenStage : FingerStage {
    MainSceneUIManager& screens = *MainSceneUIManager::getInstance();

    void SetUp() override {
        FingerStage::SetUp();
        Files::get().setSearchPaths({folder, SOURCE_DIR "/content/"});
        loadTexts();
        registerCommonWidgets();
        Node* root = make<Node>();
        scene->addChild(root);
        screens.setRootNode(root);
    }

    void TearDown() override {
        screens.hideAll();
        frame();
        FingerStage::TearDown();
    }

    void layout(Str name, std::string_view text) {
        Files::get().createDirectory(folder + "csd");
        Files::get().write(folder + "csd/" + name + ".lay", text);
    }

    // The middle of a widget, wherever it stands.
    static Vec2 middle(Widget* widget) {
        const Size size = widget->getContentSize();
        return widget->toWorld({size.width / 2, size.height / 2});
    }
    void tapOn(Widget* widget) { tap(middle(widget)); }
};
