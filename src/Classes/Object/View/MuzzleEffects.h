#pragma once

#include <vector>

#include "Classes/Object/View/AnimationObject.h"

namespace qd {
struct SpellThrowObjectTemplate;
}

// What a gun shows when it goes off: the word at its mouth and the shell that flies out. A member of its holder's view.
class MuzzleEffects {
 public:
    explicit MuzzleEffects(AnimationObject& view) : view(view) {}
    ~MuzzleEffects();

    // Four skeletons on the battle's logic layer take turns. Called again, it puts back those that have lost it.
    void initFireWords();
    SkeletonNode* getFireWords(size_t index);  // null when there are none
    void showFireWords(const std::string& animation, const std::string& bone = "attachGunpoint");

    // Up and backwards; nothing without the bone "attachCartridgeOut".
    void ejectShell(const std::string& picture, const std::string& sound, float speed, qd::GamePosition direction);
    static qd::GamePosition randomShellDirection();
    static float randomShellSpeed();

    void showBulletEffect(const qd::SpellThrowObjectTemplate&);  // word, sound and shell

 private:
    AnimationObject& view;
    std::vector<Ref<SkeletonNode>> fireWords;
    size_t fireWordIndex = 0;
};
