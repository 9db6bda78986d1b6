// The tables of a store. Each row has a check sum, which SQLite works out when it is written.
#pragma once

#include <string>

#include "frame/Database.h"

namespace server {

// False when the file itself is damaged. One that is empty gets its tables, one of an older game new ones; one of a
// newer game is refused.
bool prepareTables(Database& database);

bool areWhole(Database& database);

// Rows that are damaged give way to those of the good copy. A document takes along all others of its owner, which have
// to fit it; but what the whole town shares stands for itself.
void mendTables(Database& database, const std::string& goodCopy);

}  // namespace server
