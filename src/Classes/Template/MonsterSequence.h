#pragma once
#include <cstdint>
#include <string>

namespace qd {

// An order to bring monsters in.
struct MonsterSequence {
    unsigned monsterTmplId = 0;
    uint16_t amount = 0;
    std::string emergeMode;
    float hpRatio = 1;
    int sharedHatredGroup = 0;
    int linkedHatredGroup = 0;
    int camp = 2;
    uint16_t isRandom = 0;
    std::string monsterLogic;
    std::string effectAudioPath;
};

void read(class Row row, MonsterSequence& sequence);

}  // namespace qd
