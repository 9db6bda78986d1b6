#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "app/command_line.h"
#include "app/gallery.h"
#include "app/screens.h"

using namespace engine;

namespace {

Size window{1280, 720};
const float secondsBeforeShot = 3.3f;  // so that actions are under way

Scene* sceneOf(const std::string& page) { return isScreen(page) ? sceneOfScreen(page) : Gallery::create(page); }

struct Game : Application {
    std::string page;

    bool onLaunch() override {
        Director::get().createWindow("Lanternport", window.width, window.height);
        if (!Director::get().hasWindow()) return false;
        Director::get().replaceScene(sceneOf(page));
        return true;
    }
};

// build/, wherever the program was started from.
std::string buildFolder() {
    char* found = SDL_GetBasePath();
    const std::filesystem::path programs = found ? found : "./";
    SDL_free(found);
    return (programs / "..").lexically_normal().string();
}

void findContent() {
    const std::string folder = buildFolder();
    Files::get().setSearchPaths({folder + "content/", folder + "../content/"});
}

bool hasDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string driver = SDL_GetCurrentVideoDriver();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return driver != "offscreen" && driver != "dummy";
}

bool openCanvas() {
    Director::get().setSurface(Surface::offscreen);
    Director::get().createWindow("Lanternport", window.width, window.height);
    return Director::get().hasWindow();
}

// Shows a page for a moment, on a clock of its own.
void visit(const std::string& page) {
    static ManualClock clock;
    Clock::set(&clock);
    Director::get().replaceScene(sceneOf(page));
    const float step = 1 / 20.0f;
    for (float passed = 0; passed < secondsBeforeShot; passed += step) {
        clock.advance(step);
        Director::get().step(step);
    }
}

int writeShot(const std::string& page, const std::string& file) {
    visit(page);
    if (!Director::get().saveFrame(file)) return 1;
    std::printf("%s\n", file.c_str());
    return 0;
}

int writeAllShots() {
    const std::string folder = buildFolder() + "shots/";
    Files::get().createDirectory(folder);
    int failed = 0;
    for (const std::string& page : Gallery::pageNames()) failed += writeShot(page, folder + page + ".png");
    return failed ? 1 : 0;
}

int listMissing() {
    for (const std::string& page : Gallery::pageNames()) visit(page);
    for (const std::string& name : Textures::get().missing()) std::printf("%s\n", name.c_str());
    return 0;
}

}  // namespace

int main(int count, char** words) {
    const std::optional<CommandLine> line = readCommandLine(count, words);
    if (!line) return 2;
    findContent();
    registerScreens();
    if (line->tall) window = {1024, 768};
    if (!line->open.empty() && !Gallery::hasPage(line->open) && !isScreen(line->open)) {
        std::fprintf(stderr, "There is no page or screen %s. There are:\n", line->open.c_str());
        for (const std::string& page : Gallery::pageNames()) std::fprintf(stderr, "  %s\n", page.c_str());
        for (const std::string& screen : screenNames()) std::fprintf(stderr, "  %s\n", screen.c_str());
        return 2;
    }

    const bool pictures = !line->shot.empty() || line->missing;
    if (!pictures && hasDisplay()) {
        Game game;
        game.page = line->open;
        return run(game);
    }
    if (!openCanvas()) return 1;
    if (line->missing) return listMissing();
    if (!line->shot.empty()) return writeShot(line->open, line->shot);
    std::printf("There is no display here. The pages as pictures:\n");
    return writeAllShots();
}
