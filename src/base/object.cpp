/*
 * Carries out the ends of counted objects: at once, or put off in a list until drainReleases().
 */
#include "base/object.h"

#include <vector>

namespace base {
namespace {

std::vector<const Object*>& dueReleases() {
    static auto* due = new std::vector<const Object*>;
    return *due;
}

}  // namespace

Object::~Object() {
    if (!weak) return;
    // Watchers now read null; the link itself lives until the last of them leaves.
    weak->object = nullptr;
    weak->leave();
}

void Object::release() const {
    if (--count == 0) delete this;
}

void Object::autorelease() const { dueReleases().push_back(this); }

WeakLink* WeakLink::to(const Object* object) {
    // Made only for the first watcher.
    if (!object->weak) object->weak = new WeakLink{object};
    ++object->weak->watchers;
    return object->weak;
}

void drainReleases() {
    auto& due = dueReleases();
    while (!due.empty()) {
        std::vector<const Object*> now;
        // Destructors may put off further releases; these go into the emptied list and get the
        // next round.
        now.swap(due);
        for (const Object* object : now) object->release();
    }
}

}  // namespace base
