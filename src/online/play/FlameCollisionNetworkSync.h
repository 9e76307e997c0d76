#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/RealtimeRecords.h"

namespace game {

class FireField;
class Pool;

namespace TarnwickOnline {

// Shows the burning patches that the flame throwers of other players leave, and puts out fires where other players
// spray water. Players who join later are told which camp fires are out.
class FlameCollisionNetworkSync : public Singleton<FlameCollisionNetworkSync>, public RealtimeListener {
public:
    static constexpr uint8_t BurnPlaceEventCode = 92;
    static constexpr size_t MostPatches = 100;  // for each player

    static void SendBurnPlace(Vector3 position, Vector3 normal);
    static void SendSplash(Vector3 position);  // the player's water has hit a fire there

    void Wake() override;
    void OnPlayerEntered(Player& newcomer) override;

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
