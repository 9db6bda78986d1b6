#pragma once

#include <memory>

#include "base/object.h"

namespace engine {

using namespace base;

// One piece of music and any number of effects. Without a sound device, or with a file that
// can't be read, everything goes on in silence.
struct Audio {
    static Audio& get();

    void preloadMusic(Str file);
    void playMusic(Str file, bool loop = true);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();  // after stopMusic: from its beginning
    bool isMusicPlaying() const;
    void setMusicVolume(float);  // 0 … 1

    // Returns the effect's id, 0 when it can't be played. Pitch is always 1.
    unsigned playEffect(Str file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    void stopEffect(unsigned id);
    void setEffectsVolume(float);  // 0 … 1
    float getEffectsVolume() const;

 private:
    Audio();
    ~Audio();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace engine
