/*
 * Turns each .tune text into a 16-bit WAV file. A Band takes the lines in order and mixes the
 * notes of a play line into two float tracks at once, so tempo, voice and let lines count only for
 * the play lines after them, while room, volume and loop are just remembered until the end.
 * Writing then adds echoes, folds a loop's tail onto its start and scales all to the loudest
 * sample, in that order. It changes the tracks in place, so a Band is good for one write.
 */
#include "sound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

constexpr int rate = 44100;
constexpr double headroom = 0.9;
constexpr double warmth = 1.3;  // how far the loudest moments are pressed down

struct Voice {
    std::string wave;
    double attack = 0;  // seconds
    double decay = 0;
    double loudness = 1;
    // Holds every option from the start, so at() finds them when a note is made, and an unknown
    // one in a voice line throws instead of being stored.
    std::map<std::string, double> more = {{"slide", 0}, {"drop", 0}, {"shake", 0},
                                          {"dark", 0},  {"wide", 0}, {"side", 0}};
};

using Track = std::vector<float>;
using Steps = std::vector<std::string>;

// "C4", "F#5", "Bb3" as the number of semitones above C0.
int semitonesOf(const std::string& note) {
    // A letter's place in this string is its semitone above C, with dots for the black keys: F is
    // at 5, so F#5 gives 5 + 1 + 60 = 66.
    static const std::string names = "C.D.EF.G.A.B";
    const size_t step = names.find(note.at(0));
    if (step == std::string::npos || note[0] == '.') throw std::runtime_error("no note: " + note);
    const int shift = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    return int(step) + shift + 12 * std::stoi(note.substr(shift ? 2 : 1));
}

double frequencyOf(double semitones) { return 16.3516 * std::pow(2, semitones / 12); }

// Rounds off the jump of a saw or square, which would ring harshly else. The step is the phase of one sample.
double smoothedJump(double phase, double step) {
    // Just after the jump this adds -1 to the saw's 1, just before it +1 to its -1, so both sides
    // meet at 0; one sample away it has faded to nothing.
    if (phase < step) return -std::pow(1 - phase / step, 2);
    if (phase > 1 - step) return std::pow(1 - (1 - phase) / step, 2);
    return 0;
}

// What the walls of a small hall send back: echoes that feed themselves, then smeared.
Track echoes(const Track& dry, int spread) {
    Track wet(dry.size(), 0);
    // Four loops of about 35 to 50 ms run side by side. Each round is multiplied by 0.78, so it
    // dies away, and passes through soft, so the treble goes first.
    for (const int delay : {1557, 1777, 1949, 2221}) {
        Track line(dry.size(), 0);
        float soft = 0;
        for (size_t i = 0; i < dry.size(); ++i) {
            const size_t back = delay + spread;
            const float before = i >= back ? line[i - back] : 0;
            soft += (before - soft) * 0.6f;
            line[i] = dry[i] + soft * 0.78f;
            wet[i] += before * 0.25f;
        }
    }
    // These two spread the echoes in time but leave the balance of pitches as it is. line[i] must
    // read wet[i] before the next statement overwrites it.
    for (const int delay : {225, 556}) {
        Track line(dry.size(), 0);
        for (size_t i = 0; i < dry.size(); ++i) {
            const size_t back = delay + spread;
            const float before = i >= back ? line[i - back] : 0;
            line[i] = wet[i] + before * 0.5f;
            wet[i] = before - line[i] * 0.5f;
        }
    }
    return wet;
}

class Band {
 public:
    explicit Band(const fs::path& file) {
        for (const std::string& line : readLines(file)) {
            try {
                take(line);
            } catch (const std::exception& error) {
                throw std::runtime_error(line + ": " + error.what());
            }
        }
    }

    void write(const fs::path& file) {
        // Echoes lengthen the tracks, so they come before the fold, which cuts a loop to its exact
        // length and carries the echoes of its last notes to the start.
        if (room > 0) addRoom();
        if (loop) foldTail();
        const bool isStereo = loop || std::ranges::any_of(voices, [](const auto& voice) {
                                  return voice.second.more.at("side") != 0 || voice.second.more.at("wide") != 0;
                              });
        writeWav(file, finished(isStereo), isStereo ? 2 : 1);
    }

