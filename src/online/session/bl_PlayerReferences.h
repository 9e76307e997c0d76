#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"

namespace game::TarnwickOnline {

// Moves the body of the own player in a room.
class bl_FirstPersonControllerBase : public Component {
public:
    Vector3 PlatformVelocity;           // of what he stands on and is carried along by, metres a second
    bool IsOnExternalPlatform = false;  // something carries him
    bool BlockMovement = false;         // he cannot walk

    virtual void MoveToInstantly(Vector3 position) = 0;
    virtual void DoJump() = 0;
    virtual void DoJetpackJump(float force) = 0;          // metres a second upwards
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // he is thrown, or stopped with a zero velocity
    virtual void MoveCharacterController(Vector3 way) {
        if (auto* body = GetComponent<CharacterController>()) body->Move(way);
    }
};

class bl_PlayerNetwork;

// Leads from a player's avatar in a room to its parts.
class bl_PlayerReferences : public Component {
public:
    static bl_PlayerReferences* LocalPlayer() { return localPlayer->Get(); }  // those of the own one

    Ref<Camera> playerCamera;
    Ref<bl_FirstPersonControllerBase> firstPersonController;
    Ref<bl_PlayerNetwork> playerNetwork;

    void Wake() override {
        const NetworkView* view = ViewOf(gameObject);
        if (!view || view->IsMine()) localPlayer = Ref<bl_PlayerReferences>(this);
    }

private:
    static inline Static<Ref<bl_PlayerReferences>> localPlayer;
};

}  // namespace game::TarnwickOnline
