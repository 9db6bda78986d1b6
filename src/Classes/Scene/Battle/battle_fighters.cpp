// The views of the player's side: the avatar and the partners.
#include <algorithm>
#include <cmath>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Enemy/LootBag.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Object/Spell/Dummy.h"
#include "Classes/Object/View/ShineThrough.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "base/seek.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "rules/modes/battle_course.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int avatarShadow = 110011;
constexpr int partnerShadow = 110016;
constexpr const char* partnersComing = "createPartnerUpdate";
constexpr int switchingSlots = 4;
constexpr int touchHurtInterval = 100;  // ms
constexpr qd::GamePosition placeOnNewMap{1000, 0, 900};

void addHero(Node& layer, Avatar& hero) {
    constexpr int inFrontOfFighters = 400;
    layer.addChild(&hero);
    layer.addChild(make<ShineThrough>(hero), inFrontOfFighters);
}

SkeletonNode* standingShadow(int skeletonId) {
    SkeletonNode* shadow = createSkeleton(skeletonId);
    if (shadow) shadow->setAnimation(0, "stand", true);
    return shadow;
}

}  // namespace

FieldViews::FieldViews(BattleField& battle) : battle(battle) {}
FieldViews::~FieldViews() = default;

AnimationObject* FieldViews::getAnimationObjectById(qd::Id id) {
    if (id == battle.start.avatarId) return avatar;
    if (Enemy* enemy = getEnemy(id)) return enemy;
    Partner* partner = getPartner(id);
    return partner ? partner : getTmpPartner(id);
}

qd::FighterView* FieldViews::view(qd::Id id) {
    AnimationObject* found = getAnimationObjectById(id);
    return found ? found->asFighterView() : nullptr;
}

// --- The avatar ---

void FieldViews::createAvatar() {
    showAvatar(qd::avatarEntryX);
    if (SkeletonNode* shadow = avatar ? standingShadow(avatarShadow) : nullptr) avatar->setShadow(shadow);
}

void FieldViews::createRacing() { showAvatar(0); }

void FieldViews::showAvatar(float x) {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!fighter) return;
    avatar = Avatar::create(battle.start.avatarId, fighter->getAppearanceId(), "json/role/avatarAnimations.json");
    if (!avatar) return;
    qd::placeAvatar(*fighter, *battle.getGameInstance(), x);
    avatar->setGamePosition(fighter->getGamePosition());
    addHero(*battle.landscape().logicLayer(), *avatar);
    battle.landscape().applySceneShader(avatar);
    const qd::GameWeapon* gun = fighter->getCurrentWeapon();
    if (gun && !gun->isTemporary() && gun != fighter->getPrivateWeapon()) avatar->switchGun();
}

void FieldViews::updateAvatarSkill() {
    const qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!fighter) return;
    const int spellsToLearn = std::ssize(fighter->getTemplate()->spells);
    for (const int index : {1, 2}) {
        battle.getUILayer()->getSkillButton(2 + index)->setSpell(fighter->getGameSpellByIndex(index),
                                                                 index <= spellsToLearn);
    }
}

void FieldViews::volley(qd::GameWeapon& weapon, bool begin) {
    if (avatar) avatar->volley(weapon, begin);
}

void FieldViews::useTempWeapon(qd::GameTemporaryWeapon& weapon) {
    if (avatar) avatar->useTempWeapon(weapon);
}

void FieldViews::onRangeHealAvatar(const qd::GamePosition& centre, float radius, float amount) {
    if (!avatar || !avatar->isActive()) return;
    const qd::GamePosition at = avatar->getGamePosition3D();
    if (std::hypot(at.x - centre.x, at.z - centre.z) <= radius) avatar->heal(amount);
}

// Touching an enemy costs nothing; a stage that asks for it keeps the avatar at its full speed.
void FieldViews::checkTouchHurt() {
    if (!battle.getStageinfo().touchHurt || !avatar->isActive()) return;
    const int64_t now = qd::GetBattleTime();
    if (now - lastTouchHurt <= touchHurtInterval) return;
    lastTouchHurt = now;
    avatar->setSpeedRatio(1);
}

