#pragma once

#include <string>
#include <vector>

#include "Classes/UI/KLWidget.h"

// The window stack: every screen opened from the main scene lies on it. The top one has the focus and decides where the
// bar with money and energy stands. The stack outlives the main scene, so that its screens come back after a battle.
class MainSceneUIManager {
 public:
    static MainSceneUIManager* getInstance();

    // --- Set by the main scene ---
    void setRootNode(Node* node) { rootNode = node; }
    Node* getRootNode() const { return rootNode; }
    void setResourceBar(KLWidget* bar) { resourceBar = bar; }
    KLWidget* getResourceBar() const { return resourceBar; }
    void setMenuBar(Node* button, Node* panel);  // hidden whenever a screen is pushed
    void setBackdrop(std::vector<Weak<Node>> parts) { backdrop = std::move(parts); }  // hidden behind a page
    int getMaxLocalZorder() const { return 20000; }

    // --- The stack ---
    void show(KLWidget*);              // one that is open already stays where it lies
    void adjustZordershow(KLWidget*);  // in front of all others, wherever it lay
    void replaceShow(KLWidget*);
    void hideOutermostLayer();
    void hide(KLWidget*);
    void hideAll();
    void hideFrom(KLWidget*);                 // that one and whatever was opened over it
    void closeNodeByName(Str className);      // exactly that one
    KLWidget* findNode(Str className) const;  // an open one, or null
    bool isCachKLWidget(const KLWidget*) const;
    void refreshAll();  // those on the stage
    int getRuningNodesCount() const { return static_cast<int>(screens.size()); }

    // --- Opening by class name ---
    // The callback fills the screen and shows it, an open one in front of all others. While the layout's pictures load,
    // "ShowLoadUI" keeps the player from tapping again. Nobody has built the class yet: a panel that says so comes in
    // its place. Its layout can't be read: the player is told, and the callback isn't called.
    void loadNode(Str className, Fn<KLWidget*> callback, bool reuse = true);
    KLWidget* getNode(Str className);  // at once; null when it can't be built
    void doWithShowLoadUI(Fn<> act);   // in the next frame
    static void registKLWidget(Str className, std::function<Object*()> creator);

    // --- Across a battle ---
    void insertRecoveryNode(Str className);  // listed now, shown by recoveryOpenWindows()
    void recoveryOpenWindows();
    void addNeedEmitEvents(Str eventName) {
        actInTown([eventName] { Events::get().dispatch(eventName); });
    }
    void actInTown(Fn<> act) { needed.push_back(std::move(act)); }
    void emitAllNeedEvents();  // and does whatever else was kept for the town

    // --- The bar with money and energy ---
    void displayUpResourcebar();
    void displayBelowResourcebar();
    void hideResourcebar();

    // --- Kept for other callers ---
    void hideNodeByName(Str className);  // by its own KLWidget::hide(): mostly the top screen
    void loadNodeAnsc(Str className, Fn<KLWidget*> callback, bool reuse = true);  // built in the next frame

 private:
    void put(KLWidget*);     // onto the root, in front of all others
    void takeUp(KLWidget*);  // an open one that is to be shown anew, unless it is the top one
    void focus(KLWidget*);
    void hideMenuBar();
    void hideWhatPagesCover();

    std::vector<Ref<KLWidget>> screens;  // the top one last
    Ref<KLWidget> resourceBar;
    Weak<Node> rootNode;
    Weak<Node> menuButton;
    Weak<Node> menuPanel;
    std::vector<Weak<Node>> backdrop;
    int zorder = 10;
    std::vector<Fn<>> needed;
};
