#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "Classes/Scene/SceneConfig.h"
#include "engine/engine.h"

using namespace engine;

// The town behind the main scene's buttons: layers of pictures, people and entrances that the finger scrolls, the far
// ones more slowly. It fills the window.
class Town : public ScrollView {
 public:
    // Entrances with one of these tags are left out.
    Town(const SceneConfig&, const std::vector<std::string>& hiddenTags);

    // An entrance is known by the name of its red dot. Nothing happens for an unknown one.
    void setNotice(Str name, bool visible);
    void setEntranceVisible(Str name, bool visible);

    void jumpToStart();
    // Scrolls it towards the middle, unless it stands near there. Only for hands that rest, and until they stir.
    void lookAt(const Node& entrance);
    void lookBack();  // to where it was before, unless the player has moved on, or the keys' ring
    // A moment ago something else lay under the finger.
    static bool hasJustSlid();
    // Looks to the left end, to the right end, and back to the start.
    void showAround(Fn<> done);

 protected:
    void onMoved() override;

 private:
    void addEntrance(const SceneFunctionEnter&, Node* layer);

    const Vec2 start;  // per cent
    void glideTo(Vec2 percent);

    bool isLooking = false;  // by itself
    std::optional<Vec2> lookedFrom;
    static inline int64_t slidNs = 0;
    Node* window = nullptr;
    ParallaxNode* parallax = nullptr;
    std::unordered_map<std::string, Sprite*> notices;
};
