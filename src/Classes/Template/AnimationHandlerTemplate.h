#pragma once
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Template/TemplateManager.h"

// A group of animations of some fighters and spells, and the named handlers that follow it.
struct AnimationHandlerTemplate {
    unsigned tmplId = 0;
    std::vector<unsigned> ownerTmplId;
    uint8_t ownerType = 0;  // kind of the owner: 200 hero, 201 monster, 203 partner
    uint8_t animationTag = 0;
    std::vector<unsigned> spellTmplId;  // 0 stands for whatever a fighter does without a spell
    std::string name;
    std::pair<std::string, std::string> groupHandlerName;                    // name, handler
    std::vector<std::pair<std::string, std::string>> animationHandlerNames;  // animation and handler in order of play
    std::map<std::string, std::string> eventHandlerNames;                    // handler by event of the skeleton
    std::map<std::string, std::string> startHandlerNames;                    // handler by animation
};

// Also finds the groups of one kind of owner.
class AnimationHandlerTemplateManager : public qd::TemplateManager<AnimationHandlerTemplate> {
 public:
    static AnimationHandlerTemplateManager* getInstance();

    bool addTemplate(unsigned key, std::unique_ptr<AnimationHandlerTemplate> handler);

    // In file order; null when there are none.
    const std::vector<const AnimationHandlerTemplate*>* getAnimationHandlerTemplates(uint8_t ownerKind,
                                                                                     unsigned ownerTmplId) const;

 private:
    std::map<std::pair<uint8_t, unsigned>, std::vector<const AnimationHandlerTemplate*>> byOwner;
};

void LoadAllAnimationHandlerTemplates();
