// Trying a hero or a weapon that the player doesn't own: a battle of which the server knows nothing.
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/battles.h"
#include "account/events.h"
#include "rules/modes/battle_course.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

class TryOut : public BattleEntranceLogic {
 public:
    void enterInstance(const BattleEntranceData& battle) const override {
        GameWorld::getInstance()->callLater(0, [this, battle] {
            GameAccount* account = getCurrentGameAccount();
            if (!begin(*account, battle))
                emit(*account, ev::ShowSysMsg, std::string(getErrorString(ErrorRow::stageClosed)));
        });
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        if (!battle.isWin) return;
        GameAccount* account = getCurrentGameAccount();
        StageEndMsg end{.won = true, .reward = {.stageId = int(battle.stageId), .star = 3}};
        growTeam(*account, end.reward, end);
        end.avatarExp = 0;
        emit(*account, ev::stageEnd, end);
    }

    bool canPlayAgain(GameStage& stage, bool won) const override { return isLeftToday(stage, won); }
    bool leavesChest(const GameStage&) const override { return false; }

 private:
    virtual GameAvatar* equip(GameAccount&, const BattleEntranceData&) const = 0;  // null: that can't be lent
    virtual void handOver(GameAvatar&) const {}
    virtual int monsterLevelsALevel() const { return 1; }

    bool begin(GameAccount& account, const BattleEntranceData& battle) const {
        GameStage* stage = account.unlockStage(battle.stageId);
        GameAvatar* avatar = stage ? equip(account, battle) : nullptr;
        if (!avatar) return false;
        stage->setInstanceDropBoxItems();
        std::vector<GamePartner*> partners;
        for (const Id id : battle.partnerIds)
            if (GamePartner* partner = account.getGamePartner(id)) partners.push_back(partner);
        account.setProbationPartners(partners);
        account.setCurrentGameAvatar(avatar->getId());

        auto* world = GameWorld::getInstance();
        const Id id = world->newId(ObjectKind::Instance);
        const int level = avatar->getLevel();
        const int dict = ServerConfigTemplate::getInstance()->probationLevelDictId;
        const int monsterLevel = getTemplate<CommonDictTemplate>(dict)
                                     ? getCommonDictValueUtil(dict, level, true).getIntValue()
                                     : level * monsterLevelsALevel();
        if (!world->createAndAddGameInstance(id, stage->getTemplate()->plotInstanceTmplId, stage->getId(), avatar,
                                             level, monsterLevel, {}, false, false))
            return false;
        handOver(*avatar);
        emit(*findObject<GameInstance>(id), ev::EnterInstance, Id{id});
        return true;
    }
};

class ProbationAvatarBattleEntranceLogic : public TryOut {
    GameAvatar* equip(GameAccount& account, const BattleEntranceData& battle) const override {
        if (GameAvatar* lent = account.getGameAvatar(battle.avatarId)) return lent;
        GameAvatar* model = account.getGameAvatar(account.getBattleFormation(storyFormation).avatarId);
        return model ? account.createProbationGameAvatar(*model, battle.probationAvatarTmplId) : nullptr;
    }
};

class ProbationWeaponBattleEntranceLogic : public TryOut {
    static GameWeapon* lentWeaponOf(const GameAvatar& avatar) {
        const auto lent = avatar.getGameWeaponList([](GameWeapon* weapon) { return weapon->isTemporary(); });
        return lent.empty() ? nullptr : lent.front().get();
    }
    GameAvatar* equip(GameAccount& account, const BattleEntranceData& battle) const override {
        GameAvatar* avatar = account.getGameAvatar(battle.avatarId);
        const bool armed = avatar && (lentWeaponOf(*avatar) ||
                                      account.createProbationGameWeapon(*avatar, battle.probationWeaponTmplId));
        return armed ? avatar : nullptr;
    }
    void handOver(GameAvatar& avatar) const override { avatar.setCurrentWeapon(lentWeaponOf(avatar), false, false); }
    int monsterLevelsALevel() const override { return 2; }
};

}  // namespace

void registerTryOuts() {
    auto& entrances = Strategies<BattleEntranceLogic>::getInstance();
    entrances.add<ProbationAvatarBattleEntranceLogic>("ProbationAvatarBattleEntranceLogic");
    entrances.add<ProbationWeaponBattleEntranceLogic>("ProbationWeaponBattleEntranceLogic");
}

}  // namespace qd
