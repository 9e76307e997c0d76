#pragma once

#include "engine/base/Transform.h"
#include "online/session/bl_RecoilBase.h"

namespace game::TarnwickOnline {

// Turns the weapon of this device's player up while he fires, and back afterwards. Angles are in degrees.
class bl_Recoil : public bl_RecoilBase {
public:
    float MaxRecoil = 5;
    bool AutomaticallyComeBack = true;  // off: the player's view goes up, and stays there
    float RecoilSpeed = 2;
    float Recoil = 0;  // at the moment

    void SetRecoil(const RecoilData& data) override;

    void Start() override;
    void Update() override;

private:
    void Return();

    Ref<Transform> pivot;
    Quaternion recoilRot;  // rotation of the pivot at rest
    float lerpRecoil = 0;
    bool wasFiring = false;
};

}  // namespace game::TarnwickOnline
