#include "engine/audio/Audio.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/VoicePacket.h"
#include "engine/audio/VoiceSpeaker.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

AudioClipRef Silence(float seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->rate = 1000;
    clip->samples.resize(size_t(seconds * 1000));
    return clip;
}

AudioSource& MakeSource(AudioClipRef clip, bool playOnWake = false) {
    return GameObject::Create("Source").AddComponent<AudioSource>([&](AudioSource& source) {
        source.clip = clip;
        source.playOnWake = playOnWake;
    });
}

std::vector<uint8_t> Wav(int format, int channels, int bits, std::vector<uint8_t> data) {
    std::vector<uint8_t> bytes;
    auto text = [&](const char* word) { bytes.insert(bytes.end(), word, word + 4); };
    auto number = [&](uint32_t value, int size) {
        for (int i = 0; i < size; ++i) bytes.push_back(uint8_t(value >> (8 * i)));
    };
    text("RIFF"), number(0, 4), text("WAVE");
    text("LIST"), number(3, 4), number(0, 4);  // to be skipped, with its padding
    text("fmt "), number(16, 4), number(format, 2), number(channels, 2), number(8000, 4), number(0, 4), number(0, 2);
    number(bits, 2), text("data"), number(uint32_t(data.size()), 4);
    bytes.insert(bytes.end(), data.begin(), data.end());
    return bytes;
}

}  // namespace

TEST(AudioClip, ReadsTheUsualWavFiles) {
    struct Case {
        int format, channels, bits;
        std::vector<uint8_t> data;
        std::vector<int16_t> expected;
    };
    for (auto& [format, channels, bits, data, expected] : std::initializer_list<Case>{
             {1, 1, 8, {0, 128, 255}, {-32768, 0, 32512}},
             {1, 2, 16, {1, 0, 0xFF, 0xFF, 7}, {1, -1}},
             {1, 1, 24, {9, 0x34, 0x12}, {0x1234}},
             {3, 1, 32, {0, 0, 0, 0xBF, 0, 0, 0xC0, 0x7F}, {-16384, 0}},  // -0.5 and no number at all
         }) {
        auto clip = AudioClip::FromWav(Wav(format, channels, bits, data));
        ASSERT_TRUE(clip) << bits;
        EXPECT_EQ(clip->samples, expected) << bits;
        EXPECT_FLOAT_EQ(clip->Length(), float(expected.size() / channels) / 8000);
    }
    EXPECT_FALSE(AudioClip::FromWav(Wav(1, 0, 16, {1, 2})));
    EXPECT_FALSE(AudioClip::FromWav(Wav(85, 1, 16, {1, 2}))) << "compressed";
    const auto whole = Wav(1, 1, 16, {1, 2, 3, 4});
    for (size_t length = 0; length < whole.size() - 4; ++length)
        EXPECT_FALSE(AudioClip::FromWav(std::span(whole).first(length))) << length;
}

TEST(AudioSource, PlaysForAsLongAsItsClipLasts) {
    TestWorld world;
    Time().SetScale(0);  // sounds go on while the game stands still
    AudioSource& source = MakeSource(Silence(1), true);
    EXPECT_TRUE(source.IsPlaying());
    world.RunRealSeconds(0.5);
    EXPECT_NEAR(source.Time(), 0.5f, 0.02f);
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    world.RunRealSeconds(5);
    source.Unpause();
    source.pitch = 2;
    world.RunRealSeconds(0.2);
    EXPECT_TRUE(source.IsPlaying());
    world.RunRealSeconds(0.1);
    EXPECT_FALSE(source.IsPlaying()) << "half of it at double speed";

    source.pitch = 1;
    source.PlayDelayed(2);
    world.RunRealSeconds(2.9);
    EXPECT_TRUE(source.IsPlaying());
    world.RunRealSeconds(0.2);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    source.PlayOneShot(Silence(3));
    world.RunRealSeconds(2.25);
    EXPECT_NEAR(source.Time(), 0.25f, 0.02f);
    source.loop = false;
    world.RunRealSeconds(0.8);
    EXPECT_FALSE(source.IsPlaying()) << "the shot ran once, beside the loop";
}

