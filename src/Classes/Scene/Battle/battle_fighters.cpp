// The views of the player's side: the avatar and the partners.
#include <cmath>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int avatarShadow = 110011;
constexpr int partnerShadow = 110016;
constexpr const char* partnersComing = "createPartnerUpdate";
constexpr int switchingSlots = 4;

SkeletonNode* standingShadow(int skeletonId) {
    SkeletonNode* shadow = createSkeleton(skeletonId);
    if (shadow) shadow->setAnimation(0, "stand", true);
    return shadow;
}

}  // namespace

AnimationObject* BattleFieldScene::getAnimationObjectById(qd::Id id) {
    if (id == start.avatarId) return avatar;
    if (Enemy* enemy = getEnemy(id)) return enemy;
    Partner* partner = getPartner(id);
    return partner ? partner : getTmpPartner(id);
}

qd::FighterView* BattleFieldScene::view(qd::Id id) {
    AnimationObject* found = getAnimationObjectById(id);
    return found ? found->asFighterView() : nullptr;
}

// --- The avatar ---

void BattleFieldScene::createAvatar() {
    showAvatar(qd::avatarEntryX);
    if (SkeletonNode* shadow = avatar ? standingShadow(avatarShadow) : nullptr) avatar->setShadow(shadow);
}

void BattleFieldScene::createRacing() { showAvatar(0); }

void BattleFieldScene::showAvatar(float x) {
    qd::GameAvatar* fighter = getGameAvatar();
    if (!fighter) return;
    avatar = Avatar::create(start.avatarId, fighter->getAppearanceId(), "json/role/avatarAnimations.json");
    if (!avatar) return;
    qd::placeAvatar(*fighter, *getGameInstance(), x);
    avatar->setGamePosition(fighter->getGamePosition());
    logic->addChild(avatar);
    applySceneShader(avatar);
    const qd::GameAccount* account = fighter->getOwner();
    const bool triesWeapon = account && account->getCurrentFormationId() == qd::weaponTrialFormation;
    if (!triesWeapon && fighter->getCurrentWeapon() != fighter->getPrivateWeapon()) avatar->switchGun();
}

void BattleFieldScene::updateAvatarSkill() {
    const qd::GameAvatar* fighter = getGameAvatar();
    if (!fighter) return;
    for (const int index : {1, 2}) hud->getSkillButton(2 + index)->setSpell(fighter->getGameSpellByIndex(index));
}

void BattleFieldScene::initEnteringVelocity(qd::Point2D destination) {
    if (avatar) avatar->setTargetPosition(destination);
    enteringVelocity = {1, 0};
}

void BattleFieldScene::volley(qd::GameWeapon& weapon, bool begin) {
    if (avatar) avatar->volley(weapon, begin);
}

void BattleFieldScene::useTempWeapon(qd::GameTemporaryWeapon& weapon) {
    if (avatar) avatar->useTempWeapon(weapon);
}

void BattleFieldScene::onRangeHealAvatar(const qd::GamePosition& centre, float radius, float amount) {
    if (!avatar || !avatar->isActive()) return;
    const qd::GamePosition at = avatar->getGamePosition3D();
    if (std::hypot(at.x - centre.x, at.z - centre.z) <= radius) avatar->heal(amount);
}

// --- Partners ---

// One slot a frame.
void BattleFieldScene::createPartner(float afterSeconds) {
    unschedule(partnersComing);
    if (afterSeconds < 0) return;
    const auto nextSlot = [this, slot = std::make_shared<int>(0)](float) { createPartnerUpdate((*slot)++); };
    schedule(partnersComing, nextSlot, {.calls = static_cast<int>(partners.size()), .first = afterSeconds});
}

void BattleFieldScene::createPartnerUpdate(int slot) {
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    if (const qd::GamePartner* partner = account ? account->getPartnerWithLocation(slot) : nullptr)
        createSinglePartner(partner->getId(), slot);
    if (slot + 1 == std::ssize(partners)) hud->setCurrentPartnerGroup(partnerGroup, false);
}

