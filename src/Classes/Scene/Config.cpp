/*
 * Reads the start settings from a JSON file into one shared object. The first getInstance creates
 * and fills it, later calls return the same one, and it lives until the program ends.
 */
#include "Classes/Scene/Config.h"

#include "Classes/Template/Row.h"

// The language runs the initialiser of a local static once, even if several threads call at the
// same time.
Config* Config::getInstance() {
    static Config* const only = [] {
        auto* config = new Config;
        config->load();
        return config;
    }();
    return only;
}

void Config::load() {
    qd::DataFile file("config.json", {nullptr});  // a game without one starts, too
    // An unreadable file leaves every field as it was, on a reload too.
    if (!file.isParsed()) return;
    qd::Row row(file.object(), file);
    qd::Row version = row.object("versionInfo");
    version.integer("major", versionMajor);
    version.integer("minor", versionMinor);
    version.integer("patch", versionPatch);
    version.integer("hotfix", versionHotfix);
    row.integer("buildNumber", buildNumber);
    row.text("versionDisplay", versionDisplay);
    qd::Row screen = row.object("screenSize");
    screen.number("width", screenWidth);
    screen.number("height", screenHeight);
    row.number("designScale", designScale);
    row.text("sdkType", sdkType);
    row.text("startPicName", startPicName);
    row.text("startHealthPicName", startHealthPicName);
    row.text("startVideoName", startVideoName);
    row.flag("openGuideIndexRecord", openGuideIndexRecord);
}
