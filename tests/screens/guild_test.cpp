// The guild hall while others change the guild.
#include "guild/guild.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Guild/GuildLogPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMainPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildSettingPanelUI.h"
#include "Classes/UI/MainScene/Guild/MemberDetailsPanelUI.h"
#include "Classes/UI/MainScene/Item/register_items.h"
#include "Classes/UI/MainScene/Raid/GuildRewardItemsUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageInfoUI.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/MainScene/areas.h"
#include "Classes/Utils/UITools.h"
#include "Online.h"
#include "account/guild/AccountGuild.h"
#include "frame/Town.h"

namespace {

struct GuildHall : Online {
    static constexpr const char* notice = "100% <font>dry</font> socks, %s & 灯塔";
    std::string leader, third;

    void SetUp() override {
        Online::SetUp();
        registerGuildScreens();
        leader = server->getTown().addPlayer("<Corin> %s");
        third = server->getTown().addPlayer("Pearl");
        change([this](server::Turn& turn, server::Guild& guild) {
            server::join(turn.player(account().getStringId()), guild);
            server::join(turn.player(third), guild);
        });
    }

    // Something that the leader does, meanwhile.
    void change(Fn<server::Turn&, server::Guild&> act) {
        server->getTown().act(leader, [&](server::Turn& turn) {
            server::Guild* guild = server::guildOf(turn.me);
            if (!guild) {
                guild = &server::makeGuild(turn, "Tide Turners", 1);
                guild->notice = notice;
                server::join(turn.me, *guild, server::Role::leader);
            }
            act(turn, *guild);
        });
    }

    void becomeOfficer() {
        change([this](server::Turn&, server::Guild& guild) {
            guild.members.at(account().getStringId()).role = server::Role::officer;
            guild.callTime = server::now();  // none of the townsfolk asks meanwhile
        });
    }

    void expel(const std::string& accountId) {
        change([&](server::Turn& turn, server::Guild& guild) { server::leave(turn.player(accountId), guild); });
    }
};

TEST_F(GuildHall, APopUpAboutSomebodyWhoHasGoneClosesAndThoseWhoAreThrownOutLeaveTheHall) {
    auto* hall = open<GuildMainPanelUI>();
    EXPECT_THAT(textsIn(hall), testing::IsSupersetOf({"Tide Turners", "3/22", notice, "<Corin> %s", "Pearl"}));
    const auto* pearl = myGuild()->getGuildMember(qd::GameObject::getObjectId(third));
    openScreen<MemberDetailsPanelUI>([member = *pearl](MemberDetailsPanelUI& popup) {
        if (popup.refreashData(member)) popup.show();
    });
    pass();
    EXPECT_EQ(screens.getRuningNodesCount(), 2);
    expel(third);
    net().getMyGuildMembers(false);
    pass();
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_THAT(textsIn(hall), testing::Contains("2/22"));

    open<GuildLogPanelUI>();
    expel(account().getStringId());
    screens.hideOutermostLayer();
    pass();
    EXPECT_EQ(myGuild(), nullptr);
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, {5, 5});
    pass();
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
}

TEST_F(GuildHall, AnApplicantIsTurnedAwayOrTakenIn) {
    becomeOfficer();
    open<GuildMainPanelUI>();
    const std::string wren = server->getTown().addPlayer("Wren");
    for (const auto& [button, isTakenIn] : {std::pair("btnRefuse", false), {"btnAgree", true}}) {
        change([&](server::Turn& turn, server::Guild& guild) { server::apply(turn.player(wren), guild); });
        touch(KLUIHelper::seekNodeByName(open<GuildApplyPanelUI>(), "managePanel"), button);
        change([&](server::Turn&, server::Guild& guild) {
            EXPECT_EQ(guild.members.contains(wren), isTakenIn);
            EXPECT_TRUE(guild.applicants.empty());
        });
        screens.hideAll();
    }
}

TEST_F(GuildHall, ANewNoticeChangesNothingElse) {
    becomeOfficer();
    auto* editor = open<ModifyNoticePanelUI>([](auto& page) { page.setData({GuildNotice::guildNotice, notice}); });
    editor->getChild<TextField>("bg/slot/textField")->setString("Soup at eight");
    touch(editor, "bg/btnChange");
    change([](server::Turn&, server::Guild& guild) {
        EXPECT_EQ(guild.notice, "Soup at eight");
        EXPECT_EQ(guild.name, "Tide Turners");
        EXPECT_EQ(guild.applyType, server::officersDecide);
        EXPECT_EQ(guild.applyMinLevel, 1);
    });
}

