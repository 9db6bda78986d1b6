#include "core/VariableContainer.h"

namespace qd {

const AnyValue& VariableContainer::getVariable(const std::string& name) const {
    const auto found = variables_.find(name);
    return found == variables_.end() ? AnyValue::Null : found->second;
}

bool VariableContainer::setVariable(const std::string& name, const AnyValue& value) {
    variables_.insert_or_assign(name, value);
    return true;
}

}  // namespace qd
