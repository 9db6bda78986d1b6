#pragma once

// The player's settings for sound and notices. They are stored as soon as they change.
class OptionManager {
 public:
    static void readInitValue();

    static bool isBackgroundMusicEnabled() { return bgMusicEnabled; }
    // Applied at once, or only remembered for whoever starts the music next.
    static void stopBackgroundMusic(bool apply);
    static void resumeBackgroundMusic(bool apply);

    static float getEffectsVolume() { return effectsVolume; }
    static void setEffectsVolume(float volume);  // 0 … 1

    // All sounds go through these two, so that a muted player hears none. False: there is no such sound.
    static bool playEffect(const char* file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    static bool playSound(const char* soundId, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);

    // Hidden notices come back on the next day.
    static bool getIsShowSystemNotice() { return isShowSystemNotice; }
    static void setIsShowSystemNotice(bool show);

 private:
    static void setMusic(bool on, bool apply);

    static inline bool bgMusicEnabled = true;
    static inline float effectsVolume = 1;
    static inline bool isShowSystemNotice = true;
};
