// What the screens would show, as lines of text.
#pragma once

#include <optional>

#include "account/StageEndMsg.h"

void printServers();
void printAccount();
void printResult(uint32_t stageId, const std::optional<qd::StageEndMsg>& end);  // without an end it was lost
