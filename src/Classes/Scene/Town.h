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

    void jumpToStart();                                // since the login, as the player has left it
    static inline std::optional<engine::Vec2> leftAt;  // per cent
    void onExit() override;
    // What is to be pressed for it: itself, or, beyond the window's edge, an arrow that leads there. That is shown as
    // long as somebody asks; the town never moves by itself.
    Node* wayTo(Node* entrance);
    // Looks to the left end, to the right end, and back to the start.
    void showAround(Fn<> done);

 protected:
    void onMoved() override;

 private:
    void goTo(const Node& entrance);
    void addEntrance(const SceneFunctionEnter&, Node* layer);
    void addScenery(const SceneLayer&, const SceneConfig&, Node* layer);
    Node* makePicture(const SceneLayerImage&);

    const Vec2 start;  // per cent
    Node* window = nullptr;
    ParallaxNode* parallax = nullptr;
    Button* const arrow;
    std::unordered_map<std::string, Sprite*> notices;
};
