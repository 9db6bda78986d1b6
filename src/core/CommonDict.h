#pragma once
#include "core/AnyValue.h"

namespace qd {

// Values looked up by values. The kind of a key counts: the int 1 and the 64-bit 1 are two keys.
class CommonDict {
 public:
    const AnyValue& get(const AnyValue& key) const;  // AnyValue::Null when missing
    bool has(const AnyValue& key) const { return entries.contains(key); }
    bool set(const AnyValue& key, const AnyValue& value);  // always true
    bool remove(const AnyValue& key) { return entries.erase(key) != 0; }
    void clear() { entries.clear(); }
    void forEach(const std::function<bool(const AnyValue& key, const AnyValue& value)>& visit) const;  // until true

 private:
    struct AnyValueHash {
        size_t operator()(const AnyValue& key) const { return key.hash(); }
    };
    struct AnyValueEqual {
        bool operator()(const AnyValue& a, const AnyValue& b) const { return a.hash() == b.hash() && a.isEqualTo(b); }
    };
    std::unordered_map<AnyValue, AnyValue, AnyValueHash, AnyValueEqual> entries;
};

}  // namespace qd
