#pragma once

#include <string>

// What client and game server have agreed on, from "net.json" in the search folders. Never in a log.
struct NetSettings {
    std::string packingKey;  // eight capital letters
    std::string loginSalt;
    std::string machineId;  // of this computer, for hosts that don't tell one

    // Reads the file and puts key and salt to use; false when it is missing or incomplete.
    static bool load();
    static const NetSettings& get();
};
