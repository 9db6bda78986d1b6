// Getting in: the platform account, the list of servers, and the chosen game server.
#pragma once
#include "proto/message.h"

namespace qd {

// A text that the game server knows too, from the settings; the login key is made with it.
inline std::string loginSalt;

// A value of a url-encoded form, with the bytes escaped that would end it.
std::string encodeFormValue(const std::string& value);

struct ServerTmp {
    int serverId = 0;
    int gameServerId = 0;
    std::string gameServerName;
    int status = 0;  // 3: closed
    int isNew = 0;
    std::string host;
    std::string port;
    std::string socketPort;
};

// The player's role on one server.
struct AccountTmp {
    int gameServerId = 0;
    std::string name;
    int level = 0;
    int iconId = 1001;
};

// One form for the platform login and all questions about servers; which it is follows from the fields that are filled.
struct MessagePlatformLogin : Message<MessagePlatformLogin, 200, Nobody> {
    static constexpr const char* receiverKey = nullptr;
    std::string user;
    std::string password;
    int from = 0, to = 0;  // a page of the list
    std::string my;
    std::string best;
    std::string list;
    std::vector<ServerTmp> serverList;
    std::vector<AccountTmp> accountList;
    std::vector<uint32_t> allList;
    std::string platformSid;
    std::string channelId;
    std::string sdkUser;
    std::string gameId;
    std::string token;

    std::string toJsonString() const override;  // a form; never to be logged, it may hold the password
    void read(In in);
};

struct MessageLogin : Message<MessageLogin, 201, GameWorld> {
    std::string salt = loginSalt;
    std::string spId;  // the platform channel
    std::string phoneModel;
    std::string phoneManufacturer;
    std::string systemVersion;
    std::string machineId;

    std::string toJsonString() const override;
    void read(In in);
};

}  // namespace qd
