#pragma once

#include <array>

#include "Classes/UI/KLWidget.h"

class AccountPanel;
class ExpandPanel;
class SubFunctionPanel;
class Town;
struct GuideEvent;
struct SceneConfig;

namespace qd {
struct RewardData;
}

// The lobby, where the player is between battles: the town, and above it the account, the money and the menu. Every
// other screen lies on its window stack and is opened by an event (routes.cpp). While it is on the stage it keeps
// asking the server for news, and red dots say where something waits.
class MainScene : public KLWidget {
 public:
    // A scene with a new main scene as its child "mainScene"; null when that can't be built.
    static Scene* createScene(const SceneConfig& town);
    static Scene* getMainScene() { return _mainSceneInstance; }
    // Closes all screens, forgets the account and goes back to the login.
    static void loginOut();

    ~MainScene() override;
    bool init() override;
    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void update(float dt) override;
    std::string describe() const override { return "MainScene"; }

    void refreashData();  // name, level, experience and portrait
    void showMainSceneName();
    void showMainSceneUI() { setHeadsUpVisible(true); }
    void hideMainSceneUI() { setHeadsUpVisible(false); }

    // --- The menu ---
    enum ExpandState { expanded, expanding, folded, folding };
    ExpandState getExpandedState() const { return expandState; }
    void showFunctionButtonWithAction();
    void hideFunctionButtonWithAction();
    void onExpandClick();  // nothing while the menu moves
    void toggleChipMenu();
    static inline std::array<bool, 2> menusFolded = {false, true};  // in the town, on the map; since the login

    // --- Red dots ---
    void showNotice();             // all of them anew
    static bool isCanOperation();  // something waits behind a button of the menu
    static void removeNewsTip(Node* button);

    // --- The town ---
    void setNotice(Str name, bool visible);
    void setEntranceVisible(Str name, bool visible);
    void jumpToPercentBothDirection(float x, float y);

    // The cards of new partners, heroes and weapons that follow a reward.
    static void dealOtherRewardData(const qd::RewardData*);

    // --- The tutorial ---
    Widget* getAccountIcon() const;
    Button* getChipButton() const { return chipButton; }
    SubFunctionPanel* getChipSubFunctionPanel() const { return chipMenu; }
    Node* getSignInButton() const;
    void guideOpenSettingInfoUI(GuideEvent*);
    void guideChipButtonClick(GuideEvent*);

    // --- Kept for other callers ---
    void moveLeftAndRightAndMiddle();  // raises "moveLeftAndRightAndMiddleEvent" when it is back

 private:
    void initSceneLayer(const SceneConfig&);
    void addHeadsUpLayer();
    void addResourceBar();
    void addChatButton();
    void listenToKeys();
    void listenToLostLogin();
    void listenToScreens();
    static void initOnce();
    void setHeadsUpVisible(bool);
    void closeAllBehindWhite();
    void onRuningNodesEmpty();

    // main_scene_menu.cpp
    void addMenu();
    void addExpandButton();
    void makeFunctionButtons();
    void fillExpandPanel();
    void addButtonOfNewFunction(Str feature);
    void showFunctionButton();
    bool& isMenuFolded();
    void layMenu();
    void moveMenu(ExpandState moving, ExpandState end, float arrowDegrees, qd::Ev<qd::None> endEvent);
    void showMenuNotices();

    // main_scene_news.cpp
    void initFrequencyServer();
    static void clearFrequencyServer();
    static void updateLimitActivity(float);
    void beginDay();
    void listenToNews();
    void showTownNotices();
    void checkFunctionOpen();
    static void checkSystemNotice();

    // main_scene_rewards.cpp
    void listenToRewards();

    static inline Scene* _mainSceneInstance = nullptr;
    static inline bool isInitOnce = false;  // since the login

    Scene* scene = nullptr;
    Town* town = nullptr;
    Node* root = nullptr;     // of the window stack
    Node* headsUp = nullptr;  // in the units of a layout
    AccountPanel* accountPanel = nullptr;

    ExpandState expandState = expanded;
    Button* expandButton = nullptr;
    ExpandPanel* expandPanel = nullptr;
    SubFunctionPanel* chipMenu = nullptr;
    // Those of locked features wait here until they open.
    Ref<Button> mallButton;
    Ref<Button> dailyTaskButton;
    Ref<Button> storyTaskButton;
    Ref<Button> storehouseButton;
    Ref<Button> chipButton;
    Ref<Button> partnerButton;
    Ref<Button> avatarButton;
    Ref<Button> collectButton;
};
