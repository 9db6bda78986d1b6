// The guild hall while others change the guild.
#include "guild/guild.h"

#include "Classes/UI/MainScene/Guild/GuildLogPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMainPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"
#include "Classes/UI/MainScene/Guild/MemberDetailsPanelUI.h"
#include "Classes/UI/MainScene/areas.h"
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

TEST_F(GuildHall, OpenPagesFollowWhatOthersDoWithinOnePoll) {
    change([this](server::Turn&, server::Guild& guild) {
        guild.members.at(account().getStringId()).role = server::Role::officer;
        guild.callTime = server::now();  // none of the townsfolk asks meanwhile
    });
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
