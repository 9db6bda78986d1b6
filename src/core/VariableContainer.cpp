/*
 * Looks up and stores values by name; reading an absent name gives the shared AnyValue::Null and
 * adds no entry.
 */
#include "core/VariableContainer.h"

namespace qd {

const AnyValue& VariableContainer::getVariable(const std::string& name) const {
    const auto found = variables.find(name);
    return found == variables.end() ? AnyValue::Null : found->second;
}

bool VariableContainer::setVariable(const std::string& name, const AnyValue& value) {
    variables.insert_or_assign(name, value);
    return true;
}

}  // namespace qd
