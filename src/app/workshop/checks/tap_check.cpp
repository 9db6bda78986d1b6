#include "app/workshop/checks/tap_check.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>

#include "app/workshop/checks/requests.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"

using namespace engine;

namespace {

constexpr int taps = 5;
constexpr float secondsHeld = 0.05f, secondsBetween = 0.15f;
const std::set<std::string> polls = {"taskIsFinished", "getMyGuildInfo"};  // sent whoever taps

class TapCheck {
 public:
    TapCheck(ManualFrames& frames, const std::string& name) : frames(frames), name(name) {}

    bool run() {
        open();
        if (!sight::find("mainScene")) return true;  // some samples are scenes of their own
        const size_t count = buttons().size();
        for (size_t i = 0; i < count; ++i) {
            if (!isUntouched) open();
            if (const auto all = buttons(); i < all.size()) tapQuickly(*all[i]);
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

    // What buys, claims or starts hears one of them, and what raises something hears each.
    void tapQuickly(const Widget& widget) {
        const std::string path = sight::pathOf(widget);
        const Vec2 at = sight::middleOf(widget);
        takeRequests();
        const std::vector<Node*> before = sight::shownNodes();
        for (int tap = 0; tap < taps; ++tap) {
            Input::get().touch(TouchType::began, at);
            frames.pass(secondsHeld);
            Input::get().touch(TouchType::ended, at);
            frames.pass(secondsBetween);
        }
        frames.pass(0.5f);
        for (const std::string& error : takeErrors()) tell(path, error);
        std::map<std::string, int> sent;
        for (const std::string& request : takeRequests()) ++sent[request];
        for (const auto& [request, times] : sent)
            if (times != 1 && times != taps && !polls.contains(request))
                tell(path, "sends " + request + " " + std::to_string(times) + " times");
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

bool checkQuickTaps(ManualFrames& frames, const std::string& prefix) {
    watchRequests();
    frames.frameSeconds = 0.05f;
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
