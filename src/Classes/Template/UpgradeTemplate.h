#pragma once
#include <string>

// Which version this is, and where newer ones come from.
struct upgradeTemplate {
    std::string version, resVersion, url, key;
};
extern upgradeTemplate resTemplate;

upgradeTemplate LoadAllUpgradeTemplates();
