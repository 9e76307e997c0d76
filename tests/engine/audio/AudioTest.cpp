#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <future>
#include <thread>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/audio/SoundThread.h"
#include "engine/audio/VoicePacket.h"
#include "engine/audio/VoiceSpeaker.h"
#include "engine/render/Camera.h"
#include "support/Earphones.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

AudioClipRef Silence(float seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->rate = 1000;
    clip->SetSamples(std::vector<int16_t>(size_t(seconds * 1000)));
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
    text("LIST"), number(3, 4), number(0, 4);  // a chunk that the reader must skip, with its padding
    text("fmt "), number(16, 4), number(format, 2), number(channels, 2), number(8000, 4), number(0, 4), number(0, 2);
    number(bits, 2), text("data"), number(uint32_t(data.size()), 4);
    bytes.insert(bytes.end(), data.begin(), data.end());
    return bytes;
}

}  // namespace

TEST(SoundThread, MakesWhatIsStillWanted) {
    std::promise<void> made;
    std::atomic<int> jobs = 0;
    const auto wanted = std::make_shared<int>();
    SoundThread thread;
    thread.Add(std::make_shared<int>(), [&] { jobs += 100; });
    thread.Add(wanted, [&] { ++jobs; });
    thread.Add(wanted, [&] {
        ++jobs;
        made.set_value();
    });
    made.get_future().wait();
    EXPECT_EQ(jobs, 2);
}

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
             // -0.5, and a sample that is not a number (NaN)
             {3, 1, 32, {0, 0, 0, 0xBF, 0, 0, 0xC0, 0x7F}, {-16384, 0}},
         }) {
        auto clip = AudioClip::FromWav(Wav(format, channels, bits, data));
        ASSERT_TRUE(clip) << bits;
        EXPECT_EQ(clip->Samples(), expected) << bits;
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
    Time().SetScale(0);  // sounds play on while the game is paused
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

// Adds a listener at x = 10 that looks along x.
AudioListener& AddEars() {
    GameObject& head = GameObject::Create("Head");
    head.GetTransform().SetPose({10, 0, 0}, Quaternion::Euler({0, 90, 0}));
    return head.AddComponent<AudioListener>();
}

// A tone that begins at its highest point, so that a start without a fade can be heard as a click.
std::vector<int16_t> Hum(int samples) {
    std::vector<int16_t> hum;
    for (int i = 0; i < samples; ++i) hum.push_back(int16_t(20000 * std::cos(2 * Pi * float(i) / 147)));
    return hum;
}

AudioSource& MakeHum(Vector3 position) {
    static const auto clip = [] {
        auto made = std::make_shared<AudioClip>();
        made->SetSamples(Hum(44100));
        return made;
    }();
    AudioSource& source = MakeSource(clip);
    source.transform.SetPosition(position);
    source.spatialBlend = 1;
    return source;
}

}  // namespace

TEST(Audio, ThePlayerHearsWhereASoundIs) {
    const auto hear = [](Vector3 position, float level) {
        TestWorld world;
        Earphones phones;
        AddEars();
        AudioSource& source = MakeHum(position);
        source.group = "Effects";
        source.gameObject.AddComponent<ReverbZone>().level = 0.01f;
        Audio().SetGroupLevel("Effects", level);
        source.Play();
        phones.Listen(0.2);
        return phones.Loudest();
    };
    const Vector2 right = hear({10, 0, -2}, 0), left = hear({10, 0, 2}, 0);
    const Vector2 far = hear({10, 0, -20}, 0), quiet = hear({10, 0, -2}, -20);
    EXPECT_GT(right.y, 2 * right.x);
    EXPECT_GT(left.x, 2 * left.y);
    EXPECT_NEAR(far.y, right.y / 10, 0.01f);
    EXPECT_NEAR(quiet.y, right.y / 10, 0.01f);

    TestWorld world;
    Earphones phones;
    AddEars();
    auto& speaker = GameObject::Create("Player").AddComponent<VoiceSpeaker>();
    speaker.transform.SetPosition({10, 0, 2});
    VoicePacker mouth;
    for (int i = 0; i < 10; ++i) speaker.Play(mouth.Pack(Hum(VoicePacket::samples)));
    phones.Listen(0.2);
    EXPECT_GT(phones.Loudest().x, 0.2f);
    EXPECT_GT(phones.Loudest().x, 2 * phones.Loudest().y);

    phones.Listen(1);
    for (int i = 0; i < 10; ++i) {
        speaker.Play(mouth.Pack(Hum(VoicePacket::samples)));
        phones.Listen(0.04);
    }
    EXPECT_GT(phones.Loudest().x, 0.2f) << "after a pause";
}

