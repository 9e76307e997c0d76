#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/PoseSmoother.h"

namespace game {

class GuidedMissile;

namespace TarnwickOnline {

// A missile that a player of a room steers, as the others see it fly and burst. The player himself has the real
// GuidedMissile, and sees only that.
class SeenMissile : public NetworkComponent, public Streamed {
public:
    // Shows the missile to all other players, from now until it goes off.
    static void Follow(GuidedMissile& missile);

    void Start() override;
    void Update() override;
    void Stream(NetworkStream& stream) override { pose.Stream(stream, transform); }

    static MethodTable Methods();

private:
    void Launch();
    void Burst(Vector3 place);
    void ThrowActors(Vector3 place);

    Ref<GuidedMissile> own;
    PoseSmoother pose;
    bool isLaunched = false, hasBurst = false;
};

}  // namespace TarnwickOnline

}  // namespace game
