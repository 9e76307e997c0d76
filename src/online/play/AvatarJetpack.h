#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/net/NetworkStream.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class JeckPackBahavior;

namespace TarnwickOnline {

// The jetpack of a player in a room. Only his own device has the tank. The others see the pack on his back while there
// is fuel, and its flame while it thrusts.
class AvatarJetpack : public Component, public Streamed {
public:
    Ref<GameObject> _jetpackBody;
    Ref<ParticleSystem> _jetpackFlame;
    Ref<Animator> body;  // animator of the player's body

    void Start() override;
    void Update() override;
    void Stream(NetworkStream& stream) override;

private:
    void Show(bool body, bool flame);
    void RefillFireman();
    void PutOut();

    Ref<JeckPackBahavior> tank;  // null for other players
    bool hasFuel = true, flies = false, isOut = false;
    float emptyFor = 0;  // seconds that the empty tank has waited for its first refill
};

}  // namespace TarnwickOnline

}  // namespace game
