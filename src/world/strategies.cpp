/*
 * Holds what rules do when they override nothing: a win or a loss is announced as an event,
 * leaving a battle is priced in words, and spells and effects accept only active targets; it also
 * logs rule names that no registry knows.
 */
#include "world/strategies.h"

#include <algorithm>
#include <set>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "base/text.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/instance/GameInstance.h"

namespace qd {

void reportUnknownStrategy(const std::string& name, const char* family, uint32_t record) {
    // Kept for the whole run and keyed by family and record without the name, so a second unknown
    // name in the same record is not logged.
    static std::set<std::pair<std::string, uint32_t>> reported;
    if (reported.emplace(family, record).second)
        ErrorLog("%s %u: no rule is named \"%s\"", family, record, name.c_str());
}

void InstanceLogic::onWinHandle(GameInstance* instance) const { emit(*instance, ev::onWinHandleEvent, *instance); }

void InstanceLogic::onFailHandle(GameInstance* instance) const { emit(*instance, ev::onFailHandleEvent, *instance); }

std::string BattleEntranceLogic::costOfLeaving(const GameStage& stage) const {
    const auto money = uint8_t(stage.getTemplate()->consumeResourceType);
    // Leaving is priced as a battle not won, capped at what the account holds: a cost of 10 with 6
    // left shows 6, and with 0 left the text is empty.
    const int cost = std::min(costOf(stage, false), int(stage.getAccount()->getFinance(money)));
    const bool isVigour = money == getMoneyTmplIdByTypeName(FinanceName::vigour);
    return cost == 0 ? ""
                     : base::format(getUIString("UI_PAUSE_COSTS"),
                                    {cost, getUIString(isVigour ? "STR_VIGOUR" : "STR_ENERGY")});
}

bool SpellLogic::canCastTo(const GeneralGameObject* target, const GameSpell*) const {
    return target && target->isActive();
}

bool EffectLogic::canCastTo(const GeneralGameObject* host, const GameEffect*) const { return host && host->isActive(); }

}  // namespace qd
