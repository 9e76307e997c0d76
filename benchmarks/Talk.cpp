#include <cmath>

#include "Compare.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/audio/VoicePacket.h"
#include "engine/base/World.h"
#include "engine/net/Wire.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBrush.h"
#include "online/session/NetCore.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/hud/NamePlates.h"

using namespace game;
using namespace game::TarnwickOnline;

// Measures how many microseconds a frame spends on the name plates of 10 players and 100 actors, all in view. The limit
// is 500.
void BenchmarkNamePlates() {
    World world;
    World::Scope scope(world);
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    GameObject::Create("Camera").AddComponent<Camera>().gameObject.SetTag("MainCamera");
    for (int i = 0; i < 110; ++i) {
        GameObject& body = GameObject::Create("Body");
        body.GetTransform().SetPosition({float(i % 11) - 5, -1, 10 + float(i / 11)});
        auto& health = body.AddComponent<CombatActorHealth>();
        health.maxHP = 100;
        health.currentHp = float(i % 100);
        body.AddComponent<bl_NamePlateDrawer>().SetName("Somebody " + std::to_string(i));
    }
    Canvas& canvas = CreateCanvas("Plates");
    auto& plates = CreateCanvasObject("Plates", &canvas.transform).AddComponent<NamePlates>();
    canvas.Rebuild();
    std::vector<double> frames;
    for (int i = 0; i < 301; ++i) {
        world.Step(1.0 / 60);
        frames.push_back(1e6 * MeasureWork([&] {
                             plates.LateUpdate();
                             CanvasBrush brush(ScreenPainter());
                             plates.Paint(brush);
                         }));
        ScreenPainter().Clear();
    }
    std::nth_element(frames.begin(), frames.begin() + 150, frames.end());
    std::printf("name_plates %.2f %.2f %.2f\n", frames[150], 500.0, frames[150] / 500);
}

// Bytes a second that a listener receives from a player who speaks without a pause, against the 4,096 allowed.
void BenchmarkVoice() {
    VoicePacker mouth;
    double bytes = 0;
    constexpr int seconds = 20, packets = seconds * 25;
    constexpr int heads = 28 + 12 + 14;  // headers of the network, of the packet and of its message, in bytes
    for (int i = 0, at = 0; i < packets; ++i) {
        std::vector<int16_t> speech;
        for (int j = 0; j < VoicePacket::samples; ++j, ++at) {
            // A voice that goes up and down, four syllables a second.
            const double time = double(at) / VoicePacket::rate, pitch = 130 + 40 * std::sin(time * 2);
            double wave = 0;
            for (int tone = 1; tone < 12; ++tone) wave += std::sin(6.2832 * pitch * tone * time) / tone;
            speech.push_back(int16_t(5000 * wave * std::abs(std::sin(time * 12.5))));
        }
        WireWriter message;
        message.Write(Value(mouth.Pack(speech)));
        bytes += double(message.bytes.size()) + heads;
    }
    std::printf("voice %.2f %.2f %.2f\n", bytes / seconds, 4096.0, bytes / seconds / 4096);
}