TEST_F(GuildHall, WhoeverWantsAnotherPieceOfBootyIsAskedToGiveUpTheirPlace) {
    static constexpr uint32_t firstRaid = 1;
    registerItemScreens();
    registerRaidScreens();
    open<GuildMainPanelUI>();
    auto* booty = open<GuildRewardItemsUI>([](auto& page) { page.initWithChapter(firstRaid); });
    const auto askFor = [&](uint32_t item) {
        for (auto* row : nodesOf<GuildRewardUIItem>(booty))
            if (textOf(row, "txtName") == qd::getTemplate<qd::ItemTemplate>(item)->name) touch(row, "btnApply");
    };
    const std::vector<uint32_t> pieces = raid::chapter(firstRaid)->getRewardItemIds();
    const auto queuedFor = [] {
        const auto* place = myGuild()->getAppliedItem(account().getId());
        return place ? place->itemId : 0;
    };
    askFor(pieces.at(0));
    EXPECT_EQ(asked(), "");
    EXPECT_EQ(queuedFor(), pieces[0]);
    askFor(pieces.at(1));
    EXPECT_THAT(asked(), testing::HasSubstr("Give that place up?"));
    EXPECT_EQ(queuedFor(), pieces[0]);
    agree();
    EXPECT_EQ(queuedFor(), pieces[1]);
}

TEST_F(GuildHall, ARaidsBossIsFreeAgainWhenTheTimeOfWhoeverClaimedItIsUp) {
    static constexpr uint32_t firstRaid = 1;
    registerRaidScreens();
    open<GuildMainPanelUI>();
    qd::MsgGuildChapterInfo info{.stageIndex = 0, .status = 1, .chapterId = firstRaid};
    info.createTime = qd::serverSeconds();
    raid::chapter(firstRaid)->initWithData(info);
    qd::GameGuildStage& stage = *myGuild()->findStage(firstRaid, 0);
    stage.claim = {qd::serverSeconds() + 60, 5, "Misty Tern", 6, 36};
    auto* page = open<GuildStageInfoUI>([&](auto& boss) { boss.initWithGuildStage(stage); });
    const auto* fight = page->getChild<Button>("btnFight");
    EXPECT_FALSE(fight->isEnabled());
    later(61);
    pass();
    EXPECT_TRUE(fight->isEnabled());
}

TEST_F(GuildHall, SavingTheSettingsUndoesNothingThatAnotherOfficerHasJustChanged) {
    becomeOfficer();
    open<GuildMainPanelUI>();
    auto* settings = open<GuildSettingPanelUI>();
    touch(settings, "bg/btnLevelR");
    change([](server::Turn&, server::Guild& guild) { guild.name = "Night Tide", guild.badgeId = 2; });
    touch(settings, "bg/btnConfirm");
    EXPECT_TRUE(shown<GuildSettingPanelUI>().empty());
    change([](server::Turn&, server::Guild& guild) {
        EXPECT_EQ(guild.name, "Night Tide");
        EXPECT_EQ(guild.badgeId, 2);
        EXPECT_EQ(guild.applyMinLevel, 2);
        EXPECT_EQ(guild.notice, notice);
    });
}

TEST_F(GuildHall, AnOfficerRemovesOnlyMembersAndIsAskedFirst) {
    const std::string officer = server->getTown().addPlayer("Misty");
    becomeOfficer();
    change([&](server::Turn& turn, server::Guild& guild) {
        server::join(turn.player(officer), guild, server::Role::officer);
    });
    open<GuildMainPanelUI>();
    const auto remove = [this](const std::string& who) {
        const qd::GuildMember member = *myGuild()->getGuildMember(qd::GameObject::getObjectId(who));
        touch(open<AuthorityPanelUI>([&](auto& page) { page.refreashData(member); }), "bg/btnExpel");
    };
    const auto isIn = [this](const std::string& who) {
        bool found = false;
        change([&](server::Turn&, server::Guild& guild) { found = guild.members.contains(who); });
        return found;
    };
    remove(officer);
    EXPECT_EQ(asked(), "");
    EXPECT_TRUE(isIn(officer));
    remove(third);
    EXPECT_EQ(asked(), "Remove Pearl from the guild?");
    EXPECT_TRUE(isIn(third));
    agree();
    EXPECT_FALSE(isIn(third));
}

TEST_F(GuildHall, OpenPagesFollowWhatOthersDoWithinOnePoll) {
    becomeOfficer();
    const auto poll = [this] {
        raise(qd::ev::frequencyServerChatMsg);
        pass();
    };
    auto* hall = open<GuildMainPanelUI>();
    auto* applicants = open<GuildApplyPanelUI>();
    const auto* dot = hall->getChild("btnManager/remind");
    EXPECT_FALSE(dot->isVisible());

    const std::string wren = server->getTown().addPlayer("Wren");
    change([&](server::Turn& turn, server::Guild& guild) { server::apply(turn.player(wren), guild); });
    poll();
    EXPECT_TRUE(dot->isVisible());
    EXPECT_THAT(textsIn(applicants), testing::Contains("Wren"));
    change([&](server::Turn& turn, server::Guild& guild) { server::join(turn.player(wren), guild); });
    poll();
    EXPECT_FALSE(dot->isVisible());
    EXPECT_THAT(textsIn(applicants), testing::IsSupersetOf({"4/22", "Nobody waits at the door."}));
    EXPECT_THAT(textsIn(hall), testing::IsSupersetOf({"4/22", "Wren"}));
}

}  // namespace
