#include "Classes/UI/MainScene/Guild/GuildLogPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMainPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildManageUI.h"
#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildSettingPanelUI.h"
#include "Classes/UI/MainScene/Guild/JoinGuildPanelUI.h"
#include "Classes/UI/MainScene/Guild/MemberDetailsPanelUI.h"
#include "Classes/UI/MainScene/Guild/WorshipPanelUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"

namespace {

using qd::GuildMember;

template <class M>
qd::Ref<M> replyOf() {
    return M::create(qd::MessageType::reply);
}

int64_t hoursAgo(int hours) { return qd::serverSeconds() - hours * 3600; }

GuildMember person(int number, const char* name, int level, qd::GuildAuthority role = qd::guildMember) {
    const uint64_t id = qd::GameObject::buildGameObjectId(qd::ObjectKind::Account, 1, 500 + number);
    return {.authority = role,
            .level = uint16_t(level),
            .iconId = uint32_t(1 + number % 8),
            .active = uint64_t(2400 - 170 * number),
            .stageActive = uint32_t(30 - 2 * number),
            .accountId = id,
            .lastLoginTime = hoursAgo(number * 7),
            .name = name};
}

GuildMember myself(qd::GuildAuthority role) {
    GuildMember me = person(2, account().name.c_str(), account().getLevel(), role);
    me.accountId = account().getId();
    return me;
}

// What the server tells of the player's guild, as a busy one would have it.
void fillGuild(qd::GuildAuthority role = qd::guildOfficer) {
    const auto info = replyOf<qd::MessageGetMyInfoGuild>();
    info->gId = qd::GameObject::getStringId(account().guildId);
    info->name = "Tide Turners";
    info->notice = "Old Barnacle is back on the boiler pier. Two battles a day for each of us: bring dry socks.";
    info->level = 4;
    info->exp = 9400;
    info->active = 1840;
    info->applyType = qd::guildDecides;
    info->applyMinLevel = 12;
    info->badgeId = 1;
    info->worshipRewardGold = 1500;
    guildAffairs().handle_getMyInfoGuild(*info);

    const auto members = replyOf<qd::MessageGetMemberGuild>();
    members->list = {person(0, "Brass Heron", 41, role == qd::guildLeader ? qd::guildOfficer : qd::guildLeader),
                     person(1, "Misty Tern", 36, qd::guildOfficer),
                     myself(role),
                     person(3, "Salty Otter", 38),
                     person(4, "Lucky Moth", 35),
                     person(5, "Jolly Crab", 28),
                     person(6, "Rusty Keel", 24),
                     person(7, "Foggy Puffin", 19),
                     person(8, "Quiet Anchor", 12)};
    guildAffairs().handle_getMembersGuild(*members);
}

const GuildMember& mate() { return *myGuild()->getGuildMember(person(3, "", 1).accountId); }

void receiveApplications() {
    fillGuild();
    const auto reply = replyOf<qd::MessageGetApplyMemberList>();
    for (GuildMember applicant :
         {person(9, "Dusky Gull", 22), person(10, "Swift Petrel", 17), person(11, "Sly Ember", 9)}) {
        applicant.authority = 0;
        reply->applyList.push_back(applicant);
    }
    guildAffairs().handle_getApplyMemberList(*reply);
}

qd::GuildTmp aGuild() {
    return {.guildId = 2,
            .badgeId = 2,
            .memberCount = 12,
            .level = 3,
            .applyMinLevel = 9,
            .applyType = 1,
            .name = "Soup Watch",
            .notice = "Soup first, crabs second. Newcomers get the big ladle."};
}

// The hall asks the server, so the sample account really joins a guild.
void inGuild(Fn<> show) {
    if (myGuild()) return show();
    static base::Listeners listeners;
    listeners.on<qd::MessageGetInfoGuild>(qd::ev::GetInfoGuildFinished, [](qd::MessageGetInfoGuild* found) {
        net().applyGuild(found->list.at(0).guildId);
        net().getMyGuildInfo(true);
        net().getMyGuildMembers(true);
    });
    listeners.add(qd::ev::GetGuildMembersFinished, [show](base::Event&) {
        const Fn<> go = show;
        listeners.clear();
        go();
    });
    const std::vector<std::string> name{"Wick Trimmers"};
    net().getGuildInfo(&name, nullptr);
}

template <class S>
void showInGuild() {
    inGuild([] { showScreen(className<S>); });
}

template <class S, qd::GuildAuthority role = qd::guildOfficer>
void showAs() {
    inGuild([] {
        fillGuild(role);
        showScreen(className<S>);
    });
}

// Filled once the guild is there.
template <class S>
void showInGuild(Fn<S&> fill) {
    inGuild([fill] {
        fillGuild(qd::guildLeader);
        showFilled<S>(fill);
    });
}

void showFoundGuild() {
    showFilled<JoinGuildPanelUI>([](JoinGuildPanelUI& screen) {
        screen.runAction(sequence(delay(0.5f), call([&screen] {
                                      const auto found = replyOf<qd::MessageGetInfoGuild>();
                                      found->list = {aGuild()};
                                      screen.switchFindPanel();
                                      raise(qd::ev::GetInfoGuildFinished, found.get());
                                  })));
    });
}

}  // namespace

