#pragma once
#include <string>

// The texts of the game. A key without a text is shown as it is.
const std::string& getUIString(const std::string& key);

void LoadAllStringTemplates();
