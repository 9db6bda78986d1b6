#pragma once

#include <string>
#include <unordered_map>

#include "base/value.h"

struct ShakeScreenTemplateInfo {
    int tmpId = 0;
    bool isDrop = false;
};

// The shakes of the field, by the names that moves and effects call them.
class ShakeScreenTemplateManager {
 public:
    static ShakeScreenTemplateManager* getInstance();

    void init();  // reads both files anew
    void initWithFile(const std::string& file);
    void loadConfig(const std::string& file);

    const base::Value& getTemplate(const std::string& handleName) const;  // the null value when there is none
    bool getIsDrop(const std::string& handleName) const;

 private:
    std::unordered_map<int, base::Value> templates;  // their "contents" by frame
    std::unordered_map<std::string, ShakeScreenTemplateInfo> configs;
};
