#include "Classes/UI/MainScene/Raid/GuildRewardItemsUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageChooseUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageDamageListUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageInfoUI.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"

namespace {

constexpr uint32_t firstRaid = 1, oldBarnacle = 421, captainsLog = 5003, badge = 1014;

// The sample guild in the middle of its first raid.
qd::GameGuild& raidingGuild() {
    qd::GameGuild& guild = *raid::guild();
    qd::GameGuildChapter& chapter = *guild.getChapterInfoByTmplId(firstRaid);
    qd::MsgGuildChapterInfo info{.stageIndex = 0, .status = 1, .count = 1, .chapterId = firstRaid};
    info.createTime = qd::serverSeconds() - 90'000;
    info.monsters[oldBarnacle].hp = static_cast<float>(chapter.getStages()[0].getTotalHp() * 0.375);
    chapter.initWithData(info);
    chapter.damageRanking.clear();
    uint16_t rank = 0;
    for (const qd::GuildMember& member : guild.getGuildMembers(qd::GameGuild::byActivity))
        chapter.damageRanking.push_back({.rank = ++rank,
                                         .level = member.level,
                                         .iconId = member.iconId,
                                         .totalHurt = 1'234'567.f / rank,
                                         .accountId = member.accountId,
                                         .name = member.name});
    qd::GuildRewardItems store;
    store[captainsLog] = {.itemId = captainsLog, .stack = 2, .applicants = {}};
    store[badge] = {.itemId = badge, .stack = 1, .applicants = {}};
    for (const qd::GuildMember& member : guild.getGuildMembers(qd::GameGuild::byActivity))
        store[badge].applicants.push_back(member.accountId);
    store[badge].applicants.push_back(account().getId());
    guild.setRewardItems(store);
    return guild;
}

template <class S, class... Argument>
void showForRaid(void (S::*setter)(Argument...), std::type_identity_t<std::decay_t<Argument>>... argument) {
    inSampleGuild([=] {
        raidingGuild();
        showFilled<S>([=](S& screen) { (screen.*setter)(argument...); });
    });
}

void showClaimedStage() {
    qd::GameGuildStage& stage = *raidingGuild().findStage(firstRaid, 0);
    stage.claim = {qd::serverSeconds() + 60, 5, "Misty Tern", 6, 36};
    showFilled<GuildStageInfoUI>([stage](GuildStageInfoUI& screen) { screen.initWithGuildStage(stage); });
}

void showResult() {
    qd::GameGuildStage& stage = *raidingGuild().findStage(firstRaid, 0);
    stage.saveLastPercent();
    for (auto& [id, monster] : stage.monsters) monster.hp /= 2;
    auto end = qd::MessageEndGuildStage::create(qd::MessageType::reply);
    end->chapterId = firstRaid;
    end->hurt = 18'450;
    end->money[7] = 380;
    end->rewardList = {{.itemId = captainsLog, .stack = 2}, {.itemId = 2011, .stack = 2}};
    auto* screen = newWidget<GuildStageEndUI>();
    screen->initWithBattleData(*end);
    screen->setAnchorPoint({0.5f, 0.5f});
    screen->setScale(1);
    placeAt(screen, 0, 0);
}

}  // namespace

Samples raidSamples() {
    return {
        {"GuildStageChooseUI",
         [] {
             inSampleGuild([] {
                 raidingGuild();
                 showScreen("GuildStageChooseUI");
             });
         }},
        {"GuildOpenChapterConfirmUI", [] { showForRaid(&GuildOpenChapterConfirmUI::setData, 2); }},
        {"GuildStageInfoUI", [] { inSampleGuild(showClaimedStage); }},
        {"GuildStageEndUI", [] { inSampleGuild(showResult); }},
        {"GuildStageDamageListUI", [] { showForRaid(&GuildStageDamageListUI::initWithChapter, firstRaid); }},
        {"GuildMemberListUI", [] { showForRaid(&GuildMemberListUI::setItem, captainsLog); }},
        {"GuildRewardItemsUI", [] { showForRaid(&GuildRewardItemsUI::initWithChapter, firstRaid); }},
        {"GuildRewardDistributeUI", [] { showForRaid(&GuildRewardDistributeUI::showStore); }},
        {"GuildRewardApplicantsUI",
         [] { showForRaid(&GuildRewardApplicantsUI::initWithItem, {.chapterId = firstRaid, .itemId = badge}); }},
    };
}
