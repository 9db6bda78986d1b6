#pragma once
#include <string>

#include "Classes/Template/TemplateManager.h"
#include "core/CommonDict.h"

namespace qd {

// A small table of constants, such as the cost of each level.
struct CommonDictTemplate {
    unsigned tmplId = 0;

    const AnyValue& getValue(unsigned key) const { return dict.get(static_cast<int>(key)); }
    const AnyValue& getValue(const char* key) const { return dict.get(key); }
    const AnyValue& getValue(const std::string& key) const { return dict.get(key); }
    const AnyValue& getValue(const AnyValue& key) const { return dict.get(key); }
    void setValue(const AnyValue& key, const AnyValue& value) { dict.set(key, value); }

    CommonDict dict;
};

long long getCommonDictValue(unsigned tmplId, int key);  // 0 when there is none

// The value of the key; else, as after the last level, that of the largest (or smallest) key.
const AnyValue& getCommonDictValueUtil(unsigned dictId, long long key, bool largest);

}  // namespace qd

void LoadAllCommonDicts();
