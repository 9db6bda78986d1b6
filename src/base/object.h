#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <utility>

namespace base {

using Str = const std::string&;

template <class... A>
using Fn = std::function<void(A...)>;

struct Interface {
    virtual ~Interface() = default;
};

struct WeakLink;

// A counted object. It starts with one reference, its creator's, and may also live on the stack.
// Counting is for the main thread only.
class Object {
 public:
    Object() = default;
    Object(const Object&) {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object();

    void retain() const { ++count; }
    void release() const;                   // deletes at 0
    void autorelease() const;               // one release() at the end of this frame
    int refCount() const { return count; }  // counts releases still due

 private:
    friend struct WeakLink;
    mutable int count = 1;
    mutable WeakLink* weak = nullptr;
};

// Owns one reference.
template <class T>
class Ref {
 public:
    Ref(T* object = nullptr) : object(object) {
        if (object) object->retain();
    }
    Ref(const Ref& other) : Ref(other.object) {}
    Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    ~Ref() {
        if (object) object->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    // Takes over the creator's reference after a plain new.
    static Ref adopt(T* created) {
        Ref ref;
        ref.object = created;
        return ref;
    }

    T* get() const { return object; }
    T* operator->() const { return object; }
    operator T*() const { return object; }

 private:
    T* object;
};

// What a destroyed object leaves to those who watch it.
struct WeakLink {
    const Object* object;
    int watchers = 1;  // the object itself is one

    static WeakLink* to(const Object* object);  // adds a watcher
    void leave() {
        if (--watchers == 0) delete this;
    }
};

// A pointer that becomes null when its object is destroyed.
template <class T>
class Weak {
 public:
    Weak(T* object = nullptr) : object(object), link(object ? WeakLink::to(object) : nullptr) {}
    Weak(const Weak& other) : Weak(other.get()) {}
    ~Weak() {
        if (link) link->leave();
    }
    Weak& operator=(const Weak& other) {
        Weak copy(other);
        std::swap(object, copy.object);
        std::swap(link, copy.link);
        return *this;
    }

    T* get() const { return link && link->object ? object : nullptr; }
    T* operator->() const { return get(); }
    operator T*() const { return get(); }

 private:
    T* object;
    WeakLink* link;
};

// Creates, initialises and autoreleases; null only when init() fails.
template <class T, class... A>
T* make(A&&... arguments) {
    T* object = new T(std::forward<A>(arguments)...);
    if constexpr (requires { object->init(); }) {
        if (!object->init()) {
            object->release();
            return nullptr;
        }
    }
    object->autorelease();
    return object;
}

// Carries out the releases that are due; the director does it after each frame.
void drainReleases();

}  // namespace base
