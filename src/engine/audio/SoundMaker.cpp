#include "engine/audio/SoundMaker.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <functional>
#include <map>

#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"

namespace engine {

namespace {

constexpr int rate = 44100;
constexpr float turn = 2 * Pi;

// A sound in the making. Times are in seconds, pitches and bands in hertz; levels are relative, since the finished
// sound is brought to the same peak whatever they add up to.
class Sketch {
public:
    Sketch(float seconds, RandomSource& random) : wave(size_t(seconds * rate)), random(random) {}

    std::vector<float> wave;
    RandomSource& random;

    float Seconds() const { return float(wave.size()) / rate; }

    // Calls `sample` for each moment of a part, with the seconds since its start, and adds what it gives under an
    // envelope that rises for `attack` and has died away at the end.
    template <class F> void Add(float at, float length, float attack, float level, F sample) {
        const size_t begin = size_t(at * rate), count = size_t(length * rate);
        for (size_t i = 0; i < count && begin + i < wave.size(); ++i) {
            const float t = float(i) / rate;
            const float rise = attack > 0 ? std::min(1.0f, t / attack) : 1;
            const float fall = std::exp(-5.5f * t / length) * std::min(1.0f, (length - t) / 0.005f);
            wave[begin + i] += level * rise * fall * sample(t);
        }
    }

    // A tone that glides from one pitch to another. `edge` adds overtones: 0 is a whistle, 1 a buzz.
    void Tone(float at, float length, float from, float to, float level, float edge = 0, float attack = 0.004f) {
        float phase = 0;
        Add(at, length, attack, level, [&](float t) {
            phase += from * std::pow(to / from, t / length) / rate;
            phase -= std::floor(phase);
            const float pure = std::sin(turn * phase);
            return pure + edge * (std::sin(2 * turn * phase) / 2 + std::sin(3 * turn * phase) / 3);
        });
    }

    // Noise in a band whose upper end glides.
    void Noise(float at, float length, float low, float from, float to, float level, float attack = 0.001f) {
        float first = 0, second = 0, under = 0;
        Add(at, length, attack, level, [&](float t) {
            const float high = from * std::pow(to / from, t / length);
            const float step = 1 - std::exp(-turn * high / rate);
            first += step * (random.Range(-1.0f, 1.0f) - first);
            second += step * (first - second);
            under += (1 - std::exp(-turn * low / rate)) * (second - under);
            return (second - under) / std::sqrt(step);  // makes a narrow band as loud as a wide one
        });
    }

    // A struck body: partial tones over a pitch, the higher ones shorter.
    void Ring(float at, float length, float pitch, std::initializer_list<float> partials, float level) {
        float part = level;
        for (float partial : partials) {
            const float f = pitch * partial * random.Range(0.985f, 1.015f);
            Tone(at, length / std::sqrt(partial), f, f, part, 0, 0.001f);
            part *= 0.7f;
        }
    }

    // A throat: a buzzing source that a mouth colours. Pitch and mouth follow the given curves over the time.
    void Voice(float at, float length, const std::function<float(float)>& pitch, std::array<float, 2> openFrom,
               std::array<float, 2> openTo, float roughness, float level) {
        std::array<float, 2> state1{}, state2{};
        float phase = 0;
        const size_t begin = size_t(at * rate), count = size_t(length * rate);
        for (size_t i = 0; i < count && begin + i < wave.size(); ++i) {
            const float part = float(i) / float(count);
            const float vibrato = 1 + 0.02f * std::sin(turn * 6 * float(i) / rate);
            phase += pitch(part) * vibrato / rate;
            phase -= std::floor(phase);
            const float growl = 1 - roughness * 0.5f * (1 + std::sin(turn * 38 * float(i) / rate));
            const float breath = random.Range(-0.08f, 0.08f);
            const float source = (std::pow(1 - phase, 3.0f) - 0.25f) * growl + breath;
            float sum = 0;
            for (int formant = 0; formant < 2; ++formant) {
                // A resonance at the mouth's pitch.
                const float f = openFrom[formant] + (openTo[formant] - openFrom[formant]) * part;
                const float width = 60 + f * 0.06f, radius = std::exp(-Pi * width / rate);
                const float value = (1 - radius) * source + 2 * radius * std::cos(turn * f / rate) * state1[formant] -
                                    radius * radius * state2[formant];
                state2[formant] = state1[formant];
                state1[formant] = value;
                sum += value * (formant == 0 ? 1.0f : 0.8f);
            }
            const float shape = std::sin(Pi * std::pow(part, 0.6f));
            wave[begin + i] += level * shape * sum;
        }
    }

    // Makes the end run into the start. The sound becomes shorter by the blend.
    void CloseLoop(float blend) {
        const size_t count = size_t(blend * rate), rest = wave.size() - count;
        for (size_t i = 0; i < count; ++i) {
            const float part = float(i) / float(count);
            wave[i] = wave[i] * std::sqrt(part) + wave[rest + i] * std::sqrt(1 - part);
        }
        wave.resize(rest);
    }

