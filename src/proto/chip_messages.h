/*
 * Carries the changes to chips between player and server: putting them into groups or taking them
 * out, giving a group its avatar, turning chips into money or smelt, and coding new extra
 * attributes. The two place messages share ChipPlaceMessage, and MessageEquip adds the formations
 * to its read. Coding takes two steps: MessageChipCoding brings the proposed values and
 * MessageChipCodingConfirm those that then hold, both through readChipValues.
 */
#pragma once
#include <map>

#include "proto/account_record_readers.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// A chip goes into its place in a group, or out of it.
template <class M, int Op>
struct ChipPlaceMessage : Message<M, Op> {
    Id equipGid = 0;
    uint32_t groupId = 0;

    void write(Body& body) const {
        body.id("equipGid", equipGid);
        body.FIELDS(groupId);
    }
    void read(In in) {
        in.idOrZero("equipGid", equipGid);
        in.REQUIRED(groupId);
    }
};

struct MessageEquip : ChipPlaceMessage<MessageEquip, 205> {
    std::map<uint32_t, BattleFormation> fightFormation;  // those that take the player's first chip along

    // Hides the read of the base and so has to call it, or equipGid and groupId would not be taken
    // from the reply.
    void read(In in) {
        ChipPlaceMessage::read(in);
        fightFormation = readFormations(in.at("fightFormation"));
    }
};

struct MessageUnEquip : ChipPlaceMessage<MessageUnEquip, 206> {};

struct MessageSetChipGroupAvatar : Message<MessageSetChipGroupAvatar, 307> {
    Id avatarId = 0;
    uint32_t groupId = 0;

    void write(Body& body) const {
        body.id("avatarId", avatarId);
        body.FIELDS(groupId);
    }
    void read(In in) {
        in.idOrZero("avatarId", avatarId);
        in.REQUIRED(groupId);
    }
};

// Chips are taken apart for money.
struct MessageChipResolve : Message<MessageChipResolve, 227> {
    std::unordered_map<int32_t, int32_t> finances;
    std::vector<Id> chipIdList;

    void write(Body& body) const { body.ids("chipIdList", chipIdList); }
    void read(In in) {
        // try_emplace keeps the first value of a type; a second entry of the same type is dropped,
        // not added.
        for (const In finance : in.items("finance"))
            finances.try_emplace(finance.at("type").num<int32_t>(), finance.at("value").num<int32_t>());
        for (const In chip : in.items("chipIdList")) chipIdList.push_back(chip.id());
    }
};

struct MessageChipSmelt : Message<MessageChipSmelt, 319> {
    std::vector<Id> chipList;
    uint64_t smelt = 0;
    std::vector<ItemTmp> items;

    void write(Body& body) const { body.ids("chipList", chipList); }
    void read(In in) {
        for (const In chip : in.items("chipList")) chipList.push_back(chip.id());
        for (const In yield : in.items("newChipList")) {
            // The yields add up: smelt of 40 and 60 gives 100. Items are appended one by one, so
            // the same item can stand in the list several times.
            smelt += yield.at("smelt").num<uint64_t>();
            for (const In item : yield.items("item")) items.push_back(getItemTmpFromJson(item));
        }
    }
};

inline std::vector<float> readChipValues(In list) {
    std::vector<float> values;
    for (const In value : list.items()) values.push_back(float(value.real()));
    return values;
}

// New extra attributes are paid for and proposed; the chip keeps its old ones until they are confirmed.
struct MessageChipCoding : Message<MessageChipCoding, 228> {
    std::string chipId;
    std::map<uint32_t, std::vector<float>> extraAttrs;

    void write(Body& body) const { body.FIELDS(chipId); }
    void read(In in) {
        chipId = in.at("chipId").text();
        for (const In attribute : in.items("extraAttrs"))
            extraAttrs[leadingInt(attribute.at("attrId").text())] = readChipValues(attribute.at("attrValue"));
    }
};

struct MessageChipCodingConfirm : Message<MessageChipCodingConfirm, 229> {
    std::string chipId;
    AttributeLists extraAttrs;

    void write(Body& body) const { body.FIELDS(chipId); }
    void read(In in) {
        chipId = in.at("chipId").text();
        // The confirmed attributes come as an object with the id as member name, not as a list of
        // entries like the proposal, and the id goes through leadingReal instead of leadingInt.
        for (const auto& [id, values] : in.members("extraAttrs")) extraAttrs[leadingReal(id)] = readChipValues(values);
    }
};

}  // namespace qd
