#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "engine/net/PoseSmoother.h"
#include "weapons/Movement.h"

namespace game::OmbrevoCOnline::Kestrune {

// Moves this device's player. The copies of other players follow the places that their devices send.
class Movement : public Ombrevo::Kestrune::Movement, public Streamed {
public:
    void Stream(NetworkStream& stream) override { pose.Stream(stream, transform); }

    CharacterController* MyController() const { return controller.Get(); }
    Vector3& Velocity() { return velocity; }  // metres a second

protected:
    void Move() override;
    void Displace(Vector3 way) override;

private:
    PoseSmoother pose;
};

}  // namespace game::OmbrevoCOnline::Kestrune
