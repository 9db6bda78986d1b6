#include "account/errands/GamePartnerTask.h"

#include <algorithm>

#include "Classes/Template/TaskTemplate.h"
#include "core/clock.h"
#include "proto/errand_messages.h"

namespace qd {
namespace {

template <class Reminder>
void remindAt(PollTimer& timer, uint32_t chapterId, int64_t serverSeconds) {
    constexpr int64_t farthest = int64_t{1} << 40;
    const auto reminder = Reminder::create(GameWorld::getInstance()->accountId, 0);
    reminder->chapterId = chapterId;
    timer.arm(reminder, std::clamp<int64_t>(serverSeconds, 0, farthest) * 1000 - int64_t(GetCurrentServerTime()));
}

}  // namespace

Ref<GamePartnerTask> GamePartnerTask::create(Id id, const PartnerTaskTemplate* tmpl) {
    return Ref<GamePartnerTask>::adopt(new GamePartnerTask(id, tmpl));
}

uint32_t GamePartnerTask::getTmplId() const { return partnerTaskTemplate->tmplId; }

std::string GamePartnerTask::getName() const {
    const auto& names = partnerTaskTemplate->taskNameList;
    return names.contains(taskData.taskNameId) ? names.at(taskData.taskNameId) : "";
}

std::string GamePartnerTask::getQualityIcon() const {
    const auto* rules = errandRules();
    if (!rules || !rules->qualityParamList.contains(taskData.quality)) return "";
    return rules->qualityParamList.at(taskData.quality).qualityIcon;
}

int64_t GamePartnerTask::getSecondsLeft() const { return taskData.finishTime - int64_t(GetCurrentServerTime()) / 1000; }

void GamePartnerTask::setTaskData(const PartnerTaskData& data) {
    constexpr int64_t secondsAnHour = 3600;
    if (data.status != errandRunning)
        timeOver.cancel();
    else if (data.finishTime != taskData.finishTime)
        remindAt<MessageParnterTaskTimeOver>(timeOver, data.chapterId, data.finishTime);

    if (data.status != errandOffered)
        expiry.cancel();
    else if (const auto* rules = errandRules(); rules && data.resetTime != taskData.resetTime)
        remindAt<MessageParnterTaskExpried>(expiry, data.chapterId, data.resetTime + rules->expireTime * secondsAnHour);

    taskData = data;
}

}  // namespace qd
