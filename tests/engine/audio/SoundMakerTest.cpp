#include "engine/audio/SoundMaker.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/math/Vector.h"

using namespace engine;

TEST(SoundMaker, EverySoundIsCleanAndOfSensibleLength) {
    for (const std::string& kind : SoundKinds()) {
        for (unsigned seed : {1, 2, 3}) {
            const AudioClip& clip = *MakeSound(kind, seed);
            const std::string which = kind + " " + std::to_string(seed);
            EXPECT_GT(clip.Length(), 0.05f) << which;
            EXPECT_LT(clip.Length(), 15) << which;
            EXPECT_FLOAT_EQ(clip.Length(), float(clip.Samples().size()) / float(clip.rate)) << which;
            int peak = 0, steepest = 0;
            double energy = 0;
            for (size_t i = 0; i < clip.Samples().size(); ++i) {
                peak = std::max(peak, std::abs(clip.Samples()[i]));
                if (i > 0) steepest = std::max(steepest, std::abs(clip.Samples()[i] - clip.Samples()[i - 1]));
                energy += std::pow(clip.Samples()[i] / 32767.0, 2);
            }
            EXPECT_LT(peak, 30000) << which << " distorts";
            EXPECT_GT(std::sqrt(energy / double(clip.Samples().size())), 0.03) << which << " cannot be heard";
            // Loops must end where they start, or each round clicks. Other sounds begin and end in silence.
            EXPECT_LE(std::abs(clip.Samples().front() - clip.Samples().back()), steepest) << which << " clicks";
        }
    }
}

TEST(SoundMaker, TheNumberChoosesTheSoundAndUnknownVariantsAreOfTheirKind) {
    EXPECT_EQ(MakeSound("thud.wood", 5), MakeSound("thud.wood", 5));
    EXPECT_NE(MakeSound("thud.wood", 5)->Samples(), MakeSound("thud.wood", 6)->Samples());
    EXPECT_EQ(MakeSound("step.lava")->Samples().size(), MakeSound("step")->Samples().size());
    EXPECT_EQ(MakeSound("nonsense")->Samples().size(), MakeSound("click")->Samples().size());
}

// Small speakers play nothing below about 150 Hz, and the sound of an idling engine is played at half its speed. So
// what counts is how much of the sound lies above 300 Hz.
TEST(SoundMaker, IdlingEnginesAreHeardOnSmallSpeakers) {
    for (const std::string& kind : SoundKinds()) {
        if (!kind.starts_with("engine")) continue;
        const AudioClip& clip = *MakeSound(kind, 1);
        const float step = 1 - std::exp(-2 * Pi * 300 / float(clip.rate));
        double all = 0, heard = 0;
        float first = 0, second = 0;
        for (const int16_t sample : clip.Samples()) {
            const float value = float(sample) / 32767;
            first += step * (value - first);
            second += step * (value - first - second);
            const float high = value - first - second;
            all += value * value;
            heard += high * high;
        }
        EXPECT_GT(std::sqrt(heard / all), 0.5) << kind;
        EXPECT_EQ(clip.reach, 150) << kind;
    }
}
