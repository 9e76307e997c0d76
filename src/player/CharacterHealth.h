#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorHealth;
class DeathObject;

// A hit, and who or what it came from.
struct DamageReport {
    float damage = 0;
    Ref<GameObject> sender = {};
    std::optional<Vector3> from = {};  // place that the hit came from, if there is no sender to tell
};

// The hit points of the offline player. A weapon that the player mans has its own.
class CharacterHealth : public Component {
public:
    static CharacterHealth* Instance() { return instance->Get(); }  // the newest one
    static inline Static<Event<DamageReport>> OnDamageReported;

    float health = 100;
    float maxHealth = 100;
    bool immortal = false;  // lasts 2 seconds
    bool immortalForever = false;
    bool died = false;
    Ref<DeathObject> deathObject;  // the player's body, shown at the place of death
    Event<> OnDied;

    void TakeDamage(float value, GameObject* sender = nullptr);
    void TakeDamageDisabled(float value);  // also while the player's object is switched off
    void Death();
    void Revive();
    void SetHp(int value);
    void SetMaxHp(int value);  // scales `health` along
    void SetMaxHpToDefault() { SetMaxHp(100); }
    void AddHp(int amount);
    bool Alive() const { return health > 0; }
    void SendDamageEvent(float damage, GameObject* sender);
    void SetTxtHp();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    bool IsProtected() const;
    void Lose(float value);
    void ShowBody();

    static inline Static<Ref<CharacterHealth>> instance;
    float t = 0;  // seconds since `immortal` was set
    Ref<CombatActorHealth> actorHealth;
};

}  // namespace game
