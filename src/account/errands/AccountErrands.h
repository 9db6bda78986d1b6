#pragma once

#include <map>

#include "account/AccountFeature.h"
#include "account/errands/GamePartnerTask.h"

namespace qd {

struct MessagePartnerTaskList;
struct MessagePartnerTaskRefresh;
struct MessagePartnerTaskReward;

// The tasks that partners are sent away on: one for each chapter, and who is away on which.
class AccountErrands : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void load(const MessageGameInit&) override;
    void onClean() override;

    // By chapter; null where there is none.
    const std::vector<Ref<GamePartnerTask>>& getPartnerTasks() const { return partnerTasks; }
    GamePartnerTask* getPartnerTaskByTmplId(uint32_t chapterId) const;
    int getPartnerTaskFinishedNum() const;

    uint32_t getPartnerTaskId(uint32_t partnerTmplId) const;  // the chapter; 0 for one who is here
    void setPartnerTaskId(uint32_t partnerTmplId, uint32_t chapterId) { partnerTaskIds[partnerTmplId] = chapterId; }

    // --- Replies ---
    void handle_getPartnerTaskList(MessagePartnerTaskList&);
    void handle_refreshPartnerTask(MessagePartnerTaskRefresh&);
    void handle_getPartnerTaskReward(MessagePartnerTaskReward&);
    void handle_partnerTaskChanged(auto& reply);  // begun, finished, or offered anew

    // --- Kept for other callers ---
    GamePartnerTask* getPartnerTaskByIndex(size_t index) const;
    GamePartnerTask* getPartnerTaskByGid(Id id) const;

 private:
    void initPartnerTaskList();
    GamePartnerTask* apply(const PartnerTaskData& data);  // null for an unknown chapter

    std::vector<Ref<GamePartnerTask>> partnerTasks;
    std::map<uint32_t, uint32_t> partnerTaskIds;
};

}  // namespace qd
