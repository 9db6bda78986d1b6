#include "base/event.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <unordered_map>

#include "base/log.h"

namespace base {
namespace {

struct Names {
    std::unordered_map<std::string, uint32_t> ids;
    std::deque<std::string> texts;  // references stay valid

    static Names& get() {
        static auto* only = new Names;
        return *only;
    }

    uint32_t intern(Str text) {
        const auto [at, added] = ids.try_emplace(text, static_cast<uint32_t>(texts.size()));
        if (added) texts.push_back(text);
        return at->second;
    }
};

struct Heard {
    ListenerId id;
    int priority;
    const std::type_info* type;  // null: takes the event itself
    Fn<Event&> whole;
    Fn<void*> typed;
    bool removed = false;
};

using HeardList = std::vector<std::shared_ptr<Heard>>;

struct Registry {
    std::vector<std::shared_ptr<HeardList>> lists;  // by name; a dispatch holds the list it walks through
    std::unordered_map<ListenerId, uint32_t> names;
    ListenerId last = 0;

    static Registry& get() {
        static auto* only = new Registry;
        return *only;
    }

    // The list to change: a copy when a dispatch is using it.
    HeardList& changeable(uint32_t name) {
        if (lists.size() <= name) lists.resize(name + 1);
        auto& list = lists[name];
        if (!list) {
            list = std::make_shared<HeardList>();
        } else if (list.use_count() > 1) {
            list = std::make_shared<HeardList>(*list);
        }
        return *list;
    }

    ListenerId insert(EventName name, Heard heard) {
        heard.id = ++last;
        auto& list = changeable(name.id);
        const auto place = std::upper_bound(list.begin(), list.end(), heard.priority,
                                            [](int priority, const auto& other) { return priority < other->priority; });
        list.insert(place, std::make_shared<Heard>(std::move(heard)));
        names[last] = name.id;
        return last;
    }
};

void logOtherType(EventName name, const std::type_info& wanted, const std::type_info* sent) {
    const char* had = sent ? sent->name() : "nothing typed";
    logOnce("event " + name.text() + " " + wanted.name() + " " + had,
            "event %s: a listener for %s was skipped, the event carries %s", name.text().c_str(), wanted.name(), had);
}

}  // namespace

EventName::EventName(const char* text) : id(Names::get().intern(text)) {}
EventName::EventName(Str text) : id(Names::get().intern(text)) {}
Str EventName::text() const { return Names::get().texts[id]; }

void* Event::checked(const std::type_info& wanted) const {
    if (!data) return nullptr;
    if (type && *type == wanted) return data;
    logOtherType(name, wanted, type);
    return nullptr;
}

Events& Events::get() {
    static Events only;
    return only;
}

ListenerId Events::add(EventName name, Fn<Event&> listener, int priority) {
    return Registry::get().insert(name, {0, priority, nullptr, std::move(listener), {}});
}

ListenerId Events::addTyped(EventName name, const std::type_info& type, Fn<void*> listener, int priority) {
    return Registry::get().insert(name, {0, priority, &type, {}, std::move(listener)});
}

void Events::remove(ListenerId id) {
    Registry& registry = Registry::get();
    const auto found = registry.names.find(id);
    if (found == registry.names.end()) return;
    HeardList& list = registry.changeable(found->second);
    registry.names.erase(found);
    const auto place = std::find_if(list.begin(), list.end(), [id](const auto& heard) { return heard->id == id; });
    const std::shared_ptr<Heard> removed = *place;  // its closure may own listeners too: free it last
    removed->removed = true;
    list.erase(place);
}

void Events::dispatchRaw(EventName name, void* data, const std::type_info* type, uint64_t sender) {
    if (watcher) watcher(Event(name, data, type, sender));
    const auto& lists = Registry::get().lists;
    if (name.id >= lists.size() || !lists[name.id] || lists[name.id]->empty()) return;
    const std::shared_ptr<HeardList> list = lists[name.id];
    Event event(name, data, type, sender);
    for (const std::shared_ptr<Heard>& entry : *list) {
        if (entry->removed) continue;
        const std::shared_ptr<Heard> heard = entry;  // lives until it returns
        if (!heard->type) {
            heard->whole(event);
        } else if (type && *type == *heard->type) {
            heard->typed(data);
        } else {
            logOtherType(name, *heard->type, type);
        }
    }
}

void Listeners::clear() {
    const std::vector<ListenerId> all = std::move(ids);
    ids.clear();
    for (const ListenerId id : all) Events::get().remove(id);
}

}  // namespace base
