// The battles of dailies and competitions.
#pragma once

#include "Classes/Template/ActivityTemplate.h"
#include "basics/stages.h"

namespace server {

inline constexpr int activityIsOver = 460;  // a row of tpl_error.json

bool isCashOffice(const qd::ActivityTemplate& activity);

// Refuses unless the activity is on today, and the player may still fight this stage of it.
void checkActivity(Turn& turn, const qd::ActivityTemplate& activity, const qd::StageTemplate& stage);

// Counts a won battle that began at that time. Its gold goes into the outcome, its points are the answer.
int winActivity(Turn& turn, const qd::ActivityTemplate& activity, const qd::StageTemplate& stage, int64_t begun,
                Ask ask, Outcome& outcome);

}  // namespace server
