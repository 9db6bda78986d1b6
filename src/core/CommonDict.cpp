/*
 * Finds, stores and walks values in a hash map, without fixed order.
 */
#include "core/CommonDict.h"

namespace qd {

const AnyValue& CommonDict::get(const AnyValue& key) const {
    const auto found = entries.find(key);
    return found == entries.end() ? AnyValue::Null : found->second;
}

bool CommonDict::set(const AnyValue& key, const AnyValue& value) {
    entries.insert_or_assign(key, value);
    return true;
}

void CommonDict::forEach(const std::function<bool(const AnyValue& key, const AnyValue& value)>& visit) const {
    // The callback must not add or remove entries, which could invalidate this loop's iterator.
    for (const auto& [key, value] : entries)
        if (visit(key, value)) return;
}

}  // namespace qd
