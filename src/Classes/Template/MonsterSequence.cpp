#include "Classes/Template/MonsterSequence.h"

#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

// The keys that sections and summonings share; each has a few more of its own.
void read(Row row, MonsterSequence& sequence) {
    row.integer("monsterTmplId", sequence.monsterTmplId);
    int amount = 0;
    row.integer("amount", amount);
    sequence.amount = static_cast<uint16_t>(std::clamp(amount, 0, UINT16_MAX));
    row.FIELDS(sequence.sharedHatredGroup, sequence.linkedHatredGroup, sequence.camp, sequence.emergeMode);
    row.refers<MonsterTemplate>("monsterTmplId");
}

}  // namespace qd
