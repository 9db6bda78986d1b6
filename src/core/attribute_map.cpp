/*
 * Turns attribute maps into lists of signed changes, using only the first number of each pair.
 */
#include "core/attribute_map.h"

namespace qd {

AttributeChanges calcAttrChange(const AttributeMap& before, const AttributeMap& after) {
    AttributeChanges changes;
    for (const auto& [id, old] : before) {
        const auto now = after.find(id);
        const float value = now == after.end() ? 0 : now->second.first;
        // An id missing afterwards counts as 0, so 30 before gives -30. It is listed even if its
        // old number was 0, since the first test does not look at the value.
        if (now == after.end() || value != old.first) changes.emplace_back(id, value - old.first);
    }
    for (const auto& [id, now] : after)
        if (!before.contains(id)) changes.emplace_back(id, now.first);
    return changes;
}

AttributeChanges calcAttrAdd(const AttributeMap& attributes) {
    AttributeChanges changes;
    for (const auto& [id, value] : attributes) changes.emplace_back(id, value.first);
    return changes;
}

AttributeChanges calcAttrSub(const AttributeMap& attributes) {
    AttributeChanges changes;
    for (const auto& [id, value] : attributes) changes.emplace_back(id, -value.first);
    return changes;
}

}  // namespace qd
