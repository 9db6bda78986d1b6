// The server has agreed to an upgrade: avatars, partners and weapons carry it out.
#include "Classes/Template/PartnerTemplate.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "proto/avatar_messages.h"
#include "proto/partner_messages.h"
#include "proto/replies.h"
#include "proto/weapon_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

// What is left of the items that it cost.
template <class Fighter, class M>
void consume(Fighter& fighter, const M& reply) {
    // A fighter without an owner has no account to book this on, and the rest of the reply still
    // goes on.
    if (auto* account = fighter.getOwner()) account->consumeGameItem(reply.consumeItemsRemain);
}

template <class Fighter, class M>
void takePower(Fighter& fighter, const M& reply) {
    // The fighter's own power is taken over every time, the collect power only when the reply
    // carries one.
    fighter.setPower(reply.power);
    if (!reply.collectPower) return;
    if (auto* account = fighter.getOwner()) account->setCollectPower(reply.collectPower);
    // Comes after the account has its new value, so the groups are worked out with that already in
    // place.
    fighter.calculateCollectAttrGroups(true);
}

template <class Fighter, class M>
void takeGold(Fighter& fighter, const M& reply) {
    // An amount of 0 can be a real balance, so isTold and not the amount decides whether the gold
    // is touched.
    if (auto* account = fighter.getOwner(); account && reply.gold.isTold) account->setGold(reply.gold.amount);
}

void handle_addGeneEquip(auto& fighter, MessageAddGeneEquip& reply) {
    // Without a gene the whole reply is dropped, items and power included.
    if (!fighter.getGameGene()) return;
    consume(fighter, reply);
    fighter.getGameGene()->equip(reply.geneEquipPosition);
    takePower(fighter, reply);
}

void handle_upgradeSpell(auto& fighter, MessageAvatarSpellUpgrade& reply) {
    // A spell the fighter doesn't have is passed over.
    if (auto* spell = fighter.findGameSpell(reply.spellId)) spell->upLevel();
}

// The overload follows from the fighter's type: an avatar takes every spell offered, a partner
// only those its template lists as unlocks.
bool canLearn(const GameAvatar&, uint32_t) { return true; }
bool canLearn(const GamePartner& partner, uint32_t spellId) {
    return partner.getTemplate()->spellUnlocks.count(spellId);
}

void handle_upGeneRank(auto& fighter, MessageUpGeneRank& reply) {
    if (!fighter.getGameGene()) return;
    // The rank rises first, then the spells that come with it are made, and the power is taken
    // last.
    fighter.getGameGene()->upRank();
    auto* world = GameWorld::getInstance();
    for (const AvatarSpellTmp& learned : reply.spells) {
        if (!canLearn(fighter, learned.spellId)) continue;
        // Each spell gets a fresh id. One that can't be created is skipped, and the others still
        // come.
        const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), learned.spellId, &fighter);
        if (!spell) continue;
        fighter.addGameSpell(spell, learned.level, int(learned.index));
        // The fighter owns the spell before the world knows it, so nobody finds it there without
        // its owner.
        world->addGameObject(spell);
    }
    takePower(fighter, reply);
}

// Avatars.

void handle_upStar(GameAvatar& avatar, MessageAvatarUpStar& reply) {
    takeGold(avatar, reply);
    consume(avatar, reply);
    // The number is set before upStar runs, so that it already works with the new star.
    avatar.setStar(reply.star);
    avatar.upStar();
    takePower(avatar, reply);
}

void handle_exGeneralWeapon(GameAvatar& avatar, MessageExGeneralWeapon& reply) {
    constexpr int change = 1;
    if (reply.type != change) return;
    // A weapon id puts that weapon in place. An id of 0 takes off the present one, and if there is
    // none nothing happens.
    if (reply.weaponId)
        avatar.setGeneralWeapon(reply.weaponId);
    else if (const auto* weapon = avatar.getGeneralWeapon())
        avatar.removeGeneralWeapon(weapon->getId());
}

// Partners.

