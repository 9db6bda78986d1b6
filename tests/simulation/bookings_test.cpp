// What the account and its stages keep of a fight, or of one that was spared.
#include "Arena.h"
#include "Classes/Template/StageTemplate.h"
#include "account/names.h"
#include "proto/counter_messages.h"
#include "proto/profile_messages.h"
#include "proto/stage_messages.h"

using namespace qd;

namespace {

struct Bookings : Arena {
    GameAccount& owner = account();
    StageTemplate& kind = record<StageTemplate>(1);
    GameStage* stage = nullptr;

    Bookings() {
        // Ids follow the order of the list, so gold gets 1, superMoney 2 and energy 3. The gift
        // code test relies on gold being 1.
        unsigned id = 0;
        for (const char* name : {FinanceName::gold, FinanceName::superMoney, FinanceName::energy})
            record<MoneyTemplate>(++id).typeName = name;
        kind.count = 5;
        kind.consumeResourceAmount = 6;
        owner.unlockStage(1);
        stage = owner.getGameStageByTmplId(1);
        stage->setCurCanBattleCount(5);
        owner.setEnergy(50);
    }
};

TEST_F(Bookings, APatrolCostsAndBringsWhatItsFightsWould) {
    const auto reply = MessageSweepStage::create(MessageType::reply);
    reply->stageId = 1;
    // Each reward not marked extra stands for one fight: two of them cost 2 * 6 energy, from 50
    // down to 38, and two of the five tries. The extra one adds nothing to the cost or to the
    // gold, which is 100 + 70.
    reply->rewards = {{.gold = 100}, {.gold = 70}, {.gold = 1000, .isExtra = true}};
    world->handleMessage(reply);
    EXPECT_EQ(owner.getGold(), 170u);
    EXPECT_EQ(owner.getEnergy(), 38u);
    EXPECT_EQ(stage->getCurCanBattleCount(), 3);

    const auto bought = MessageStageCostCount::create(MessageType::reply);
    bought->stageId = 1;
    bought->superMoney = {40, true};
    world->handleMessage(bought);
    EXPECT_EQ(stage->getCurCanBattleCount(), 5);
    EXPECT_EQ(owner.getSuperMoney(), 40u);
}

TEST_F(Bookings, AStageKeepsItsBestStars) {
    // The best result comes in the middle, so a better and a worse reply each follow an earlier
    // one. Keeping the last would leave 2.
    for (const uint8_t stars : {1, 3, 2}) {
        const auto reply = MessageGameInstanceEnd::create(MessageType::reply);
        reply->isWin = true;
        reply->reward.stageId = 1;
        reply->reward.star = stars;
        world->handleMessage(reply);
    }
    EXPECT_EQ(stage->star, 3);
}

TEST_F(Bookings, AGiftCodeGivesAllItPromises) {
    const auto reply = MessageGiftExchange::create(MessageType::reply);
    reply->superMoney = 30;
    reply->finance = {{1, 500}};
    // Handling the same reply twice shows that its amounts are added to the balance, not put in
    // its place: 2 * 30 and 2 * 500.
    for (int i = 0; i < 2; ++i) world->handleMessage(reply);
    EXPECT_EQ(owner.getSuperMoney(), 60u);
    EXPECT_EQ(owner.getGold(), 1000u);
}

}  // namespace