void inSampleGuild(Fn<> show) {
    inGuild([show] {
        fillGuild();
        show();
    });
}

Samples guildSamples() {
    constexpr float untilTheHintIsGone = 5;
    return {
        {"AuthorityPanelUI", [] { showInGuild<AuthorityPanelUI>([](auto& screen) { screen.refreashData(mate()); }); }},
        {"GuildApplyPanelUI",
         [] {
             inGuild([] {
                 receiveApplications();
                 showScreen("GuildApplyPanelUI");
             });
         },
         untilTheHintIsGone},
        {"GuildItemUI", [] { place<GuildItemUI>([](auto& row) { row.refreashData(aGuild()); }); }},
        {"GuildLogPanelUI", showInGuild<GuildLogPanelUI>},
        {"GuildMainPanelUI", showInGuild<GuildMainPanelUI>},
        {"GuildManageUI", showAs<GuildManageUI>},
        {"GuildManageUI.ending",
         [] {
             showInGuild<GuildManageUI>([](auto& screen) {
                 myGuild()->dismissType = 1;
                 myGuild()->dismissTime = uint64_t(hoursAgo(-20));
             });
         }},
        {"GuildMemberManagePanelUI", showInGuild<GuildMemberManagePanelUI>},
        {"GuildSendMailPanelUI", showInGuild<GuildSendMailPanelUI>},
        {"GuildSettingPanelUI", showAs<GuildSettingPanelUI>},
        {"JoinGuildPanelUI.create",
         [] {
             showFilled<JoinGuildPanelUI>(
                 [](auto& screen) { screen.runAction(call([&screen] { screen.switchCreatePanel(); })); });
         }},
        {"JoinGuildPanelUI.find", showFoundGuild},
        {"MemberDetailsPanelUI",
         [] { showInGuild<MemberDetailsPanelUI>([](auto& screen) { screen.refreashData(mate()); }); }},
        {"MemberItemUI",
         [] { inGuild([] { fillGuild(), place<MemberItemUI>([](auto& row) { row.refreashData(mate()); }); }); }},
        {"MemberManageItemUI",
         [] {
             inGuild([] {
                 fillGuild();
                 place<MemberManageItemUI>([](auto& row) { row.refreashData(mate(), MemberMngItemUIType::lastLogin); });
             });
         }},
        {"ModifyNoticePanelUI",
         [] {
             showInGuild<ModifyNoticePanelUI>(
                 [](auto& screen) { screen.setData({GuildNotice::guildNotice, myGuild()->notice}); });
         }},
        {"WorshipItemUI",
         [] {
             place<WorshipItemUI>(
                 [](auto& item) { item.setWorshipData(qd::AccountGuild::getGuildTemplate()->worshipList.at(1), 0); });
         }},
        {"WorshipPanelUI",
         [] { showInGuild<WorshipPanelUI>([](auto& screen) { screen.setMember(mate().accountId); }); }},
        {"WorshipRewardConfirmUI",
         [] { showFilled<WorshipRewardConfirmUI>([](auto& screen) { screen.setCount(10); }); }},
        {"WorshipRewardPanelUI", showAs<WorshipRewardPanelUI>},
    };
}
