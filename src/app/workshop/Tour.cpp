#include "app/workshop/Tour.h"

#include <cstdio>
#include <optional>
#include <sstream>

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameSurvivalChallenge.h"
#include "account/events.h"
#include "account/survival/AccountSurvival.h"
#include "app/workshop/checks/belongings.h"
#include "app/workshop/checks/chores.h"
#include "app/workshop/checks/sight.h"
#include "guide/GuideBlock.h"
#include "guide/GuideSystemManager.h"
#include "guide/pieces/GuidePiece.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

using namespace engine;

namespace {

constexpr float secondsAfterTouch = 0.6f;  // pop-ups have sprung open by then
constexpr float secondsToWait = 30;
const Vec2 besideEverything{960, 60};

std::vector<std::string> linesOf(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

struct Line {
    size_t number = 0;  // in the file
    std::string text;
};

// With the repeated ones as often as they are played.
std::vector<Line> stepsOf(const std::string& text) {
    std::vector<Line> steps;
    size_t number = 0, first = 0, times = 1;
    for (const std::string& line : linesOf(text)) {
        ++number;
        if (line.starts_with("repeat ")) {
            times = size_t(std::max(0, std::atoi(line.c_str() + 7)));
            first = steps.size();
        } else if (line == "end") {
            const std::vector<Line> once(steps.begin() + long(first), steps.end());
            for (; times > 1; --times) steps.insert(steps.end(), once.begin(), once.end());
        } else if (!line.empty() && line[0] != '#') {
            steps.push_back({number, line});
        }
    }
    return steps;
}

std::pair<std::string, std::string> splitAt(const std::string& text, std::string_view separator, bool last = false) {
    const size_t at = last ? text.rfind(separator) : text.find(separator);
    if (at == text.npos) return {text, ""};
    return {text.substr(0, at), text.substr(at + separator.size())};
}

struct Goal {
    std::string thing;
    float seconds = secondsToWait;
};

// "WinUI within 200".
Goal goalOf(const std::string& words) {
    const auto [thing, seconds] = splitAt(words, " within ");
    return {thing, seconds.empty() ? secondsToWait : std::strtof(seconds.c_str(), nullptr)};
}

std::optional<Vec2> pointIn(const std::string& text) {
    Vec2 point;
    if (std::sscanf(text.c_str(), "%f,%f", &point.x, &point.y) != 2) return {};
    return point;
}

// "Gold: 12,500 of 20,000" gives 12500.
std::optional<int64_t> firstNumberIn(const std::string& text) {
    std::optional<int64_t> number;
    for (const char letter : text) {
        if (letter >= '0' && letter <= '9')
            number = std::min<int64_t>(number.value_or(0), 1e17) * 10 + (letter - '0');
        else if (number && letter != ',')
            break;
    }
    return number;
}

std::optional<int64_t> numberOf(const std::string& thing) {
    if (thing.starts_with("$")) {
        const Belongings all = countBelongings();
        const auto found = all.find(thing.substr(1));
        if (found != all.end()) return found->second;
        return thing.find(' ') == thing.npos ? std::nullopt : std::optional<int64_t>(0);  // what the player lacks
    }
    const Node* node = sight::find(thing);
    return node ? firstNumberIn(sight::textsOf(*node)) : std::nullopt;
}

}  // namespace

Node* Tour::find(std::string_view thing) { return sight::find(thing); }

bool Tour::play(const std::string& text) {
    const std::vector<Line> steps = stepsOf(text);
    for (const Line& line : steps)
        if (line.text.starts_with("gone ")) watched.insert(goalOf(line.text.substr(5)).thing);
    for (const auto& [number, line] : steps) {
        if (step(line) && hasNoErrors()) continue;
        logError("the tour is stuck at line %zu: %s: %s", number, line.c_str(), reason.c_str());
        shoot("stuck");
        return false;
    }
    return true;
}

bool Tour::playFile(const std::string& path) {
    const std::string text = Files::get().readText(path);
    if (text.empty()) logError("%s: no such tour", path.c_str());
    return !text.empty() && play(text + (serverPort != 0 ? "\ncompare" : ""));
}

std::string Tour::accountOf(const std::string& path) {
    for (const std::string& line : linesOf(Files::get().readText(path)))
        if (line.starts_with("account ")) return splitAt(line, " ").second;
    return "";
}

bool Tour::fail(std::string why) {
    reason = std::move(why);
    return false;
}

bool Tour::hasNoErrors() {
    for (const std::string& error : takeErrors()) {
        const auto names = [&error](const std::string& words) { return error.find(words) != error.npos; };
        if (std::ranges::none_of(expectedErrors, names)) return fail(error);
    }
    return true;
}

void Tour::lookRound() {
    for (const std::string& thing : watched)
        if (find(thing)) seen.insert(thing);
}

bool Tour::step(const std::string& line) {
    lookRound();
    const auto [verb, rest] = splitAt(line, " ");
    if (verb == "login") return logIn(rest);
    if (verb == "wait") return wait(rest);
    if (verb == "gone") return waitUntilGone(rest);
    if (verb == "absent") return !find(rest) || fail("it is there");
    if (verb == "tap") return tap(rest);
    if (verb == "twice") return tapTwice(rest);
    if (verb == "hold" || verb == "hold2") return hold(rest, verb == "hold2");
    if (verb == "drag" || verb == "drag2") return drag(rest, verb == "drag2");
    if (verb == "release" || verb == "release2") return release(verb == "release2");
    if (verb == "swipe") return swipe(rest) || fail("it needs two points");
    if (verb == "press" || verb == "lift") return key(rest, verb == "press");
    if (verb == "follow") return follow(rest);
    if (verb == "expect") return expect(rest);
    if (verb == "ask") return ask(rest);
    if (verb == "compare") return compare();
    if (verb == "luck") return setLuck(rest);
    if (verb == "carry") return carry(rest);
    if (verb == "shot") return shoot(rest) || fail("the picture can't be written");

    if (verb == "type") {
        Input::get().type(rest);
    } else if (verb == "pass") {
        frames.pass(std::strtof(rest.c_str(), nullptr));
    } else if (verb == "hours") {
        frames.skip(std::strtof(rest.c_str(), nullptr) * 3600);
        frames.pass(1);
    } else if (verb == "pace") {
        frames.frameSeconds = 1 / std::clamp(std::strtof(rest.c_str(), nullptr), 5.0f, 60.0f);
    } else if (verb == "late") {
        frames.setLate(std::strtof(rest.c_str(), nullptr));
    } else if (verb == "lose") {
        frames.loseAnswers(std::atoi(rest.c_str()));
    } else if (verb == "seed") {
        Random::get().seed(std::atoi(rest.c_str()));
    } else if (verb == "error") {
        expectedErrors.insert(rest);
    } else if (verb == "mark") {
        const auto number = numberOf(rest);
        if (!number) return fail("there is no such number");
        marks[rest] = *number;
    } else if (verb != "account") {
        return fail("no tour knows this word");
    }
    return true;
}

bool Tour::setLuck(const std::string& kind) {
    const std::string url = "http://127.0.0.1:" + std::to_string(serverPort) + "/luck";
    return HttpClient::perform({.url = url, .body = "is=" + kind}).ok || fail("the server doesn't hear it");
}

bool Tour::carry(const std::string& items) {
    std::vector<qd::GameMonster::Drop> drops;
    std::istringstream list(items);
    for (uint32_t item = 0; list >> item;) drops.push_back({item, 1});
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    if (!battle || !battle->getCurrentScene()) return fail("there is no battle");
    const auto creatures = battle->getCurrentScene()->getGameMonsterList();
    for (const auto& creature : creatures) creature->setDropList(drops);
    return !creatures.empty() || fail("there is no creature");
}

bool Tour::logIn(const std::string& name) {
    GuideSystemManager::getInstance()->isOff = true;
    for (const std::string& line : linesOf("tap txtName\ntype " + name +
                                           "\ntap txtPwd\ntype three brass lamps\ntap btnLogin\ntap NoticeUI/btnOK\n" +
                                           "tap btnEnter\nwait mainScene\npass 1"))
        if (!step(line)) return fail(line + ": " + reason);
    return true;
}

bool Tour::wait(const std::string& words) {
    const auto [thing, seconds] = goalOf(words);
    const auto isThere = [&thing = thing] { return find(thing); };
    return frames.passUntil(isThere, seconds) || fail("it never came");
}

bool Tour::waitUntilGone(const std::string& words) {
    const auto [thing, seconds] = goalOf(words);
    if (!seen.erase(thing)) return fail("it was never there");
    const auto isGone = [&thing = thing] { return !find(thing); };
    return frames.passUntil(isGone, seconds) || fail("it stays");
}

// Until then the game hears neither fingers nor keys.
void Tour::awaitAnswer() {
    frames.passUntil([] { return !find("NetWaitingUI"); }, secondsToWait);
}

bool Tour::tap(const std::string& thing) {
    if (pointIn(thing)) awaitAnswer();
    if (!hold(thing, 0)) return false;
    const auto isTaken = [] {
        return std::ranges::any_of(Input::get().claimersOf(0), [](Node* node) { return !node || node->isOnStage(); });
    };
    const bool wasTaken = isTaken();
    frames.pass(0.05f);
    const bool isLost = wasTaken && !isTaken() && !pointIn(thing) && find(thing);
    release(0);
    frames.pass(secondsAfterTouch);
    return !isLost || fail("it was made anew under the finger, and the tap is lost");
}

bool Tour::tapTwice(const std::string& thing) {
    if (!hold(thing, 0)) return false;
    frames.pass(0.05f);
    release(0);
    frames.pass(0.1f);
    Input::get().touch(TouchType::began, fingers[0].now);
    frames.pass(0.05f);
    release(0);
    frames.pass(secondsAfterTouch);
    return true;
}

bool Tour::hold(const std::string& thing, int finger) {
    std::optional<Vec2> point = pointIn(thing);
    const bool isNamed = !point;
    if (isNamed) {
        const auto liesOpen = [&] {
            const Node* node = find(thing);
            if (!node) return fail("it never came");
            if (find("NetWaitingUI")) return fail("the server doesn't answer");
            point = sight::middleOf(*node);
            if (!sight::isInWindow(*point) || node->isClippedAt(*point)) return fail("it lies out of sight");
            const auto* button = dynamic_cast<const Button*>(node);
            if (button && !button->isTouchEnabled()) return fail("it takes no touch");  // as while it springs open
            const Node* cover = sight::coverOf(*node, *point, sight::shownNodes());
            return !cover || fail("it is covered by " + sight::pathOf(*cover));
        };
        if (!frames.passUntil(liesOpen, secondsToWait)) return false;
        lookRound();  // the touch may end it
    }
    fingers[finger] = {*point, *point};
    Input::get().touch(TouchType::began, *point, finger);
    return !isNamed || !Input::get().claimersOf(finger).empty() || fail("nobody takes the touch");
}

bool Tour::drag(const std::string& offset, int finger) {
    const auto by = pointIn(offset);
    if (!by) return fail("it needs an offset");
    fingers[finger].now = fingers[finger].start + *by;
    Input::get().touch(TouchType::moved, fingers[finger].now, finger);
    return true;
}

bool Tour::release(int finger) {
    Input::get().touch(TouchType::ended, fingers[finger].now, finger);
    return true;
}

bool Tour::key(const std::string& name, bool down) {
    static const std::map<std::string, int> codes = {{"left", keyLeft}, {"right", keyRight}, {"up", keyUp},
                                                     {"down", keyDown}, {"fire", keyFire},   {"back", keyBack},
                                                     {"enter", '\r'}};
    if (name.size() != 1 && !codes.contains(name)) return fail("there is no such key");
    if (down) awaitAnswer();
    Input::get().key(name.size() == 1 ? name.front() : codes.at(name), down);
    return true;
}

bool Tour::follow(const std::string& words) {
    const auto [goal, seconds] = goalOf(words);
    int tmplId = 0;
    int lesson = 0;
    const bool isLesson = std::sscanf(goal.c_str(), "lesson %d/%d", &tmplId, &lesson) == 2;
    const int64_t end = Clock::get().steadyNs() + static_cast<int64_t>(seconds * 1e9);
    while (Clock::get().steadyNs() < end) {
        if (isLesson ? GuideSystemManager::getInstance()->isLearnt(tmplId, lesson) : find(goal) != nullptr) return true;
        std::optional<Vec2> wanted = GuidePiece::findWantedTap();
        for (const char* receipt : {"GetRewardUI/btnOk", "SignInRewardUI/Button"})
            if (const Node* button = find(receipt)) wanted = sight::middleOf(*button);
        if (find(getUIString("UI_TAP_TO_GO_ON"))) wanted = besideEverything;
        if (wanted) {
            Input::get().touch(TouchType::began, *wanted);
            frames.pass(0.05f);
            Input::get().touch(TouchType::ended, *wanted);
        }
        frames.pass(secondsAfterTouch);
    }
    std::string places;
    for (const auto& block : GuideSystemManager::getInstance()->getRunningBlocks())
        places += format(" %d/%d:%d", {block->getTmplId(), block->getIndex(), block->getStepIndex()});
    return fail("the guide never leads there. Its lessons and their steps:" + places);
}

bool Tour::expect(const std::string& claim) {
    if (const auto [thing, part] = splitAt(claim, " has "); !part.empty()) {
        const auto shows = [this, &thing = thing, &part = part] {
            const Node* node = find(thing);
            const std::string texts = node ? sight::textsOf(*node) : "";
            return texts.find(part) != texts.npos || fail(node ? "it shows " + texts : "it isn't there");
        };
        return comesTrue(shows);
    }
    auto [thing, last] = splitAt(claim, " ", true);
    std::string sign = last == "rose" ? ">" : last == "fell" ? "<" : "=";
    int64_t wanted = std::atoll(last.c_str());
    if (!last.empty() && std::isdigit(static_cast<unsigned char>(last[0]))) {
        std::tie(thing, sign) = splitAt(thing, " ", true);
    } else if (marks.contains(thing)) {
        wanted += marks[thing];
    } else {
        return fail("it wasn't marked");
    }
    const auto holds = [&, &thing = thing] {  // numbers may still be counting up
        const auto number = numberOf(thing);
        if (!number) return fail("there is no such number");
        const bool isRight = sign == ">" ? *number > wanted : sign == "<" ? *number < wanted : *number == wanted;
        return isRight || fail("it is " + std::to_string(*number) + ", against " + std::to_string(wanted));
    };
    return comesTrue(holds);
}

// Late answers may come in a long row.
bool Tour::comesTrue(const std::function<bool()>& claim) {
    if (frames.passUntil(claim, 5)) return true;
    frames.settle();
    return frames.passUntil(claim, 1);
}

// What has been lost is asked for again.
bool Tour::awaitLostAnswers() {
    awaitAnswer();
    for (; find("DisconnectUI"); awaitAnswer())
        if (!tap("DisconnectUI/btnConnect")) return false;
    frames.frame();  // in which the last one is booked
    return true;
}

// Whatever a page offers, the server must grant, or the page hadn't all news yet. What luck hasn't brought this time is
// passed over.
bool Tour::ask(const std::string& name) {
    if (!awaitLostAnswers()) return false;
    const auto offered = [&name]() -> std::optional<Chore> {
        const std::vector<Chore> chores = possibleChores();
        const auto chore = std::ranges::find(chores, name, &Chore::name);
        return chore == chores.end() ? std::nullopt : std::optional(*chore);
    };
    const auto chore = offered();
    if (!chore) return asked.contains(name) || fail("nobody offers that");
    asked.insert(name);
    std::string refusal;
    Listeners listeners;
    listeners.on<qd::ServerMessage>(qd::ev::MessageError.name, [&refusal](qd::ServerMessage* answer) {
        if (answer) refusal = "refused: " + getErrorString(answer->errorCode);
    });
    chore->ask();
    frames.pass(0.05f);
    if (!awaitLostAnswers()) return false;
    if (refusal.empty()) return true;
    frames.settle();
    frames.pass(0.05f);
    return !offered() || fail(refusal);
}

bool Tour::compare() {
    frames.pass(1);
    if (!awaitLostAnswers()) return false;
    if (!qd::getCurrentGameAccount()) return true;
    if (!find("mainScene")) {  // only the town asks what a battle has cost
        net().getEnergy();
        net().getVigour();
    }
    MainSceneUIManager::getInstance()->hideAll();
    Director::get().replaceScene(make<Scene>());
    frames.frame();
    if (auto* battle = qd::GameWorld::getInstance()->getRunningInstance())
        qd::leaveStage(*battle);  // else no answer comes, and what chips and skills give there counts
    frames.pass(0.1f);
    frames.settle();
    // Only the pier tells what a match that was left has brought. It tells gold and gems anew, too, and so hides what
    // was booked wrong before: without a match it isn't asked.
    const auto* standing = account().survival().getChallenge();
    if (standing && standing->matchId != 0) {
        net().survialBeforeRequest();
        frames.pass(0.1f);
        frames.settle();
    }
    account().clearGameTemporaryAvatar();
    account().clearGameTemporaryWeapon();
    const Belongings believed = countEverything();

    bool isTold = false;
    Listeners listeners;
    listeners.add(qd::ev::gameInit, [&isTold](Event&) { isTold = true; });
    net().gameInit();
    if (!frames.passUntil([&isTold] { return isTold; }, secondsToWait)) return fail("the server sends no account");
    const std::string differences = describeDifferences(believed, countEverything());
    if (!differences.empty()) return fail("the accounts differ" + differences);
    LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId);
    return wait("mainScene");
}

bool Tour::swipe(const std::string& points) {
    Vec2 from;
    Vec2 to;
    if (std::sscanf(points.c_str(), "%f,%f %f,%f", &from.x, &from.y, &to.x, &to.y) != 4) return false;
    constexpr int moves = 20;
    Input::get().touch(TouchType::began, from);
    for (int move = 1; move <= moves; ++move) {
        frames.frame();
        Input::get().touch(TouchType::moved, from + (to - from) * (float(move) / moves));
    }
    frames.pass(0.5f);  // a resting finger throws nothing
    Input::get().touch(TouchType::ended, to);
    frames.pass(secondsAfterTouch);
    return true;
}

bool Tour::shoot(const std::string& name) {
    if (shotFolder.empty()) return !Director::get().hasWindow() || Director::get().saveFrame("");
    if (++shots == 1) Files::get().createDirectory(shotFolder);
    const std::string file = shotFolder + "/" + (shots < 10 ? "0" : "") + std::to_string(shots) + "-" + name + ".png";
    if (!Director::get().saveFrame(file)) return false;
    std::printf("%s\n", file.c_str());
    return true;
}
