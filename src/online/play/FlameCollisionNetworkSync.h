#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/net/RealtimeRecords.h"

namespace game {

class FireField;
class Pool;

namespace TarnwickOnline {

// Lays the burning patches that the flame throwers of other players leave, and wets them where those spray water.
class FlameCollisionNetworkSync : public Singleton<FlameCollisionNetworkSync> {
public:
    static constexpr uint8_t BurnPlaceEventCode = 92;
    static constexpr size_t MostPatches = 100;  // of one player

    static void SendBurnPlace(Vector3 position, Vector3 normal);
    static void SendSplash(Vector3 position);  // on a patch

    void Start() override;

private:
    void OnEvent(const RoomEvent& event);
    void BurnRemotePlace(int player, Vector3 position, Vector3 normal);

    struct Patch {
        int player;
        Ref<FireField> fire;
    };

    Ref<Pool> fireFlatPool;
    std::vector<Patch> patches;  // the oldest first
};

}  // namespace TarnwickOnline

}  // namespace game
