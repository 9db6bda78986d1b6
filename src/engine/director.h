#pragma once

#include <memory>

#include "engine/node.h"

namespace engine {

struct Application : Interface {
    // Bits of the surface. Depth and stencil would cost a driver that draws in software its quick ways.
    int red = 8;
    int green = 8;
    int blue = 8;
    int alpha = 8;

    // Makes the window and names the first scene; false ends the program.
    virtual bool onLaunch() = 0;
    virtual void onBackground() {}
    virtual void onForeground() {}
    // However the program is closed. What is said to a server now still gets there.
    virtual void onEnd() {}
};

// A window, memory to draw to, or neither.
enum class Surface { window, offscreen, none };

// Runs frames until Director::end().
int run(Application&, Surface = Surface::window);

// The window, the running scene and the frame loop.
struct Director {
    static Director& get();

    bool hasWindow() const;
    // What createWindow makes; run() sets it.
    void setSurface(Surface);
    // The zoom only changes the window's size on the screen.
    void createWindow(Str title, float width, float height, float zoom = 1);
    void closeWindow();

    // The design's width is fixed, the height follows the window's shape.
    void setDesignSize(Size);
    Size getDesignSize() const;
    Size getWindowSize() const;
    Size getVisibleSize() const;

    void setFrameInterval(double seconds);
    // Seconds the last frame stood for, before the scheduler's time scale.
    float getFrameTime() const;
    void startLoop();
    // From now on only the notice of the player's return still comes.
    void stopLoop();
    void end();

    // Acts at the start of the next frame; the last call wins.
    void replaceScene(Scene*);
    // Null before the first scene.
    Scene* getRunningScene() const;

    // One frame by hand.
    void step(float dt);
    // The last frame as a picture; "" only draws it. False without a surface.
    bool saveFrame(Str pngFile);

    ValueMap options;  // "forceNoETC"

 private:
    friend int run(Application&, Surface);
    Director();
    ~Director();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace engine