// --- Its way in ---

void FieldViews::initEnteringVelocity(qd::Point2D destination) {
    if (avatar) avatar->setTargetPosition(destination);
    enteringVelocity = {1, 0};
}

void FieldViews::startEntering() {
    if (qd::GameAvatar* fighter = battle.getGameAvatar())
        fighter->setVelocity({enteringVelocity.x, enteringVelocity.y});
}

bool FieldViews::hasEntered() const {
    return (avatar->getGamePosition3D().x - avatar->getTargetPosition().x) * enteringVelocity.x > 0;
}

void FieldViews::stopEntering() {
    avatar->clearTargetPosition();
    avatar->setVelocity({});
    for (const auto& partner : partnersInBattle()) partner->setVelocity({});
}

// --- Partners ---

// One slot a frame.
void FieldViews::createPartner(float afterSeconds) {
    battle.sceneNode()->unschedule(partnersComing);
    if (afterSeconds < 0) return;
    const auto nextSlot = [this, slot = std::make_shared<int>(0)](float) { createPartnerUpdate((*slot)++); };
    battle.sceneNode()->schedule(partnersComing, nextSlot,
                                 {.calls = static_cast<int>(partners.size()), .first = afterSeconds});
}

void FieldViews::createPartnerUpdate(int slot) {
    if (const qd::GamePartner* partner = account().getPartnerWithLocation(slot))
        createSinglePartner(partner->getId(), slot);
    if (slot + 1 == std::ssize(partners)) battle.getUILayer()->setCurrentPartnerGroup(partnerGroup, false);
}

Partner* FieldViews::createSinglePartner(qd::Id id, int slot) {
    if (slot < 0 || slot >= std::ssize(partners)) return nullptr;
    if (partners[slot]) partners[slot]->removeFromParent();
    return partners[slot] = createSinglePartner(id, nullptr);
}

Partner* FieldViews::createSinglePartner(qd::Id id, const qd::GamePosition* place) {
    qd::GameAvatar* leader = battle.getGameAvatar();
    Partner* view = leader ? Partner::create(id) : nullptr;
    if (!view) {
        logError("create partner fail!");
        return nullptr;
    }
    if (SkeletonNode* shadow = standingShadow(partnerShadow)) view->setShadow(shadow);
    const qd::GamePosition at = place ? *place : qd::partnerEntry(*leader);
    view->setGamePosition(at);
    battle.landscape().logicLayer()->addChild(view, -static_cast<int>(at.z));
    Landscape::zoomNode(view, battle.landscape().getScaleInScene(at.z, 0.1f));
    battle.landscape().applySceneShader(view);

    qd::GamePartner& partner = *view->getGamePartner();
    partner.setVelocity({enteringVelocity.x, enteringVelocity.y});
    qd::readyPartner(partner, *leader);
    view->setVisible(partner.getPartnerBattleState() == qd::PARTNER_BATTLESTATE_ATTACK);
    if (battle.standstill().getPauseLevel() >= Standstill::friendsPaused) view->pauseAll();
    return view;
}

void FieldViews::temporaryPartner(qd::Id id, bool add) {
    removeTmpPartner(id);
    const auto partner = add ? qd::findObject<qd::GamePartner>(id) : nullptr;
    if (!partner) return;
    const qd::GamePosition place = partner->getGamePosition();
    if (Partner* view = createSinglePartner(id, &place)) temporaryPartners[id] = view;
}

Partner* FieldViews::getPartner(qd::Id id) {
    for (const auto& view : partners)
        if (view && view->getPartnerId() == id) return view;
    return nullptr;
}

Partner* FieldViews::getPartnerWithPosForUI(int slot) {
    return slot >= 0 && slot < std::ssize(partners) ? partners[slot].get() : nullptr;
}

Partner* FieldViews::getTmpPartner(qd::Id id) { return base::seek(temporaryPartners, id); }

