#pragma once

#include <array>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkStream.h"
#include "engine/physics/Body.h"
#include "engine/physics/MeshCollider.h"
#include "vehicles/IVehicle.h"

namespace game::TarnwickOnline {

// An object of a room that does not come from the catalogue, as the gravity gun handles it. Its controller tells the
// others where it is and whether it is held; they show it a tenth of a second later. Vehicles move by themselves.
class NetGGItemCore : public Component, public Streamed {
public:
    Ref<Body> MyRigidbody;
    Ref<IVehicle> VehicleCore;
    bool IsUsing = false;  // a gravity gun holds it

    virtual void Grab();
    virtual void Throw();
    virtual void Freeze();

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void Update() override;

private:
    struct Sample {
        Pose pose;
        double time = 0;  // seconds, by the server's clock
    };

    // A ring buffer; the first sample goes to index 1.
    std::array<Sample, 20> buffer;
    int bufferIndex = 0;
    Sample latest;
};

// A fighting character, which the gravity gun cannot move.
class GGItem_Actor : public NetGGItemCore {
public:
    void Grab() override {}
    void Throw() override {}
    void Freeze() override {}
    void Stream(NetworkStream&) override {}
    void Wake() override {}
    void Update() override {}
};

// A building part that freezes once it lies still. No scene of the game has this component.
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

class GGItem_NewConstruction : public NetGGItemCore {};  // a building part that stays where it was built

}  // namespace game::TarnwickOnline
