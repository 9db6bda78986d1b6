#include "app/workshop/checks/key_check.h"

#include <algorithm>
#include <cstdio>

#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "app/workshop/Tour.h"
#include "app/workshop/checks/belongings.h"
#include "app/workshop/checks/requests.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"
#include "base/log.h"

namespace {

constexpr const char* question = "ExitGamePromptUI";
constexpr float secondsToClose = 0.8f;
constexpr int deepest = 6;  // screens over each other

// A battle, a match or the login closes them: over the town they stay. The last gives back a hero that was lent.
constexpr std::string_view elsewhere[] = {"ClimbStageWinUI",
                                          "LoginUI",
                                          "ServerUI",
                                          "StagePauseUI",
                                          "SurvivalChallenge",
                                          "SurvivalEndUI",
                                          "StageAvatarProbationChooseUI"};

// Requests that end something. What others take shows in the player's belongings.
constexpr std::string_view endings[] = {"cancelApplyGuild", "kickGuildMember",  "quitGuild",  "dismissGuild",
                                        "closeAdventure",   "addChatBlacklist", "resetClimb", "SurvivalCancelMatch"};

int openScreens() { return MainSceneUIManager::getInstance()->getRuningNodesCount(); }

// What a finger would meet at the window's edges and in its middle. A row or another part of a page leaves some of it
// as it was.
std::vector<Node*> inFront() {
    const Size window = Director::get().getWindowSize();
    std::vector<Node*> front;
    for (const Vec2 share : {Vec2{0.5f, 0.5f}, {0.1f, 0.3f}, {0.1f, 0.7f}, {0.9f, 0.3f}, {0.9f, 0.7f}})
        front.push_back(sight::takerAt({share.x * window.width, share.y * window.height}, sight::shownNodes()));
    return front;
}

class KeyCheck {
 public:
    KeyCheck(ManualFrames& frames, const std::string& name) : frames(frames), name(name) {}

    bool run() {
        for (const auto& press : {&KeyCheck::hammer, &KeyCheck::pressEnter, &KeyCheck::goBack}) {
            open();
            if (!isOverTown()) break;
            const Belongings before = countBelongings();
            takeRequests();
            (this->*press)();
            const Belongings after = countBelongings();
            const bool mayPay = press == &KeyCheck::pressEnter;
            for (const auto& [thing, amount] : before)
                if (!mayPay && !comesBack(thing) && (!after.contains(thing) || after.at(thing) < amount))
                    tell((press == &KeyCheck::hammer ? "hammering on Enter takes " : "the back key takes ") + thing);
            for (const std::string& error : takeErrors()) tell(error);
            noteRequests();
        }
        return isSound;
    }

 private:
    static bool comesBack(const std::string& thing) { return thing == "energy" || thing == "vigour"; }

    void tell(const std::string& flaw) {
        isSound = false;
        std::printf("%s: %s\n", name.c_str(), flaw.c_str());
    }

    bool noteRequests() {
        const std::vector<std::string> sent = takeRequests();
        for (const std::string& request : sent)
            if (std::ranges::count(endings, request)) tell("a key ends something: " + request);
        return !sent.empty();
    }

    void press(int key, float secondsAfter = secondsToClose) {
        Input::get().key(key, true);
        frames.frame();
        Input::get().key(key, false);
        frames.pass(secondsAfter);
    }

    void open() {
        showSample("MainScene");
        frames.pass(1);
        const std::vector<Node*> town = inFront();
        frames.pass(addSample(name));
        const std::vector<Node*> now = inFront();
        isScreen = std::ranges::equal(town, now, std::ranges::not_equal_to());
    }

    bool isElsewhere() const {
        return std::ranges::any_of(elsewhere, [this](auto start) { return name.starts_with(start); });
    }

    // Some samples are scenes of their own.
    static bool isOverTown() { return Tour::find("mainScene"); }

    // After any other key each of them comes too soon to be meant for what has come up.
    void hammer() {
        if (isElsewhere()) return;
        press('E', 0.1f);
        for (int time = 0; time < 8; ++time) press('\r', 0.1f);
        frames.pass(1);
        if (isScreen && !KeyRing::shownOn) tell("the keys' ring lies nowhere");
    }

    // All that can be seen, but for pictures that move.
    static std::vector<std::pair<Node*, std::string>> look() {
        std::vector<std::pair<Node*, std::string>> all;
        for (Node* node : sight::shownNodes()) {
            const auto* text = dynamic_cast<const Text*>(node);
            all.emplace_back(node, text ? text->getString() : "");
        }
        return all;
    }

    void pressEnter() {
        // The next would begin a battle, which went on under all other samples.
        const auto isBeforeBattle = [] { return Tour::find("StageAvatarChooseUI"); };
        for (int time = 0; time < 3 && isOverTown() && !isBeforeBattle() && !isElsewhere(); ++time) {
            press('E');
            const std::string target = KeyRing::shownOn ? sight::pathOf(*KeyRing::shownOn) : "nothing";
            const bool isField = dynamic_cast<const TextField*>(KeyRing::shownOn.get());  // it waits for words
            const auto before = look();
            press('\r');
            if (!noteRequests() && time == 0 && isScreen && !isField && before == look())
                tell("Enter does nothing on " + target);
        }
    }

    void goBack() {
        if (!isScreen || isElsewhere()) return;
        for (int open = openScreens(), time = 0; time < deepest; ++time) {
            press(keyBack);
            const int left = openScreens();
            if (Tour::find(question)) {
                if (open > 0) tell("the back key asks to leave the game over it");
                return;
            }
            if (left < open - 1) tell("the back key closes several screens at once");
            open = left;
        }
        const Node* front = inFront().front();
        tell("the back key never leads into the town; in front is " + (front ? sight::pathOf(*front) : "nothing"));
    }

    ManualFrames& frames;
    const std::string name;
    bool isScreen = false;
    bool isSound = true;
};

}  // namespace

bool checkKeys(ManualFrames& frames, const std::string& prefix) {
    watchRequests();
    if (!logInSampleAccount(frames)) return false;
    bool isSound = true;
    for (const std::string& name : sampleNames(prefix)) isSound = KeyCheck(frames, name).run() && isSound;
    return isSound;
}
