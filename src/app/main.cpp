#include <SDL.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "app/Surroundings.h"
#include "app/Tour.h"
#include "app/gallery.h"
#include "app/sample_account.h"
#include "app/samples.h"
#include "app/screens.h"
#include "engine/canvas.h"

using Guest = Surroundings::Guest;

namespace {

constexpr float secondsIntoPage = 3.3f;  // so that the gallery's actions are under way

bool hasDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string driver = SDL_GetCurrentVideoDriver();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return driver != "offscreen" && driver != "dummy";
}

bool openWindow(Surface surface, const CommandLine& line) {
    const Size size = line.tall ? Size{1024, 768} : Size{1280, 720};
    Canvas::get().onlyForPictures = surface == Surface::offscreen;
    Director::get().setSurface(surface);
    Director::get().createWindow("Lanternport", size.width, size.height);
    return Director::get().hasWindow();
}

// Screens and pages of the gallery, by themselves.

std::vector<std::string> allNames() {
    std::vector<std::string> names = Gallery::pageNames();
    std::ranges::copy(sampleNames(), std::back_inserter(names));
    return names;
}

bool isKnown(const std::string& name) {
    if (name == "gallery" || std::ranges::count(allNames(), name) > 0) return true;
    std::fprintf(stderr, "There is no page or screen %s. There are:\n", name.c_str());
    for (const std::string& known : allNames()) std::fprintf(stderr, "  %s\n", known.c_str());
    return false;
}

// Answers the seconds until it is worth a picture.
float show(const std::string& name) {
    if (name != "gallery" && !Gallery::hasPage(name)) return showSample(name);
    Director::get().replaceScene(Gallery::create(name == "gallery" ? "" : name));
    return secondsIntoPage;
}

bool writePicture(ManualFrames& frames, const std::string& name, const std::string& file) {
    frames.pass(show(name));
    if (!Director::get().saveFrame(file)) return false;
    std::printf("%s\n", file.c_str());
    return true;
}

struct Showcase : Application {
    std::string name;

    bool onLaunch() override {
        show(name);
        return true;
    }
};

bool showOne(const CommandLine& line) {
    if (!isKnown(line.open)) return false;
    const bool inWindow = line.shot.empty() && hasDisplay();
    const Surroundings surroundings(line, Guest::veteran);
    if (!openWindow(inWindow ? Surface::window : Surface::offscreen, line)) return false;
    {
        ManualFrames frames;
        if (!logInSampleAccount(frames, surroundings.getPort())) return false;
        if (!inWindow) return writePicture(frames, line.open, line.shot.empty() ? line.open + ".png" : line.shot);
    }
    Showcase showcase;
    showcase.name = line.open;
    return run(showcase) == 0;
}

bool showAll(const CommandLine& line) {
    const Surroundings surroundings(line, Guest::veteran);
    ManualFrames frames;
    if (!openWindow(Surface::offscreen, line) || !logInSampleAccount(frames, surroundings.getPort())) return false;
    if (!line.shots.empty()) std::filesystem::create_directories(line.shots);
    for (const std::string& name : allNames()) {
        if (line.shots.empty())
            frames.pass(show(name));
        else if (!writePicture(frames, name, line.shots + "/" + name + ".png"))
            return false;
    }
    if (line.missing)
        for (const std::string& name : Textures::get().missing()) std::printf("%s\n", name.c_str());
    return true;
}

}  // namespace

int main(int count, char** words) {
    std::optional<CommandLine> line = readCommandLine(count, words);
    if (!line) return 2;
    registerScreens();
    if (line->open.empty() && !line->missing && line->shots.empty()) line->open = "gallery";
    return (line->open.empty() ? showAll(*line) : showOne(*line)) ? 0 : 1;
}
