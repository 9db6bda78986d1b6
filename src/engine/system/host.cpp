#include "engine/system/host.h"

namespace engine {
namespace {

HostActivity* chosen = nullptr;

}  // namespace

HostActivity& HostActivity::get() {
    static HostActivity without;
    return chosen ? *chosen : without;
}

void HostActivity::set(HostActivity* host) { chosen = host; }

}  // namespace engine
