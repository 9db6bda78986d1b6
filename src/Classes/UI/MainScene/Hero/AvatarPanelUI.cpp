#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/AvatarDetailUI.h"
#include "Classes/UI/MainScene/Hero/GeneMainUI.h"
#include "Classes/UI/MainScene/Hero/SpellPanel.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Partner/PartnerStarUpUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponItemUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "account/names.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int starsOnTheRing = 7;
constexpr float partnerPortraitScale = 0.6f;

Node* starOnRing(Node* ring, int number) { return ring->getChild(format("starbg%d/star%d", {number, number})); }

int checkStar(const TeamMember& member) {
    return member.visit([](auto& fighter) { return fighter.canUpStar(); });
}

int piecesForStar(const TeamMember& member) {
    return member.visit([](auto& fighter) { return fighter.getUPStarItem(); });
}

bool hasWorkOnWeapons(const TeamMember& member) {
    const auto can = [](const auto* weapon) { return weapon && weapon->canOperation(); };
    if (member.partner) return can(member.partner->getWeapon());
    return can(member.avatar->getPrivateWeapon()) || can(member.avatar->getGeneralWeapon()) ||
           hasBetterWeapon(*member.avatar);
}

template <class Page>
Page* addPageTo(Node* holder) {
    Page* page = newWidget<Page>();
    holder->addChild(page);
    return page;
}

}  // namespace

// --- Building ---

void AvatarPanelUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    hangFromTop(beam);
    deferredActions = make<EachFrameAnAction>();
    addChild(deferredActions);
    powerLabel = addNumber(powerNode, digits::resourceBarChars, {0, 0});
    levelLabel = addNumber(levelNode, digits::resourceBarChars, {0, 0});
    expLabel = addNumber(expNode, digits::resourceBarChars);
    pieceLabel = addNumber(pieceCountNode, digits::avatarPanelProgressFont);

    fullHintY = fullHint->getY();

    tap(expButton, [this] { onTouchBtnExpAdd(); });
    tap(pieceButton, [this] { onTouchBtnExpAdd2(); });
    tap(starButton, [this] { onTouchBtnUpgradeStar(); });
    tap(detailsButton, [this] { openDetails(); });
    tapStepwise(previousButton, [this] { step(-1); });
    tapStepwise(nextButton, [this] { step(1); });
    auraIcon->setTouchListener([this](Widget* icon, TouchType type) {
        tellUntilNextPress(*icon, type, [this](bool on) { auraTips->setVisible(on); });
    });
    wireTabs();
    listen();
}

void AvatarPanelUI::wireTabs() {
    tabs.tapped = [this](int page) { turnTo(Page(page)); };
    on(ev::OnBtnInfoClick, [this] { turnTo(infoPage); });
    on(ev::OnBtnSpellClick, [this] { turnTo(spellPage); });
    on(ev::OnBtnGeneClick, [this] { turnTo(genePage); });
    on(ev::OnBtnWeaponClick, [this] { turnTo(weaponPage); });
}

void AvatarPanelUI::listen() {
    namespace heard = qd::ev;
    refreshOn(heard::ExpAdd, heard::onClothesUnlock, heard::avatarChange, heard::onClothesUpgrade, heard::PartnerAddExp,
              heard::PartnerUpgradeLevel, heard::PartnerEquipChange, heard::PartnerWeaponChange,
              heard::onPartnerEquipUnlock, heard::GeneChange, qd::Ev<qd::None>{"equipChange"},
              heard::EngineRefreshWeapons);
    // A reply books the power last, after it has announced what grew.
    on(heard::PowerChange, [this](qd::GeneralGameObject& fighter) {
        if (fighter.getId() != shownId) return;
        refreashData();
        pulse(powerNode);
    });
    on(heard::SpellUpLevel, [this] { refreashNotice(); });
    on(heard::GameAvatarUpgradeLevel, [this] {
        refreashData();
        pulse(levelNode);
        OptionManager::playSound("LEVEL_UPGRADE");
    });
    on(heard::equipUpRank, [] { OptionManager::playSound("RANK_UPGRADE"); });
    on(heard::AvatarUpStar, [this](qd::GameAvatar& hero) { celebrateStar(hero.getId()); });
    on(heard::PartnerUpgradeStar, [this](qd::IdInt& partner) { celebrateStar(partner.id); });
    on(ev::RequestUpgradeStar, [this] { requestStar(); });
    on(ev::AvatarPanelChangeAvatar,
       [this](uint64_t& id) { uiManager->doWithShowLoadUI(whileAlive([this, id] { setGameObject(id); })); });
}

