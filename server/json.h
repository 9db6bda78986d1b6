#pragma once

#include <nlohmann/json.hpp>

// Keeps the order of its keys.
using Json = nlohmann::ordered_json;
