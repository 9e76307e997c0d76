#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/PoseSmoother.h"

namespace game {

class GuidedMissile;

namespace TarnwickOnline {

// The missile that a player of a room steers, as the others see it fly and burst. Whoever steers it has the real one,
// and sees only that.
class SeenMissile : public NetworkComponent, public Streamed {
public:
    // For all others, from now until it goes off.
    static void Follow(GuidedMissile& missile);

    void Start() override;
    void Update() override;
    void Stream(NetworkStream& stream) override { pose.Stream(stream, transform); }

    static MethodTable Methods();

private:
    void Launch();
    void Burst(Vector3 place);

    Ref<GuidedMissile> own;
    PoseSmoother pose;
    bool isLaunched = false, hasBurst = false;
};

}  // namespace TarnwickOnline

}  // namespace game
