#include "Classes/Utils/OptionManager.h"

#include <cstdlib>
#include <map>

#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/UI/events.h"
#include "engine/engine.h"

using namespace engine;

namespace {

constexpr const char* musicKey = "soundEnabled";
constexpr const char* effectsKey = "effectsVolume";
constexpr const char* noticeKey = "isShowSystemNotice";
constexpr const char* noticeDayKey = "systemNoticeMark";

int today() { return static_cast<int>(Clock::get().wallMs() / 86'400'000); }

void store(const char* key, const Value& value) {
    Settings::get().set(key, value);
    Settings::get().flush();
}

}  // namespace

void OptionManager::readInitValue() {
    const Settings& stored = Settings::get();
    bgMusicEnabled = stored.getBool(musicKey, true);
    setEffectsVolume(stored.getFloat(effectsKey, 1));
    isShowSystemNotice = stored.getBool(noticeKey, true);
    if (!isShowSystemNotice && stored.getInt(noticeDayKey, today()) != today()) setIsShowSystemNotice(true);
}

void OptionManager::stopBackgroundMusic(bool apply) { setMusic(false, apply); }

void OptionManager::resumeBackgroundMusic(bool apply) { setMusic(true, apply); }

void OptionManager::setMusic(bool on, bool apply) {
    bgMusicEnabled = on;
    if (apply) {
        on ? Audio::get().resumeMusic() : Audio::get().stopMusic();
        raise(ev::voiceSetChanged);
    }
    store(musicKey, on);
}

void OptionManager::setEffectsVolume(float volume) {
    effectsVolume = volume;
    Audio::get().setEffectsVolume(volume);
    store(effectsKey, double{volume});
}

bool OptionManager::playEffect(const char* file, bool loop, float pitch, float pan, float gain) {
    if (effectsVolume <= 0) return true;
    // Ten hits in one moment would only add up to one that is ten times as loud.
    constexpr int64_t oneMomentNs = 25'000'000;
    static std::map<std::string, int64_t> lastStarts;
    const int64_t now = Clock::get().steadyNs();
    const auto last = lastStarts.find(file);
    if (!loop && last != lastStarts.end() && std::abs(now - last->second) < oneMomentNs) return true;
    if (!Audio::get().playEffect(file, loop, pitch, pan, gain)) return false;
    lastStarts[file] = now;
    return true;
}

bool OptionManager::playSound(const char* soundId, bool loop, float pitch, float pan, float gain) {
    const auto* sound = qd::TemplateManager<qd::SoundTemplate, std::string>::getInstance()->getTemplate(soundId);
    return sound && playEffect(sound->url.c_str(), loop, pitch, pan, gain);
}

void OptionManager::setIsShowSystemNotice(bool show) {
    isShowSystemNotice = show;
    store(noticeKey, show);
    store(noticeDayKey, today());
}
