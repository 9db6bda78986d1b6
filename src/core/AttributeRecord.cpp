#include "core/AttributeRecord.h"

namespace qd {

AttributeRecord::~AttributeRecord() {
    for (const auto& entry : entries_) DestroyValue(entry.cell);
}

void AttributeRecord::add(const char* name, BaseValue* cell) {
    cell->owned = true;
    entries_.push_back({name, cell});
}

}  // namespace qd
