// Which handlers really run, for `game --moves`.
#pragma once

#include <set>
#include <string>

void beginHandlerCensus();  // of the handlers that are made from now on
const std::set<std::string>& handlersThatNeverRan();
