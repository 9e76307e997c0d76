#pragma once

#include <memory>

#include "weapons/Weapon.h"
#include "weapons/magic/WandSpell.h"

namespace game {

// Sound and projectiles of one spell of a wand.
struct SpellSetup {
    std::string Name;
    WandSpellType SpellType = WandSpellType::None;
    AudioClipRef ShootSound;
    Ref<Pool> ProjectilesPool;
};

// A wand. It casts the chosen spell again and again while the fire button is held.
class WandWeapon : public Ombrevo::Kestrune::Weapon, public ICoroutineRunner {
public:
    WandWeapon() = default;
    WandWeapon(const WandWeapon&) = delete;  // two wands can't own the same spells

    Ref<AudioSource> _shootSoundSource;
    std::vector<SpellSetup> _spellsConfig;
    Ref<Animator> _mainAnimator;  // the animator of the arms

    // Does nothing if the wand doesn't have this spell.
    void ChangeCurrentSpell(WandSpellType spellType);
    WandSpellType CurrentSpell() const { return _currentSpell ? _currentSpell->SpellType : WandSpellType::None; }
    void TryCastCurrentSpell();

    virtual void TryToAttack();
    virtual void InitializeSpells() = 0;

    void Fire(float = 1) override {}  // LateUpdate checks the fire button instead
    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }

    void Wake() override;
    void LateUpdate() override;

protected:
    // Makes a spell and adds it to the wand.
    template <class Spell, class... Args> Spell& Add(Args... args) {
        auto& spell = static_cast<Spell&>(*_spells.emplace_back(std::make_unique<Spell>(args...)));
        SetUp(spell, firePoint);
        return spell;
    }
    void SetUp(WandSpell& spell, Ref<Transform> shootPoint);
    void PlayCast() const;

    std::vector<std::unique_ptr<WandSpell>> _spells;
    WandSpell* _currentSpell = nullptr;

private:
    Routine Attack();

    double _lastAttackTime = -1;
    RoutineHandle _attackCoroutine;
};

// A wand with the spells Fiero, Flameo and Tornados. Tornados lasts for as long as the button is held.
class FireWand : public WandWeapon {
public:
    Ref<GameObject> _fireTornadoPrefab;

    void TryToAttack() override;
    void InitializeSpells() override;

    void Update() override;
    void LateUpdate() override;
    void PhysicsStep() override;
    void OnDisable() override;

private:
    bool HoldsTornado() const { return CurrentSpell() == WandSpellType::Tornados; }

    bool _buttonWasPressed = false;
    bool _castingSpellFromButton = false;
};

// A wand with the spells Jumpo, Aero and Defendos.
class WindWand : public WandWeapon {
public:
    Ref<ParticleSystem> _jumpFx;

    void InitializeSpells() override;
};

}  // namespace game