    std::vector<int16_t> Finish(float peak, bool loops) {
        float mean = 0, highest = 1e-6f;
        for (float value : wave) mean += value / float(wave.size());
        for (float& value : wave) highest = std::max(highest, std::abs(value -= mean));
        std::vector<int16_t> samples;
        samples.reserve(wave.size());
        const float fadeIn = 0.001f * rate, fadeOut = 0.01f * rate;
        for (size_t i = 0; i < wave.size(); ++i) {
            float value = wave[i] / highest * peak;
            if (!loops) value *= std::min({1.0f, float(i) / fadeIn, float(wave.size() - 1 - i) / fadeOut});
            samples.push_back(int16_t(std::lrint(value * 32767)));
        }
        return samples;
    }
};

struct Recipe {
    float length;  // seconds
    float peak;
    bool loops;
    void (*make)(Sketch& sketch);
    float blend = 0;  // seconds of its end that run into its start, see Sketch::CloseLoop
};

float Vary(Sketch& s, float value) { return value * s.random.Range(0.85f, 1.18f); }

// `firing` is the pitch, in hertz, of an engine that runs fast; an idling one sounds an octave lower.
void Engine(Sketch& s, float firing, float edge, float rumble) {
    // Every part repeats within the sound's length, so that it can be looped.
    const float base = std::round(Vary(s, firing) / 4 * s.Seconds()) / s.Seconds();
    for (int n = 1; n <= 200 && base * float(n) < 9000; ++n) {
        const bool main = n % 4 == 0;
        const float order = float(n) / 4, pitch = base * float(n);
        // Small speakers play nothing below 150 Hz: what lies above must tell the engine by itself.
        const float body = std::pow(pitch / (pitch + 400), 1.5f);
        const float level = body * (main ? 1.0f : 0.18f * rumble) / std::pow(order + 0.5f, 1.5f - edge / 2);
        // Turning a pointer by a fixed angle is a sine, at a fraction of the price.
        const std::complex<double> step = std::polar(1.0, double(turn) * base * n / rate);
        std::complex<double> pointer = std::polar(double(level), double(s.random.Range(0.0f, turn)));
        for (float& value : s.wave) {
            value += float(pointer.imag());
            pointer = {pointer.real() * step.real() - pointer.imag() * step.imag(),
                       pointer.real() * step.imag() + pointer.imag() * step.real()};
        }
    }
}

void Airflow(Sketch& s, float low, float high, float level, float gusts) {
    float first = 0, second = 0, under = 0;
    const float length = s.Seconds();
    for (size_t i = 0; i < s.wave.size(); ++i) {
        const float t = float(i) / rate;
        const float gust = 1 + gusts * std::sin(turn * 2 * t / length) * std::sin(turn * 3 * t / length + 1);
        const float step = 1 - std::exp(-turn * high * gust / rate);
        first += step * (s.random.Range(-1.0f, 1.0f) - first);
        second += step * (first - second);
        under += (1 - std::exp(-turn * low / rate)) * (second - under);
        s.wave[i] += level * gust * (second - under);
    }
}

void Squeak(Sketch& s, float lowest, float highest, float roughness) {
    constexpr std::array<std::array<float, 2>, 5> vowels = {
        {{750, 1200}, {500, 1900}, {300, 2400}, {480, 850}, {330, 700}}};
    const int syllables = s.random.Range(1, 4);
    const float length = s.Seconds() / float(syllables);
    for (int i = 0; i < syllables; ++i) {
        const float pitch = s.random.Range(lowest, highest), end = pitch * s.random.Range(0.7f, 1.6f);
        const float hump = s.random.Range(0.0f, 0.35f);
        s.Voice(
            float(i) * length, length * 0.95f,
            [=](float part) { return (pitch + (end - pitch) * part) * (1 + hump * std::sin(Pi * part)); },
            s.random.Pick(vowels), s.random.Pick(vowels), roughness, 1);
    }
}

// Bars of a small tune over a bass, with a soft beat.
void Tune(Sketch& s, int beats = 32) {
    constexpr int scale[] = {0, 2, 4, 7, 9, 12, 14, 16};
    constexpr int roots[] = {0, 9, 5, 7};
    const float beat = s.Seconds() / float(beats), key = 220 * std::pow(2.0f, float(s.random.Range(0, 7)) / 12);
    auto pitch = [&](int halfTones) { return key * std::pow(2.0f, float(halfTones) / 12); };
    int step = 3;
    for (int i = 0; i < beats; ++i) {
        const float at = float(i) * beat;
        const int root = roots[i / 8];
        if (i % 4 == 0) s.Tone(at, beat * 4, pitch(root - 24), pitch(root - 24), 0.8f, 0.5f, 0.01f);
        if (i % 4 == 0) s.Tone(at, 0.12f, 130, 50, 0.7f);
        if (i % 2 == 1) s.Noise(at, 0.04f, 5000, 9000, 9000, 0.12f);
        step = std::clamp(step + s.random.Range(-2, 3), 0, 7);
        if (i % 2 == 0 || s.random.Chance(0.4f))
            s.Tone(at, beat * 2, pitch(scale[step]), pitch(scale[step]), 0.45f, 0.3f, 0.008f);
    }
}

// One part of a song for many voices. All parts have the same four bars and chords, so that any of them sound well
// together when they are started in time. The two bars take turns; in their sixteen steps 1, 3, 5 and 8 are notes of
// the chord, and `play` makes a note from its moment and pitch.
void Sing(Sketch& s, int octave, std::array<std::string_view, 2> bars, void (*play)(Sketch& s, float at, float pitch)) {
    constexpr float roots[] = {55, 43.65f, 65.41f, 49};  // A minor, F, C, G
    const size_t length = s.wave.size();
    const float step = s.Seconds() / 64;
    s.wave.resize(length * 2);
    for (int i = 0; i < 64; ++i) {
        const int chord = i / 16;
        const char note = bars[chord % 2][i % 16];
        if (note == '.') continue;
        const int halfTones = note == '3' ? (chord == 0 ? 3 : 4) : note == '5' ? 7 : note == '8' ? 12 : 0;
        play(s, float(i) * step, roots[chord] * std::pow(2.0f, float(octave) + float(halfTones) / 12));
    }
    // Notes that still ring at the end go on at the start.
    for (size_t i = 0; i < length; ++i) s.wave[i] += s.wave[length + i];
    s.wave.resize(length);
}

// A sung syllable, from one vowel to another.
template <int length, int open, int wide> void Syllable(Sketch& s, float at, float pitch) {
    s.Voice(
        at, length / 100.0f, [=](float) { return pitch; }, {float(open), float(wide)}, {open * 0.8f, wide * 0.9f},
        0.05f, 1);
}

// The tune of a music box: a round dance that slows down towards its end.
void MusicBoxTune(Sketch& s) {
    constexpr int melody[] = {7, 4, 0, 4, 7, 12, 9, 7,  5,  9,  14, 12, 11, 7,
                              4, 2, 7, 4, 0, 4,  7, 12, 16, 14, 12, 11, 12};
    const float key = 523 * std::pow(2.0f, float(s.random.Range(0, 5)) / 12);
    const auto pitch = [&](int halfTones) { return key * std::pow(2.0f, float(halfTones) / 12); };
    float at = 0.05f, step = 0.24f;
    for (int i = 0; at < s.Seconds() - 0.5f && i < int(std::size(melody)); ++i) {
        s.Ring(at, 1.1f, pitch(melody[i]), {1, 3.0f, 5.4f}, 0.7f);
        if (i % 3 == 0) s.Ring(at, 1.3f, pitch(i % 6 == 0 ? -12 : -5), {1, 2.0f}, 0.5f);
        at += step;
        step *= 1.018f;
    }
}

// Two tones that stay as loud to the end.
void Honk(Sketch& s) {
    const float pitch = Vary(s, 370), length = s.Seconds() - 0.01f;
    for (float step : {1.0f, 1.26f})
        s.Add(0, length, 0.02f, 1, [&](float t) {
            const float phase = turn * pitch * step * t;
            return std::exp(5.5f * t / length) * 0.3f *
                   (std::sin(phase) + std::sin(2 * phase) / 2 + std::sin(3 * phase) / 2);
        });
}

void Bells(Sketch& s, std::initializer_list<float> steps, float pitch, float spacing, float length) {
    float at = 0;
    for (float step : steps) {
        s.Ring(at, length, pitch * step, {1, 2.0f, 3.01f}, 0.8f);
        at += spacing;
    }
}

const std::map<std::string_view, Recipe, std::less<>>& Recipes() {
    static const std::map<std::string_view, Recipe, std::less<>> recipes = {
        // Things that fall or are struck.
        {"thud",
         {0.3f, 0.8f, false,
          [](Sketch& s) {
              s.Tone(0, 0.25f, Vary(s, 130), 55, 1);
              s.Noise(0, 0.08f, 60, 900, 200, 0.4f);
          }}},
        {"thud.wood",
         {0.3f, 0.8f, false,
          [](Sketch& s) {
              s.Ring(0, 0.16f, Vary(s, 210), {1, 2.6f, 4.1f}, 0.8f);
              s.Noise(0, 0.03f, 200, 3500, 800, 0.4f);
          }}},
        {"thud.metal",
         {0.9f, 0.7f, false,
          [](Sketch& s) {
              s.Ring(0, 0.85f, Vary(s, 420), {1, 1.52f, 2.76f, 4.07f, 5.4f}, 0.6f);
              s.Noise(0, 0.03f, 500, 7000, 2000, 0.4f);
          }}},
        {"thud.stone",
         {0.25f, 0.8f, false,
          [](Sketch& s) {
              s.Noise(0, 0.12f, 250, 2600, 500, 0.8f);
              s.Ring(0, 0.09f, Vary(s, 340), {1, 2.3f}, 0.5f);
          }}},
        {"thud.glass",
         {0.5f, 0.6f, false,
          [](Sketch& s) {
              s.Ring(0, 0.45f, Vary(s, 1500), {1, 2.32f, 4.25f}, 0.7f);
          }}},
        {"thud.plastic",
         {0.2f, 0.7f, false,
          [](Sketch& s) {
              s.Ring(0, 0.1f, Vary(s, 330), {1, 1.9f}, 0.7f);
              s.Noise(0, 0.02f, 400, 4000, 1500, 0.3f);
          }}},
        {"hit",
         {0.22f, 0.85f, false,
          [](Sketch& s) {
              s.Noise(0, 0.07f, 120, 2400, 400, 1);
              s.Tone(0, 0.18f, Vary(s, 190), 60, 0.9f);
          }}},
        {"break",
         {0.9f, 0.7f, false,
          [](Sketch& s) {
              s.Noise(0, 0.25f, 900, 9000, 3000, 0.6f);
              for (int i = 0; i < 14; ++i)
                  s.Ring(s.random.Range(0.0f, 0.45f), s.random.Range(0.08f, 0.4f), s.random.Range(1800.0f, 5200.0f),
                         {1, 2.3f}, 0.3f);
          }}},

        // Weapons.
        {"blaze", {1, 0.65f, false, [](Sketch& s) { s.Noise(0, 0.98f, 90, Vary(s, 3800), 500, 1, 0.12f); }}},
        {"boom",
         {0.8f, 0.8f, false,
          [](Sketch& s) {
              const float pitch = Vary(s, 120);
              s.Tone(0, 0.78f, pitch, pitch / 3, 1, 0.3f, 0.01f);
              s.Noise(0, 0.2f, 60, 500, 200, 0.3f);
          }}},
        {"boom.firework",
         {1.7f, 0.8f, false,
          [](Sketch& s) {
              s.Tone(0, 0.6f, Vary(s, 130), 36, 1.2f, 0.2f);
              s.Noise(0, 0.4f, 50, 4000, 300, 0.8f);
              for (float at = 0.3f; at < 1.6f; at += s.random.Range(0.02f, 0.07f))
                  s.Noise(at, 0.04f, 1500, 9000, 4000, 0.35f * (1.8f - at));
          }}},
        {"bang",
         {1.9f, 0.9f, false,
          [](Sketch& s) {
              s.Noise(0, 0.3f, 40, 6000, 500, 1);
              s.Noise(0.02f, 1.8f, 25, 900, 90, 1.1f, 0.01f);
              s.Tone(0, 0.9f, Vary(s, 95), 28, 1.6f);
          }}},
        {"shot",
         {0.5f, 0.85f, false,
          [](Sketch& s) {
              s.Noise(0, 0.05f, 300, 12000, 3000, 1);
              s.Noise(0, 0.45f, 80, Vary(s, 3000), 300, 0.6f);
              s.Tone(0, 0.12f, 240, 60, 0.9f);
          }}},
        {"shot.rifle",
         {0.7f, 0.85f, false,
          [](Sketch& s) {
              s.Noise(0, 0.04f, 500, 14000, 5000, 1.1f);
              s.Noise(0, 0.65f, 100, Vary(s, 2200), 180, 0.8f);
              s.Tone(0, 0.16f, 180, 45, 1.1f);
          }}},
        {"shot.shotgun",
         {0.9f, 0.9f, false,
          [](Sketch& s) {
              s.Noise(0, 0.1f, 100, 9000, 1200, 1);
              s.Noise(0, 0.85f, 50, Vary(s, 1500), 120, 1);
              s.Tone(0, 0.3f, 130, 35, 1.4f);
          }}},
        {"shot.revolver",
         {0.8f, 0.9f, false,
          [](Sketch& s) {
              s.Noise(0, 0.06f, 200, 13000, 2500, 1.1f);
              s.Noise(0, 0.7f, 60, Vary(s, 1800), 150, 0.8f);
              s.Tone(0, 0.22f, 170, 38, 1.5f);
              s.Ring(0.01f, 0.3f, Vary(s, 1400), {1, 2.7f}, 0.12f);
          }}},
        {"shot.laser", {0.35f, 0.6f, false, [](Sketch& s) { s.Tone(0, 0.33f, Vary(s, 2100), 260, 1, 0.5f); }}},
        {"shot.launcher",
         {0.8f, 0.8f, false,
          [](Sketch& s) {
              s.Tone(0, 0.2f, Vary(s, 160), 60, 1);
              s.Noise(0, 0.75f, 200, 700, 3500, 0.7f, 0.02f);
          }}},
        {"whoosh", {0.35f, 0.5f, false, [](Sketch& s) { s.Noise(0, 0.34f, 300, Vary(s, 900), 3200, 1, 0.12f); }}},
        {"whoosh.rocket",
         {1.5f, 0.5f, false,
          [](Sketch& s) {
              s.Noise(0, 1.45f, 400, 5000, 1800, 0.8f, 0.05f);
              s.Tone(0.1f, 1.3f, Vary(s, 900), 2300, 0.35f, 0.1f, 0.2f);
          }}},
        {"reload",
         {0.55f, 0.6f, false,
          [](Sketch& s) {
              for (float at : {0.0f, 0.07f, 0.36f, 0.42f}) {
                  s.Noise(at, 0.03f, 900, Vary(s, 6000), 2500, 0.7f);
                  s.Ring(at, 0.05f, Vary(s, 1250), {1, 2.7f}, 0.4f);
              }
          }}},

        // Steps.
        {"step",
         {0.16f, 0.5f, false,
          [](Sketch& s) {
              s.Noise(0, 0.08f, 100, Vary(s, 1100), 300, 0.7f, 0.004f);
              s.Tone(0, 0.1f, 110, 60, 0.6f);
          }}},
        {"step.grass",
         {0.22f, 0.4f, false,
          [](Sketch& s) {
              s.Noise(0, 0.12f, 1200, Vary(s, 5500), 3000, 0.5f, 0.02f);
              s.Noise(0.05f, 0.14f, 900, 4200, 2000, 0.35f, 0.03f);
          }}},
        {"step.stone",
         {0.14f, 0.5f, false,
          [](Sketch& s) {
              s.Noise(0, 0.04f, 500, Vary(s, 3800), 1200, 0.8f);
              s.Tone(0, 0.07f, 170, 90, 0.4f);
          }}},
        {"step.wood",
         {0.18f, 0.5f, false,
          [](Sketch& s) {
              s.Ring(0, 0.1f, Vary(s, 155), {1, 2.4f}, 0.9f);
              s.Noise(0, 0.03f, 300, 2400, 900, 0.4f);
          }}},
        {"step.metal",
         {0.35f, 0.45f, false,
          [](Sketch& s) {
              s.Ring(0, 0.3f, Vary(s, 310), {1, 1.7f, 2.9f}, 0.6f);
              s.Noise(0, 0.03f, 600, 4500, 1500, 0.4f);
          }}},
        {"step.sand", {0.24f, 0.4f, false, [](Sketch& s) { s.Noise(0, 0.22f, 500, Vary(s, 2600), 1200, 1, 0.04f); }}},
        {"step.water",
         {0.35f, 0.45f, false,
          [](Sketch& s) {
              s.Noise(0, 0.25f, 500, 2600, 900, 0.6f, 0.02f);
              for (int i = 0; i < 4; ++i) {
                  const float from = s.random.Range(450.0f, 900.0f);
                  s.Tone(s.random.Range(0.03f, 0.2f), 0.07f, from, from * 1.8f, 0.4f);
              }
          }}},

        // Small parts of metal.
        {"click.metal",
         {0.12f, 0.45f, false,
          [](Sketch& s) {
              for (const float at : {0.0f, 0.045f}) {
                  s.Noise(at, 0.012f, 1500, 9000, 4000, 0.8f);
                  s.Ring(at, 0.06f, Vary(s, 2300), {1, 1.47f, 2.09f, 2.56f}, 0.35f);
              }
          }}},
        {"click.round",
         {0.12f, 0.5f, false,
          [](Sketch& s) {
              s.Noise(0, 0.05f, 1200, 3000, 7000, 0.6f, 0.03f);
              s.Noise(0.055f, 0.015f, 700, 7000, 2500, 0.9f);
              s.Ring(0.055f, 0.05f, Vary(s, 1500), {1, 1.58f, 2.24f}, 0.35f);
          }}},
        {"casing",
         {0.4f, 0.4f, false,
          [](Sketch& s) {
              // The casing jumps a few times, each time lower and sooner.
              float at = 0, pause = 0.13f, level = 1;
              const float pitch = Vary(s, 3900);
              for (int i = 0; i < 4; ++i) {
                  s.Noise(at, 0.006f, 3000, 12000, 8000, 0.6f * level);
                  s.Ring(at, 0.09f, pitch, {1, 1.34f, 1.93f}, 0.5f * level);
                  at += pause;
                  pause *= 0.6f;
                  level *= 0.6f;
              }
          }}},

        // Something bursts: a balloon, gas in an exhaust.
        {"pop",
         {0.16f, 0.75f, false,
          [](Sketch& s) {
              s.Noise(0, 0.03f, 400, 14000, 3000, 1, 0);
              s.Noise(0, 0.14f, 200, 3000, 700, 0.35f);
              s.Tone(0, 0.06f, Vary(s, 520), 170, 0.7f, 0, 0.001f);
          }}},
        {"pop.exhaust",
         {0.22f, 0.6f, false,
          [](Sketch& s) {
              s.Noise(0, 0.05f, 120, 4500, 900, 0.8f);
              s.Noise(0.01f, 0.2f, 90, 900, 250, 0.5f);
              s.Tone(0, 0.1f, Vary(s, 210), 85, 0.8f, 0.3f, 0.002f);
          }}},

        // Interface and treasure.
        {"click",
         {0.06f, 0.4f, false,
          [](Sketch& s) {
              s.Tone(0, 0.05f, Vary(s, 1100), 700, 1);
              s.Noise(0, 0.01f, 1000, 6000, 3000, 0.3f);
          }}},
        {"click.empty",
         {0.08f, 0.5f, false,
          [](Sketch& s) {
              s.Noise(0, 0.02f, 1500, 7000, 3500, 0.8f);
              s.Ring(0, 0.05f, Vary(s, 900), {1, 2.2f}, 0.5f);
          }}},
        {"clink",
         {0.45f, 0.45f, false,
          [](Sketch& s) {
              s.Noise(0, 0.06f, 3000, 10000, 5500, 0.5f);
              for (const float at : {0.0f, 0.05f, 0.12f}) s.Ring(at, 0.3f, Vary(s, 3100), {1, 1.7f, 2.4f}, 0.4f);
          }}},
        {"beep", {0.18f, 0.4f, false, [](Sketch& s) { s.Tone(0, 0.17f, Vary(s, 950), 950, 1, 0.3f); }}},
        {"beep.long", {1.5f, 0.4f, false, [](Sketch& s) { s.Tone(0, 1.49f, Vary(s, 950), 950, 1, 0.3f); }}},
        {"coin",
         {0.7f, 0.45f, false,
          [](Sketch& s) {
              Bells(s, {1, 1.335f}, Vary(s, 988), 0.07f, 0.55f);
          }}},
        {"bell",
         {2.6f, 0.6f, false,
          [](Sketch& s) {
              s.Ring(0, 2.5f, Vary(s, 415), {1, 2, 2.41f, 3.01f, 4.2f}, 0.8f);
          }}},
        {"success",
         {1.2f, 0.45f, false,
          [](Sketch& s) {
              Bells(s, {1, 1.26f, 1.5f, 2}, Vary(s, 523), 0.11f, 0.8f);
          }}},
        {"failure",
         {0.8f, 0.45f, false,
          [](Sketch& s) {
              Bells(s, {1, 0.84f, 0.67f}, Vary(s, 392), 0.15f, 0.45f);
          }}},

        // Magic and weather.
        {"magic",
         {1.3f, 0.5f, false,
          [](Sketch& s) {
              Bells(s, {1, 1.5f, 2, 2.5f, 3, 4}, Vary(s, 440), 0.06f, 0.8f);
              s.Noise(0, 1.1f, 3000, 5000, 11000, 0.12f, 0.2f);
          }}},
        {"freeze",
         {1.1f, 0.5f, false,
          [](Sketch& s) {
              for (int i = 0; i < 18; ++i)
                  s.Ring(float(i) * 0.035f, 0.3f, s.random.Range(2000.0f, 4800.0f), {1, 1.6f}, 0.4f);
              s.Noise(0, 0.9f, 2500, 9000, 4000, 0.3f, 0.1f);
          }}},
        {"electric",
         {0.7f, 0.55f, false,
          [](Sketch& s) {
              for (int i = 0; i < 16; ++i) {
                  const float at = s.random.Range(0.0f, 0.55f);
                  s.Noise(at, s.random.Range(0.01f, 0.05f), 800, 9000, 4000, 0.7f);
                  s.Tone(at, 0.05f, Vary(s, 120), 110, 0.5f, 1);
              }
          }}},
        {"water",
         {0.9f, 0.6f, false,
          [](Sketch& s) {
              s.Noise(0, 0.7f, 300, 5000, 900, 0.8f, 0.015f);
              for (int i = 0; i < 10; ++i) {
                  const float from = s.random.Range(350.0f, 900.0f);
                  s.Tone(s.random.Range(0.05f, 0.7f), 0.09f, from, from * 1.9f, 0.4f);
              }
          }}},
        {"stream",
         {2.3f, 0.4f, true,
          [](Sketch& s) {
              Airflow(s, 500, Vary(s, 2400), 1, 0.1f);
              for (int i = 0; i < 70; ++i) {
                  const float from = s.random.Range(400.0f, 1300.0f);
                  s.Tone(s.random.Range(0.0f, 2.15f), 0.06f, from, from * 1.6f, 0.12f);
              }
          }, 0.3f}},
        {"fire",
         {3.3f, 0.5f, true,
          [](Sketch& s) {
              Airflow(s, 60, Vary(s, 450), 1, 0.3f);
              for (int i = 0; i < 60; ++i)
                  s.Noise(s.random.Range(0.0f, 3.2f), s.random.Range(0.004f, 0.02f), 900, 8000, 3000,
                          s.random.Range(0.05f, 0.35f));
          }, 0.3f}},
        {"gallop",
         {0.48f, 0.6f, true,
          [](Sketch& s) {
              for (const float at : {0.0f, 0.11f, 0.22f}) {
                  s.Noise(at, 0.07f, 100, Vary(s, 1200), 300, 0.7f, 0.004f);
                  s.Tone(at, 0.1f, 120, 60, 0.8f);
              }
          }}},
        // Tyres: rolling, and sliding over the road or over loose ground.
        {"roll",
         {2.1f, 0.4f, true,
          [](Sketch& s) {
              Airflow(s, 60, Vary(s, 380), 1, 0.15f);
          }, 0.3f}},
        {"skid",
         {1.7f, 0.4f, true,
          [](Sketch& s) {
              Airflow(s, 700, 2400, 0.5f, 0.1f);
              for (int i = 0; i < 60; ++i) {
                  const float pitch = s.random.Range(780.0f, 980.0f);
                  s.Tone(s.random.Range(0.0f, 1.5f), 0.18f, pitch, pitch * 0.94f, 0.3f, 0.3f, 0.05f);
              }
          }, 0.35f}},
        {"skid.dirt",
         {1.7f, 0.4f, true,
          [](Sketch& s) {
              Airflow(s, 180, 1500, 1, 0.4f);
              for (int i = 0; i < 50; ++i) s.Noise(s.random.Range(0.0f, 1.6f), 0.04f, 300, 3000, 900, 0.25f);
          }, 0.35f}},
        {"wind",
         {4.5f, 0.35f, true,
          [](Sketch& s) {
              Airflow(s, 150, Vary(s, 600), 1, 0.45f);
          }, 0.5f}},

        // Machines.
        {"engine", {1, 0.5f, true, [](Sketch& s) { Engine(s, 62, 0.5f, 1); }}},
        {"engine.tank", {1, 0.6f, true, [](Sketch& s) { Engine(s, 36, 0.7f, 2.5f); }}},
        {"engine.bike", {1, 0.5f, true, [](Sketch& s) { Engine(s, 110, 0.9f, 0.8f); }}},
        {"engine.jet",
         {2.3f, 0.5f, true,
          [](Sketch& s) {
              Airflow(s, 120, Vary(s, 1800), 1, 0.03f);
          }, 0.3f}},
        {"engine.electric", {1, 0.3f, true, [](Sketch& s) { Engine(s, 420, 0.2f, 0.3f); }}},
        {"horn", {0.7f, 0.55f, false, Honk}},
        {"horn.long", {2.4f, 0.55f, false, Honk}},
        {"engine.steam",
         {1.4f, 0.5f, true,
          [](Sketch& s) {
              // Four strokes, the first one the strongest.
              for (int i = 0; i < 4; ++i) {
                  s.Noise(float(i) * 0.35f, 0.26f, 120, 1900, 500, i == 0 ? 1.0f : 0.7f, 0.02f);
                  s.Noise(float(i) * 0.35f, 0.1f, 40, 160, 90, 0.8f, 0.01f);
              }
          }}},
        {"horn.steam",
         {1.9f, 0.55f, false,
          [](Sketch& s) {
              const float pitch = Vary(s, 520);
              for (float step : {1.0f, 1.19f, 1.5f})
                  s.Tone(0, 1.8f, pitch * step * 0.97f, pitch * step, 0.5f, 0.3f, 0.12f);
              s.Noise(0, 1.7f, 900, 5000, 3000, 0.25f, 0.1f);
          }}},
        {"steam", {1.8f, 0.45f, false, [](Sketch& s) { s.Noise(0, 1.75f, 700, 7000, 1500, 1, 0.05f); }}},
        {"siren",
         {2, 0.2f, true,
          [](Sketch& s) {
              // The pitch goes up and down once, in a whole number of turns.
              double phase = 0, whole = 0;  // a float would lose the end on the way
              const float middle = Vary(s, 750);
              auto pitch = [&](size_t i) {
                  return middle * (1 - 0.25f * std::cos(turn * float(i) / float(s.wave.size())));
              };
              for (size_t i = 0; i < s.wave.size(); ++i) whole += pitch(i) / rate;
              const double fit = std::round(whole) / whole;
              for (size_t i = 0; i < s.wave.size(); ++i) {
                  s.wave[i] = float(std::sin(turn * phase) + std::sin(2 * turn * phase) / 4);
                  phase += pitch(i) * fit / rate;
                  phase -= std::floor(phase);
              }
          }}},
        {"door",
         {0.8f, 0.5f, false,
          [](Sketch& s) {
              float phase = 0;
              const float pitch = Vary(s, 320);
              s.Add(0, 0.6f, 0.05f, 0.6f, [&](float t) {
                  phase += pitch * (1 + 0.3f * std::sin(turn * 2.5f * t)) / rate;
                  return std::pow(std::abs(std::sin(Pi * phase)), 7.0f) - 0.3f;
              });
              s.Ring(0.58f, 0.18f, 120, {1, 2.3f}, 0.9f);
          }}},

        // Creatures.
        {"squeak", {0.55f, 0.6f, false, [](Sketch& s) { Squeak(s, 260, 620, 0.15f); }}},
        {"squeak.small", {0.35f, 0.5f, false, [](Sketch& s) { Squeak(s, 520, 1000, 0.05f); }}},
        {"squeak.big", {1.1f, 0.75f, false, [](Sketch& s) { Squeak(s, 70, 150, 0.7f); }}},
        {"growl", {4, 0.5f, true, [](Sketch& s) { Squeak(s, 48, 85, 0.8f); }}},
        {"talk", {0.8f, 0.55f, false, [](Sketch& s) { Squeak(s, 120, 240, 0.05f); }}},

        {"groan", {0.45f, 0.6f, false, [](Sketch& s) { Squeak(s, 95, 170, 0.12f); }}},

        {"scream",
         {1.3f, 0.9f, false,
          [](Sketch& s) {
              const float pitch = Vary(s, 620);
              const auto glide = [=](float part) { return pitch * (1 + 0.7f * std::sin(Pi * std::pow(part, 0.5f))); };
              s.Voice(0, 1.25f, glide, {900, 1900}, {750, 1500}, 0.5f, 1);
          }}},

        {"scream.howl",
         {2.6f, 0.8f, false,
          [](Sketch& s) {
              const float pitch = Vary(s, 250);
              const auto glide = [=](float part) { return pitch * (1 + 0.9f * std::sin(Pi * std::sqrt(part))); };
              s.Voice(0, 2.55f, glide, {400, 800}, {650, 1050}, 0.15f, 1);
          }}},
        {"scream.cry",
         {2.4f, 0.7f, false,
          [](Sketch& s) {
              for (int i = 0; i < 4; ++i) {
                  const float pitch = Vary(s, 480);
                  const auto fall = [=](float part) { return pitch * (1.2f - 0.4f * part); };
                  s.Voice(float(i) * 0.6f, 0.57f, fall, {800, 1900}, {520, 1500}, 0.3f, 1);
              }
          }}},
        {"scream.static",
         {2.4f, 0.6f, false,
          [](Sketch& s) {
              const float pitch = Vary(s, 110);
              s.Voice(
                  0, 2.35f, [=](float) { return pitch; }, {900, 2400}, {600, 3000}, 1, 1);
              for (int i = 0; i < 60; ++i)
                  s.Noise(s.random.Range(0.0f, 2.3f), s.random.Range(0.02f, 0.07f), 900, 9000, 4000, 0.5f);
          }}},

        // Parts of one song, see Sing.
        {"song.kick",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"1...1...1...1...", "1...1...1...1.1."}, [](Sketch& s, float at, float) {
                  s.Tone(at, 0.22f, 140, 45, 1);
              });
          }}},
        {"song.shaker",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"1.111.111.111.11", "1.111.111.111111"}, [](Sketch& s, float at, float) {
                  s.Noise(at, 0.06f, 4000, 9000, 9000, 1, 0.008f);
              });
          }}},
        {"song.clap",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"....1..1..1.1...", "....1..1..1.1.11"}, [](Sketch& s, float at, float) {
                  for (float late : {0.0f, 0.012f, 0.026f}) s.Noise(at + late, 0.26f, 700, 3200, 1800, 1);
              });
          }}},
        {"song.bass",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"1..1..5.1..1..8.", "1..1..5.8..5..3."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.35f, pitch, pitch, 1, 0.6f, 0.008f);
              });
          }}},
        {"song.pluck",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 2, {"1.3.5.8.5.3.5.3.", "1.3.5.8.5.3.5.8."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.5f, pitch, pitch, 1, 0.35f, 0.002f);
              });
          }}},
        {"song.bells",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 3, {"8.....5.....3...", "5.....3.....8..."}, [](Sketch& s, float at, float pitch) {
                  s.Ring(at, 1.2f, pitch, {1, 3.0f, 5.4f}, 1);
              });
          }}},
        {"song.doo",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 2, {"1...3...5.5...3.", "1...3...5.8...5."}, Syllable<30, 380, 850>);
          }}},
        {"song.aah",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 2, {"5...............", "3..............."}, Syllable<190, 750, 1200>);
          }}},
        {"song.whistle",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 4, {"..5.8...5.3.....", "..3.5...8......."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.45f, pitch * 0.97f, pitch, 1, 0, 0.05f);
              });
          }}},
        {"song.beep",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 3, {"1..1..1.....3.5.", "1..1..1.....5.3."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.1f, pitch, pitch, 1, 1, 0.002f);
              });
          }}},
        {"song.thump",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"1.....1...1.....", "1.....1...1...1."}, [](Sketch& s, float at, float) {
                  s.Tone(at, 0.5f, 90, 30, 1, 0.4f);
                  s.Noise(at, 0.1f, 60, 500, 100, 0.5f);
              });
          }}},
        {"song.chain",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"....1..1....1...", "....1..1....1.11"}, [](Sketch& s, float at, float) {
                  s.Ring(at, 0.3f, 1700, {1, 1.47f, 2.09f, 2.56f}, 1);
              });
          }}},
        {"song.growl",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"1.....1.....1.5.", "1.....1.....5.3."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.8f, pitch, pitch * 0.985f, 1, 1.6f, 0.03f);
              });
          }}},
        {"song.organ",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 1, {"1...............", "5..............."}, [](Sketch& s, float at, float pitch) {
                  for (float pipe : {1.0f, 2.0f, 3.0f}) s.Tone(at, 1.9f, pitch * pipe, pitch * pipe, 0.5f, 0.5f, 0.06f);
              });
          }}},
        {"song.chant",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 1, {"1...1...1.1.1...", "1...1...3.3.1..."}, Syllable<45, 450, 900>);
          }}},
        {"song.wail",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 2, {"8.......5.......", "8.......3......."}, [](Sketch& s, float at, float pitch) {
                  const auto bend = [=](float part) { return pitch * (1 + 0.06f * part); };
                  s.Voice(at, 0.9f, bend, {700, 1500}, {350, 800}, 0.2f, 1);
              });
          }}},
        {"song.saw",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 2, {"1.1.5.1.3.1.5.3.", "1.1.5.1.8.5.3.1."}, [](Sketch& s, float at, float pitch) {
                  s.Tone(at, 0.16f, pitch, pitch, 1, 2, 0.004f);
              });
          }}},
        {"song.whisper",
         {8, 0.45f, true,
          [](Sketch& s) {
              Sing(s, 0, {"..1...1...1...1.", "..1...1...1.1.1."}, [](Sketch& s, float at, float) {
                  s.Noise(at, 0.2f, 1500, 6500, 2500, 1, 0.06f);
              });
          }}},
        {"music", {12.8f, 0.4f, true, [](Sketch& s) { Tune(s); }}},
        {"music.short", {3.2f, 0.4f, false, [](Sketch& s) { Tune(s, 8); }}},
        {"music.box", {9, 0.5f, false, [](Sketch& s) { MusicBoxTune(s); }}},
    };
    return recipes;
}

