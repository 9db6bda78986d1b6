#include "app/workshop/checks/Monkey.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/Utils/CustomLoader.h"
#include "app/workshop/checks/chores.h"
#include "app/workshop/checks/sight.h"
#include "guide/pieces/GuidePiece.h"

namespace {

constexpr int stepsBetweenComparisons = 150;  // each leads back into the town
constexpr int choresBetweenComparisons = 25;  // so that few of them are to blame
constexpr int secondsWithoutWayOn = 90;       // longer than any cut scene
constexpr int stepsBetweenDelays = 25;        // on the average

constexpr const char* wordsToType[] = {
    "Pip", "WWWWWWWWWWWWWWWWWWWWWWWW", "%s%n%d",    "<b>[x]</b>", "灯塔守望者", "\xff\xc3", " ",
    "-1",  "99999999999999999999",     "LOOKROUND", "\b\b\b"};
constexpr const char* answersLate[] = {"late 0.02", "late 0.05", "late 0.3", "late 1"};
constexpr const char* betweenTwoTaps[] = {"pass 0.05", "pass 0.15",
                                          "pass 0.35"};  // a mouse, a finger, an impatient one
constexpr const char* keysToPress[] = {"left", "right", "right", "right", "up", "down", "fire"};

// A newcomer has the guide, and begins in its battle.
constexpr const char* newcomersWay[] = {
    "wait AccountUI",    "tap txtName\ntype Marigold\ntap txtPwd\ntype three brass lamps",
    "tap btnLogin",      "tap NoticeUI/btnOK",
    "tap btnChangeArea", "tap ServerUI/btnClose\ntap btnEnter\ngone LoginUI\npass 1"};

// Its path alone wouldn't tell the town's doors apart.
std::string placeOf(const Node& widget) {
    std::string place = sight::pathOf(widget);
    for (const Node* each = &widget; each; each = each->getParent()) place += "/" + std::string(each->getName());
    return place;
}

std::string asWords(Vec2 point) { return std::to_string(int(point.x)) + "," + std::to_string(int(point.y)); }

}  // namespace

Monkey::Monkey(Tour& tour, uint32_t seed, const std::string& file, const std::string& account, std::string writtenTour)
    : tour(tour), luck(seed), written(file), isNewcomer(account.empty()), writtenTour(std::move(writtenTour)) {
    if (!account.empty()) written << "account " << account << '\n';
    for (const auto& [name, layout] : classToResourcePath) unseen.insert(name);
}

bool Monkey::begin() {
    const std::string chance =
        "seed " + std::to_string(below(1000000)) + "\npace " + std::to_string(pace) + "\n" + anyOf(answersLate);
    if (!writtenTour.empty()) return take(writtenTour) && take(chance);
    if (!take(chance + "\nwait LoginUI") || !lookAtWhatIsNew()) return false;
    if (!isNewcomer) return take("login Marigold") && lookAtWhatIsNew();
    return std::ranges::all_of(newcomersWay, [this](const char* lines) { return take(lines) && lookAtWhatIsNew(); });
}

bool Monkey::take(const std::string& lines) {
    written << lines << std::endl;
    return tour.play(lines);
}

// The game hears of a purchase with its next poll.
constexpr const char* settled = "pass 6\ncompare";

// What is for sale, or has been earned, is known only once somebody has looked: a new login forgets it.
bool Monkey::lookRound() {
    if (!doesChores || !Tour::find("mainScene")) return true;
    return std::ranges::all_of(possibleChores(), [this](const Chore& chore) {
        return !chore.name.starts_with("look at") || take("ask " + chore.name);
    });
}

bool Monkey::play(int steps) {
    if (!begin() || !lookRound()) return false;
    int sinceComparison = 0;
    const int between = doesChores ? choresBetweenComparisons : stepsBetweenComparisons;
    for (int step = 0; step < steps; ++step) {
        if (below(stepsBetweenDelays) == 0 && !take(anyOf(answersLate))) return false;
        if (!findWayOn() || !take(chooseStep()) || !lookAtWhatIsNew()) return false;
        if (++sinceComparison < between || !Tour::find("mainScene")) continue;
        if (doesChores && below(3) == 0 && !take("hours 5")) return false;
        if (!take(settled) || !lookRound()) return false;
        sinceComparison = 0;
    }
    if (!doesChores) tellWhatWasNeverSeen();
    return !Tour::find("mainScene") || take(settled);  // in a battle no account is told
}

