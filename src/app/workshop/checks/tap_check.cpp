#include "app/workshop/checks/tap_check.h"

#include <algorithm>
#include <cstdio>
#include <set>
#include <utility>

#include "app/workshop/checks/requests.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"

using namespace engine;

namespace {

// Between the taps, in one frame.
constexpr float quick = 0.12f;
constexpr float busy = 0.4f;

// Each tap reads a log, which may unlock clothes, raises something a step, leafs on to the next trader or rolls a name.
// The others are questions that the town or a page asks by itself.
bool maySendAgain(const std::string& request) {
    constexpr const char* parts[] = {"useItem", "Unlock",        "upgrade",        "Upgrade",
                                     "uprank",  "upstep",        "getTraderInfo",  "getRandomName",
                                     "energy",  "recoverVigour", "getMyGuildInfo", "IsFinished"};
    return std::ranges::any_of(parts, [&](const char* part) { return request.find(part) != request.npos; });
}

class TapCheck {
 public:
    TapCheck(ManualFrames& frames, const std::string& name) : frames(frames), name(name) {}

    bool run() {
        open();
        if (!sight::find("mainScene")) return true;  // some samples are scenes of their own
        const size_t count = buttons().size();
        for (size_t i = 0; i < count; ++i) {
            if (!isUntouched) open();
            if (const auto all = buttons(); i < all.size()) tapTwice(*all[i], i % 2 == 0 ? quick : busy);
        }
        return isSound;
    }

 private:
    void open() {
        showSample("MainScene");
        frames.pass(1);
        town = sight::touchables();
        frames.pass(addSample(name));
        isUntouched = true;
    }

    std::vector<Widget*> buttons() const {
        std::vector<Widget*> own = sight::touchables();
        std::erase_if(own, [this](Widget* widget) { return std::ranges::count(town, widget) > 0; });
        return own;
    }

    // Those that hear it, as long as the finger is down.
    std::vector<Node*> tap(Vec2 at) {
        Input::get().touch(TouchType::began, at);
        const std::vector<Node*> hearers = Input::get().claimersOf(0);
        frames.pass(0.05f);
        Input::get().touch(TouchType::ended, at);
        return hearers;
    }

    void tapTwice(const Widget& widget, float pause) {
        const std::string path = sight::pathOf(widget);
        const Vec2 at = sight::middleOf(widget);
        takeRequests();
        const std::vector<Node*> before = sight::shownNodes();
        const std::vector<Node*> first = tap(at);
        const float usual = std::exchange(frames.frameSeconds, pause);
        frames.frame();
        frames.frameSeconds = usual;
        for (const Node* hearer : tap(at))
            if (std::ranges::count(first, hearer) == 0)
                tell(path, "hands the second tap on to " + sight::pathOf(*hearer));
        frames.pass(0.5f);
        for (const std::string& error : takeErrors()) tell(path, error);
        std::multiset<std::string> sent;
        for (const std::string& request : takeRequests())
            if (sent.insert(request); sent.count(request) == 2 && !maySendAgain(request))
                tell(path, "sends " + request + " twice");
        isUntouched = sent.empty() && sight::shownNodes() == before;
    }

    void tell(const std::string& path, const std::string& flaw) {
        isSound = false;
        std::printf("%s: %s %s\n", name.c_str(), path.c_str(), flaw.c_str());
    }

    ManualFrames& frames;
    const std::string name;
    std::vector<Widget*> town;
    bool isUntouched = true;
    bool isSound = true;
};

}  // namespace

bool checkDoubleTaps(ManualFrames& frames, const std::string& prefix) {
    watchRequests();
    bool isSound = true;
    for (int number = 1; const std::string& name : sampleNames(prefix)) {
        // What one sells, melts and spends mustn't be missing in the next.
        const bool isIn = logInSampleAccount(frames, "Marigold" + std::to_string(number++));
        const std::vector<std::string> errors = takeErrors();
        if (!isIn) std::printf("%s: nobody can log in before it\n", name.c_str());
        for (const std::string& error : errors) std::printf("%s: at the login %s\n", name.c_str(), error.c_str());
        isSound = isIn && errors.empty() && TapCheck(frames, name).run() && isSound;
    }
    return isSound;
}
