/*
 * Keeps a record's cells in declaration order and destroys them together with the record.
 */
#include "core/AttributeRecord.h"

namespace qd {

AttributeRecord::~AttributeRecord() {
    for (const auto& entry : entries) DestroyValue(entry.cell);
}

void AttributeRecord::add(const char* name, BaseValue* cell) {
    cell->owned = true;
    entries.push_back({name, cell});
}

}  // namespace qd
