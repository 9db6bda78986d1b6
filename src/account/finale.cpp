#include "account/finale.h"

#include <utility>
#include <vector>

namespace qd {

namespace {

bool isFinaleShown = false;
std::vector<std::function<void()>> untold;

}  // namespace

void beginFinale() { isFinaleShown = true; }

void afterFinale(std::function<void()> tell) { isFinaleShown ? untold.push_back(std::move(tell)) : tell(); }

void endFinale() {
    isFinaleShown = false;
    for (const auto& tell : std::exchange(untold, {})) tell();
}

}  // namespace qd
