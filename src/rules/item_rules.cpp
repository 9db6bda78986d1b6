// What using an item does. Much of it the server applies; then the rule only says whether it may be used.
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "rules/fighting/combat.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/battle_view.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

// Item parameters are written as texts.
double number(const GameItem& item, const char* name) {
    return std::strtod(item.getTemplate()->getParam(name).getStringValue().c_str(), nullptr);
}

Ref<GameAvatar> avatarOf(Id id) { return findObject<GameAvatar>(id); }
Ref<GamePartner> partnerOf(Id id) { return findObject<GamePartner>(id); }

// Works on a target that is there, with enough pieces and all its parameters.
class SupplyLogic : public ItemLogic {
 public:
    SupplyLogic(const char* name, std::vector<const char*> parameters)
        : name(name), parameters(std::move(parameters)) {}

    bool canUse(Id target, const GameItem* item, uint16_t count) const override {
        if (!item || count == 0 || item->getStack() < count || item->getTemplate()->logicType != name) return false;
        for (const char* parameter : parameters)
            if (item->getTemplate()->getParam(parameter).isNull()) return false;
        return GameWorld::getInstance()->getGameObject(target);
    }
    bool onUse(Id, GameItem*, uint16_t) const override { return true; }

 private:
    const char* const name;
    const std::vector<const char*> parameters;
};

struct GivenItemLogic : ItemLogic {
    bool canUse(Id, const GameItem* item, uint16_t) const override { return item; }
    bool onUse(Id, GameItem*, uint16_t) const override { return true; }
};

struct AddFinanceNormal : GivenItemLogic {};
struct AddVipPoints : GivenItemLogic {};
struct ScoreExchange : GivenItemLogic {};  // handed in to an activity

// The account asks the server for its new state.
struct AddVigour : GivenItemLogic {
    bool canUse(Id, const GameItem* item, uint16_t) const override {
        const GameAccount* owner = item ? item->getOwner() : nullptr;
        const uint64_t limit = ServerConfigTemplate::getInstance()->vigourBuyLimit;
        if (owner && owner->getFinance("vigour") < limit) return true;
        emit(*GameWorld::getInstance(), ev::ShowSysMsg, std::string(getUIString("STR_VIGOUR_TOO_MANY")));
        return false;
    }
    bool onUse(Id, GameItem* item, uint16_t) const override {
        if (GameAccount* owner = item->getOwner()) owner->updateVigour(true);
        return true;
    }
};

struct OpenItemBox : ItemLogic {
    bool canUse(Id target, const GameItem*, uint16_t) const override {
        return GameWorld::getInstance()->getGameObject(target);
    }
    bool onUse(Id, GameItem*, uint16_t) const override { return true; }
};

struct CollectInstanceItemLogic : ItemLogic {
    bool onUse(Id target, GameItem*, uint16_t) const override {
        const auto* fighter = GameWorld::getInstance()->getGeneralGameObject(target);
        GameInstance* instance = fighter ? instanceOf(*fighter) : nullptr;
        if (!instance) return false;
        const int count = instance->getCollectedSpecialItemCount() + 1;
        instance->setCollectedSpecialItemCount(count);
        emit(*instance, ev::CollectSpecialDropItem, int(count));
        return true;
    }
};

struct ExpSupplyLogic : SupplyLogic {
    ExpSupplyLogic() : SupplyLogic("ExpSupplyLogic", {"exp"}) {}
    bool canUse(Id target, const GameItem* item, uint16_t count) const override {
        if (!SupplyLogic::canUse(target, item, count)) return false;
        if (const auto avatar = avatarOf(target)) return avatar->canAddExp();
        const auto partner = partnerOf(target);
        return !partner || partner->canAddExp();
    }
    bool onUse(Id target, GameItem* item, uint16_t) const override {
        const auto exp = static_cast<uint64_t>(number(*item, "exp"));
        if (const auto avatar = avatarOf(target)) return avatar->addExp(exp);
        const auto partner = partnerOf(target);
        return !partner || partner->addExp(exp);
    }
};

struct GoldSupplyLogic : SupplyLogic {
    GoldSupplyLogic() : SupplyLogic("GoldSupplyLogic", {"min", "max"}) {}
};

struct BulletSupplyLogic : SupplyLogic {
    BulletSupplyLogic() : SupplyLogic("BulletSupplyLogic", {"count"}) {}
    bool onUse(Id target, GameItem* item, uint16_t) const override {
        if (const auto avatar = avatarOf(target))
            for (const auto& weapon : avatar->getGameWeaponList())
                weapon->setBulletCount(weapon->getBulletCount() + static_cast<int>(number(*item, "count")));
        return true;
    }
};

std::vector<Ref<GamePartner>> fightingPartners(const GameAvatar& avatar) {
    return avatar.getOwner() ? avatar.getOwner()->getAttackListGamePartner() : std::vector<Ref<GamePartner>>{};
}

