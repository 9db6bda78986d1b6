#include "core/CommonDict.h"

namespace qd {

const AnyValue& CommonDict::get(const AnyValue& key) const {
    const auto found = entries_.find(key);
    return found == entries_.end() ? AnyValue::Null : found->second;
}

bool CommonDict::set(const AnyValue& key, const AnyValue& value) {
    entries_.insert_or_assign(key, value);
    return true;
}

void CommonDict::forEach(const std::function<bool(const AnyValue& key, const AnyValue& value)>& visit) const {
    for (const auto& [key, value] : entries_)
        if (visit(key, value)) return;
}

}  // namespace qd
