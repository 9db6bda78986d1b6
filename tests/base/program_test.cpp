/*
 * Runs readOptions over a table of command lines with the same five options and compares what it
 * stored as one printed line. A command line it turns down shows as "?". The variables are made
 * anew for each row, so options a row leaves out show their starting values.
 */
#include "base/program.h"

#include <gtest/gtest.h>

TEST(Program, understandsItsOptionsOrSaysSo) {
    // The word after --check is optional: when "--port" follows, it counts as left out and the
    // text stays empty. 99999999999 is refused because it doesn't fit an int.
    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{}, "0 0 0.0 '' 0"},
        {{"--log", "--port", "8600"}, "1 8600 0.0 '' 0"},
        {{"--late", "0.3", "--ids", "3,4,5"}, "0 0 0.3 '' 3"},
        {{"--check", "--port", "-1"}, "0 -1 0.0 '' 0"},
        {{"--check", "Mail"}, "0 0 0.0 'Mail' 0"},
        {{"--port"}, "?"},
        {{"--port", "eight"}, "?"},
        {{"--port", "8600x"}, "?"},
        {{"--port", "99999999999"}, "?"},
        {{"--ids", "3,,5"}, "?"},
        {{"--colour"}, "?"},
        {{"8600"}, "?"},
    };
    for (const auto& [given, expected] : cases) {
        int port = 0;
        float late = 0;
        bool log = false, check = false;
        std::string only;
        std::vector<uint32_t> ids;
        std::vector<const char*> words{"game"};
        // The first word stands for the program and is skipped; a bare "8600" after it is refused.
        words.insert(words.end(), given.begin(), given.end());
        const bool isUnderstood = base::readOptions(int(words.size()), words.data(),
                                                    {{"--port", {&port}},
                                                     {"--late", {&late}},
                                                     {"--log", {&log}},
                                                     {"--check", {&check, &only}},
                                                     {"--ids", {&ids}}});
        char told[100];
        std::snprintf(told, sizeof told, "%d %d %.1f '%s' %zu", log, port, late, only.c_str(), ids.size());
        EXPECT_EQ(isUnderstood ? told : std::string("?"), expected) << testing::PrintToString(given);
    }
}
