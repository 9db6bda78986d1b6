/*
 * Holds what is known of one activity: its board rows keyed by rank, and a win count stored with
 * the server time at which it was set. Whether that count still holds is decided when it is read.
 */
#include "account/activities/GameActivity.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "base/seek.h"
#include "core/Platform.h"
#include "core/clock.h"

namespace qd {

Ref<GameActivity> GameActivity::create(Id id, uint32_t tmplId) {
    const auto* tmpl = qd::getTemplate<ActivityTemplate>(tmplId);
    if (!tmpl) return nullptr;
    auto activity = Ref<GameActivity>::adopt(new GameActivity(id, tmpl));
    activity->setEventContainer(Platform::getInstance()->createEventContainer());
    return activity;
}

uint32_t GameActivity::getTmplId() const { return tmpl->tmplId; }

void GameActivity::pushBoard(const ActBoard& row) { board.insert_or_assign(row.ranking, row); }

const ActBoard* GameActivity::findBoardByRank(int rank) const { return base::seek(board, rank); }

// Once the stored time has expired the count reads as 0, while the field keeps its old value until
// the next setTimes.
int GameActivity::getTimes() const {
    return checkExpireTime(timesAt, ServerConfigTemplate::getInstance()->resetGameTimeHourByDay) ? 0 : times;
}

void GameActivity::setTimes(int count, int64_t serverSeconds) {
    times = count;
    timesAt = serverSeconds;
}

// Starts from getTimes rather than the field, so an expired 5 becomes 1 and not 6.
void GameActivity::countPlay() { setTimes(getTimes() + 1, serverSeconds()); }

}  // namespace qd