// Settings that all variants of a kind of sound share.
struct Manner {
    float variety = 0;  // see AudioClip
    float reach = 0;
};

Manner MannerOf(std::string_view kind) {
    static const std::map<std::string_view, Manner, std::less<>> manners = {
        // Sounds that are heard again and again must not be the same each time.
        {"shot", {0.04f}},
        {"hit", {0.06f}},
        {"thud", {0.06f}},
        {"whoosh", {0.08f}},
        {"casing", {0.1f}},
        // Machines run on and on, and are only heard near by. Equal ones that start together must not hum in step.
        {"engine", {0.03f, 150}},
        {"gallop", {0.03f, 150}},
        {"roll", {0, 150}},
        {"skid", {0, 150}},
    };
    const auto found = manners.find(kind.substr(0, kind.find('.')));
    return found == manners.end() ? Manner() : found->second;
}

}  // namespace

AudioClipRef MakeSound(std::string_view kind, unsigned seed) {
    static std::map<std::pair<std::string, unsigned>, AudioClipRef> made;
    AudioClipRef& clip = made[{std::string(kind), seed}];
    if (clip) return clip;

    auto& recipes = Recipes();
    auto recipe = recipes.find(kind);
    if (recipe == recipes.end()) recipe = recipes.find(kind.substr(0, kind.find('.')));
    if (recipe == recipes.end()) {
        Log::Warning("there is no sound \"" + std::string(kind) + "\"");
        recipe = recipes.find("click");
    }
    uint64_t mixed = seed + 1;
    for (char letter : kind) mixed = mixed * 1099511628211u + uint8_t(letter);
    clip = std::make_shared<AudioClip>();
    clip->rate = rate;
    const size_t count = size_t(recipe->second.length * rate) - size_t(recipe->second.blend * rate);
    clip->MakeSamplesLater(count, [mixed, recipe = recipe->second] {
        RandomSource random(mixed);
        Sketch sketch(recipe.length, random);
        recipe.make(sketch);
        if (recipe.blend > 0) sketch.CloseLoop(recipe.blend);
        return sketch.Finish(recipe.peak, recipe.loops);
    });
    clip->name = kind;
    const Manner manner = MannerOf(kind);
    clip->variety = manner.variety;
    clip->reach = manner.reach;
    return clip;
}

std::vector<std::string> SoundKinds() {
    std::vector<std::string> kinds;
    for (auto& [kind, recipe] : Recipes()) kinds.emplace_back(kind);
    return kinds;
}

}  // namespace engine
