#pragma once

#include "core/Singleton.h"

namespace game {

// The player's foot: knocks over everybody right in front of him, whatever he holds.
class PlayerKick : public NewestSingleton<PlayerKick> {
public:
    // --- Designer's values ---
    Ref<Animator> animator;      // of the leg
    Ref<GameObject> model;       // the leg, only seen during a kick
    Ref<Transform> targetRoot;   // the eyes, with which the leg goes while the player is there
    Ref<Transform> defaultRoot;  // keeps it while he is away
    Ref<AudioSource> kickSFX;
    Ref<Transform> kickPoint;  // the middle of what it reaches; its width is the radius
    float force = 600;         // see InteractableGravyObject::Push

    void Kick();  // unless one is under way
    void TryToKick() const;
    void SetRootToDefault() { MoveBelow(defaultRoot); }

    void OnEnable() override;
    void OnDisable() override;

    static MethodTable Methods();

private:
    void MoveBelow(const Ref<Transform>& root);
    Routine Swing();

    bool isKicking = false;
    RoutineHandle kick;
};

}  // namespace game
