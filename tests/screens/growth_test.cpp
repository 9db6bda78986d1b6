// What pages promise of growing: the figures of heroes, skills, chips and guns.
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Bag/PotionUses.h"
#include "Classes/UI/MainScene/Chip/EquipBagUI.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/GeneMainUI.h"
#include "Classes/UI/MainScene/Hero/SpellPanel.h"
#include "Classes/UI/MainScene/Partner/PartnerBookUI.h"
#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Result/LostUI.h"
#include "Classes/UI/MainScene/Result/StageLvlupUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/MainScene/Weapon/WeaponUI.h"
#include "Pages.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/StageEndMsg.h"
#include "account/chips/AccountChips.h"
#include "account/terms/levels.h"
#include "frame/Town.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"

using testing::IsEmpty;

namespace {

struct Growing : Pages {
    static qd::GameAvatar& hero() { return *account().getCurrentGameAvatar(); }
};

TEST_F(Growing, ASkillsNextLevelAddsWhatItsRowHasPromised) {
    auto* page = add<SpellPanel>();
    int raised = 0;
    for (const qd::Id fighter :
         {hero().getId(), account().findGamePartner(1)->getId(), account().findGamePartner(2)->getId()}) {
        page->setData(fighter);
        pass();
        for (SpellItem* row : nodesOf<SpellItem>(page)) {
            if (!isShown(row, "lbGain") || !isShown(row, "btnUp")) continue;
            SCOPED_TRACE(textOf(row, "lbName"));
            const double before = numberIn(textOf(row, "lbGift")), gain = numberIn(textOf(row, "lbGain"));
            EXPECT_GT(gain, 0);
            touch(row, "btnUp");
            EXPECT_NEAR(numberIn(textOf(row, "lbGift")), before + gain, 1.01);
            ++raised;
        }
    }
    EXPECT_GT(raised, 3);
}

TEST_F(Growing, AChipsRowTellsWhatItWouldChange) {
    constexpr int pierLens = 3004, lightLens = 3024;  // of the same place
    const auto chip = [](int kind) { return dynamic_cast<qd::GameEquip*>(account().findGameItem(kind).front().get()); };
    auto* row = add<EquipBagUI>();
    const auto attackWith = [&](int fitted, int offered) {
        account().chips().addGameEquip(0, chip(fitted));
        row->refreashData(chip(offered), 0);
        return textOf(row, "atk");
    };
    EXPECT_EQ(attackWith(pierLens, pierLens), "0%");
    EXPECT_EQ(attackWith(pierLens, lightLens)[0], '+');
    EXPECT_EQ(attackWith(lightLens, pierLens)[0], '-');
}

TEST_F(Growing, AGunsDamageASecondCountsTheTimeThatItLoads) {
    const qd::WeaponTemplate& gun = *qd::getTemplate<qd::WeaponTemplate>(4);
    qd::AttributeMap values = attributesAt(gun, 1, 1, 0);
    const auto damage = [&](float reloadTime) {
        values[uint16_t(attributeIdOf("reloadTime"))] = {reloadTime, 0};
        return damageASecond(gun, values, &hero());
    };
    const float shooting = values.at(uint16_t(attributeIdOf("ammunitionCap"))).first * float(gun.autoShootTime);
    EXPECT_GT(damage(0), 10);
    EXPECT_NEAR(damage(shooting), damage(0) / 2.0, 1);
}

TEST_F(Growing, ABetterGunIsAnnouncedUntilTheBestIsCarried) {
    server->getTown().act(account().getStringId(), [](server::Turn& turn) {
        for (const uint32_t kind : {2, 4, 5}) turn.me.addWeapon(kind);
    });
    logIn();
    auto guns = WeaponManager::getInstance()->getGeneralWeapon(WeaponManager::anyType);
    ASSERT_GE(guns.size(), 3u);
    std::ranges::sort(guns, {}, [](const auto* gun) { return WeaponSheet::of(*gun, &hero()).perSecond; });
    hero().setGeneralWeapon(guns.front()->getId());
    EXPECT_TRUE(hasBetterWeapon(hero()));
    hero().setGeneralWeapon(guns.back()->getId());
    EXPECT_FALSE(hasBetterWeapon(hero()));
}

TEST_F(Growing, AGunThatSomebodyCarriesStaysOnTheBench) {
    auto* bench = open<WeaponUI>([](WeaponUI& page) { page.refreshWeaponInfo(hero().getPrivateWeapon()->getId()); });
    const auto seen = textsIn(bench);
    raise(qd::ev::EngineRefreshWeapons, &hero());
    pass();
    EXPECT_EQ(textsIn(bench), seen);
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
}

struct HalfGrown : Growing {
    HalfGrown() { gifts = "server/quartermaster.json"; }
};

TEST_F(HalfGrown, ABenchTellsFromWhichLevelTheNextRankIsTheirs) {
    qd::GamePartner& partner = *account().findGamePartner(1);
    qd::GameWeapon& gun = *hero().getPrivateWeapon();
    const auto tellsLevel = [this](WeaponBench* bench) {
        bench->setOprationType(PartnerWeaponOperationType::rank);
        const bool isTold = std::ranges::any_of(
            textsIn(bench), [](const std::string& text) { return text.starts_with("The next rank needs"); });
        screens.hideAll();
        return isTold;
    };
    for (const bool isHeld : {false, true}) {
        const auto rankAt = [&](qd::FighterKind kind, int level) { return qd::weaponRankLimit(kind, level) - !isHeld; };
        partner.addWeapon(partner.getWeapon()->getTmplId(), 1, rankAt(qd::FighterKind::partner, partner.getLevel()), 1);
        gun.setRank(rankAt(qd::FighterKind::hero, hero().getLevel()));
        EXPECT_EQ(tellsLevel(open<PartnerWeaponUI>([&](auto& page) { page.showWeapon(partner.getId()); })), isHeld);
        EXPECT_EQ(tellsLevel(open<WeaponUI>([&](auto& page) { page.refreshWeaponInfo(gun.getId()); })), isHeld);
    }
}

TEST_F(HalfGrown, WhoOutgrowsAnotherTakesHisPlaceOnceTheBookIsOpenedAnew) {
    const auto openBook = [this] {
        return open<PartnerBookUI>([](auto& page) { page.setBookKind(ev::BookMode::avatars); });
    };
    const auto names = [](Node* book) {
        std::vector<std::string> all;
        for (Node* card : nodesOf<PartnerCardPanel>(book)) all.push_back(textOf(card, "lbName"));
        return all;
    };
    auto* book = openBook();
    const std::vector<std::string> before = names(book);
    for (const auto& avatar : account().getGameAvatarList()) avatar->setPower(100'000 - avatar->getPower());
    book->onGainFocus();
    EXPECT_EQ(names(book), before);
    screens.hideAll();
    book = openBook();
    EXPECT_NE(names(book), before);
    const qd::AvatarTemplate& next = *PartnerManager::getInstance()->getAvatarTmplList(0).back();
    account().addGameItem(qd::ItemTmp{.itemId = int(next.starItemId), .stack = 500, .gId = "GameItem-0-99"}, true);
    book->onGainFocus();
    EXPECT_EQ(names(book)[0], next.name) << "who can be summoned now comes first at once";
}

TEST_F(Growing, EachWonGunHasItsCard) {
    auto* card = open<WeaponCardUI>([](WeaponCardUI& page) {
        page.refreshCardInfo({{.type = qd::WeaponCardResult::WEAPON, .weaponTmplId = 2},
                              {.type = qd::WeaponCardResult::WEAPON, .weaponTmplId = 3}});
    });
    const std::string first = textOf(card, "txtName");
    touch(card, "panelShade");
    ASSERT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_NE(textOf(card, "txtName"), first);
    touch(card, "panelShade");
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
}

TEST_F(Growing, ATalismansPlaceWaitsForTheHerosLevel) {
    hero().getGameGene()->setRank(2);
    constexpr int needed = 6;  // by all its places
    auto* page = add<GeneMainUI>();
    const auto isReady = [&](int level) {
        hero().setLevel(level);
        page->setGameGene(hero().getId());
        return isShown(page->getGeneEquip(0), "imgState3");
    };
    EXPECT_FALSE(isReady(needed - 1));
    EXPECT_TRUE(isReady(needed));
}

TEST_F(Growing, ARiseByTwoLevelsShowsWhatBothHaveBrought) {
    const auto figuresAt = [](int level) {
        hero().setLevel(level);
        hero().calcEffectAttributes();
        std::vector<std::string> all;
        for (const char* name : {"str", "agi", "inte"})
            all.push_back(std::to_string(std::lround(hero().getNumber(name))));
        all.push_back(std::to_string(std::lround(hero().getMaxHp())));
        return all;
    };
    const auto before = figuresAt(20), after = figuresAt(22);
    auto* page = add<StageLvlupUI>();
    page->refreashData({.avatarLevel = 20});
    const auto column = [page](const std::string& name) {
        std::vector<std::string> all;
        for (const char* row : {"vigourLimit", "chipBag", "enegry", "enegryLimit"})
            all.push_back(textOf(page, row + ("/" + name)));
        return all;
    };
    EXPECT_EQ(column("curr"), before);
    EXPECT_EQ(column("next"), after);
}

TEST_F(Growing, AfterALossOnlyWhatCanBeDoneIsAdvised) {
    EXPECT_FALSE(LostUI::getFrustrationGuideList(99).empty());
    account().setGold(0);
    std::vector<qd::Id> owned;
    account().forEachGameItem([&](const qd::GameItem* item) { owned.push_back(item->getId()); });
    for (const qd::Id id : owned) account().removeFromWorld(id);
    EXPECT_THAT(LostUI::getFrustrationGuideList(99), IsEmpty());
}

TEST_F(Growing, AStepOfAGunTakesTheGoldThatTheBenchNames) {
    qd::GameWeapon& gun = *hero().getPrivateWeapon();
    const auto grades = [&gun] { return std::vector<int>{gun.getLevel(), gun.getRank(), gun.getStar()}; };
    for (const int work : {0, 1, 2}) {
        SCOPED_TRACE(work);
        auto* bench = open<WeaponUI>([&](WeaponUI& page) { page.refreshWeaponInfo(gun.getId()); });
        bench->setOprationType(PartnerWeaponOperationType(work + 1));
        const double price = numberIn(textOf(bench, "panelUserView/levelUpPanel/txtCurrencyNum"));
        const uint64_t gold = account().getGold();
        auto raised = grades();
        ++raised[work];
        touch(bench, "panelUserView/levelUpPanel/btnUp");
        EXPECT_EQ(grades(), raised);
        EXPECT_EQ(gold - account().getGold(), price);
        screens.hideAll();
        pass();
    }
}

TEST_F(Growing, AWatchLogThatWouldBeWastedAsksFirst) {
    const qd::Id log = account().findGameItem(5001).front()->getId();
    hero().setExp(hero().getUpgradeExp() - 1);
    EXPECT_TRUE(usePotion(log, hero().getId()));
    EXPECT_THAT(asked(), testing::HasSubstr("The rest would be lost"));
    screens.hideAll();
    hero().setExp(0);
    EXPECT_TRUE(usePotion(log, hero().getId()));
    EXPECT_EQ(asked(), "");
}

}  // namespace
