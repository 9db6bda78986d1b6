/*
 * Plays one piece of music and up to 32 effects at a time through SDL_mixer. Inner keeps the
 * wanted state beside the mixer's own; without a sound device, file, state and volume of the music
 * are still tracked while nothing sounds. The music plays from the one buffer musicBytes, and
 * effects are loaded once and kept by file name. playEffect() gives out ids, which stopEffect()
 * looks up in the table of channels.
 */
#include "engine/system/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <map>
#include <vector>

#include "base/files.h"
#include "base/log.h"

namespace engine {
namespace {

constexpr int channelCount = 32;

// Maps 0 to 1 onto the mixer's 0 to 128: 0.5 gives 64, and 1.7 is cut to 128.
int mixerVolume(float volume) { return static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME); }

}  // namespace

struct Audio::Inner {
    bool open = false;

    std::string musicFile;  // remembered after it was stopped, too
    std::vector<uint8_t> musicBytes;
    Mix_Music* music = nullptr;
    bool looping = true;
    enum { stopped, playing, paused } state = stopped;
    float musicVolume = 1;

    // What was last started on a channel; it stays here after the sound has ended.
    struct Channel {
        unsigned id = 0;
        float gain = 1;
    };
    std::map<std::string, Mix_Chunk*> effects;  // null: can't be read
    Channel channels[channelCount];
    unsigned lastId = 0;
    float effectsVolume = 1;

    Inner() {
        // Both return 0 when they succeed. If one fails, open stays false, and the other methods
        // then keep away from the mixer.
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) || Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024)) {
            log("no sound: %s", SDL_GetError());
            return;
        }
        open = true;
        Mix_AllocateChannels(channelCount);
    }

    void load(Str file) {
        if (file == musicFile && music) return;
        // Halted and freed before musicBytes changes, because the mixer reads from these bytes
        // while it plays.
        Mix_HaltMusic();
        Mix_FreeMusic(music);
        music = nullptr;
        musicFile = file;
        musicBytes = Files::get().readBytes(file);
        if (!musicBytes.empty()) {
            music = Mix_LoadMUS_RW(SDL_RWFromConstMem(musicBytes.data(), static_cast<int>(musicBytes.size())), 1);
        }
        if (!music) logOnce("sound " + file, "%s: not a sound", file.c_str());
    }

    Mix_Chunk* effect(Str file) {
        const auto known = effects.find(file);
        if (known != effects.end()) return known->second;
        // These bytes may go after loading, because the chunk holds its own samples.
        const std::vector<uint8_t> bytes = Files::get().readBytes(file);
        Mix_Chunk* chunk = nullptr;
        if (!bytes.empty()) chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
        if (!chunk) logOnce("sound " + file, "%s: not a sound", file.c_str());
        // A null is stored, too, so a file that can't be used is read just once.
        return effects[file] = chunk;
    }
};

// Lives as long as the program: the mixer's thread may still be reading from it at the end.
Audio& Audio::get() {
    static Audio* only = new Audio;
    return *only;
}

Audio::Audio() : inner(std::make_unique<Inner>()) {}
Audio::~Audio() = default;

// There is room for one piece: another one that plays gives way.
void Audio::preloadMusic(Str file) {
    if (file != inner->musicFile) stopMusic();
    if (inner->open) inner->load(file);
    // Needed where there is no device and load() wasn't called, so that resumeMusic() knows the
    // piece.
    inner->musicFile = file;
}

void Audio::playMusic(Str file, bool loop) {
    inner->looping = loop;
    inner->state = Inner::playing;
    if (!inner->open) {
        inner->musicFile = file;
        return;
    }
    inner->load(file);
    if (!inner->music) return;
    Mix_VolumeMusic(mixerVolume(inner->musicVolume));
    Mix_PlayMusic(inner->music, loop ? -1 : 0);
}

void Audio::stopMusic() {
    inner->state = Inner::stopped;
    if (inner->open) Mix_HaltMusic();
}

void Audio::pauseMusic() {
    if (inner->state != Inner::playing) return;
    inner->state = Inner::paused;
    if (inner->open) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    // After a stop or a preload the piece starts from its beginning, with the loop flag of the
    // last playMusic(). The name is copied because playMusic() writes musicFile itself.
    if (inner->state == Inner::stopped && !inner->musicFile.empty())
        return playMusic(std::string(inner->musicFile), inner->looping);
    if (inner->state != Inner::paused) return;
    inner->state = Inner::playing;
    if (inner->open) Mix_ResumeMusic();
}

bool Audio::isMusicPlaying() const {
    // The mixer counts paused music as playing, so the state is asked as well; the state alone
    // wouldn't notice that a piece has run out.
    const bool wanted = inner->state == Inner::playing;
    return inner->open ? wanted && Mix_PlayingMusic() : wanted;
}

void Audio::setMusicVolume(float volume) {
    inner->musicVolume = std::clamp(volume, 0.0f, 1.0f);
    if (inner->open) Mix_VolumeMusic(mixerVolume(inner->musicVolume));
}

unsigned Audio::playEffect(Str file, bool loop, float, float pan, float gain) {
    Mix_Chunk* chunk = inner->open ? inner->effect(file) : nullptr;
    // The first -1 lets the mixer choose a free channel. When all are busy it returns -1, and the
    // caller gets 0, which stopEffect() ignores.
    const int channel = chunk ? Mix_PlayChannel(-1, chunk, loop ? -1 : 0) : -1;
    if (channel < 0) return 0;
    inner->channels[channel] = {++inner->lastId, gain};
    Mix_Volume(channel, mixerVolume(gain * inner->effectsVolume));
    // The side away from the sound gets quieter: pan 0.5 gives 127 left and 255 right, pan -1
    // gives 255 and 0.
    const float side = std::clamp(pan, -1.0f, 1.0f);
    Mix_SetPanning(channel, static_cast<uint8_t>(255 * std::min(1.0f, 1 - side)),
                   static_cast<uint8_t>(255 * std::min(1.0f, 1 + side)));
    return inner->lastId;
}

// A channel that was used again has a new id, so the id of an effect that ended earlier doesn't
// stop its successor.
void Audio::stopEffect(unsigned id) {
    for (int i = 0; id && inner->open && i < channelCount; ++i) {
        if (inner->channels[i].id == id) Mix_HaltChannel(i);
    }
}

void Audio::setEffectsVolume(float volume) {
    inner->effectsVolume = std::clamp(volume, 0.0f, 1.0f);
    // The gain kept for each channel lets running effects follow: gain 0.5 at volume 0.5 gives 32
    // of 128.
    for (int i = 0; inner->open && i < channelCount; ++i) {
        Mix_Volume(i, mixerVolume(inner->channels[i].gain * inner->effectsVolume));
    }
}

float Audio::getEffectsVolume() const { return inner->effectsVolume; }

}  // namespace engine