void Monkey::tellWhatWasNeverSeen() const {
    std::printf("Never reached:");
    for (const std::string& name : unseen) std::printf(" %s", name.c_str());
    std::printf("\n");
}

// Drawing takes longer than all else, so each screen is drawn once.
bool Monkey::lookAtWhatIsNew() {
    std::string found;
    for (const Node* node : sight::shownNodes())
        if (unseen.erase(sight::classOf(*node))) found = sight::classOf(*node);
    return found.empty() || take("shot " + found);
}

bool Monkey::findWayOn() {
    for (int second = 0; second < secondsWithoutWayOn; ++second) {
        open = sight::touchables();
        if (!open.empty() || GuidePiece::findWantedTap()) return true;
        if (!take("tap " + anyPoint() + "\npass 0.4")) return false;
    }
    logError("a screen with no way on");
    return false;
}

std::string Monkey::anyPoint() {
    const Size window = Director::get().getWindowSize();
    const float x = below(int(window.width));
    return asWords({x, float(below(int(window.height)))});
}

std::string Monkey::chooseStep() {
    if (const auto wish = GuidePiece::findWantedTap(); wish && (open.empty() || below(3) == 0))
        return "tap " + asWords(*wish);
    if (Tour::find("BattleUILayer") && below(100) < 80) return chooseBattleStep();
    if (doesChores && Tour::find("mainScene")) return chooseChore();
    const int choice = below(100);
    if (choice < 8) return "tap " + anyPoint();
    if (choice < 14) return "swipe " + anyPoint() + " " + anyPoint();
    if (choice < 16) return "pass 3";
    if (choice < 17) return "press back\nlift back";

    Widget* widget = choice < 80 ? leastTapped() : open[below(int(open.size()))];
    ++taps[placeOf(*widget)];
    const std::string point = asWords(sight::middleOf(*widget));
    const std::string remark = "# " + sight::pathOf(*widget) + "\n";
    if (dynamic_cast<TextField*>(widget))
        return remark + "tap " + point + "\ntype " + wordsToType[below(std::size(wordsToType))];
    if (dynamic_cast<ScrollView*>(widget)) {
        const Rect area =
            sight::inWorld(*widget, {0, 0, widget->getContentSize().width, widget->getContentSize().height});
        const float way = below(2) == 0 ? 0.45f : -0.45f;
        const Vec2 by = area.width > area.height ? Vec2{area.width * way, 0} : Vec2{0, area.height * way};
        return remark + "hold " + point + "\npass 0.05\ndrag " + asWords(by) + "\npass 0.05\nrelease\npass 0.6";
    }
    const std::string quickTap = "hold " + point + "\npass 0.05\nrelease\n";
    if (choice < 30) return remark + quickTap + anyOf(betweenTwoTaps) + "\n" + quickTap + "pass 0.2";
    if (choice < 34) return remark + quickTap + "press back\nlift back\npass 0.2";  // while it opens, closes or asks
    if (choice < 37) return remark + "hold " + point + "\npass 1.5\nrelease";
    if (below(3) > 0) return remark + quickTap + "pass 0.2";
    return remark + "tap " + point;
}

// So it gets round.
Widget* Monkey::leastTapped() {
    const int start = below(int(open.size()));
    const auto tapsOf = [&](size_t i) { return taps[placeOf(*open[(start + i) % open.size()])]; };
    size_t least = 0;
    for (size_t i = 1; i < open.size(); ++i)
        if (tapsOf(i) < tapsOf(least)) least = i;
    return open[(start + least) % open.size()];
}

std::string Monkey::chooseBattleStep() {
    const std::string key = keysToPress[below(std::size(keysToPress))];
    return "press fire\npress " + key + "\npass 1\nlift " + key + "\nlift fire";
}

// Each kind as often as any other: there are hundreds of chips to fit.
std::string Monkey::chooseChore() {
    if (!lastChore.empty()) return std::exchange(lastChore, "");  // what is offered once more must be granted, too
    std::map<std::string, std::vector<std::string>> byKind;
    for (const Chore& chore : possibleChores()) byKind[chore.kind()].push_back(chore.name);
    const auto& names = std::next(byKind.begin(), below(int(byKind.size())))->second;
    const std::string chore = lastChore = "ask " + names[below(int(names.size()))];
    const int mishap = below(100);  // the game asks twice by itself, then the player does
    return mishap < 5 ? "lose 1\n" + chore : mishap < 8 ? "lose 2\n" + chore : chore;
}
