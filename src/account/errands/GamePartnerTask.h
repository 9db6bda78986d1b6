#pragma once

#include "account/PollTimer.h"
#include "account/terms/errands.h"
#include "core/GameObject.h"
#include "proto/account_records.h"

namespace qd {

// The errand of one chapter, as the server last told it. It reminds the account to ask again when the partners are due
// back, or when the offer runs out.
class GamePartnerTask : public GameObject {
 public:
    static Ref<GamePartnerTask> create(Id id, const PartnerTaskTemplate* tmpl);
    const char* getObjectTypeString() const override { return "GamePartnerTask"; }

    const PartnerTaskTemplate* getTemplate() const { return partnerTaskTemplate; }
    uint32_t getTmplId() const;
    std::string getName() const;
    std::string getQualityIcon() const;
    int64_t getSecondsLeft() const;  // until the partners are back; may be below 0

    const PartnerTaskData& getTaskData() const { return taskData; }
    void setTaskData(const PartnerTaskData& data);

    RewardData rewardData;  // what it last gave

 private:
    GamePartnerTask(Id id, const PartnerTaskTemplate* tmpl) : GameObject(id), partnerTaskTemplate(tmpl) {}

    const PartnerTaskTemplate* partnerTaskTemplate;
    PollTimer timeOver;
    PollTimer expiry;
    PartnerTaskData taskData;
};

}  // namespace qd