Partner* BattleFieldScene::createSinglePartner(qd::Id id, int slot) {
    if (slot < 0 || slot >= std::ssize(partners)) return nullptr;
    if (partners[slot]) partners[slot]->removeFromParent();
    return partners[slot] = createSinglePartner(id, nullptr);
}

Partner* BattleFieldScene::createSinglePartner(qd::Id id, const qd::GamePosition* place) {
    qd::GameAvatar* leader = getGameAvatar();
    Partner* view = leader ? Partner::create(id) : nullptr;
    if (!view) {
        logError("create partner fail!");
        return nullptr;
    }
    if (SkeletonNode* shadow = standingShadow(partnerShadow)) view->setShadow(shadow);
    const qd::GamePosition at = place ? *place : qd::partnerEntry(*leader);
    view->setGamePosition(at);
    logic->addChild(view, -static_cast<int>(at.z));
    zoomNode(view, getScaleInScene(at.z, 0.1f));
    applySceneShader(view);

    qd::GamePartner& partner = *view->getGamePartner();
    partner.setVelocity({enteringVelocity.x, enteringVelocity.y});
    qd::readyPartner(partner, *leader);
    view->setVisible(partner.getPartnerBattleState() == qd::PARTNER_BATTLESTATE_ATTACK);
    if (pauseLevel >= 3) view->pauseAll();
    return view;
}

void BattleFieldScene::temporaryPartner(qd::Id id, bool add) {
    removeTmpPartner(id);
    const auto partner = add ? qd::findObject<qd::GamePartner>(id) : nullptr;
    if (!partner) return;
    const qd::GamePosition place = partner->getGamePosition();
    if (Partner* view = createSinglePartner(id, &place)) temporaryPartners[id] = view;
}

Partner* BattleFieldScene::getPartner(qd::Id id) {
    for (const auto& view : partners)
        if (view && view->getPartnerId() == id) return view;
    return nullptr;
}

Partner* BattleFieldScene::getPartnerWithPosForUI(int slot) {
    return slot >= 0 && slot < std::ssize(partners) ? partners[slot].get() : nullptr;
}

Partner* BattleFieldScene::getTmpPartner(qd::Id id) {
    const auto found = temporaryPartners.find(id);
    return found == temporaryPartners.end() ? nullptr : found->second.get();
}

void BattleFieldScene::removeTmpPartner(qd::Id id) {
    if (const auto gone = temporaryPartners.extract(id)) gone.mapped()->removeFromParent();
}

void BattleFieldScene::clearAllTmpPartner() {
    for (const auto& [id, view] : std::exchange(temporaryPartners, {})) view->removeFromParent();
}

std::vector<Ref<Partner>> BattleFieldScene::partnersInBattle() const {
    std::vector<Ref<Partner>> fighting;
    for (const auto& view : partners) {
        const qd::GamePartner* partner = view ? view->getGamePartner() : nullptr;
        if (partner && partner->getPartnerBattleState() == qd::PARTNER_BATTLESTATE_ATTACK) fighting.push_back(view);
    }
    return fighting;
}

// --- Their two groups ---

void BattleFieldScene::cutPartnerGroup(int group) {
    lastGroupSwitch = qd::GetBattleTime();
    partnerGroup = group;
    if (qd::GameAvatar* leader = getGameAvatar()) leader->clearPartnerPosList();
    for (int slot = 0; slot < switchingSlots; ++slot)
        if (Partner* view = partners[slot]) slot / 2 == group ? view->changeForAttack() : view->changeForAssist();
}

int BattleFieldScene::getLastTimeForStatusBar() const {
    const int64_t seconds = (qd::GetBattleTime() - lastGroupSwitch) / 1000;
    return static_cast<int>(
        std::max<int64_t>(0, qd::ServerConfigTemplate::getInstance()->PartnerCutGroupTime - seconds));
}

bool BattleFieldScene::checkPartnerGroupStatus(int group) {
    return group != partnerGroup && getLastTimeForStatusBar() < 1 && cutPartnerGroupStatus();
}

// Nobody of those who fight is casting, lying or getting up.
bool BattleFieldScene::cutPartnerGroupStatus() {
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
