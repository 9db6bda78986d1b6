#pragma once

#include <concepts>

#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/Utils/CustomLoader.h"

// The name of a class in layouts, in the window stack and in events.
template <class T>
inline const char* className = "";

// What every screen, row and small widget with a layout of its own derives from.
template <class T, class Base = KLWidget>
class Screen : public Base {
 public:
    // Without a layout: its own constructor and nothing more.
    static T* create() { return make<T>(); }
    // Null when the layout is missing or is another class's.
    static T* createWithLayout() { return dynamic_cast<T*>(CustomLoader::createNode(layoutPathOf(className<T>))); }
    std::string describe() const override { return className<T>; }
};

// Puts a T where layouts name its class.
template <class T>
class CustomReader : public NodeReader {
 public:
    static Object* getInstance() {
        static auto* only = new CustomReader;
        return only;
    }
    Node* createNodeFromOptions(const LayoutNode& options) override {
        T* node = make<T>();
        if (node) setPropsFromOptions(node, options);
        return node;
    }
};

// Makes a class known by its name: to layouts, and with a layout file of its own to the window stack.
template <class T>
void registerScreen(const char* name, const char* layout = "", const char* nameInLayouts = nullptr) {
    if (classToResourcePath.contains(name) && !*className<T>) logError("two classes are registered as %s", name);
    className<T> = name;
    CustomLoader::registReaderObject(std::string(nameInLayouts ? nameInLayouts : name) + "Reader",
                                     &CustomReader<T>::getInstance);
    if (!*layout) return;
    classToResourcePath[name] = layout;
    MainSceneUIManager::registKLWidget(name, []() -> Object* { return T::createWithLayout(); });
}

// A widget that is never null: when its layout is missing it is bare, and the player is told.
template <class T>
T* newWidget() {
    if constexpr (std::derived_from<T, KLWidget>) {
        if (T* built = T::createWithLayout()) return built;
        T* bare = make<T>();
        bare->doWithoutLayout();
        return bare;
    } else {
        return make<T>();
    }
}

// A node of the screen's layout, found by its path as soon as the layout stands. A missing one is replaced by a hidden
// one, so that no screen has to ask.
template <class T>
class Child {
 public:
    Child(KLWidget* screen, Str path, bool needed = true) : screen(screen), path(path) {
        screen->atBind([this, needed] { find(needed); });
    }
    template <class Parent>
    Child(const Child<Parent>& parent, Str name) : Child(parent.screen, parent.path + "/" + name) {}
    Child(const Child&) = delete;

    operator T*() const { return node; }
    T* operator->() const { return node; }

    KLWidget* const screen;
    const std::string path;

 private:
    void find(bool needed) {
        node = screen->getChild<T>(path);
        if (node) return;
        if (needed) {
            const std::string owner = screen->describe();
            logOnce(owner + path, "%s: its layout has no \"%s\" of that kind", owner.c_str(), path.c_str());
        }
        node = newWidget<T>();
        node->setVisible(false);
        screen->addChild(node);
    }

    T* node = nullptr;
};

// Opens a screen, or finds it open. The function fills it and shows it; it must not hold what may be gone by then.
template <class T>
void openScreen(Fn<T&> setUp, bool reuse = true) {
    const auto fill = [setUp = std::move(setUp)](KLWidget* screen) {
        if (auto* opened = dynamic_cast<T*>(screen)) setUp(*opened);
    };
    MainSceneUIManager::getInstance()->loadNode(className<T>, fill, reuse);
}

// Opens a screen that needs no filling.
inline void showScreen(Str className) {
    MainSceneUIManager::getInstance()->loadNode(className, [](KLWidget* screen) { screen->show(); });
}

// Shows a dialog over the running scene, outside the window stack: the screens below keep their focus.
template <class T>
void showOnScene(int z = 0) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    T* dialog = newWidget<T>();
    dialog->setName(className<T>);
    dialog->setScale(2);
    dialog->centre();
    scene->addChild(dialog, z);
}
