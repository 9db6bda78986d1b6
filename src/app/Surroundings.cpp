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
#include "net/server_folder.h"
#include "net/socket_events.h"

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
    if (port == 0 && guest != Guest::nobody)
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
    if (engine::findOwnServer().httpPort == 0) {
        if (const int obstacle = obstacleIn(home + "players"))
            base::logError("%splayers can't be used: %s", home.c_str(), std::strerror(obstacle));
        else if (server->isShutOut())
            base::logError("Another version of the game is open: close all its windows");
        else
            base::logError("The local game server didn't start: see %sserver.log", home.c_str());
    }
    const auto revive = [this](base::Event&) {
        server->revive();
        DisconnectUI::whyNoServer = whyNoServer();
    };
    listeners.add(qd::ev::MessageError, revive);
    listeners.add(qd::ev::SendingAgain, revive);  // what was in its way may be gone by now
    listeners.add(qd::ev::SocketServerConnectFailEvent, revive);
}

std::string Surroundings::whyNoServer() const {
    if (engine::findOwnServer().httpPort != 0) return "";
    const std::string home = Files::get().getWritablePath();
    if (server->isFolderGone()) return base::format(getUIString("UI_HOME_GONE"), {home});
    const int obstacle = obstacleIn(home + "players");
    if (obstacle == ENOSPC || obstacle == EDQUOT) return getUIString("UI_HOME_FULL");
    if (obstacle != 0) return base::format(getUIString("UI_HOME_FORBIDDEN"), {home});
    return server->isShutOut() ? getUIString("UI_OTHER_GAME_OPEN") : "";
}

bool openWindow(engine::Surface surface, const CommandLine& line) {
    const engine::Size size = line.tall ? engine::Size{1024, 768} : engine::Size{1280, 720};
    engine::Canvas::get().onlyForPictures = surface == engine::Surface::offscreen;
    engine::Director& director = engine::Director::get();
    director.setSurface(surface);
    director.createWindow("Lanternport", size.width, size.height);
    return director.hasWindow();
}
