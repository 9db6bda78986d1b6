#include "engine/director.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <thread>

#include "base/clock.h"
#include "base/event.h"
#include "base/frame_steps.h"
#include "base/log.h"
#include "engine/drawing/canvas.h"
#include "engine/input.h"
#include "engine/system/net.h"
#include "engine/system/touch_screen.h"
#include "engine/widgets/tree.h"
#include "engine/widgets/wheel.h"

namespace engine {
namespace {

struct NoApplication : Application {
    bool onLaunch() override { return true; }
};

// Other digits and letters are known by their character.
int keyCodeOf(SDL_Keycode key) {
    static const std::map<SDL_Keycode, int> codes = {
        {SDLK_ESCAPE, keyBack}, {SDLK_AC_BACK, keyBack}, {SDLK_SPACE, keyFire}, {SDLK_LEFT, keyLeft},
        {SDLK_RIGHT, keyRight}, {SDLK_UP, keyUp},        {SDLK_DOWN, keyDown},  {SDLK_F10, keyQuit},
        {SDLK_RETURN, '\r'},    {SDLK_KP_ENTER, '\r'},   {SDLK_a, keyLeft},     {SDLK_d, keyRight},
        {SDLK_w, keyUp},        {SDLK_s, keyDown},       {SDLK_q, 'Q'},         {SDLK_r, 'R'},
        {SDLK_e, 'E'},          {SDLK_f, 'F'},
    };
    if (key >= SDLK_1 && key <= SDLK_7) return key;
    const auto found = codes.find(key);
    return found == codes.end() ? 0 : found->second;
}

// The only notices that still count while the loop is stopped.
bool isReturnOrEnd(const SDL_Event& event) {
    return event.type == SDL_QUIT || event.type == SDL_APP_DIDENTERFOREGROUND ||
           (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_RESTORED);
}

// What keys without a letter mean to someone who types; "" is nothing.
std::string typedBy(SDL_Keycode key) {
    if (key == SDLK_BACKSPACE) return "\b";
    if (key == SDLK_TAB) return "\t";
    return "";
}

}  // namespace

struct Director::Inner {
    NoApplication nobody;
    Application* application = &nobody;
    Surface surface = Surface::none;
    Size design{1920, 1080};
    double frameInterval = 1.0 / 60;
    float frameTime = 1.0f / 60;
    int64_t lastFrame = 0;  // ns; 0: none since the loop was started
    bool looping = true;
    bool ended = false;
    bool mouseDown = false;

    Ref<Scene> running;
    Ref<Scene> next;

    void changeScene() {
        if (!next) return;
        if (running != next) leaveScene();
        running = std::exchange(next, nullptr);
        NodeTree::enter(*running);
    }

    void leaveScene() {
        const Ref<Scene> old = std::exchange(running, nullptr);
        if (!old) return;
        NodeTree::exit(*old);
        NodeTree::cleanUp(*old);
    }

    Vec2 fromWindow(float x, float y) const {
        int width = 1;
        int height = 1;
        SDL_GetWindowSize(Canvas::get().getWindow(), &width, &height);
        return fromShare(x / static_cast<float>(std::max(width, 1)), y / static_cast<float>(std::max(height, 1)));
    }

    static Vec2 fromShare(float x, float y) {
        const Size world = Director::get().getWindowSize();
        const Vec2 share = Canvas::get().toPicture({x, y});
        return {share.x * world.width, share.y * world.height};
    }

    void goToBackground() {
        Input::get().letAllGo();
        mouseDown = false;
        application->onBackground();
    }

    void handleWindow(const SDL_WindowEvent& event) {
        if (event.event == SDL_WINDOWEVENT_MINIMIZED) goToBackground();
        if (event.event == SDL_WINDOWEVENT_RESTORED) application->onForeground();
    }

    // Touch screens also send mouse events for their touches; those are left out.
    void handleMouse(const SDL_Event& event) {
        const bool moves = event.type == SDL_MOUSEMOTION;
        if ((moves ? event.motion.which : event.button.which) == SDL_TOUCH_MOUSEID) return;
        if (moves) {
            isByKeys = false;
            if (mouseDown) Input::get().touch(TouchType::moved, fromWindow(event.motion.x, event.motion.y));
            return;
        }
        if (event.button.button != SDL_BUTTON_LEFT) return;
        const Vec2 at = fromWindow(event.button.x, event.button.y);
        const bool isLift = event.type == SDL_MOUSEBUTTONUP;
        // After a release that got lost the platform doesn't tell the next press.
        if (isLift && !mouseDown) Input::get().touch(TouchType::began, at);
        mouseDown = !isLift;
        Input::get().touch(isLift ? TouchType::ended : TouchType::began, at);
    }

    void handleWheel(const SDL_MouseWheelEvent& event) const {
        if (!running || mouseDown) return;
        turnWheel(*running, fromWindow(event.mouseX, event.mouseY), {event.preciseX, event.preciseY});
    }

    static void handleFinger(const SDL_TouchFingerEvent& event) {
        const TouchType type = event.type == SDL_FINGERDOWN ? TouchType::began
                               : event.type == SDL_FINGERUP ? TouchType::ended
                                                            : TouchType::moved;
        Input::get().touch(type, fromShare(event.x, event.y), static_cast<int>(event.fingerId) + 1);
    }

    static void handleKey(const SDL_KeyboardEvent& event) {
        const bool down = event.type == SDL_KEYDOWN;
        if (const std::string typed = typedBy(event.keysym.sym); down && !typed.empty()) Input::get().type(typed);
        const bool isLetter = event.keysym.sym >= SDLK_SPACE && event.keysym.sym < SDLK_DELETE;
        const int code = down && isLetter && Input::get().isTyping() ? 0 : keyCodeOf(event.keysym.sym);
        if ((code != 0 || !down) && event.repeat == 0) Input::get().key(code, down, event.keysym.scancode);
    }