 private:
    void take(const std::string& line) {
        const Steps words = splitWords(line);
        if (words[0] == "tempo") {
            // Positions are kept in steps, so a new tempo also moves where the next line begins:
            // step 8 lies at 2 s with tempo 240, at 4 s with 120.
            step = 60 / std::stod(words.at(1));
        } else if (words[0] == "volume") {
            volume = std::stod(words.at(1));
        } else if (words[0] == "room") {
            room = std::stod(words.at(1));
        } else if (words[0] == "loop") {
            loop = true;
        } else if (words[0] == "let") {
            // Names inside stay plain words until a play line needs them, so they may be defined
            // further down than this line.
            names[words.at(1)] = Steps(words.begin() + 3, words.end());
        } else if (words[0] == "voice") {
            Voice& voice = voices[words.at(1)];
            voice = {words.at(2), std::stod(words.at(3)) / 1000, std::stod(words.at(4)) / 1000, std::stod(words.at(5))};
            for (size_t i = 6; i + 1 < words.size(); i += 2) voice.more.at(words[i]) = std::stod(words[i + 1]);
        } else if (words[0] == "play") {
            const size_t colon = line.find(':');
            if (colon == std::string::npos) throw std::runtime_error("expected play VOICE: …");
            const Steps who = splitWords(line.substr(5, colon - 5));
            const int times = who.size() > 1 ? std::stoi(who[1].substr(1)) : 1;
            const Steps steps = spelledOut(splitWords(line.substr(colon + 1)));
            for (int i = 0; i < times; ++i) play(who.at(0), steps);
        } else {
            throw std::runtime_error("unknown line");
        }
    }

    Steps spelledOut(const Steps& words) const {
        Steps steps;
        for (const std::string& word : words) {
            if (word == "|") continue;
            const auto named = names.find(word);
            if (named == names.end()) {
                steps.push_back(word);
            } else {
                const Steps inner = spelledOut(named->second);
                steps.insert(steps.end(), inner.begin(), inner.end());
            }
        }
        return steps;
    }

    // Each voice goes on where its last line ended.
    void play(const std::string& name, const Steps& steps) {
        const auto voice = voices.find(name);
        if (voice == voices.end()) throw std::runtime_error("no voice " + name);
        int& at = position[name];
        for (size_t i = 0; i < steps.size(); ++i, ++at) {
            // The note before a - has already counted it, yet it still moves the position on. At
            // the start of a line there is no such note, so it is silence there, even after a line
            // that ended in a note.
            if (steps[i] == "." || steps[i] == "-") continue;
            size_t held = 1;
            while (i + held < steps.size() && steps[i + held] == "-") ++held;
            for (size_t from = 0; from != std::string::npos;) {
                const size_t plus = steps[i].find('+', from);
                addNote(voice->second, semitonesOf(steps[i].substr(from, plus - from)), at * step, double(held) * step);
                from = plus == std::string::npos ? plus : plus + 1;
            }
        }
        end = std::max(end, at * step);
    }

    void addNote(const Voice& voice, int semitones, double start, double held) {
        const double side = voice.more.at("side"), apart = voice.more.at("wide") / 100;
        if (apart == 0) return add(voice, semitones, start, held, side, 1);
        // With wide 12 the two lie 0.06 semitones below and above the note; at 0.7 each they carry
        // about the power of one at full gain.
        add(voice, semitones - apart / 2, start, held, side - 0.6, 0.7);
        add(voice, semitones + apart / 2, start, held, side + 0.6, 0.7);
    }