void AvatarPanelUI::onEnter() {
    listCompanions();
    showPage(infoPage);
    KLWidget::onEnter();
}

void AvatarPanelUI::onGainFocus() {
    KLWidget::onGainFocus();
    takeOwnWeapon();
    refreashData();
}

// --- Who is shown, and on which page ---

void AvatarPanelUI::setGameObject(uint64_t id) {
    if (id == shownId || !TeamMember::of(id)) return;
    shownId = id;
    takeOwnWeapon();
    refreashData();
}

// A fight or the details may have left the second one in hand, and what skills do depends on it.
void AvatarPanelUI::takeOwnWeapon() {
    qd::GameAvatar* hero = account().getGameAvatar(shownId);
    qd::GameWeapon* own = hero ? hero->getPrivateWeapon() : nullptr;
    if (own && hero->getCurrentWeapon() != own) hero->setCurrentWeapon(own, false, false);
}

void AvatarPanelUI::listCompanions() {
    const auto member = TeamMember::of(shownId);
    companions.clear();
    if (member && member->avatar) {
        for (const auto* hero : PartnerManager::getInstance()->getAvatarInstList(0))
            companions.push_back(hero->getId());
    } else if (member) {
        std::vector<qd::GamePartner*> partners;
        PartnerManager::getInstance()->getInstList(partners, 0);
        for (const auto* partner : partners) companions.push_back(partner->getId());
    }
    listIndex = int(std::ranges::find(companions, shownId) - companions.begin());
}

void AvatarPanelUI::step(int by) {
    if (listIndex + by < 0 || listIndex + by >= std::ssize(companions)) return;
    listIndex += by;
    raise(ev::AvatarPanelChangeAvatar, uint64_t{companions[listIndex]});
}

void AvatarPanelUI::showPage(Page page) {
    tabs.open(page);
    for (int number = 0; Node * each : pages) each->setVisible(number++ == page);
}

void AvatarPanelUI::turnTo(Page page) {
    if (page == tabs.getOpen()) return;
    showPage(page);
    if (page == spellPage) refreashSpell();
    if (page == genePage) refreashGene();
    if (page == weaponPage) refreashWeapon();
    refreashNotice();
}

// --- Drawing ---

void AvatarPanelUI::refreashData() {
    const auto member = TeamMember::of(shownId);
    if (!member) return;
    previousButton->setVisible(listIndex != 0);
    nextButton->setVisible(std::ssize(companions) > listIndex + 1);
    showHeader(*member);
    showGrowth(*member);
    showAura(*member);
    refreashAvtarSpine(*member);
    refreashEquip(*member);
    refreashNotice();
    refreashGene();
    refreashSpell();
    refreashWeapon();
}

void AvatarPanelUI::showHeader(const TeamMember& member) {
    const qd::PartnerQualityTemplate& quality = qualityRow(member.quality);
    title->setString(getUIString(member.avatar ? "UI_HEROES" : "UI_PARTNERS"));
    showInQuality(nameText, member.name, quality);
    showInQuality(qualityText, quality.nameSuffix, quality);
    placeBehind(qualityText, nameText, 0);
    attackTypeText->setString(member.attackType);
    showPicture(mainAttributeIcon, attributeRow(member.mainAttribute).icon);
    descriptionText->setString(member.description);
    for (int number = 1; number <= starsOnTheRing; ++number) {
        if (Node* star = starOnRing(starRing, number)) star->setVisible(number <= member.star);
    }
}

