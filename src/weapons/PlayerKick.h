#pragma once

#include "core/Singleton.h"

namespace game {

// The player's kick: it knocks over all characters right in front of him, whichever weapon he holds.
class PlayerKick : public NewestSingleton<PlayerKick> {
public:
    // --- Designer's values ---
    Ref<Animator> animator;      // the leg's
    Ref<GameObject> model;       // the leg; visible only during a kick
    Ref<Transform> targetRoot;   // parent of the leg while the player's body is active: the camera
    Ref<Transform> defaultRoot;  // parent of the leg while the player's body is inactive
    Ref<AudioSource> kickSFX;
    Ref<Transform> kickPoint;  // centre of the kick's reach; its x scale is the radius
    float force = 600;         // see InteractableGravyObject::Push

    void Kick();  // does nothing during a kick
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