    void add(const Voice& voice, double semitones, double start, double held, double side, double gain) {
        const size_t first = std::lround(start * rate);
        const size_t count = std::lround((held + voice.decay) * rate);
        // Both tracks grow together, because finished uses the length of the left to index the
        // right.
        for (Track& track : tracks)
            if (track.size() < first + count) track.resize(first + count);
        // Only the far side gets quieter: side -0.4 leaves the left at 1 and lowers the right to
        // 0.6.
        const double left = std::min(1.0, 1 - side) * gain, right = std::min(1.0, 1 + side) * gain;
        const double slide = voice.more.at("slide"), drop = voice.more.at("drop"), shake = voice.more.at("shake");
        const double dark = std::sqrt(voice.more.at("dark"));
        // The level at the end of the hold, by the same formula as below, so that the decay takes
        // over without a click: 0.75 after 0.1 s, 0.5 after 0.2 s or more.
        const double heldLevel = 1 - 0.5 * held / std::max(held, 0.2);
        // A string is made as a whole at one pitch, so slide, drop and shake do not reach it.
        const Track string = voice.wave == "string" ? plucked(frequencyOf(semitones), count) : Track();
        double phase = 0, noise = 0, smooth = 0;
        for (size_t i = 0; i < count; ++i) {
            const double time = double(i) / rate;
            const double pitch = semitones + slide * time + drop * std::exp(-time * 40) +
                                 shake * std::sin(time * 34) * std::min(1.0, time * 4);
            const double before = phase, turn = frequencyOf(pitch) / rate;
            phase += turn;
            // Noise gets a new value eight times a turn, so a higher note hisses brighter. The
            // draw does not depend on the wave, so other notes shift the random values that come
            // later.
            if (std::floor(phase * 8) != std::floor(before * 8)) noise = random();
            // Three factors: the attack, at least 1 ms long; the slow fall while held, then the
            // decay, which ends near e^-5; and a ramp over the last 400 samples, about 9 ms, that
            // brings the rest to zero.
            const double level = std::min(1.0, time / std::max(voice.attack, 0.001)) *
                                 (time < held ? 1 - 0.5 * time / std::max(held, 0.2)
                                              : heldLevel * std::exp(-5 * (time - held) / voice.decay)) *
                                 std::min(1.0, double(count - i) / 400);
            const double wave =
                string.empty() ? waveAt(voice.wave, phase - std::floor(phase), turn, time, phase, noise) : string[i];
            smooth += (wave - smooth) * (1 - dark);
            tracks[0][first + i] += float(smooth * level * voice.loudness * left);
            tracks[1][first + i] += float(smooth * level * voice.loudness * right);
        }
    }

    static double waveAt(const std::string& wave, double phase, double turn, double time, double turns, double noise) {
        if (wave == "sine") return std::sin(2 * M_PI * phase);
        if (wave == "triangle") return 4 * std::abs(phase - 0.5) - 1;
        if (wave == "saw") return 1 - 2 * phase + smoothedJump(phase, turn);
        if (wave == "square") {
            // The square jumps up at 0 and down at the half, so the second jump is moved to phase
            // 0 and its smoothing subtracted.
            const double half = phase < 0.5 ? phase + 0.5 : phase - 0.5;
            return 0.7 * ((phase < 0.5 ? 1 : -1) + smoothedJump(phase, turn) - smoothedJump(half, turn));
        }
        if (wave == "bell") {
            // The inner sine makes 3.5 turns to one of the outer, so it needs the running count:
            // with the wrapped phase it would jump at each turn. Its share fades with time,
            // leaving a pure tone.
            return std::sin(2 * M_PI * (turns + 0.3 * std::exp(-time * 7) * std::sin(2 * M_PI * 3.5 * turns)));
        }
        if (wave == "metal") {
            return std::sin(2 * M_PI * (turns + 0.6 * std::exp(-time * 12) * std::sin(2 * M_PI * 1.41 * turns)));
        }
        if (wave == "noise") return noise;
        throw std::runtime_error("no wave " + wave);
    }

    // A burst of noise that runs round and round, and loses its edge on the way.
    Track plucked(double frequency, size_t count) {
        // Averaging two neighbours below delays by another half sample, hence the 0.5. For 440 Hz
        // that is 100.23 - 0.5 = 99.73, so whole is 99 and part 0.73.
        const double length = rate / frequency - 0.5;
        const auto whole = static_cast<size_t>(length);
        const auto part = static_cast<float>(length - double(whole));
        Track line(count, 0);
        float soft = 0;
        for (size_t i = 0; i < count; ++i) {
            if (i <= whole + 1) {
                soft += (float(random()) - soft) * 0.6f;
                line[i] = soft;
                continue;
            }
            const auto at = [&](size_t back) { return i >= back ? line[i - back] : 0.0f; };
            const float one = at(whole) * (1 - part) + at(whole + 1) * part;
            const float next = at(whole + 1) * (1 - part) + at(whole + 2) * part;
            line[i] = 0.4985f * (one + next);
        }
        return line;
    }

