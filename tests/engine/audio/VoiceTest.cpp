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

TEST(Voice, APacketSoundsLikeWhatWasSaid) {
    const auto said = Speech(VoicePacket::samples);
    const Bytes packet = VoicePacket::Pack(said);
    const auto heard = VoicePacket::Unpack(packet);
    ASSERT_EQ(heard.size(), said.size());
    double signal = 0, error = 0;
    for (size_t i = 0; i < said.size(); ++i) {
        signal += std::pow(said[i], 2);
        error += std::pow(said[i] - heard[i], 2);
    }
    EXPECT_LT(error, signal / 100) << "20 dB";
    EXPECT_LT(packet.size(), said.size() * 2 / 3);

    for (Bytes bad : {Bytes{}, Bytes(packet.size() + 1, 0), Bytes(packet.size(), 0xFF)})
        EXPECT_TRUE(VoicePacket::Unpack(bad).empty());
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
