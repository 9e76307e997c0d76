#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/math/Curve.h"
#include "engine/ui/CanvasGroup.h"
#include "player/CharacterHealth.h"

namespace game {

// Reddens the edges of the screen when the player is hit, more so the lower the health, and shakes the HUD.
class HudDamageManager : public Component {
public:
    float DelayFade = 0.25f;  // seconds
    float FadeSpeed = 0.4f;
    float MinAlpha = 0.4f;
    Curve CurveFade = Curve::Linear(0, 0, 1, 1);
    bool useShake = true;
    Ref<GameObject> ShakeObject;
    // Shaking begins with ShakeIntensity and loses ShakeDecay in a sixtieth of a second. ShakeAmount is the part of the
    // intensity that also turns the object.
    float ShakeDecay = 0.002f, ShakeIntensity = 0.02f, ShakeAmount = 0.2f;
    Ref<CanvasGroup> m_canvasGroup;

    void OnDamage(const DamageReport& report);
    void SetUp(float health, float maxHealth);

    void OnEnable() override;
    void OnDisable() override;
    void Start() override { StartRoutine(FindPlayer()); }
    void PhysicsStep() override;

private:
    Routine FindPlayer();
    Routine Shake();
    void EndShake();
    void ReadHealth();

    bool shaking = false;
    Vector3 originPosition;  // place of the shaken object at rest
    Quaternion originRotation;
    float Alpha = 0, Health = 100, MaxHealth = 100;
    double NextDelay = 0;
};

}  // namespace game