TEST(Audio, WhatStandsSomewhereIsSilentUntilSomebodyListens) {
    TestWorld world;
    Earphones phones;
    AudioSource& placed = MakeHum({10, 0, 3});
    placed.loop = true;
    placed.Play();
    phones.Listen(0.2);
    EXPECT_EQ(phones.Peak(), 0);
    AddEars();
    phones.Listen(0.2);
    EXPECT_GT(phones.Peak(), 0.05f);
}

TEST(Audio, WithoutEarsThePlayerHearsFromTheCameraWhosePictureFillsTheScreen) {
    TestWorld world;
    Earphones phones;
    AudioSource& hum = MakeHum({10, 0, 1});
    hum.loop = true;
    hum.Play();
    const auto add = [](float x, int depth) -> Camera& {
        Camera& camera = GameObject::Create("Eyes").AddComponent<Camera>();
        camera.transform.SetPosition({x, 0, 0});
        camera.depth = depth;
        return camera;
    };
    const auto hears = [&] {
        phones.Listen(0.2);
        phones.Listen(0.1);
        return phones.Peak() > 0.1f;
    };
    // A camera that draws into a texture, such as a mirror's.
    add(10, 0).target = std::make_shared<RenderTexture>(8, 8);
    EXPECT_FALSE(hears());
    add(10, 1);
    EXPECT_TRUE(hears());
    add(900, 3).clear = Camera::Clear::Depth;  // a camera that draws only the player's arms
    add(900, 4).viewport = {0, 0, 0.3f, 0.3f};
    EXPECT_TRUE(hears());
    add(900, 2);
    EXPECT_FALSE(hears());
    AddEars();
    EXPECT_TRUE(hears());
}

// A driver looks back, while his ears are on the car.
TEST(Audio, WhatIsLeftInThePictureIsHeardOnTheLeft) {
    TestWorld world;
    Earphones phones;
    AddEars();
    MakeHum({10, 0, 2}).Play();  // to the left of the ears
    GameObject::Create("Eyes").AddComponent<Camera>().transform.SetPose({16, 0, 0}, Quaternion::Euler({0, -90, 0}));
    phones.Listen(0.2);
    EXPECT_GT(phones.Loudest().y, 2 * phones.Loudest().x);
}

TEST(Audio, EqualSoundsOfOneFrameArePlayedOnceFromTheNearest) {
    TestWorld world;
    Earphones phones;
    AddEars();
    std::vector<AudioSource*> sources;
    for (int i = 0; i < 10; ++i) sources.push_back(&MakeHum({10, 0, 1.5f + 0.25f * float(i)}));
    sources[0]->Play();
    phones.Listen(1.2);
    const Vector2 one = phones.Loudest();
    for (AudioSource* source : sources) source->Play();
    phones.Listen(0.2);
    EXPECT_GT(phones.Loudest().x, 1.1f * one.x);
    EXPECT_LT(phones.Loudest().x, 1.5f * one.x);
    for (AudioSource* source : sources) EXPECT_TRUE(source->IsPlaying());
    Destroy(sources[0]->gameObject);
    phones.Listen(0.2);
    phones.Listen(0.2);
    EXPECT_GT(phones.Loudest().x, one.x / 2) << "the others go on";
    phones.Listen(0.8);
    EXPECT_FALSE(sources[9]->IsPlaying());

    // Equal loops are both played, as their sources may move apart later.
    for (AudioSource* source : {sources[1], sources[2]}) {
        source->loop = true;
        source->Play();
    }
    phones.Listen(0.2);
    EXPECT_GT(phones.Loudest().x, 1.5f * one.x * 1.5f / 2);
}

