#pragma once

#include <vector>

#include "engine/base/Methods.h"
#include "engine/net/NetworkView.h"
#include "online/session/GunType.h"

namespace game::TarnwickOnline {

class bl_GunManager;
class bl_NetworkGun;

// Shows the others which gun a player holds and how he fires it.
class bl_PlayerNetwork : public NetworkComponent, public Streamed {
public:
    std::vector<Ref<bl_NetworkGun>> NetworkGuns;  // what others see in his hands, one of them at a time

    // The gun in the hands of another player; null for the own one.
    bl_NetworkGun* CurrenGun() const { return shownGun.Get(); }

    // --- For the guns of the own player ---
    void ReplicateFire(GunType weaponType, Vector3 hitPosition = {}, Vector3 inaccuracity = {});
    void OnFireUp(GunType weaponType);

    void Stream(NetworkStream& stream) override;

    void Wake() override;

    static MethodTable Methods();

private:
    void FireSync(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity);
    void OnFireCancelled(GunType weaponType);
    void ShowGun(int place);

    Ref<bl_GunManager> guns;
    Ref<bl_NetworkGun> shownGun;
    int shownPlace = -1;  // among the guns of the player
};

}  // namespace game::TarnwickOnline
