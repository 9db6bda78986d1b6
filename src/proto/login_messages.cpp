#include "proto/login_messages.h"

#include <algorithm>
#include <cctype>

#include "base/md5.h"
#include "core/clock.h"

namespace qd {

std::string encodeFormValue(const std::string& value) {
    std::string encoded;
    for (const char c : value) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte <= ' ' || byte == 127 || std::string_view("%&=+#").find(c) != std::string_view::npos) {
            encoded += '%';
            encoded += "0123456789ABCDEF"[byte >> 4];
            encoded += "0123456789ABCDEF"[byte & 15];
        } else {
            encoded += c;
        }
    }
    return encoded;
}

std::string MessagePlatformLogin::toJsonString() const {
    std::string form;
    const auto add = [&form](const char* key, const std::string& value) { form += key + encodeFormValue(value); };
    if (!user.empty() && !password.empty()) {
        add("user=", user);
        add("&password=", password);
    } else if (!sdkUser.empty()) {
        add("user=", sdkUser);
        add("&channelid=", channelId);
        add("&gameid=", gameId);
        add("&token=", token);
    } else if (!platformSid.empty()) {
        add("sid=", platformSid);
    }
    if (!my.empty()) {
        add("&my=", my);
    } else if (!best.empty()) {
        add("&best=", best);
    } else if (!list.empty()) {
        add("&list=", list);
    } else if (from != 0 && to != 0) {
        add("&from=", std::to_string(from));
        add("&to=", std::to_string(to));
    }
    return form;
}

void MessagePlatformLogin::read(In in) {
    in.OPTIONAL(user);
    in.optionalText("sid", platformSid);
    in.optionalText("channelid", channelId);
    for (const In id : in.items("allList")) allList.push_back(id.num<uint32_t>());
    for (const In entry : in.items("serverList")) {
        ServerTmp& server = serverList.emplace_back();
        entry.REQUIRED(server.serverId, server.gameServerId);
        entry.OPTIONAL(server.gameServerName, server.host, server.port, server.socketPort);
        entry.REQUIRED(server.status, server.isNew);
    }
    for (const In entry : in.items("accountList")) {
        AccountTmp& account = accountList.emplace_back();
        entry.REQUIRED(account.gameServerId);
        const In description = entry.at("description");
        description.OPTIONAL(account.name);
        description.REQUIRED(account.level);
        description.OPTIONAL(account.iconId);
    }
}

std::string MessageLogin::toJsonString() const {
    const auto time = GetCurrentTime() / 1000;
    std::string key = base::md5(salt + passportId + std::to_string(time));
    std::ranges::transform(key, key.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    Body body;
    body.FIELDS(op);
    body.put("sid", 1);
    body.FIELDS(svrId);
    body.put("dest", 1);
    body.obj("passport", [&] {
        body.FIELDS(passportId, time, svrId, spId, phoneModel, phoneManufacturer, systemVersion, machineId, key);
    });
    return body.text();
}

void MessageLogin::read(In in) {
    const In passport = in.at("passport");
    passport.optionalText("gId", passportId);
    lacksAnswer = !passport.optionalText("sid", sid);
    in.REQUIRED(svrId);
}

}  // namespace qd
