#pragma once

#include <map>
#include <string>

#include "core/Singleton.h"
#include "engine/math/Vector.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/bl_GunPickUp.h"

namespace game::TarnwickOnline {

// Lets dropped guns lie in the same place on all devices. If several players take one, the first message counts, and
// the gun is gone for all.
class bl_GunPickUpManager : public Singleton<bl_GunPickUpManager>, public RealtimeListener {
public:
    struct ThrowData {
        int gunID = 0, bullets = 0, clips = 0;
        bool destroy = true;  // the gun goes after a while
        Vector3 origin, direction;
    };

    float ForceImpulse = 3;  // metres a second
    size_t most = 30;        // limit of guns on the ground: the oldest one goes

    void ThrowGun(const ThrowData& thrown);
    void SendPickUp(const bl_GunPickUp& gun);

    void Wake() override;
    void OnPlayerEntered(Player& newcomer) override;

private:
    void OnEvent(const RoomEvent& event);
    void OnHostEvent(const RoomEvent& event);
    void Drop(const ValueTable& data, int sender);
    void Lay(const std::string& name, const ValueTable& data);
    void TakeAway(const ValueTable& data, int sender);

    std::map<std::string, Ref<bl_GunPickUp>> lying;  // by the names that all devices know
    std::vector<std::string> order;                  // names of the guns, the oldest first
    // Place where this device's player dropped his last gun. He may have fallen there, so his body can be gone before
    // the message comes back.
    Vector3 ownThrow;
};

}  // namespace game::TarnwickOnline
