#pragma once

#include <deque>

#include "engine/engine.h"

// A pool of nodes that are shown by the hundred: first in, first out.
template <class T>
class Cache : public engine::Object {
 public:
    // Takes the node off its parent and keeps it.
    void setElement(T* element) {
        if (!element) return;
        elements.emplace_back(element);
        element->removeFromParent();
    }
    // The oldest, or null.
    engine::Ref<T> take() {
        if (elements.empty()) return nullptr;
        engine::Ref<T> element = std::move(elements.front());
        elements.pop_front();
        return element;
    }
    void clean() { elements.clear(); }
    size_t size() const { return elements.size(); }

 private:
    std::deque<engine::Ref<T>> elements;
};

// The pools outlive the layer's own objects, so they are never destroyed; a battle empties them when it ends.
inline Cache<engine::Sprite>& cacheBulletShell = *new Cache<engine::Sprite>;
inline Cache<engine::Sprite>& cacheBloodInAir = *new Cache<engine::Sprite>;
inline Cache<engine::Sprite>& cacheBloodOnfloor = *new Cache<engine::Sprite>;
