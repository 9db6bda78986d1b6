#include "account/chips/GameCoder.h"

#include "Classes/Template/ClothesTemplate.h"
#include "account/chips/events.h"
#include "account/upgrade.h"
#include "core/Platform.h"

namespace qd {

Ref<GameCoder> GameCoder::create(Id id, uint32_t tmplId, GameAccount* account) {
    const auto* tmpl = qd::getTemplate<CoderTemplate>(tmplId);
    if (!tmpl || !account) return nullptr;
    auto coder = Ref<GameCoder>::adopt(new GameCoder(id, tmpl, account));
    coder->setEventContainer(Platform::getInstance()->createEventContainer());
    return coder;
}

uint64_t GameCoder::getUpgradeExp() const {
    const auto needed = tableValue(coderTemplate->levelExpDictId, level);
    return needed ? uint64_t(*needed) : UINT64_MAX;
}

bool GameCoder::isAtItsLimit() const {
    return coderTemplate->levelRatioList.empty() || level >= coderTemplate->levelRatioList.rbegin()->first;
}

bool GameCoder::addExp(uint64_t amount) {
    exp += amount;
    if (isAtItsLimit()) return false;
    emit(*this, ev::CoderExpAdd);
    for (; !isAtItsLimit() && getUpgradeExp() <= exp; ++level) exp -= getUpgradeExp();
    return true;
}

}  // namespace qd
