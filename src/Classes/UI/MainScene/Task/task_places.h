#pragma once

namespace qd {
struct TaskTemplate;
}

// Asks the main scene for the screen on which a task is done. Some kinds have none.
void goToPlaceOf(const qd::TaskTemplate& task);

bool isStageOpen(int stageId);  // if not, the player is told why
