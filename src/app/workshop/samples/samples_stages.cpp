/*
 * Shows the screens around a stage: the map, the notice before a battle, the choice of a team, the
 * result afterwards, and the cards for new partners and weapons. Most samples first change the
 * account, by unlocking stages, filling formation 1 or setting the hero's experience, and then
 * open a screen that is given ids or a message. Pages go through showPage(), which adds the
 * resource bar, while results hang on the node from bareHud(). wonStage() supplies the message
 * that the winning samples adjust. The changes to the account are not undone here.
 */
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/MainScene/Stage/StageChooseUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/StageEndMsg.h"
#include "account/chips/AccountChips.h"
#include "app/workshop/samples/samples.h"
#include "hud/FailuretipsUI.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"

namespace {

// As in the town, under the bar with money and energy.
template <class T>
void showPage(Fn<T&> fill, Fn<T&> then = [](T&) {}) {
    // The bar is in the scene and known to the manager before the page opens. The page is then
    // filled, shown and passed to the second callback, in that order, so work that needs a visible
    // page belongs in that callback. By default it does nothing.
    auto* bar = newWidget<ResourceBarUI>();
    bar->setScale(2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(bar);
    MainSceneUIManager::getInstance()->setResourceBar(bar);
    openScreen<T>([fill, then](T& page) {
        fill(page);
        page.show();
        then(page);
    });
}

void showMap(int stageId) {
    showPage<StageChooseUI>([stageId](StageChooseUI& map) { map.setChoice({stageId}); });
}

void showNotice(int stageId, bool elite = false) {
    // The chapter is read from the stage's template, so callers give only the stage, and its id
    // must exist among the templates.
    const int chapterId = qd::getTemplate<qd::StageTemplate>(stageId)->tmpChapterTmplId;
    showPage<StageMessageUI>([=](StageMessageUI& notice) { notice.setChapterAndStage(chapterId, stageId, elite); });
}

void showNewNotice() {
    // Unlocked but with no count of battles set, unlike the stages in showLaterChapter(), which
    // get a total of 1.
    account().unlockStage(203);
    showNotice(203);
}

void showLaterChapter() {
    // Stages 201 to 204 count as fought once, 203 gets two stars, and 205 is unlocked with no
    // battles set. The star can be set through a lookup because the loop has unlocked 203 by then.
    for (const int stageId : {201, 202, 203, 204}) account().unlockStage(stageId)->totalTimes = 1;
    account().getGameStageByTmplId(203)->star = 2;
    account().unlockStage(205);
    showMap(-1);
}

void showWonChapter() {
    // The bound is inclusive, so all eight stages from 301 to 308 are marked as fought once.
    for (int stageId = 301; stageId <= 308; ++stageId) account().unlockStage(stageId)->totalTimes = 1;
    showMap(301);
}

void showUsedUpNotice() {
    // The count is set to 0 on the stage itself, so the notice opens with no battles left for it.
    account().unlockStage(1108)->setCurCanBattleCount(0);
    showNotice(1108, true);
}

// Makes formation 1 hold exactly the partners with templates 1 to the given number. Clearing first
// keeps an earlier sample's team out, and 0 leaves the formation empty. The account must own these
// partners, since the lookup is used unchecked. What is stored is the id of the partner object,
// not the template number.
void fillTeam(int places) {
    qd::BattleFormation& team = account().getBattleFormation(1);
    team.partnerIds.clear();
    for (int tmplId = 1; tmplId <= places; ++tmplId)
        team.partnerIds.push_back(account().findGamePartner(tmplId)->getId());
    account().switchBattleFormation(1);
}

qd::BattleEntranceData storyStage(uint32_t recommendedPower) {
    return {.logicName = "OrdinaryBattleEntranceLogic", .stageId = 203, .recommendPower = recommendedPower};
}

void showTeam() {
    fillTeam(3);
    showPage<StageAvatarChooseUI>([](auto& team) { team.setBattleEntranceData(storyStage(744)); });
}

void showChipSets() {
    fillTeam(4);
    if (const auto chips = account().getChipSmeltList({}); !chips.empty())
        account().chips().addGameEquip(0, chips.front().get());  // without one there is nothing to choose
    // The recommended power of 99999 is far above the 744 that showTeam() uses. The second
    // callback runs after show() and presses the confirm button by itself.
    showPage<StageAvatarChooseUI>([](auto& team) { team.setBattleEntranceData(storyStage(99999)); },
                                  [](auto& team) {
                                      const Vec2 button = team.getConfirmButton()->toWorldFromAnchor({0, 0});
                                      // Half a second later a touch begins and ends at the same
                                      // point, which makes a tap. The point is copied into the
                                      // action, so it is not updated if the button moves in the
                                      // meantime.
                                      team.runAction(sequence(delay(0.5f), call([button] {
                                                                  Input::get().touch(TouchType::began, button);
                                                                  Input::get().touch(TouchType::ended, button);
                                                              })));
                                  });
}

void showHeads() {
    // Three heads side by side, at x -120, 0 and 120, with 1, 4 and 7 stars. The first is a
    // selected partner without health, the others show the current hero at 6000 and at 0 of 10000.
    for (int i = 0; i < 3; ++i) {
        auto* head = newWidget<HeadButton>();
        i == 0 ? head->setDataWithPartner(account().findGamePartner(1))
               : head->setDataWithAvatar(account().getCurrentGameAvatar());
        head->setStarVisible(true);
        head->setStar(1 + 3 * i);
        head->setSelected(i == 0);
        if (i > 0) head->setHp(i == 1 ? 6000 : 0, 10000);
        placeAt(head, 120 * (i - 1), 0);
    }
}

// Stands in for the HUD of a battle on Old Barnacle's stage.
Node& bareHud() {
    // Stage 108 is also the stage in the reward of wonStage(), so keep the two the same.
    qd::GameWorld::getInstance()->setBattleEntranceData({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 108});
    Node* hud = make<Node>();
    hud->setScale(2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(hud);
    return *hud;
}

// Sets up the team and the hero and returns a two-star win. The experience is put at two thirds of
// what the next level takes, for example 200 of 300. The hero's level is noted here, before a
// caller can raise it. Item 5001 stands both among the plain items and among the random ones.
qd::StageEndMsg wonStage(int partners) {
    fillTeam(partners);
    qd::GameAvatar* hero = account().getCurrentGameAvatar();
    hero->setExp(hero->getUpgradeExp() * 2 / 3);
    qd::StageEndMsg end{.won = true, .avatarLevel = hero->getLevel()};
    end.reward = {.stageId = 108, .exp = 120, .accountExp = 12, .star = 2, .finances = {{1, 448}}};
    end.reward.items = {{1011, 2}, {2001, 12}, {3011, 1}, {5001, 1}};
    end.reward.randomItems = {{5001, 1}};
    return end;
}

void showLoneWin() {
    qd::StageEndMsg end = wonStage(0);
    end.reward.star = 3;
    // These come on top of the four items from wonStage(), which makes eight. Item 2004 gets a
    // count of 0, the others 3.
    for (const int itemId : {2002, 2003, 2004, 2007}) end.reward.items.push_back({itemId, itemId == 2004 ? 0 : 3});
    showStageResult(bareHud(), end);
}

// Nobody can learn more for now, and the salvage holds a gun.
void showFullWin() {
    qd::StageEndMsg end = wonStage(4);
    qd::GameAvatar* hero = account().getCurrentGameAvatar();
    // Replaces the two thirds set by wonStage() with the full amount for the next level.
    hero->setExp(hero->getUpgradeExp());
    // The four places match the team of four that wonStage(4) has just chosen, so each lookup
    // finds a partner.
    for (int place = 1; place <= 4; ++place) {
        qd::GamePartner* partner = account().getSelectedPartner(place);
        partner->addExp(1'000'000);
    }
    end.reward.items = {{2107, 5}};
    auto* world = qd::GameWorld::getInstance();
    // The reward's items were replaced, not extended, and the same five of 2107 are put into the
    // account as a real item, so the message and the account agree.
    account().addGameItem(world->createGameItem(world->newId(qd::ObjectKind::Item), &account(), 2107, 5, true));
    showStageResult(bareHud(), end);
}

void showHeroLevel() {
    qd::StageEndMsg end = wonStage(2);
    qd::GameAvatar* hero = account().getCurrentGameAvatar();
    // The level goes up only after wonStage() has noted it, so the message keeps the old level
    // while the hero already has the new one.
    hero->setLevel(hero->getLevel() + 1);
    end.avatarLevelUp = true;
    showStageResult(bareHud(), end);
}

// The id may belong to a partner or to a hero. The samples pass both, with 10 fragments for the
// partner and 0 for the hero.
void showNewFighter(qd::Id id, int fragments) {
    openScreen<NewPartnerUI>([=](NewPartnerUI& card) {
        card.setData(id, fragments);
        card.show();
    });
}

void showWeaponCard(qd::WeaponCardResult result) {
    openScreen<WeaponCardUI>([result](WeaponCardUI& card) {
        card.refreshCardInfo({result});
        card.show();
    });
}

}  // namespace

// In the plain win, bareHud() and wonStage() are arguments of one call, and C++ leaves open which
// runs first. Neither may therefore come to rely on the other.
Samples stageSamples() {
    return {
        {"FailuretipsUI", [] { place<FailuretipsUI>([](auto& tips) { tips.setFailStr({}); }); }, 3},
        {"HeadButton", showHeads},
        {"LostUI", [] { showLoss(bareHud()); }},
        {"NewPartnerUI", [] { showNewFighter(account().findGamePartner(2)->getId(), 10); }},
        {"NewPartnerUI.hero", [] { showNewFighter(account().findGameAvatar(2)->getId(), 0); }},
        {"StageAvatarChooseUI", showTeam},
        {"StageAvatarChooseUI.chips", showChipSets},
        {"StageChooseUI", [] { showMap(106); }},
        {"StageChooseUI.elite", [] { showMap(1103); }},
        {"StageChooseUI.later", showLaterChapter},
        {"StageChooseUI.won", showWonChapter},
        {"StageLvlupUI", showHeroLevel},
        {"StageMessageUI", [] { showNotice(108); }},
        {"StageMessageUI.first", showNewNotice},
        {"StageMessageUI.patrol", [] { showNotice(103); }},
        {"StageMessageUI.usedUp", showUsedUpNotice},
        {"WeaponCardUI", [] { showWeaponCard({.type = qd::WeaponCardResult::WEAPON, .weaponTmplId = 2}); }},
        {"WeaponCardUI.pieces",
         [] { showWeaponCard({.type = qd::WeaponCardResult::PIECES, .weaponTmplId = 3, .pieces = {{.stack = 5}}}); }},
        {"WinUI", [] { showStageResult(bareHud(), wonStage(4)); }},
        {"WinUI.alone", showLoneWin, 4},
        {"WinUI.full", showFullWin, 4},
    };
}
