// What the screens on the way into a battle ask of the main scene, and tell the tutorial.
#pragma once

#include <cstdint>

#include "Classes/UI/MsgName.h"
#include "Classes/UI/events.h"

namespace qd {
struct BattleEntranceData;
}

struct StageChoice {
    int stageId = -1;  // the map is aimed at this one; -1: at the newest
    bool hideFunctionButtons = true;
};

struct MapPage {
    bool elite = false;
    int chapter = 1;
};

struct StageCountOffer {
    uint32_t stageId = 0;
    bool offerVip = false;  // when no more battles can be bought today
};

// A patrol that lacks its passes: of a stage, or of a trial by group and index.
struct SweepOffer {
    uint32_t stageId = 0;
    uint32_t stageGroupId = 0;
    uint32_t index = 0;
    uint32_t count = 0;
    uint32_t type = 0;
};

namespace MsgName {

inline constexpr Ev<StageChoice> enterChooseLevelPage{"EventChooseLevelPage"};  // may come without
inline constexpr Ev<qd::BattleEntranceData> showStageAvartarChooseUI{"EventShowStageAvartarChooseUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<int> AppointStageId{"AppointStageId"};  // aims the open map
inline constexpr Ev<MapPage> StageChooseUIScrollToPage{"StageChooseUIScrollToPage"};

inline constexpr Ev<StageCountOffer> enterBuyStageCountPage{"EnterBuyStageCountPage"};
inline constexpr Ev<None> sweepCountNoEnoughEvent{"sweepCountNoEnoughEvent"};
inline constexpr Ev<SweepOffer> sweepItemCountNoEnoughEvent{"sweepItemCountNoEnoughEvent"};

}  // namespace ev
