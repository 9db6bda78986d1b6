#include "frame/write_ahead_log.h"

#include <cstdint>
#include <fstream>
#include <iterator>
#include <string_view>

namespace server {
namespace {

// The log's header, then its pages, each after a header of its own. Numbers have four bytes, the highest first.
constexpr size_t logHeader = 32, pageHeader = 24;
constexpr size_t pageSizeAt = 8, logSaltsAt = 16, logSumAt = 24;
constexpr size_t commitAt = 4, saltsAt = 8, sumAt = 16;

uint32_t numberAt(std::string_view text, size_t place) {
    uint32_t number = 0;
    for (const unsigned char byte : text.substr(place, 4)) number = number << 8 | byte;
    return number;
}

// Each sum goes on from that of the page before.
class RunningSum {
 public:
    explicit RunningSum(std::string_view log) : isHighestFirst(numberAt(log, 0) & 1) {}

    void add(std::string_view text) {
        for (size_t i = 0; i + 8 <= text.size(); i += 8) {
            first += wordAt(text, i) + second;
            second += wordAt(text, i + 4) + first;
        }
    }
    bool isAt(std::string_view text, size_t place) const {
        return numberAt(text, place) == first && numberAt(text, place + 4) == second;
    }

 private:
    uint32_t wordAt(std::string_view text, size_t place) const {
        const uint32_t word = numberAt(text, place);
        return isHighestFirst ? word : __builtin_bswap32(word);
    }

    const bool isHighestFirst;
    uint32_t first = 0, second = 0;
};

}  // namespace

bool hasDamagedLog(const std::string& database) {
    std::ifstream file(database + "-wal", std::ios::binary);
    const std::string text{std::istreambuf_iterator(file), {}};
    const std::string_view log = text;
    if (log.size() <= logHeader) return false;
    RunningSum sum(log);
    sum.add(log.substr(0, logSumAt));
    if (!sum.isAt(log, logSumAt)) return true;

    const std::string_view salts = log.substr(logSaltsAt, 8);
    const size_t step = pageHeader + numberAt(log, pageSizeAt);
    bool isCut = false;
    for (size_t at = logHeader; at + step <= log.size(); at += step) {
        const std::string_view page = log.substr(at, step), own = page.substr(saltsAt, 8);
        sum.add(page.substr(0, saltsAt));
        sum.add(page.substr(pageHeader));
        isCut |= own != salts || !sum.isAt(page, sumAt);
        const bool isLeftOver = own.substr(0, 4) != salts.substr(0, 4) && own.substr(4) != salts.substr(4);
        if (isCut && !isLeftOver && numberAt(page, commitAt) != 0) return true;  // what wasn't committed is no loss
    }
    return false;
}

}  // namespace server