    void handle(const SDL_Event& event) {
        switch (event.type) {
            case SDL_QUIT:
                Director::get().end();
                break;
            case SDL_WINDOWEVENT:
                handleWindow(event.window);
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                goToBackground();
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                application->onForeground();
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
            case SDL_MOUSEMOTION:
                handleMouse(event);
                break;
            case SDL_MOUSEWHEEL:
                handleWheel(event.wheel);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERUP:
            case SDL_FINGERMOTION:
                handleFinger(event.tfinger);
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                handleKey(event.key);
                break;
            case SDL_TEXTINPUT:
                Input::get().type(event.text.text);
                break;
            default:
                break;
        }
    }

    void readEvents() {
        if (!Canvas::get().isOpen()) return;
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (looping || isReturnOrEnd(event)) handle(event);
        }
    }

    void move(float seconds) {
        frameTime = seconds;
        const float scaled = seconds * Scheduler::get().getTimeScale();
        RunningActions::beginFrame();
        changeScene();
        Input::get().noteFrame(seconds);
        readEvents();
        runMainThreadQueue();
        Scheduler::get().step(scaled);
        RunningActions::step(scaled);
    }

    void draw() {
        if (!Canvas::get().isOpen()) return;
        static Batch batch;
        Canvas::get().beginFrame();
        if (running) NodeTree::collect(*running, batch);
        batch.flush(Director::get().getWindowSize());
    }

    // Seconds since the last frame.
    // When the machine has slept, what was going on goes on from there.
    float measureFrame() {
        constexpr double longest = 0.25;
        const int64_t now = Clock::get().steadyNs();
        const int64_t last = std::exchange(lastFrame, now);
        return last == 0 ? 1.0f / 60 : static_cast<float>(std::min(static_cast<double>(now - last) / 1e9, longest));
    }

    void runFrame() {
        const auto start = std::chrono::steady_clock::now();
        looping ? Director::get().step(measureFrame()) : readEvents();
        std::this_thread::sleep_until(start + std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                                  std::chrono::duration<double>(frameInterval)));
    }
};

Director::Director() : inner(std::make_unique<Inner>()) {}
Director::~Director() = default;

Director& Director::get() {
    static auto* only = new Director;
    return *only;
}

bool Director::hasWindow() const { return Canvas::get().isOpen(); }
void Director::setSurface(Surface surface) { inner->surface = surface; }

void Director::createWindow(Str title, float width, float height, float zoom) {
    if (inner->surface == Surface::none) return;
    const bool again = hasWindow();
    Canvas::get().open(inner->surface, title, static_cast<int>(width * zoom), static_cast<int>(height * zoom),
                       *inner->application);
    if (again) Events::get().dispatch("event_renderer_recreated");
}

void Director::closeWindow() { Canvas::get().close(); }

void Director::setDesignSize(Size size) { inner->design = size; }
Size Director::getDesignSize() const { return inner->design; }

Size Director::getWindowSize() const {
    const Size shape = Canvas::get().getShape();
    if (shape.width <= 0 || shape.height <= 0) return inner->design;
    return {inner->design.width, inner->design.width * shape.height / shape.width};
}

Size Director::getVisibleSize() const { return getWindowSize(); }

void Director::setFrameInterval(double seconds) { inner->frameInterval = std::max(seconds, 0.0); }
float Director::getFrameTime() const { return inner->frameTime; }

void Director::startLoop() {
    inner->looping = true;
    inner->lastFrame = 0;
}

void Director::stopLoop() { inner->looping = false; }

void Director::end() {
    if (std::exchange(inner->ended, true)) return;
    startLoop();  // answers come with the frames
    inner->application->onEnd();
}

void Director::replaceScene(Scene* scene) { inner->next = scene; }
Scene* Director::getRunningScene() const { return inner->running; }

void Director::step(float dt) {
    const float usual = FrameSteps::usual;
    const long steps = usual > 0 ? std::max(1L, std::lround(dt / usual)) : 1;
    const float step = dt / static_cast<float>(steps);
    for (long left = steps - 1; left >= 0; --left) {
        FrameSteps::behindMs = std::lround(std::ceil(1000 * step * static_cast<float>(left) - 0.01f));
        inner->move(step);
    }
    if (hasWindow() && !Canvas::get().onlyForPictures) {
        inner->draw();
        Canvas::get().show();
    }
    drainReleases();
}

bool Director::saveFrame(Str pngFile) {
    if (!hasWindow()) return false;
    inner->draw();  // what was shown is no longer there to read
    return pngFile.empty() || Canvas::get().savePicture(pngFile);
}

int run(Application& application, Surface surface) {
    Director::Inner& director = *Director::get().inner;
    director.application = &application;
    director.surface = surface;
    director.ended = false;
    Director::get().startLoop();
    const bool launched = application.onLaunch();
    while (launched && !director.ended) director.runFrame();
    constexpr std::chrono::seconds grace(5);  // for a server that is slow, or just being started anew
    const auto lastMoment = std::chrono::steady_clock::now() + grace;
    while (HttpClient::get().getOutstanding() > 0 && std::chrono::steady_clock::now() < lastMoment) director.runFrame();
    director.next = nullptr;
    director.leaveScene();
    drainReleases();
    Director::get().closeWindow();
    director.application = &director.nobody;
    return launched ? 0 : 1;
}

}  // namespace engine
