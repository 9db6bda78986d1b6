// The avatar's growth.
#include "net/send.h"
#include "proto/avatar_messages.h"

using namespace qd;

void NetHandler::upAvatarStar(uint64_t avatar) { send<MessageAvatarUpStar>({.target = avatar}); }

void NetHandler::upgradeAvatarSpell(uint64_t avatar, uint32_t spellId) {
    send<MessageAvatarSpellUpgrade>({.target = avatar}, [&](auto& m) { m.spellId = spellId; });
}

void NetHandler::avatarUpgradeClothes(uint64_t avatarId, uint32_t tmplId) {
    send<MessageAvatarUpgradeClothes>({}, [&](auto& m) {
        m.avatarId = avatarId;
        m.tmplId = tmplId;
    });
}

void NetHandler::avatarUpstepClothes(uint64_t avatarId, uint32_t tmplId) {
    send<MessageAvatarUpStepClothes>({}, [&](auto& m) {
        m.avatarId = avatarId;
        m.tmplId = tmplId;
    });
}

void NetHandler::avatarClothesUnlock(uint64_t avatarId, uint8_t position) {
    send<MessageAvatarClothesUnlock>({.wait = false}, [&](auto& m) {
        m.avatarId = avatarId;
        m.position = position;
    });
}