TEST(Audio, LoopsBeginAndEndWithoutAClick) {
    TestWorld world;
    Earphones phones;
    AddEars();
    AudioSource& engine = MakeHum({10, 0, 1});
    engine.loop = true;
    engine.Play();
    phones.Listen(0.3);
    const float start = phones.Steepest();
    phones.Listen(0.3);
    const float steady = phones.Steepest();
    EXPECT_LT(start, 1.05f * steady);
    const auto changes = [&](const char* what, auto change) {
        change();
        phones.Listen(0.3);
        EXPECT_LT(phones.Steepest(), 1.05f * steady) << what;
    };
    changes("stop", [&] { engine.Stop(); });
    EXPECT_GT(phones.Peak(), 0.01f);
    phones.Listen(0.1);
    EXPECT_EQ(phones.Peak(), 0);
    changes("again", [&] { engine.Play(); });
    changes("pause", [&] { engine.Pause(); });
    phones.Listen(0.1);
    EXPECT_EQ(phones.Peak(), 0);
    changes("go on", [&] { engine.Unpause(); });
    EXPECT_GT(phones.Peak(), 0.2f);
    changes("remove", [&] { Destroy(engine.gameObject); });
}

TEST(Audio, EqualLoopsAreTogetherHardlyLouderThanTheNearest) {
    TestWorld world;
    Earphones phones;
    AddEars();
    std::vector<AudioSource*> sources;
    for (int i = 0; i < 10; ++i) {
        sources.push_back(&MakeHum({10, 0, 1.5f}));
        sources.back()->loop = true;
    }
    sources[0]->Play();
    phones.Listen(0.5);
    phones.Listen(0.5);
    const float one = phones.Peak(), steepness = phones.Steepest();
    for (int i = 1; i < 10; ++i) sources[i]->Play();
    phones.Listen(0.5);
    EXPECT_LT(phones.Peak(), 2 * one) << "while they come in";
    EXPECT_LT(phones.Steepest(), 2 * steepness) << "it clicks";
    phones.Listen(0.5);
    EXPECT_LT(phones.Peak(), 1.6f * one);
    EXPECT_GT(phones.Peak(), 0.9f * one);
    for (int i = 1; i < 10; ++i) sources[i]->Stop();
    phones.Listen(0.5);
    EXPECT_LT(phones.Steepest(), 2 * steepness);
    phones.Listen(0.2);
    EXPECT_NEAR(phones.Peak(), one, 0.05f * one) << "the last one is as loud as before";
}

TEST(Audio, EnginesThatStartTogetherDoNotHumInStep) {
    TestWorld world;
    Earphones phones;
    AddEars();
    const auto start = [](int engines) {
        for (int i = 0; i < engines; ++i) {
            AudioSource& engine = MakeSource(MakeSound("engine"));
            engine.loop = true;
            engine.pitch = 0.5f;
            engine.volume = 0.02f;
            engine.Play();
        }
    };
    // Returns the power of the sound; that of different sounds adds up.
    const auto listen = [&] {
        phones.Listen(1);
        float sum = 0;
        for (const Vector2 moment : phones.heard) sum += moment.x * moment.x;
        return sum;
    };
    start(1);
    listen();
    const float one = listen();
    start(19);
    EXPECT_LT(listen(), 50 * one);
}

TEST(Audio, NobodyHearsASoundFromTwiceAsFarAsItCarries) {
    TestWorld world;
    Earphones phones;
    AddEars();
    AudioSource& steps = MakeHum({10, 0, 30});
    steps.minDistance = 2;
    steps.maxDistance = 30;
    steps.loop = true;
    steps.Play();
    phones.Listen(0.2);
    EXPECT_GT(phones.Peak(), 0.02f);
    steps.transform.SetPosition({10, 0, 61});
    phones.Listen(0.1);
    phones.Listen(0.1);
    EXPECT_EQ(phones.Peak(), 0);
}

TEST(Audio, SomeSoundsAreHeardOnlyNearBy) {
    TestWorld world;
    Earphones phones;
    AddEars();
    auto clip = std::make_shared<AudioClip>();
    clip->SetSamples(Hum(44100));
    clip->reach = 150;
    AudioSource& engine = MakeHum({10, 0, 140});
    engine.clip = clip;
    engine.minDistance = 10;
    engine.maxDistance = 90;
    engine.loop = true;
    engine.Play();
    phones.Listen(0.5);
    EXPECT_GT(phones.Peak(), 0.005f);
    engine.transform.SetPosition({10, 0, 151});
    phones.Listen(0.1);
    phones.Listen(0.1);
    EXPECT_EQ(phones.Peak(), 0);
    EXPECT_TRUE(engine.IsPlaying());
    engine.transform.SetPosition({10, 0, 20});
    phones.Listen(0.5);
    EXPECT_GT(phones.Peak(), 0.1f);
}
