#pragma once

#include <string>

namespace server {

// What is committed stands in a log beside the database until it is taken over. After a kill SQLite reads that log up
// to the first damaged page, and forgets what follows without a word. To be asked before the database is opened.
bool hasDamagedLog(const std::string& database);

}  // namespace server
