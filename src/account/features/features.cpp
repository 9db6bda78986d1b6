// The one place that knows all features of the account, and all lists of replies.
#include <algorithm>
#include <memory>
#include <vector>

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

namespace {

template <class... Feature>
struct List {};

// In the order in which they read the login snapshot.
using AllFeatures = List<AccountChips, AccountErrands, AccountMail, AccountShops, AccountDraws, AccountPayments,
                         AccountTower, AccountTrials, AccountSurvival, AccountActivities, AccountAdventure,
                         AccountSchedules, AccountBonuses, AccountRankings, AccountGuild, AccountRaids, AccountChat>;

template <class... Feature>
void addFeatureReplies(Replies& replies, List<Feature...>) {
    (Feature::addReplies(replies), ...);
}

}  // namespace

const Replies& Replies::all() {
    static const Replies& listed = *[] {
        auto* replies = new Replies;
        for (const auto add :
             {addWorldReplies, addAvatarReplies, addPartnerReplies, addWeaponReplies, addPollReplies, addGrowthReplies,
              addFormationReplies, addTaskReplies, addItemReplies, addProfileReplies, addClothesReplies})
            add(*replies);
        addFeatureReplies(*replies, AllFeatures());
        return replies;
    }();
    return listed;
}

template <class Feature>
const char GameAccount::kindOf = 0;

struct AccountFeatures {
    struct Entry {
        std::unique_ptr<AccountFeature> feature;
        const void* kind;
        void* object;  // the same as its own class
    };

    explicit AccountFeatures(GameAccount& account) { addAll(account, AllFeatures()); }

    template <class... Feature>
    void addAll(GameAccount& account, List<Feature...>) {
        (add(std::make_unique<Feature>(account)), ...);
    }
    template <class Feature>
    void add(std::unique_ptr<Feature> feature) {
        Feature* const object = feature.get();
        all.push_back({std::move(feature), &GameAccount::kindOf<Feature>, object});
    }

    std::vector<Entry> all;
};

void GameAccount::renewFeatures() {
    if (features)
        for (const auto& entry : features->all) entry.feature->onClean();
    features = std::make_shared<AccountFeatures>(*this);
}

void GameAccount::beginDay() {
    for (const auto& entry : features->all) entry.feature->beginDay();
}

void GameAccount::loadFeatures(const MessageGameInit& snapshot) {
    for (const auto& entry : features->all) entry.feature->load(snapshot);
}

void* GameAccount::findFeature(const void* kind) const {
    return std::ranges::find(features->all, kind, &AccountFeatures::Entry::kind)->object;
}

}  // namespace qd