TEST(AudioSource, IsSilentWhileItsObjectIsOff) {
    TestWorld world;
    AudioSource& source = MakeSource(Silence(10), true);
    GameObject& copy = Instantiate(source.gameObject);
    source.gameObject.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    source.gameObject.SetActive(true);
    EXPECT_TRUE(source.IsPlaying());
    source.SetEnabled(false);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_TRUE(copy.GetComponent<AudioSource>()->IsPlaying()) << "a copy plays by itself";
    Destroy(copy);
    world.Step(0.01);
    AudioSource::PlayAt(Silence(0.1f), {1, 2, 3});
    world.RunRealSeconds(1);
}

namespace {

// What the device would play, recorded: the loudest moment left and right of a listener at x = 10 who looks along x.
class Recording {
public:
    Recording() {
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "settings")
            << "[general]\ndrivers=wave\nchannels=stereo\nsample-type=int16\nfrequency=44100\nstereo-mode=speakers\n"
               "hrtf=false\n[wave]\nfile="
            << (folder / "recorded.wav").string() << "\n";
        setenv("ALSOFT_CONF", (folder / "settings").c_str(), 1);
    }
    ~Recording() { std::filesystem::remove_all(folder); }

    // `begin` makes the sounds and answers what goes on in every frame.
    Vector2 Measure(const std::function<std::function<void()>()>& begin) {
        {
            TestWorld world;
            GameObject& head = GameObject::Create("Head");
            head.AddComponent<AudioListener>();
            head.GetTransform().SetPose({10, 0, 0}, Quaternion::Euler({0, 90, 0}));
            if (!Audio().OpenDevice()) return {-1, -1};
            const auto goOn = begin();
            for (int i = 0; i < 10; ++i) {
                if (goOn) goOn();
                world.Step(0.02);
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
        }
        std::ifstream file(folder / "recorded.wav", std::ios::binary);
        const std::vector<char> bytes((std::istreambuf_iterator<char>(file)), {});
        auto heard = AudioClip::FromWav({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        Vector2 loudest;
        for (size_t i = 0; heard && i + 1 < heard->samples.size(); i += 2) {
            loudest.x = std::max(loudest.x, std::abs(heard->samples[i] / 32767.0f));
            loudest.y = std::max(loudest.y, std::abs(heard->samples[i + 1] / 32767.0f));
        }
        return loudest;
    }

private:
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("kelvary-sound-test-" + std::to_string(getpid()));
};

std::vector<int16_t> Hum(int samples) {
    std::vector<int16_t> hum;
    for (int i = 0; i < samples; ++i) hum.push_back(int16_t(20000 * std::sin(0.05f * float(i))));
    return hum;
}

}  // namespace

TEST(Audio, ThePlayerHearsWhereASoundIs) {
    Recording recording;
    auto hum = [&](Vector3 position, float level) {
        return recording.Measure([&]() -> std::function<void()> {
            auto clip = std::make_shared<AudioClip>();
            clip->samples = Hum(44100);
            AudioSource& source = MakeSource(clip);
            source.transform.SetPosition(position);
            source.spatialBlend = 1;
            source.group = "Effects";
            source.gameObject.AddComponent<ReverbZone>().level = 0.01f;
            Audio().SetGroupLevel("Effects", level);
            source.Play();
            return {};
        });
    };
    const Vector2 right = hum({10, 0, -2}, 0), left = hum({10, 0, 2}, 0);
    if (right.x < 0) GTEST_SKIP() << "the sound library cannot record here";
    const Vector2 far = hum({10, 0, -20}, 0), quiet = hum({10, 0, -2}, -20);
    EXPECT_GT(right.y, 2 * right.x);
    EXPECT_GT(left.x, 2 * left.y);
    EXPECT_NEAR(far.y, right.y / 10, 0.01f);
    EXPECT_NEAR(quiet.y, right.y / 10, 0.01f);

    const Vector2 voice = recording.Measure([] {
        auto& speaker = GameObject::Create("Player").AddComponent<VoiceSpeaker>();
        speaker.transform.SetPosition({10, 0, 2});
        return [&speaker] { speaker.Play(VoicePacket::Pack(Hum(VoicePacket::samples))); };
    });
    EXPECT_GT(voice.x, 0.2f);
    EXPECT_GT(voice.x, 2 * voice.y);
}
