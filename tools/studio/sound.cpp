#include "sound.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

constexpr int kRate = 22050;
constexpr double kPeak = 0.8;

struct Voice {
    std::string wave;
    double attack = 0;  // seconds
    double decay = 0;
    double loudness = 1;
    double slide = 0;
    double shake = 0;
    double dark = 0;
};

// "C4", "F#5", "Bb3" as the number of semitones above C0.
int semitonesOf(const std::string& note) {
    static const std::string names = "C.D.EF.G.A.B";
    const size_t step = names.find(note.at(0));
    if (step == std::string::npos || note[0] == '.') throw std::runtime_error("no note: " + note);
    const int shift = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    return int(step) + shift + 12 * std::stoi(note.substr(shift ? 2 : 1));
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
        if (loop) foldTail();
        double peak = 0.001;
        for (float sample : samples) peak = std::max<double>(peak, std::abs(sample));
        std::vector<int16_t> out;
        for (float sample : samples) out.push_back(std::lround(sample / peak * kPeak * volume * 32767));
        writeWav(file, out);
    }

 private:
    void take(const std::string& line) {
        std::vector<std::string> words = splitWords(line);
        if (words[0] == "tempo") {
            step = 60 / std::stod(words.at(1));
        } else if (words[0] == "volume") {
            volume = std::stod(words.at(1));
        } else if (words[0] == "loop") {
            loop = true;
        } else if (words[0] == "voice") {
            Voice& voice = voices[words.at(1)];
            voice = {words.at(2), std::stod(words.at(3)) / 1000, std::stod(words.at(4)) / 1000, std::stod(words.at(5))};
            for (size_t i = 6; i + 1 < words.size(); i += 2) {
                (words[i] == "slide"   ? voice.slide
                 : words[i] == "shake" ? voice.shake
                                       : voice.dark) = std::stod(words[i + 1]);
            }
        } else if (words[0] == "play") {
            const size_t colon = line.find(':');
            if (colon == std::string::npos) throw std::runtime_error("expected play VOICE: …");
            const std::vector<std::string> who = splitWords(line.substr(5, colon - 5));
            const int times = who.size() > 1 ? std::stoi(who[1].substr(1)) : 1;
            for (int i = 0; i < times; ++i) play(who.at(0), splitWords(line.substr(colon + 1)));
        } else {
            throw std::runtime_error("unknown line");
        }
    }

    // Each voice goes on where its last line ended.
    void play(const std::string& name, const std::vector<std::string>& steps) {
        const auto voice = voices.find(name);
        if (voice == voices.end()) throw std::runtime_error("no voice " + name);
        int& at = position[name];
        for (size_t i = 0; i < steps.size(); ++i) {
            if (steps[i] == "|") continue;
            if (steps[i] != "." && steps[i] != "-") {
                int held = 1;
                for (size_t next = i + 1; next < steps.size() && (steps[next] == "-" || steps[next] == "|"); ++next) {
                    held += steps[next] == "-";
                }
                for (size_t from = 0; from != std::string::npos;) {
                    const size_t plus = steps[i].find('+', from);
                    add(voice->second, semitonesOf(steps[i].substr(from, plus - from)), at * step, held * step);
                    from = plus == std::string::npos ? plus : plus + 1;
                }
            }
            ++at;
        }
        end = std::max(end, at * step);
    }

    void add(const Voice& voice, int semitones, double start, double held) {
        const size_t first = std::lround(start * kRate);
        const size_t count = std::lround((held + voice.decay) * kRate);
        if (samples.size() < first + count) samples.resize(first + count);
        double phase = 0, noise = 0, smooth = 0;
        for (size_t i = 0; i < count; ++i) {
            const double time = double(i) / kRate;
            const double pitch = semitones + voice.slide * time + voice.shake * std::sin(time * 34);
            const double before = phase;
            phase += 16.3516 * std::pow(2, pitch / 12) / kRate;
            if (std::floor(phase * 8) != std::floor(before * 8)) noise = random();
            const double level = std::min(1.0, time / std::max(voice.attack, 0.001)) *
                                 (time < held ? 1 - 0.5 * time / std::max(held, 0.2)
                                              : 0.5 * std::exp(-5 * (time - held) / voice.decay)) *
                                 std::min(1.0, double(count - i) / 200);
            smooth += (waveAt(voice.wave, phase - std::floor(phase), noise) - smooth) * (1 - voice.dark);
            samples[first + i] += float(smooth * level * voice.loudness);
        }
    }

    static double waveAt(const std::string& wave, double phase, double noise) {
        if (wave == "sine") return std::sin(2 * M_PI * phase);
        if (wave == "triangle") return 4 * std::abs(phase - 0.5) - 1;
        if (wave == "square") return phase < 0.5 ? 0.7 : -0.7;
        if (wave == "saw") return 1 - 2 * phase;
        if (wave == "noise") return noise;
        throw std::runtime_error("no wave " + wave);
    }

    double random() {
        seed = seed * 1664525 + 1013904223;
        return double(seed >> 8) / (1 << 23) - 1;
    }

    void foldTail() {
        const size_t length = std::lround(end * kRate);
        for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
        samples.resize(length);
    }

    static void writeWav(const fs::path& file, const std::vector<int16_t>& samples) {
        std::ofstream out(file, std::ios::binary);
        const auto number = [&out](uint32_t value, int bytes) {
            for (int i = 0; i < bytes; ++i) out.put(char(value >> (8 * i)));
        };
        const uint32_t bytes = samples.size() * 2;
        out << "RIFF";
        number(36 + bytes, 4);
        out << "WAVEfmt ";
        number(16, 4);
        number(1, 2);
        number(1, 2);
        number(kRate, 4);
        number(kRate * 2, 4);
        number(2, 2);
        number(16, 2);
        out << "data";
        number(bytes, 4);
        for (int16_t sample : samples) number(uint16_t(sample), 2);
    }

    std::map<std::string, Voice> voices;
    std::map<std::string, int> position;
    std::vector<float> samples;
    double step = 0.1;
    double end = 0;
    double volume = 1;
    bool loop = false;
    uint32_t seed = 1;
};

}  // namespace

void addSounds(Workshop& workshop) {
    for (const std::string& name : filesBelow(workshop.source, ".tune")) {
        const fs::path source = workshop.source / (name + ".tune");
        workshop.add(name, readText(source), [source, file = workshop.target / name] { Band(source).write(file); });
    }
}
