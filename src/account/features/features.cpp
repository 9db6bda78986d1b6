// The one place that knows all features of the account, and all lists of replies.
#include <tuple>

#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "account/adventure/AccountAdventure.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/chat/AccountChat.h"
#include "account/chips/AccountChips.h"
#include "account/draws/AccountDraws.h"
#include "account/errands/AccountErrands.h"
#include "account/guild/AccountGuild.h"
#include "account/mail/AccountMail.h"
#include "account/payments/AccountPayments.h"
#include "account/raids/AccountRaids.h"
#include "account/rankings/AccountRankings.h"
#include "account/schedules/AccountSchedules.h"
#include "account/shops/AccountShops.h"
#include "account/survival/AccountSurvival.h"
#include "account/tower/AccountTower.h"
#include "account/trials/AccountTrials.h"
#include "proto/replies.h"

namespace qd {

void addWorldReplies(Replies&);
void addAvatarReplies(Replies&);
void addPartnerReplies(Replies&);
void addWeaponReplies(Replies&);
void addPollReplies(Replies&);
void addGrowthReplies(Replies&);
void addFormationReplies(Replies&);
void addTaskReplies(Replies&);
void addItemReplies(Replies&);
void addProfileReplies(Replies&);
void addClothesReplies(Replies&);
void addChipsReplies(Replies&);
void addErrandsReplies(Replies&);
void addMailReplies(Replies&);
void addShopsReplies(Replies&);
void addDrawsReplies(Replies&);
void addPaymentsReplies(Replies&);
void addTowerReplies(Replies&);
void addTrialsReplies(Replies&);
void addSurvivalReplies(Replies&);
void addActivitiesReplies(Replies&);
void addAdventureReplies(Replies&);
void addSchedulesReplies(Replies&);
void addBonusesReplies(Replies&);
void addRankingsReplies(Replies&);
void addGuildReplies(Replies&);
void addRaidsReplies(Replies&);
void addChatReplies(Replies&);

const Replies& Replies::all() {
    static const Replies& listed = *[] {
        auto* replies = new Replies;
        addWorldReplies(*replies);
        addAvatarReplies(*replies);
        addPartnerReplies(*replies);
        addWeaponReplies(*replies);
        addPollReplies(*replies);
        addGrowthReplies(*replies);
        addFormationReplies(*replies);
        addTaskReplies(*replies);
        addItemReplies(*replies);
        addProfileReplies(*replies);
        addClothesReplies(*replies);
        addChipsReplies(*replies);
        addErrandsReplies(*replies);
        addMailReplies(*replies);
        addShopsReplies(*replies);
        addDrawsReplies(*replies);
        addPaymentsReplies(*replies);
        addTowerReplies(*replies);
        addTrialsReplies(*replies);
        addSurvivalReplies(*replies);
        addActivitiesReplies(*replies);
        addAdventureReplies(*replies);
        addSchedulesReplies(*replies);
        addBonusesReplies(*replies);
        addRankingsReplies(*replies);
        addGuildReplies(*replies);
        addRaidsReplies(*replies);
        addChatReplies(*replies);
        return replies;
    }();
    return listed;
}

template <class... Feature>
struct Features {
    explicit Features(GameAccount& account) : all(std::make_unique<Feature>(account)...) {}
    void load(const MessageGameInit& snapshot) { (std::get<std::unique_ptr<Feature>>(all)->load(snapshot), ...); }
    void beginDay() { (std::get<std::unique_ptr<Feature>>(all)->beginDay(), ...); }
    void onClean() { (std::get<std::unique_ptr<Feature>>(all)->onClean(), ...); }

    std::tuple<std::unique_ptr<Feature>...> all;
};

struct AccountFeatures
    : Features<AccountChips, AccountErrands, AccountMail, AccountShops, AccountDraws, AccountPayments, AccountTower,
               AccountTrials, AccountSurvival, AccountActivities, AccountAdventure, AccountSchedules, AccountBonuses,
               AccountRankings, AccountGuild, AccountRaids, AccountChat> {
    using Features::Features;
};

void GameAccount::renewFeatures() {
    if (features) features->onClean();
    features = std::make_shared<AccountFeatures>(*this);
}

void GameAccount::beginDay() { features->beginDay(); }

void GameAccount::loadFeatures(const MessageGameInit& snapshot) { features->load(snapshot); }

template <class Feature>
Feature& GameAccount::feature() const {
    return *std::get<std::unique_ptr<Feature>>(features->all);
}

template AccountChips& GameAccount::feature() const;
template AccountErrands& GameAccount::feature() const;
template AccountMail& GameAccount::feature() const;
template AccountShops& GameAccount::feature() const;
template AccountDraws& GameAccount::feature() const;
template AccountPayments& GameAccount::feature() const;
template AccountTower& GameAccount::feature() const;
template AccountTrials& GameAccount::feature() const;
template AccountSurvival& GameAccount::feature() const;
template AccountActivities& GameAccount::feature() const;
template AccountAdventure& GameAccount::feature() const;
template AccountSchedules& GameAccount::feature() const;
template AccountBonuses& GameAccount::feature() const;
template AccountRankings& GameAccount::feature() const;
template AccountGuild& GameAccount::feature() const;
template AccountRaids& GameAccount::feature() const;
template AccountChat& GameAccount::feature() const;

}  // namespace qd
