#pragma once
#include <string>

// Which version this is, and where newer ones come from.
struct upgradeTemplate {
    std::string version;
    std::string resVersion;
    std::string url;
    std::string key;
};
extern upgradeTemplate resTemplate;

upgradeTemplate LoadAllUpgradeTemplates();
