#pragma once
#include "core/AnyValue.h"

namespace qd {

// State kept by name: a base of game objects and of data records with named parameters.
class VariableContainer {
 public:
    // AnyValue::Null when there is none; valid until that variable is set or removed.
    const AnyValue& getVariable(const std::string& name) const;
    bool setVariable(const std::string& name, const AnyValue& value);  // always true
    bool removeVariable(const std::string& name) { return variables.erase(name) != 0; }

    // --- Kept for other callers ---
    void clearVariables() { variables.clear(); }

 private:
    AnyMap variables;
};

}  // namespace qd
