#pragma once

#include "engine/base/Transform.h"
#include "online/session/bl_RecoilBase.h"

namespace game::TarnwickOnline {

// Turns the own player's weapon up while he fires, and back afterwards. Angles are in degrees.
class bl_Recoil : public bl_RecoilBase {
public:
    float MaxRecoil = 5;
    bool AutomaticallyComeBack = true;  // otherwise the view goes up, and stays there
    float RecoilSpeed = 2;
    float Recoil = 0;  // now

    void SetRecoil(const RecoilData& data) override;

    void Start() override;
    void Update() override;

private:
    void Return();

    Ref<Transform> pivot;
    Quaternion recoilRot;  // of the pivot at rest
    float lerpRecoil = 0;
    bool wasFiring = false;
};

}  // namespace game::TarnwickOnline
