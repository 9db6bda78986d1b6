// Using an item of the bag: logs that teach, boxes, purses, and the pieces that become a fighter or a weapon.
#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "bag/bag.h"
#include "collection/collection.h"
#include "frame/Feature.h"
#include "proto/item_messages.h"
#include "schedules/schedules.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostBoxesAtOnce = 999;

Json outcome(const std::string& type, const Json& result) { return {{"type", type}, {"result", result}}; }

int64_t paramOfUse(const ItemTemplate& kind, const char* key) {
    const AnyValue& value = kind.getParam(key);
    require(!value.isNull(), Refused::noSuchThing);
    return std::atoll(value.getStringValue().c_str());
}

// One log a request: the game books one, whatever the count.
Json teach(Player& me, auto& pupil, const char* key, int levelLimit, int priceDictId, const ItemTemplate& log) {
    require(pupil.level < levelLimit || int64_t(pupil.exp) < getCommonDictValue(priceDictId, pupil.level),
            Refused::atItsLimit);
    me.addExp(pupil, paramOfUse(log, "exp"));
    return with(outcome(log.logicType, {{"data", {{"power", pupil.power}}}}), {{"context", {{key, pupil.gId}}}});
}

Json readLog(Player& me, Ask context, const ItemTemplate& log, int count) {
    require(count == 1, Refused::nonsense);
    if (context.has("avatarId")) {
        Hero& hero = me.hero(context.id("avatarId"));
        const auto& kind = existing(getTemplate<AvatarTemplate>(hero.tplId));
        return teach(me, hero, "avatarId", heroLevelLimit(kind, me.account.level), kind.levelExpDictId, log);
    }
    Partner& partner = me.partner(context.id("partnerId"));
    const auto& kind = existing(getTemplate<PartnerTemplate>(partner.partnerId));
    return teach(me, partner, "partnerId", partnerLevelLimit(me.account.level), kind.levelDictId, log);
}

Json openBoxes(Player& me, const ItemTemplate& box, int count) {
    require(count <= mostBoxesAtOnce, Refused::nonsense);
    Drops drops;
    for (int opened = 0; opened < count; ++opened) draw(box.tmplId, drops);
    requireRoomForChips(me, drops);
    return outcome(box.logicType, me.giveItems(drops));
}

Json emptyPurses(Player& me, const ItemTemplate& purse, int count) {
    const int64_t currency = paramOfUse(purse, "type"), amount = paramOfUse(purse, "value") * count;
    me.earn(currencyName(unsigned(currency)), amount);
    return outcome(purse.logicType, Json::array({{{"type", currency}, {"value", amount}}}));
}

Json drinkTea(Player& me, const ItemTemplate& tea, int count) {
    require(me.money(FinanceName::vigour) < int64_t(ServerConfigTemplate::getInstance()->vigourBuyLimit),
            Refused::atItsLimit);
    me.earn(FinanceName::vigour, paramOfUse(tea, "value") * count);
    return outcome(tea.logicType, Json::object());
}

Json handInLetters(Player& me, const ItemTemplate& letter, int count) {
    const Account& account = me.account;
    me.addVipPoints(paramOfUse(letter, "value") * count);
    const Json data = {{"accountId", me.id}, {"vipLevel", account.vipLevel}, {"vipPoints", account.vipPoints}};
    return outcome(letter.logicType, {{"data", data}});
}

// The first row of a table that passes the test, or null.
template <class Template, class Test>
const Template* firstRow(Test test) {
    for (const auto& [id, row] : *TemplateManager<Template>::getInstance())
        if (test(*row)) return &*row;
    return nullptr;
}

// Pieces are their whole price: the game books nothing else for them.
Json putTogether(Player& me, uint32_t piece, int count) {
    const auto requireCount = [&](Price price) { require(count == price.items[piece], Refused::nonsense); };
    const auto isCalledBy = [piece](const auto& kind) { return kind.starItemId == piece; };
    if (const auto* kind = firstRow<PartnerTemplate>(isCalledBy)) {
        requireCount(callingPrice(*kind));
        return outcome("PartnerCompose", {{"data", withCollectPower(me, me.addPartner(kind->tmplId))}});
    }
    if (const auto* kind = firstRow<AvatarTemplate>(isCalledBy)) {
        requireCount(callingPrice(*kind));
        const Hero& hero = me.addHero(kind->tmplId);
        const Json weapons = Json::array({me.weapon(hero.specialWeaponId)});
        return outcome("AvatarCompose", {{"data", withCollectPower(me, with(hero, {{"weapons", weapons}}))}});
    }
    const WeaponTemplate& kind = existing(firstRow<WeaponTemplate>([piece](const WeaponTemplate& weapon) {
        return uint32_t(weapon.upstarConsumeItemId) == piece && !weapon.isPrivate && !weapon.isTemporary;
    }));
    require(!me.weaponOfKind(kind.tmplId), Refused::notNow);
    requireCount(weaponPrice(kind));
    return outcome("WeaponCompose", {{"data", me.addWeapon(kind.tmplId)}});
}

Json effectOfUse(Player& me, Ask ask, const ItemTemplate& kind, int count) {
    if (kind.logicType == "ExpSupplyLogic") return readLog(me, ask.object("context"), kind, count);
    if (kind.logicType == "OpenItemBox") return openBoxes(me, kind, count);
    if (kind.logicType == "AddFinanceNormal") return emptyPurses(me, kind, count);
    if (kind.logicType == "AddVigour") return drinkTea(me, kind, count);
    if (kind.logicType == "AddVipPoints") return handInLetters(me, kind, count);
    if (kind.logicType == "ScoreExchange") {
        handIn(me, kind.tmplId, count);
        return outcome(kind.logicType, Json::object());
    }
    return putTogether(me, kind.tmplId, count);
}

Json useItem(Turn& turn, Ask ask) {
    const std::string stack = ask.id("item_gId");
    const int count = ask.number("count", 1, UINT16_MAX);
    require(ask.id("targetId") == turn.me.id, Refused::noSuchThing);
    const auto& kind = existing(getTemplate<ItemTemplate>(turn.me.item(stack).itemId));
    require(turn.me.account.level >= kind.requireLevel, Refused::levelTooLow);
    turn.me.takeItem(stack, count);
    return with(effectOfUse(turn.me, ask, kind, count),
                {{"targetId", turn.me.id}, {"item_gId", stack}, {"count", count}});
}

}  // namespace

Feature itemUseFeature() { return {.name = "item use", .operations = {answer<MessageUseItem>(useItem)}}; }

}  // namespace server
