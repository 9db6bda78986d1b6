// How the player appears to others, and the small things of the settings.
#pragma once

#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageUpdateName : Message<MessageUpdateName, 242> {
    std::string name;
    uint32_t upNameStatus = 0;  // 1: the first name, which is free
    uint64_t upNameTime = 0;    // server seconds
    uint32_t costMoney = 0;

    void write(Body& body) const {
        body.put("newName", name);
        body.FIELDS(upNameStatus);
    }
    void read(In in) {
        in.REQUIRED(costMoney);
        lacksAnswer = !in.optionalText("name", name);
        upNameTime = in.at("upNameTime").num<uint32_t>();
    }
};

// A name that the server suggests.
struct MessageGetRandomName : Message<MessageGetRandomName, 244> {
    std::string name;

    void write(Body& body) const { body.FIELDS(name); }
    void read(In in) { in.OPTIONAL(name); }
};

// The portraits that the player has unlocked.
struct MessageAccountIconList : Message<MessageAccountIconList, 315> {
    struct Icon {
        uint32_t faceId = 0;
        bool choose = false;  // it is the one in use
    };
    std::vector<Icon> list;

    void read(In in) {
        for (const In entry : in.items("list")) {
            const In face = entry.at("faceId");  // a number, or a text that begins with one
            Icon& icon = list.emplace_back();
            icon.faceId = face.isWhole() ? face.num<uint32_t>() : leadingInt(face.text());
            icon.choose = entry.at("choose").whole() != 0;
        }
    }
};

struct MessageChangeAccountIcon : Message<MessageChangeAccountIcon, 316> {
    uint32_t faceId = 0;

    void write(Body& body) const { body.FIELDS(faceId); }
    void read(In in) { lacksAnswer = !in.optional<uint32_t>("faceId", faceId); }
};

// Whether other players' comments float over the stages.
struct MessageBarrageSwitch : Message<MessageBarrageSwitch, 300> {
    bool isOpen = false;

    void write(Body& body) const { body.FIELDS(isOpen); }
};

// A gift code, and what it brings.
struct MessageGiftExchange : Message<MessageGiftExchange, 2039, GameWorld> {
    std::string cdkey;
    std::vector<ItemTmp> items;
    int64_t superMoney = 0;
    Finances finance;

    void write(Body& body) const { body.FIELDS(cdkey); }
    void read(In in) {
        items = readItems(in.at("items"));
        in.optional<int64_t>("superMoney", superMoney);
        addFinances(in.at("finance"), finance);
    }
};

}  // namespace qd
