#pragma once
#include <cstddef>
#include <utility>
#include <vector>

namespace qd {

// Keeps up to 1024 items of a type for reuse, the last one returned first; each thread has its own. T has static
// create() and destroy(T*); if it also has restoreDefaults(), acquire() calls that on a reused item.
template <class T>
class DataPool {
 public:
    static DataPool* getInstance() {
        if (!pool_instance) {
            static thread_local const Ending ending;
            pool_instance = new DataPool;
        }
        return pool_instance;
    }
    ~DataPool() {
        for (T* item : free) T::destroy(item);
    }

    T* acquire() {
        const bool reused = !free.empty();
        T* item = acquireImpl();
        if constexpr (requires { item->restoreDefaults(); }) {
            if (reused) item->restoreDefaults();
        }
        return item;
    }

    void release(T* item) { releaseImpl(item); }

    // As it comes: a reused item still holds what its last user left.
    T* acquireImpl() {
        if (free.empty()) {
            ++made;
            return T::create();
        }
        T* item = free.back();
        free.pop_back();
        return item;
    }

    void releaseImpl(T* item) {
        if (!item) return;
        if (free.size() >= capacity) {
            ++destroyed;
            T::destroy(item);
        } else {
            free.push_back(item);
        }
    }

    int freeCount() const { return static_cast<int>(free.size()); }
    int madeCount() const { return made; }
    int destroyedCount() const { return destroyed; }

 private:
    static constexpr size_t capacity = 1024;
    struct Ending {
        ~Ending() { delete std::exchange(pool_instance, nullptr); }  // a static object that goes later begins another
    };
    static inline thread_local DataPool* pool_instance = nullptr;

    std::vector<T*> free;
    int made = 0;
    int destroyed = 0;
};

}  // namespace qd
