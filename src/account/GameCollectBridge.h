#pragma once

#include <initializer_list>

#include "account/upgrade.h"

namespace qd {

// What one avatar, partner or weapon adds to the player's collection: bundles of attributes by how far it has grown.
class GameCollectBridge {
 public:
    void calculateCollectAttrGroups(std::initializer_list<std::pair<int, int>> bundles) {  // group, level
        collectAttrs.clear();
        for (const auto& [group, level] : bundles)
            if (group && level)
                for (const auto& [id, value] : attributesOf(group, level)) addAttribute(collectAttrs, id, value);
    }
    const AttributeMap& getCollectAttrs() const { return collectAttrs; }

 private:
    AttributeMap collectAttrs;
};

}  // namespace qd
