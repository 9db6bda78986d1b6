#include "Classes/Template/CommonDictTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, CommonDictTemplate& dict) {
    row.integer("tmplId", dict.tmplId);
    const std::string keyType = row.text("keyType"), valueType = row.text("valueType");
    row.each("contents", [&](Row entry) {
        AnyValue key = entry.typed(keyType, "key");
        if (keyType == "int") key = key.getIntValue();  // int keys have 32 bits, int values 64
        dict.setValue(key, entry.typed(valueType, "value"));
    });
}

long long getCommonDictValue(unsigned tmplId, int key) {
    const auto* dict = getTemplate<CommonDictTemplate>(tmplId);
    return dict ? dict->getValue(AnyValue(key)).getLongValue() : 0;
}

const AnyValue& getCommonDictValueUtil(unsigned dictId, long long key, bool largest) {
    const auto* dict = getTemplate<CommonDictTemplate>(dictId);
    if (!dict) return AnyValue::Null;
    const AnyValue& value = dict->getValue(static_cast<unsigned>(key));
    if (!value.isNull()) return value;
    int best = 0;
    dict->dict.forEach([&](const AnyValue& key, const AnyValue&) {
        best = largest ? std::max(best, key.getIntValue()) : std::min(best, key.getIntValue());
        return false;
    });
    return dict->getValue(static_cast<unsigned>(best));
}

}  // namespace qd

void LoadAllCommonDicts() {
    qd::loadTable<qd::CommonDictTemplate>("template/tpl_common.json", {qd::ErrorLog, "commonDicts.json"});
}
