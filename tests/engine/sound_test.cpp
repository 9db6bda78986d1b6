#include "engine/system/sound.h"

#include <SDL_mixer.h>

#include "finger.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct SoundTest : FingerStage {
    // A second of silence, or of less than that.
    static std::string wave(uint32_t bytes) {
        std::string file = "RIFF....WAVEfmt ";
        const auto number = [&file](uint32_t value, int size) {
            for (int i = 0; i < size; ++i) file += static_cast<char>(value >> (8 * i));
        };
        number(16, 4);
        number(1, 2);  // plain samples, one channel
        number(1, 2);
        number(8000, 4);
        number(8000, 4);
        number(1, 2);
        number(8, 2);
        file += "data";
        number(bytes, 4);
        file.append(bytes, '\x80');
        const uint32_t length = static_cast<uint32_t>(file.size()) - 8;
        for (int i = 0; i < 4; ++i) file[4 + i] = static_cast<char>(length >> (8 * i));
        return file;
    }
};

}  // namespace

TEST_F(SoundTest, MusicIsRememberedWhenItStops) {
    Files::get().write("quay.wav", wave(8000));
    Audio& audio = Audio::get();
    audio.preloadMusic("");  // whatever another test has played is forgotten
    audio.resumeMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.playMusic("quay.wav");
    EXPECT_TRUE(audio.isMusicPlaying());
    audio.pauseMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.resumeMusic();
    EXPECT_TRUE(audio.isMusicPlaying());
    audio.stopMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.resumeMusic();
    EXPECT_TRUE(audio.isMusicPlaying());
    audio.stopMusic();
}

TEST_F(SoundTest, VolumesCountForWhatPlaysAndForWhatComes) {
    Files::get().write("quay.wav", wave(8000));
    Files::get().write("bell.wav", wave(8000));
    Audio& audio = Audio::get();
    audio.playMusic("quay.wav");
    Mix_HaltChannel(-1);  // another test's effect may still sound
    const unsigned bell = audio.playEffect("bell.wav", true, 1, 0, 0.5f);
    const auto volumeOf = [](int playing) {
        std::vector<int> volumes;
        for (int channel = 0; channel < 32; ++channel)
            if (Mix_Playing(channel)) volumes.push_back(Mix_Volume(channel, -1));
        EXPECT_EQ(volumes.size(), size_t(playing));
        return volumes.empty() ? -1 : volumes.back();
    };
    EXPECT_EQ(volumeOf(1), MIX_MAX_VOLUME / 2);
    audio.setMusicVolume(0.25f);
    audio.setEffectsVolume(0.5f);
    EXPECT_EQ(volumeOf(1), MIX_MAX_VOLUME / 4);
    audio.stopEffect(bell);
    audio.playEffect("bell.wav", true);
    EXPECT_EQ(volumeOf(1), MIX_MAX_VOLUME / 2);
    audio.playMusic("bell.wav");
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 4);
    audio.preloadMusic("quay.wav");
    EXPECT_FALSE(audio.isMusicPlaying()) << "there is room for one piece";
    Mix_HaltChannel(-1);
    audio.setMusicVolume(1);
    audio.setEffectsVolume(1);
}

TEST_F(SoundTest, EffectsHaveIdsAndBrokenOnesAreNamedOnce) {
    Files::get().write("shot.wav", wave(800));
    Files::get().write("noise.wav", "RIFF and nothing else");
    Audio& audio = Audio::get();
    const unsigned first = audio.playEffect("shot.wav");
    EXPECT_GT(first, 0u);
    EXPECT_GT(audio.playEffect("shot.wav", true, 1, -0.5f, 0.5f), first);
    audio.stopEffect(first + 1);
    logged.clear();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(audio.playEffect("noise.wav"), 0u);
    EXPECT_THAT(logged, ElementsAre(HasSubstr("noise.wav")));
}
