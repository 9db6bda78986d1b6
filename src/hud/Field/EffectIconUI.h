#pragma once

#include <map>

#include "engine/engine.h"

// The icons of the effects on a monster, over its head, four a row. Made with make<EffectIconUI>().
class EffectIconUI : public engine::Node {
 public:
    EffectIconUI() { setAnchorPoint({0.5f, 0}); }

    void addItem(unsigned effectInfoId);  // nothing for an effect without an icon, or one that is shown
    void removeItem(unsigned effectInfoId);

 private:
    void updateIcons();

    std::map<unsigned, engine::Node*> icons;
};
