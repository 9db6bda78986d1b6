#include "Classes/Template/MonsterSequence.h"

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, MonsterSequence& sequence) {
    row.ints("monsterTmplId", sequence.monsterTmplId, "amount", sequence.amount,
             "sharedHatredGroup", sequence.sharedHatredGroup, "linkedHatredGroup", sequence.linkedHatredGroup,
             "camp", sequence.camp);
    row.texts("emergeMode", sequence.emergeMode, "monsterLogic", sequence.monsterLogic,
              "effectAudioPath", sequence.effectAudioPath);
    row.reals("hpRatio", sequence.hpRatio);
    row.uints("isRandom", sequence.isRandom);
    row.refers<MonsterTemplate>("monsterTmplId");
}

}  // namespace qd
