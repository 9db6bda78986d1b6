#pragma once

#include <array>
#include <map>

#include "account/AccountFeature.h"
#include "account/terms/chips.h"
#include "core/attribute_map.h"
#include "core/event.h"

namespace qd {

class GameAvatar;
class GameCoder;
class GameEquip;
struct GroupEffect;
struct MessageChipCoding;
struct MessageChipCodingConfirm;
struct MessageChipResolve;
struct MessageChipSmelt;
struct MessageEquip;
struct MessageUnEquip;

// The chips: which lie in which group, and what a group gives. One chip may lie in several groups; a group that isn't
// 0, 1 or 2 is empty.
class AccountChips : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void load(const MessageGameInit&) override;

    // --- The groups ---
    GameEquip* getChip(Id id) const;  // of the bag, or null
    GameEquip* getGameEquipByPosition(int group, int position) const;
    bool hasOtherGroup() const;                     // than the current formation's, with chips in it
    void addGameEquip(int group, GameEquip* chip);  // in place of the one that lies there
    void removeGameEquip(int group, Id chipId);
    void setChipGroupDefaultAvatar(int group, Id avatarId);
    Id getChipGroupDefaultAvatar(int group) const;
    GameAvatar* getChipGroupAvatar(int group) const;  // that hero, or else the current one

    // --- What a group gives ---
    void getChipGroupBaseAttrList(AttributeMap& sum, int group) const;
    void getChipGroupMainAttrList(AttributeMap& sum, int group) const;
    void getChipGroupExtraAttrList(AttributeMap& sum, int group) const;
    std::map<uint32_t, int> getChipGroupStatus(int group) const;  // how many chips of each set
    int getChipCount(uint32_t setId) const;                       // in the group that has most of them

    // --- What the group of the current formation gives in a battle ---
    void getChipAttrVec(AttributeMap& sum) const;
    // The unlocked effects for that hero (type 1) or partner (2); all for type 0. One for template 0 is for any.
    std::vector<GroupEffect> getChipGroupEffect(int targetType, uint32_t targetTmplId) const;

    // --- Spare chips, which lie in no group ---
    bool isChipCanOperation() const;  // a new one waits
    bool isChipPositionCanOperation(int group, int position) const;
    bool hasChipCanEquip(GameEquip*& first) const;  // at the account's level

    uint64_t getSmelt() const;
    void setSmelt(uint64_t points);

    // --- Coders; whoever adds one keeps it alive ---
    GameCoder* getGameCoder(Id id) const;

    // --- Replies ---
    void handle_equip(MessageEquip&);
    void handle_unEquip(MessageUnEquip&);
    void handle_chipCoding(MessageChipCoding&);
    void handle_chipCodingConfirm(MessageChipCodingConfirm&);
    void handle_chipResolve(MessageChipResolve&);
    void handle_chipSmelt(MessageChipSmelt&);

    // --- Kept for other callers ---
    void getGameCoderList(std::vector<GameCoder*>& list) const;
    bool addGameCoder(GameCoder* coder);
    bool removeGameCoder(Id id) { return coders.erase(id) != 0; }
    GameCoder* getCurrentGameCoder() const { return getGameCoder(currentGameCoder); }
    void setCurrentGameCoder(Id id);  // nothing for a stranger

 private:
    static bool isGroup(int group) { return group >= 0 && group < chipGroupCount; }
    std::vector<GameEquip*> chipsOf(int group) const;
    GameEquip* findSpareChip(auto suits) const;
    void discard(const std::vector<Id>& chipIds);

    std::array<std::map<int /*position*/, Id>, chipGroupCount> chipGroups;
    std::array<Id, chipGroupCount> chipGroupDefaultAvatars{};
    std::map<Id, GameCoder*> coders;
    Id currentGameCoder = 0;
};

}  // namespace qd
