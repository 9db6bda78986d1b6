// A rectangle of the ground that reacts when the avatar walks into it.
#pragma once

#include <set>

#include "core/AnyValue.h"
#include "core/GameObject.h"
#include "world/IdContainer.h"
#include "world/types.h"

namespace qd {

class GameAvatar;
class GameScene;
struct TriggerEvent;
struct TriggerTemplate;

// Avatars are remembered by id only, so standing in a trigger does not keep an avatar alive.
class GameTrigger : public GameObject {
 public:
    // Gives null when there is no template; the constructor reads the template without checking.
    static Ref<GameTrigger> create(Id id, const TriggerTemplate* tmpl, GameScene* scene);

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameTrigger"; }

    const TriggerTemplate* getTemplate() const { return tmpl; }
    uint16_t getTriggerId() const;
    GameScene* getScene() const { return scene; }
    const base::Rect& getGround() const { return rect; }
    bool isEnabled() const { return enabled; }

    void onInit() {}
    void onDestroy() {}
    void onEnable();
    void onDisable();
    void pause();
    void resume();
    // Returns enabled to the template's value and announces it when that is true, even if the
    // trigger was already enabled.
    void reset();

    // Acts on a change only: an avatar that stays inside is entered once, however often this is
    // called. While disabled it leaves the set of ids as it was.
    void checkTrigger(GameAvatar* avatar);
    void onEnter(GameAvatar* avatar);
    void onExit(GameAvatar* avatar);
    bool isAvatarIn(Id id) const { return avatarsIn.count(id) != 0; }
    void addAvatarId(Id id) { avatarsIn.insert(id); }
    void removeAvatarId(Id id) { avatarsIn.erase(id); }

    void onEvent(const TriggerEvent* event);
    const AnyValue& getTriggerEventBaseParam(const std::string& name, const TriggerEvent* event) const;

 private:
    GameTrigger(Id id, const TriggerTemplate* tmpl, GameScene* scene);

    // A plain pointer that the trigger does not own. It must outlive the trigger, since the enter
    // events are read from it at every entry.
    const TriggerTemplate* tmpl;
    Weak<GameScene> scene;
    base::Rect rect;  // on the ground: x and depth
    bool enabled;
    bool entered = false;
    bool paused = false;
    std::set<Id> avatarsIn;
};

// The triggers of a scene, by id and by their number in the data.
class GameTriggerContainer {
 public:
    bool addGameTrigger(GameTrigger* trigger);
    GameTrigger* getGameTrigger(Id id) const { return all.get(id); }
    GameTrigger* getGameTriggerByTmplId(uint16_t triggerId) const;
    std::vector<Ref<GameTrigger>> getGameTriggerList() const { return all.list(); }
    std::vector<Ref<GameTrigger>> getGameTriggerList(auto keep) const { return all.list(keep); }
    void clearGameTriggers();

    // --- Kept for other callers ---
    bool removeGameTrigger(Id id);
    void forEachGameTrigger(auto each) const { all.forEach(each); }

 private:
    IdContainer<GameTrigger> all;
    // Holds ids, not triggers, so a lookup by number takes a second step through all and removal
    // must clear both.
    std::map<uint16_t, Id> byNumber;
};

}  // namespace qd
