#pragma once

#include <array>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkStream.h"
#include "engine/physics/Body.h"
#include "engine/physics/MeshCollider.h"
#include "vehicles/IVehicle.h"

namespace game::TarnwickOnline {

// Something in a room that is no thing of the catalogue, as the gravity gun sees it. Its owner tells the others where
// it is and whether it is held; they show it a tenth of a second later. Vehicles move themselves.
class NetGGItemCore : public Component, public Streamed {
public:
    Ref<Body> MyRigidbody;
    Ref<IVehicle> VehicleCore;
    bool IsUsing = false;  // it is held

    virtual void Grab();
    virtual void Throw();
    virtual void Freeze();

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void Update() override;

private:
    struct Sample {
        Pose pose;
        double time = 0;  // of the server
    };

    // A ring; the first sample goes to place 1.
    std::array<Sample, 20> buffer;
    int bufferIndex = 0;
    Sample latest;
};

// A fighting character. Only his own body moves him.
class GGItem_Actor : public NetGGItemCore {
public:
    void Grab() override {}
    void Throw() override {}
    void Freeze() override {}
    void Stream(NetworkStream&) override {}
    void Wake() override {}
    void Update() override {}
};

// A part that settles by itself. No scene of the game has it.
class GGItem_Construction : public NetGGItemCore {
public:
    void Grab() override;
    void Freeze() override;

    void Wake() override;
    void OnCollisionStay(const Collision& collision) override;

private:
    Routine FreezeOnceStill();

    Ref<MeshCollider> _meshCollider;
    bool _waitingForFreeze = false;
};

class GGItem_NewConstruction : public NetGGItemCore {};  // a part that stands where it was built

}  // namespace game::TarnwickOnline