void FieldViews::removeTmpPartner(qd::Id id) {
    if (const auto gone = temporaryPartners.extract(id)) gone.mapped()->removeFromParent();
}

void FieldViews::clearAllTmpPartner() {
    for (const auto& [id, view] : std::exchange(temporaryPartners, {})) view->removeFromParent();
}

std::vector<Ref<Partner>> FieldViews::ownPartners() const {
    std::vector<Ref<Partner>> own;
    std::ranges::copy_if(partners, std::back_inserter(own), [](const auto& view) { return view; });
    return own;
}

std::vector<Ref<Partner>> FieldViews::allPartners() const {
    std::vector<Ref<Partner>> all = ownPartners();
    for (const auto& [id, view] : temporaryPartners) all.push_back(view);
    return all;
}

std::vector<Ref<Partner>> FieldViews::partnersInBattle() const {
    std::vector<Ref<Partner>> fighting;
    for (const auto& view : partners) {
        const qd::GamePartner* partner = view ? view->getGamePartner() : nullptr;
        if (partner && partner->getPartnerBattleState() == qd::PARTNER_BATTLESTATE_ATTACK) fighting.push_back(view);
    }
    return fighting;
}

// --- Their two groups ---

void FieldViews::cutPartnerGroup(int group) {
    lastGroupSwitch = qd::GetBattleTime();
    partnerGroup = group;
    if (qd::GameAvatar* leader = battle.getGameAvatar()) leader->clearPartnerPosList();
    for (int slot = 0; slot < switchingSlots; ++slot)
        if (Partner* view = partners[slot]) slot / 2 == group ? view->changeForAttack() : view->changeForAssist();
}

int FieldViews::getLastTimeForStatusBar() const {
    const int64_t seconds = (qd::GetBattleTime() - lastGroupSwitch) / 1000;
    return static_cast<int>(
        std::max<int64_t>(0, qd::ServerConfigTemplate::getInstance()->PartnerCutGroupTime - seconds));
}

bool FieldViews::checkPartnerGroupStatus(int group) {
    return group != partnerGroup && getLastTimeForStatusBar() < 1 && cutPartnerGroupStatus();
}

// Nobody of those who fight is casting, lying or getting up.
bool FieldViews::cutPartnerGroupStatus() {
    for (const int which : {0, 1}) {
        const Partner* view = getActivePartner(which);
        const qd::GamePartner* partner = view ? view->getGamePartner() : nullptr;
        if (!partner) continue;
        if (partner->activeSpell && !partner->activeSpell->isCoolDown()) return false;
        const qd::PartnerState now = partner->getPartnerState();
        if (now == qd::PARTNERSTATE_DEATH || now == qd::PARTNERSTATE_GETUP) return false;
    }
    return true;
}

// --- Another map ---

void FieldViews::leaveMap() {
    for (const auto& view : allEnemies()) view->destroy();
    destroyBullets();
    if (Dummy* decoy = std::exchange(dummy, nullptr)) decoy->dispear();
    for (const auto& view : partnersInBattle()) view->clearAniEffects();
    avatar->clearAniEffects();
    clearAllTmpPartner();
    triggers.clear();
    avatar->removeFromParentAndCleanup(false);
    for (const auto& view : ownPartners()) view->removeFromParentAndCleanup(false);
}

void FieldViews::enterMap() {
    createTriggers();
    Node* layer = battle.landscape().logicLayer();
    avatar->setAvatarState(qd::AVATARSTATE_MAP_SWITCH);
    avatar->setGamePosition(placeOnNewMap);
    addHero(*layer, *avatar);
    avatar->resetFireWords();
    for (const auto& view : ownPartners()) {
        view->setGamePosition(placeOnNewMap);
        layer->addChild(view);
    }
    applySceneShader();
}

void FieldViews::applySceneShader() {
    battle.landscape().applySceneShader(avatar);
    for (const auto& view : ownPartners()) battle.landscape().applySceneShader(view);
}