void AvatarPanelUI::showGrowth(const TeamMember& member) {
    const uint64_t nextLevelAt = member.avatar ? member.avatar->getUpgradeExp() : member.partner->getUpExp();
    member.visit([&](auto& fighter) {
        expLabel->setString(nextLevelAt ? std::to_string(fighter.getExp()) + "/" + std::to_string(nextLevelAt) : "");
        expButton->setVisible(nextLevelAt);
        levelLabel->setString(format("%u/%u", {member.level, fighter.getLevelLimit()}));
        powerLabel->setString(std::to_string(fighter.getPower()));
        const bool hasAllStars = member.star >= fighter.getMaxStar();
        for (Node* part :
             std::initializer_list<Node*>{starButton, piecesCaption, pieceBox, pieceCountNode, pieceButton})
            part->setVisible(!hasAllStars);
        allStarsText->setVisible(hasAllStars);
        showReady(starButton, fighter.canUpStar() == qd::UPGRADE_POSSIBLE);
        fullHint->setVisible(fighter.getExp() >= nextLevelAt);
        fullHint->setString(noteOnFullExperience(int(member.level), int(fighter.getLevelLimit())));
        fullHint->setY(nextLevelAt ? fullHintY : expNode->getY());  // at the highest level it is all there is to say
    });
    FunctionOpenPanelUI::coverWhileClosed(
        starButton, member.avatar ? qd::FunctionName::avatarUpStar : qd::FunctionName::partnerUpStar);
    const int owned = account().getItemStack(member.starItemId);
    const int needed = piecesForStar(member);
    pieceLabel->setString(format("%d/%d", {owned, needed}));
    pieceBar->setPercent(percentOf(owned, needed));
    if (const auto* piece = qd::getTemplate<qd::ItemTemplate>(member.starItemId)) showPicture(pieceIcon, piece->icon);
}

void AvatarPanelUI::showAura(const TeamMember& member) {
    qd::GameSpell* aura =
        member.partner ? member.partner->findGameSpell(member.partner->getTemplate()->auraSpellId) : nullptr;
    auraBox->setVisible(aura);
    if (!aura) return;
    showPicture(auraIcon, aura->getTemplate()->icon);
    if (!auraTips) {
        auraTips = addPageTo<SpellDesc>(auraIcon);
        auraTips->setName("tips");
        auraTips->setPosition(-319, -92.5f);
        auraTips->setVisible(false);
    }
    auraTips->setData(aura);
}

void AvatarPanelUI::refreashAvtarSpine(const TeamMember& member) {
    const int skeletonId =
        member.avatar ? member.avatar->getAppearanceId() : member.partner->getTemplate()->animationResourceId;
    if (skeletonId == 0 || std::exchange(lastSkeletonId, skeletonId) == skeletonId) return;
    const float scale = member.avatar ? member.avatar->getTemplate()->scaleEquip : partnerPortraitScale;
    if (Node* figure = showSkeleton(portrait, skeletonId, "idle")) {
        figure->setTag(member.tmplId);
        figure->setScale(-scale, scale);
    }
}

void AvatarPanelUI::refreashEquip(const TeamMember& member) {
    for (int position = 1; WeaponPositionUI * slot : equipPositions) {
        if (member.showWorn(*slot, position)) {
            slot->setClickEvent([place = EquipSlot{shownId, position}](Widget*) {
                raise(ev::ShowEquipDetailPropPanel, EquipSlot{place});
            });
        }
        ++position;
    }
}

void AvatarPanelUI::refreashNotice() {
    const auto member = TeamMember::of(shownId);
    if (!member) return;
    const auto mark = [this](Page page, bool canGrow) {
        tabs.show(page, "noticeIcon", canGrow && page != tabs.getOpen());
    };
    const bool canGainStar = checkStar(*member) == qd::UPGRADE_POSSIBLE;
    starDot->setVisible(canGainStar);
    member->visit([&](auto& fighter) {
        mark(infoPage, canGainStar || fighter.isClotseCanOperation());
        mark(spellPage, fighter.isSpellCanOperation());
        mark(genePage, fighter.isGeneCanOperation());
    });
    mark(weaponPage, hasWorkOnWeapons(*member));
}

void AvatarPanelUI::refreashSpell() {
    if (spellPanel) return spellPanel->setData(shownId);
    deferredActions->addAnAction([this] {
        if (spellPanel) return;
        spellPanel = addPageTo<SpellPanel>(pages[spellPage]);
        refreashSpell();
    });
}

void AvatarPanelUI::refreashGene() {
    if (geneMainUI) return geneMainUI->setGameGene(shownId);
    deferredActions->addAnAction([this] {
        if (geneMainUI) return;
        geneMainUI = addPageTo<GeneMainUI>(pages[genePage]);
        refreashGene();
    });
}

void AvatarPanelUI::refreashWeapon() {
    const auto member = TeamMember::of(shownId);
    if (!member) return;
    if (member->avatar) {
        if (!privateWeaponItem) privateWeaponItem = addPageTo<WeaponItemUI>(ownWeaponPlace);
        if (!generalWeaponItem) generalWeaponItem = addPageTo<WeaponItemUI>(secondWeaponPlace);
        privateWeaponItem->setGameWeapon(member->avatar->getPrivateWeapon(), shownId);
        generalWeaponItem->setGameWeapon(member->avatar->getGeneralWeapon(), shownId);
    } else if (privateWeaponItem) {
        privateWeaponItem->setPartnerWeapon(shownId);
    } else {
        deferredActions->addAnAction([this] {
            if (privateWeaponItem) return;
            privateWeaponItem = addPageTo<WeaponItemUI>(partnerWeaponPlace);
            refreashWeapon();
        });
    }
}