struct BuffItemLogic : SupplyLogic {
    BuffItemLogic() : SupplyLogic("BuffItemLogic", {"effectInfoTmplId", "target"}) {}
    bool onUse(Id target, GameItem* item, uint16_t) const override {
        const auto avatar = avatarOf(target);
        if (!avatar) return false;
        const int effectInfoId = static_cast<int>(number(*item, "effectInfoTmplId"));
        if (item->getTemplate()->getParam("target").getStringValue() == "avatar") {
            apply(newBuff(effectInfoId, avatar), *avatar);
        } else {
            for (const auto& partner : fightingPartners(*avatar)) apply(newBuff(effectInfoId, avatar), *partner);
        }
        return true;
    }
};

// Heals the avatar, then its partners. What each one's gifts make of it, the next one gets.
struct HpSupplyLogic : SupplyLogic {
    HpSupplyLogic() : SupplyLogic("HpSupplyLogic", {"dict"}) {}
    bool onUse(Id target, GameItem* item, uint16_t) const override {
        const auto avatar = avatarOf(target);
        const GameInstance* instance = avatar ? instanceOf(*avatar) : nullptr;
        const auto* dict = getTemplate<CommonDictTemplate>(static_cast<unsigned>(number(*item, "dict")));
        if (!instance || !dict) return false;
        const unsigned level = instance->stageLevel ? instance->stageLevel : instance->getStageTemplate()->stageLevel;
        int amount = dict->getValue(level).getIntValue();
        heal(*avatar, amount);
        for (const auto& partner : fightingPartners(*avatar))
            if (partner->isActive()) heal(*partner, amount);
        return true;
    }

 private:
    static void heal(GeneralGameObject& fighter, int& amount) {
        amount = static_cast<int>(amount + fighter.getNumber("healEffectAdd"));
        if (fighter.get("beTreatmentEffectPercent"))
            amount = std::max(0, static_cast<int>(amount * fighter.getNumber("beTreatmentEffectPercent")));
        fighter.setHp(fighter.getHp() + amount, true);
        emit(fighter, ev::EventHpSupplyLogic, {fighter.getId(), float(amount)});
    }
};

struct TemporaryWeaponLogic : SupplyLogic {
    TemporaryWeaponLogic()
        : SupplyLogic("TemporaryWeaponLogic", {"weaponTemplId", "duration", "magazineCap", "damageRatio"}) {}
    bool onUse(Id target, GameItem* item, uint16_t count) const override {
        auto* view = BattleView::running();
        const auto avatar = avatarOf(target);
        if (!view || !avatar || !item || count == 0) return false;
        const auto tmplId = static_cast<uint32_t>(number(*item, "weaponTemplId"));
        const auto lend = [item](GameTemporaryWeapon& weapon) {
            weapon.modifyAttrs(static_cast<int64_t>(number(*item, "duration")),
                               static_cast<int16_t>(number(*item, "magazineCap")),
                               static_cast<float>(number(*item, "damageRatio")));
        };
        auto* inHand = dynamic_cast<GameTemporaryWeapon*>(avatar->getCurrentWeapon());
        if (inHand && inHand->getTmplId() == tmplId) {
            lend(*inHand);
            inHand->setBulletCount(inHand->getAmmunitionCap());
            emit(*inHand, ev::EngineWeaponChanged, *inHand);
            return true;
        }
        auto* world = GameWorld::getInstance();
        const auto weapon =
            world->createGameTemporaryWeapon(world->generateGameTemporaryWeaponId(), tmplId, avatar->getOwner());
        if (!weapon) return false;
        lend(*weapon);
        weapon->autoShoot = number(*item, "autoShoot") != 0;
        view->useTempWeapon(*weapon);
        return true;
    }
};

}  // namespace

void registerItemLogics() {
    auto& items = Strategies<ItemLogic>::getInstance();
    items.add<AddFinanceNormal>("AddFinanceNormal");
    items.add<AddVipPoints>("AddVipPoints");
    items.add<AddVigour>("AddVigour");
    items.add<ScoreExchange>("ScoreExchange");
    items.add<OpenItemBox>("OpenItemBox");
    items.add<CollectInstanceItemLogic>("CollectInstanceItemLogic");
    items.add<ExpSupplyLogic>("ExpSupplyLogic");
    items.add<GoldSupplyLogic>("GoldSupplyLogic");
    items.add<BulletSupplyLogic>("BulletSupplyLogic");
    items.add<BuffItemLogic>("BuffItemLogic");
    items.add<HpSupplyLogic>("HpSupplyLogic");
    items.add<TemporaryWeaponLogic>("TemporaryWeaponLogic");
    setItemLogicLookup([](const std::string& name) { return getStrategy<ItemLogic>(name); });
}

}  // namespace qd
