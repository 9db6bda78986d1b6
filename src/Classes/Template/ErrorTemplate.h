#pragma once
#include <string>

// What to tell the player about an error code of the server, whatever its sign.
std::string getErrorString(int code);

void LoadAllErrorTemplates();