// --- Buttons ---

void AvatarPanelUI::onTouchBtnExpAdd() { raise(MsgName::showItemUsePanel, uint64_t{shownId}); }

void AvatarPanelUI::onTouchBtnExpAdd2() {
    if (const auto member = TeamMember::of(shownId)) showItemDetails(member->starItemId, piecesForStar(*member));
}

void AvatarPanelUI::openDetails() {
    openScreen<AvatarDetailUI>([id = shownId](AvatarDetailUI& details) {
        details.setGameObject(id);
        details.show();
    });
}

void AvatarPanelUI::onTouchBtnUpgradeStar() {
    const auto member = TeamMember::of(shownId);
    if (!member || !starButton->isVisible()) return;
    const uint64_t gold = member->visit([](auto& fighter) { return fighter.getUpStarCostGold(); });
    switch (checkStar(*member)) {
        case qd::UPGRADE_POSSIBLE:
            return askAboutStar(gold);
        case qd::UPGRADE_GOLD_SHORT:
            return offerGoldFor(int64_t(gold));
        case qd::UPGRADE_ITEMS_SHORT: {
            const auto* piece = qd::getTemplate<qd::ItemTemplate>(member->starItemId);
            return SystemMessageUI::showText(
                format(getUIString("STR_UPSTAR_ITEM_NOTENOUGH"), {piece ? piece->name : std::string()}));
        }
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(member->avatar ? qd::FunctionName::avatarUpStar
                                                                           : qd::FunctionName::partnerUpStar);
    }
}

void AvatarPanelUI::askAboutStar(uint64_t gold) {
    PromptUI::showWithCallback(format(getUIString("COST_TIPS"), {getUIString("UP_STAR"), std::to_string(gold)}),
                               getUIString("OK"), getUIString("CANCEL"), [] { raise(ev::RequestUpgradeStar); }, {});
}

void AvatarPanelUI::requestStar() {
    if (const auto member = TeamMember::of(shownId)) {
        member->avatar ? net().upAvatarStar(shownId) : net().upPartnerStar(shownId);
    }
}

void AvatarPanelUI::celebrateStar(uint64_t id) {
    const auto member = TeamMember::of(id);
    if (!member || id != shownId) return;
    refreashData();
    if (Node* star = starOnRing(starRing, member->star)) pulse(star);
    openScreen<PartnerStarUpUI>([id](PartnerStarUpUI& result) {
        result.setGameObject(id);
        result.show();
    });
}

// --- The tutorial ---

WeaponPositionUI* AvatarPanelUI::getWeaponPositionUIByIndex(int index) const {
    if (index < 0 || index >= std::ssize(equipPositions)) return nullptr;
    return equipPositions[index];
}

Button* AvatarPanelUI::getEquipWeaponButton() const {
    return generalWeaponItem ? generalWeaponItem->getEquipWeapon() : nullptr;
}

void AvatarPanelUI::guideWeaponTabClick(GuideEvent* lesson) {
    turnTo(weaponPage);
    lesson->onComplete();
}

void AvatarPanelUI::guideGeneTabClick(GuideEvent* lesson) {
    turnTo(genePage);
    lesson->onComplete();
}

void AvatarPanelUI::guideSkillTabClick(GuideEvent* lesson) {
    turnTo(spellPage);
    lesson->onComplete();
}

void AvatarPanelUI::guideWeaponPositionUI(WeaponPositionUI* slot, GuideEvent* lesson) {
    raise(ev::ShowEquipDetailPropPanel, EquipSlot{shownId, slot->getEquipPosition()});
    lesson->onComplete();
}

void AvatarPanelUI::guideEquipWeaponClick(GuideEvent* lesson) {
    if (generalWeaponItem) generalWeaponItem->guideEquipWeapon(lesson);
}

void AvatarPanelUI::guideExpButtonClick(GuideEvent* lesson) {
    onTouchBtnExpAdd();
    lesson->onComplete();
}

void AvatarPanelUI::guideUpstarButtonClick(GuideEvent* lesson) {
    onTouchBtnUpgradeStar();
    lesson->onComplete();
}
