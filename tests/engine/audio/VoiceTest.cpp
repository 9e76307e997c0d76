#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/VoicePacket.h"
#include "engine/audio/VoiceRecorder.h"
#include "engine/audio/VoiceSpeaker.h"
#include "engine/platform/Platform.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

std::vector<int16_t> Speech(int count) {
    std::vector<int16_t> speech;
    for (int i = 0; i < count; ++i)
        speech.push_back(int16_t(6000 * std::sin(0.06 * i) * (1 + std::sin(0.001 * i)) + 1500 * std::sin(0.31 * i)));
    return speech;
}

}  // namespace

// Returns what a listener hears of `said`. With `loses`, every tenth packet gets lost.
static std::vector<int16_t> Hear(const std::vector<int16_t>& said, bool loses) {
    VoicePacker mouth;
    VoiceUnpacker ear;
    std::vector<int16_t> heard;
    for (size_t at = 0, i = 0; at + VoicePacket::samples <= said.size(); at += VoicePacket::samples, ++i) {
        const Bytes packet = mouth.Pack(std::span(said).subspan(at, VoicePacket::samples));
        EXPECT_LT(packet.size(), 160u) << i;
        if (loses && i % 10 == 5) continue;
        const auto part = ear.Unpack(packet);
        heard.insert(heard.end(), part.begin(), part.end());
        EXPECT_TRUE(ear.Unpack(packet).empty()) << "once is enough";
    }
    return heard;
}

TEST(Voice, SoundsLikeWhatWasSaidAlsoWhenPacketsAreLost) {
    const auto said = Speech(VoicePacket::samples * 75);
    for (const bool loses : {false, true}) {
        const auto heard = Hear(said, loses);
        ASSERT_EQ(heard.size(), said.size());
        double best = 0;  // the best match of both signals, as packing delays the sound by some samples
        for (size_t delay = 0; delay < 400; ++delay) {
            double both = 0, one = 0, other = 0;
            for (size_t i = 4000; i < said.size(); ++i) {
                both += double(heard[i]) * said[i - delay];
                one += std::pow(heard[i], 2);
                other += std::pow(said[i - delay], 2);
            }
            best = std::max(best, both / std::sqrt(one * other));
        }
        EXPECT_GT(best, loses ? 0.85 : 0.95);
    }
    VoiceUnpacker ear;
    for (const Bytes& bad : {Bytes{}, Bytes(1), Bytes(5000, 7), Bytes{1, 0, 0xFF, 0xFF, 0xFF}}) ear.Unpack(bad);
}

TEST(Voice, IsHeardOnlyWhileRecordedWithPermission) {
    TestWorld world;
    VoiceSpeaker& speaker = GameObject::Create("Player").AddComponent<VoiceSpeaker>();
    int packets = 0;
    Microphone().OnPacket.Add([&](const Bytes& packet) {
        ++packets;
        speaker.Play(packet);
    });
    auto speak = [&] {
        packets = 0;
        for (int i = 0; i < 10; ++i) {
            Microphone().Hear(Speech(400));
            world.Step(0.025);
        }
        return packets;
    };
    EXPECT_EQ(speak(), 0);
    Platform().device.permissions["microphone"] = Permission::ShouldAsk;
    Microphone().SetRecording(true);
    EXPECT_FALSE(Microphone().IsRecording());
    Platform().device.permissions.clear();
    Microphone().SetRecording(true);
    EXPECT_EQ(speak(), 0) << "recorded and kept here";
    Microphone().transmitting = true;
    EXPECT_EQ(speak(), 6) << "a quarter of a second";
    EXPECT_TRUE(speaker.IsSpeaking());
    world.RunRealSeconds(0.1);
    EXPECT_FALSE(speaker.IsSpeaking());
    Microphone().SetRecording(false);
    EXPECT_EQ(speak(), 0);
}