    double random() {
        seed = seed * 1664525 + 1013904223;
        return double(seed >> 8) / (1 << 23) - 1;
    }

    void addRoom() {
        int spread = 0;
        for (Track& track : tracks) {
            // Space for the echoes to ring out in, 0.7 s; they fade over its last 0.2 s so that
            // they do not break off.
            track.resize(track.size() + size_t(rate * 0.7), 0);
            const Track wet = echoes(track, spread);
            const size_t fade = rate / 5;
            for (size_t i = 0; i < track.size(); ++i) {
                track[i] += wet[i] * float(room * std::min(1.0, double(track.size() - i) / double(fade)));
            }
            spread += 23;
        }
    }

    void foldTail() {
        const size_t length = std::lround(end * rate);
        for (Track& track : tracks) {
            // The remainder lets a tail longer than the loop go round more than once.
            for (size_t i = length; i < track.size(); ++i) track[i % length] += track[i];
            track.resize(length);
        }
    }

    // As loud as it may be, without the silence behind it.
    std::vector<int16_t> finished(bool isStereo) const {
        // Starts above zero, so that a silent tune does not divide by zero.
        double peak = 0.001;
        for (const Track& track : tracks)
            for (const float sample : track) peak = std::max<double>(peak, std::abs(sample));
        size_t length = tracks[0].size();
        const auto isSilent = [&](size_t i) {
            return std::abs(tracks[0][i]) < 0.001 * peak && std::abs(tracks[1][i]) < 0.001 * peak;
        };
        while (!loop && length > 1 && isSilent(length - 1)) --length;
        std::vector<int16_t> out;
        for (size_t i = 0; i < length; ++i) {
            for (int side = 0; side < (isStereo ? 2 : 1); ++side) {
                // Dividing by tanh(1.3), about 0.86, keeps the peak at 1 while quieter samples are
                // lifted: half the peak becomes about 0.66. At volume 1 the peak is then written
                // as 0.9 * 32767, about 29490.
                const double pressed = std::tanh(tracks[side][i] / peak * warmth) / std::tanh(warmth);
                out.push_back(int16_t(std::lround(pressed * headroom * volume * 32767)));
            }
        }
        return out;
    }

    static void writeWav(const fs::path& file, const std::vector<int16_t>& samples, int channels) {
        std::ofstream out(file, std::ios::binary);
        const auto number = [&out](uint32_t value, int bytes) {
            // Low byte first, as WAV wants it, whatever the machine's own order.
            for (int i = 0; i < bytes; ++i) out.put(char(value >> (8 * i)));
        };
        const uint32_t bytes = samples.size() * 2;
        out << "RIFF";
        number(36 + bytes, 4);
        out << "WAVEfmt ";
        number(16, 4);
        number(1, 2);
        number(channels, 2);
        number(rate, 4);
        number(rate * 2 * channels, 4);
        number(2 * channels, 2);
        number(16, 2);
        out << "data";
        number(bytes, 4);
        for (int16_t sample : samples) number(uint16_t(sample), 2);
    }

    std::map<std::string, Voice> voices;
    std::map<std::string, Steps> names;
    std::map<std::string, int> position;
    std::array<Track, 2> tracks;  // left and right
    double step = 0.1;
    double end = 0;
    double volume = 1;
    double room = 0;
    bool loop = false;
    uint32_t seed = 1;
};

}  // namespace

void addSounds(Workshop& workshop) {
    for (const std::string& name : filesBelow(workshop.source, ".tune")) {
        const fs::path source = workshop.source / (name + ".tune");
        // The number changes with the way sounds are made.
        workshop.add(name, "2" + readText(source),
                     [source, file = workshop.target / name] { Band(source).write(file); });
    }
}
