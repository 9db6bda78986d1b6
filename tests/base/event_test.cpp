#include "base/event.h"

#include <gmock/gmock.h>

#include "base/log.h"

using namespace base;
using testing::ElementsAre;

TEST(Events, ChangesDuringADispatch) {
    std::vector<std::string> calls;
    Events& events = Events::get();
    ListenerId a = 0, b = 0, d = 0;
    const auto note = [&calls](const char* who) { return [&calls, who](Event&) { calls.push_back(who); }; };
    a = events.add("e", [&](Event&) {
        calls.push_back("A");
        events.remove(a);
        events.remove(b);
        d = events.add("e", note("D"));
        events.dispatch("e");
    });
    b = events.add("e", note("B"));
    const ListenerId c = events.add("e", note("C"));
    events.dispatch("e");
    EXPECT_THAT(calls, ElementsAre("A", "C", "D", "C"));
    events.remove(c);
    events.remove(d);
    events.remove(0);
    events.dispatch("e");
    EXPECT_EQ(calls.size(), 4u);
}

TEST(Events, LowerPriorityHearsFirst) {
    std::vector<int> order;
    Listeners listeners;
    for (const int priority : {1, 2, 0, 1}) {
        listeners.add("ordered", [&order, priority](Event&) { order.push_back(priority); }, priority);
    }
    Events::get().dispatch("ordered");
    EXPECT_THAT(order, ElementsAre(0, 1, 1, 2));
}

TEST(Events, TypedListenersHearOnlyTheirType) {
    int heard = 0, lines = 0;
    setLogSink([&lines](const char*) { ++lines; });
    Listeners listeners;
    listeners.on<int>("typed", [&heard](int* value) { heard += value ? *value : 100; });
    float other = 1;
    Events::get().dispatch("typed", &other);
    Events::get().dispatch("typed", &other);
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(lines, 1);
    Events::get().dispatchRaw("typed", &other, nullptr);
    EXPECT_EQ(heard, 0);
    const int value = 7;
    Events::get().dispatch("typed", &value);
    Events::get().dispatch<int>("typed", nullptr);
    EXPECT_EQ(heard, 107);
    setLogSink({});
}
