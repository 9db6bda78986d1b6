#include "wire/settings.h"

#include "Classes/Template/Row.h"
#include "proto/login_messages.h"
#include "wire/packing.h"

namespace {

NetSettings settings;

}

const NetSettings& NetSettings::get() { return settings; }

bool NetSettings::load() {
    qd::DataFile file("net.json");
    settings = {};
    qd::Row row(file.object(), file);
    row.text("packingKey", settings.packingKey);
    row.text("loginSalt", settings.loginSalt);
    row.text("machineId", settings.machineId);
    qd::loginSalt = settings.loginSalt;
    return setPackingKey(settings.packingKey) && !settings.loginSalt.empty();
}
