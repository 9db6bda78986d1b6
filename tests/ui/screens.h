#pragma once

#include <algorithm>

#include "Classes/Template/loaders.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"
#include "Classes/UI/events.h"
#include "Classes/UI/register_widgets.h"
#include "engine/finger.h"

// A running scene with an empty window stack, the game's layouts, and a folder for layouts of the test's own.
struct ScreenStage : FingerStage {
    MainSceneUIManager& screens = *MainSceneUIManager::getInstance();

    void SetUp() override {
        // Each test has a day of its own: a short message is dropped when one has just been shown.
        static int64_t days = 20'000;
        clock.startMs = (days += 30) * 86'400'000;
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

    // With the game's tables, and its pictures, which the build has drawn.
    static void useContent() {
        Files::get().addSearchPath(SOURCE_DIR "/build/content/");
        [[maybe_unused]] static const bool once = (loadAllTemplates(), true);
    }

    void wait(float seconds) {
        for (; seconds > 0; seconds -= 0.02f) frame(0.02f);
    }

    // The scene's children of a class.
    template <class T>
    std::vector<T*> shown() {
        std::vector<T*> found;
        for (const auto& child : scene->getChildren()) {
            if (auto* one = dynamic_cast<T*>(child.get())) found.push_back(one);
        }
        return found;
    }

    // What can be read in a tree, in the order of drawing.
    static std::vector<std::string> textsIn(Node* node) {
        std::vector<std::string> texts;
        if (!node->isVisible()) return texts;
        if (auto* text = dynamic_cast<Text*>(node)) texts.push_back(text->getString());
        for (const auto& child : node->getChildren()) std::ranges::move(textsIn(child), std::back_inserter(texts));
        return texts;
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
