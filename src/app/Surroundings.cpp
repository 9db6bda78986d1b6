#include "app/Surroundings.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "account/events.h"
#include "base/files.h"
#include "base/log.h"
#include "base/program.h"
#include "base/text.h"
#include "engine/drawing/canvas.h"
#include "engine/system/net.h"
#include "net/events.h"
#include "net/socket_events.h"
#include "wire/server_folder.h"

using base::Files;
namespace fs = std::filesystem;

namespace {

std::string projectFolder() { return base::findFolderAboveProgram("content/net.json"); }
std::string contentFolder() { return projectFolder() + "content/"; }

void printIfError(const char* text) {
    const std::string_view line = text;
    if (line.starts_with("error") || line.starts_with("[ERROR]") || line.starts_with("[FATAL]"))
        std::fprintf(stderr, "%s\n", text);
}

}  // namespace

std::string Surroundings::buildFolder() { return projectFolder() + "build/"; }

Surroundings::Surroundings(const CommandLine& line, Guest guest) : port(line.port) {
    if (!line.log) base::setLogSink(printIfError);
    Files::get().setSearchPaths({buildFolder() + "content/", contentFolder()});
    chooseHome(line.home, guest);
    if (port != 0)
        listeners.add(qd::ev::MessageError,
                      [](base::Event&) { DisconnectUI::whyNoServer = getUIString("UI_HOST_GONE"); });
    else if (guest != Guest::nobody)
        startServer(guest, guest == Guest::veteran ? "server/veteran.json" : line.account);
}

Surroundings::~Surroundings() {
    engine::HttpClient::get().shutDown();  // the server would wait for open connections
    server.reset();
    std::error_code ignored;
    if (!temporaryHome.empty()) fs::remove_all(temporaryHome, ignored);
}

void Surroundings::chooseHome(const std::string& wanted, Guest guest) {
    if (!wanted.empty()) {
        Files::get().setWritablePath(fs::absolute(wanted).string());
    } else if (guest != Guest::player) {
        temporaryHome = fs::temp_directory_path() / "lanternport-XXXXXX";
        mkdtemp(temporaryHome.data());
        Files::get().setWritablePath(temporaryHome);
    }
    Files::get().createDirectory(Files::get().getWritablePath());
}

std::string Surroundings::getClockFile() const {
    return server ? Files::get().getWritablePath() + "players" + ServerFile::clock : "";
}

void Surroundings::startServer(Guest guest, const std::string& account) {
    const std::string home = Files::get().getWritablePath();
    const std::string program = base::findFolderAboveProgram("gameserver") + "gameserver";
    std::vector<std::string> options = {"--data", contentFolder()};
    options.insert(options.end(), {"--updates", buildFolder() + "updates"});
    if (guest != Guest::player) options.push_back("--rehearsal");
    if (!account.empty()) options.insert(options.end(), {"--gifts", account});
    port = server.emplace(program, home + "players", options, home + "server.log").getPort();
    if (engine::findOwnServer().httpPort == 0) base::logError("%s", whyNoServer().logged.c_str());
    const auto revive = [this, home](base::Event&) {
        server->revive();
        const char* key = engine::findOwnServer().httpPort == 0 ? whyNoServer().textKey : "";
        DisconnectUI::whyNoServer = *key ? base::format(getUIString(key), {home}) : "";
    };
    listeners.add(qd::ev::MessageError, revive);
    listeners.add(qd::ev::SendingAgain, revive);  // what was in its way may be gone by now
    listeners.add(qd::ev::SocketServerConnectFailEvent, revive);
}

Surroundings::NoServer Surroundings::whyNoServer() const {
    const std::string home = Files::get().getWritablePath();
    if (server->isFolderGone()) return {"UI_HOME_GONE", home + " is gone"};
    if (const int obstacle = obstacleIn(home + "players")) {
        const bool isFull = obstacle == ENOSPC || obstacle == EDQUOT;
        return {isFull ? "UI_HOME_FULL" : "UI_HOME_FORBIDDEN",
                home + "players can't be used: " + std::strerror(obstacle)};
    }
    if (server->isShutOut())
        return {"UI_OTHER_GAME_OPEN", "Another version of the game is open: close all its windows"};
    return {"", "The local game server didn't start: see " + home + "server.log"};
}

bool openWindow(engine::Surface surface, const CommandLine& line) {
    const engine::Size size = line.tall ? engine::Size{1024, 768} : engine::Size{1280, 720};
    engine::Canvas::get().onlyForPictures = surface == engine::Surface::offscreen;
    engine::Director& director = engine::Director::get();
    director.setSurface(surface);
    director.createWindow("Lanternport", size.width, size.height);
    return director.hasWindow();
}