void handle_partnerUpStar(GamePartner& partner, MessagePartnerUpStar& reply) {
    takeGold(partner, reply);
    consume(partner, reply);
    partner.setStar(reply.star);
    takePower(partner, reply);
}

template <class M, void (GamePartnerEquip::*grow)()>
void handle_partnerEquip(GamePartner& partner, M& reply) {
    // One body serves several messages: the growing step is a template argument, so each pairing
    // becomes a function of its own that can be registered. If the piece isn't found only the
    // growing is left out; cost and power still count.
    consume(partner, reply);
    if (auto* equip = partner.getEquipById(reply.tmplId)) (equip->*grow)();
    takePower(partner, reply);
}

template <class M, void (GamePartnerWeapon::*grow)()>
void handle_partnerWeapon(GamePartner& partner, M& reply) {
    consume(partner, reply);
    // As with equipment, a partner without a weapon still pays and takes the new power.
    if (auto* weapon = partner.getWeapon()) (weapon->*grow)();
    takePower(partner, reply);
}

void handle_upstarPartnerWeapon(GamePartner& partner, MessagePartnerUpStarWeapon& reply) {
    handle_partnerWeapon<MessagePartnerUpStarWeapon, &GamePartnerWeapon::upStar>(partner, reply);
    // Follows the growing, so the refresh works from the new star.
    partner.refreshWeapon();
}

// Weapons.

template <class M, void (GameWeapon::*grow)()>
void handle_weapon(GameWeapon& weapon, M& reply) {
    // A weapon reaches its account directly, because it may have no private owner. The avatar's
    // power is then left alone, while items and growth go on.
    auto* account = weapon.getAccount();
    if (account) account->consumeGameItem(reply.consumeItemsRemain);
    (weapon.*grow)();
    if (auto* avatar = weapon.getPrivateOwner()) avatar->setPower(reply.power);
    // Unlike takePower, this renews the groups only when there is an account to hold the collect
    // power.
    if (!account || !reply.collectPower) return;
    account->setCollectPower(reply.collectPower);
    weapon.calculateCollectAttrGroups(true);
}

void handle_uprankWeapon(GameWeapon& weapon, MessageUprankWeapon& reply) {
    handle_weapon<MessageUprankWeapon, &GameWeapon::upRank>(weapon, reply);
    // Sent last, so that listeners find rank and power already changed.
    emit(weapon, ev::WeaponUprankSuccess);
}

}  // namespace

void addAvatarReplies(Replies& replies) {
    // Each handler is registered by its function type. Where one template serves avatars and
    // partners, the fighter has to be named, since nothing here could deduce it.
    replies.on(handle_upStar);
    replies.on(handle_addGeneEquip<GameAvatar>);
    replies.on(handle_upGeneRank<GameAvatar>);
    replies.on(handle_upgradeSpell<GameAvatar>);
    replies.on(handle_exGeneralWeapon);
}

void addPartnerReplies(Replies& replies) {
    replies.on(handle_partnerUpStar);
    replies.on(handle_partnerEquip<MessagePartnerUpgradeEquip, &GamePartnerEquip::upLevel>);
    replies.on(handle_partnerEquip<MessagePartnerUprankEquip, &GamePartnerEquip::upRank>);
    replies.on(handle_partnerWeapon<MessagePartnerUpgradeWeapon, &GamePartnerWeapon::upLevel>);
    replies.on(handle_partnerWeapon<MessagePartnerUprankWeapon, &GamePartnerWeapon::upRank>);
    replies.on(handle_upstarPartnerWeapon);
    replies.on(handle_addGeneEquip<GamePartner>);
    replies.on(handle_upGeneRank<GamePartner>);
    replies.on(handle_upgradeSpell<GamePartner>);
}

void addWeaponReplies(Replies& replies) {
    replies.on(handle_uprankWeapon);
    replies.on(handle_weapon<MessageUpgradeWeapon, &GameWeapon::upLevel>);
    replies.on(handle_weapon<MessageUpstarWeapon, &GameWeapon::upStar>);
}

}  // namespace qd
