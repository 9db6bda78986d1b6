#include "Classes/Template/MonsterSequence.h"

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

// The keys that sections and summonings share; each has a few more of its own.
void read(Row row, MonsterSequence& sequence) {
    row.ints("monsterTmplId", sequence.monsterTmplId, "amount", sequence.amount,
             "sharedHatredGroup", sequence.sharedHatredGroup, "linkedHatredGroup", sequence.linkedHatredGroup,
             "camp", sequence.camp);
    row.texts("emergeMode", sequence.emergeMode);
    row.refers<MonsterTemplate>("monsterTmplId");
}

}  // namespace qd
