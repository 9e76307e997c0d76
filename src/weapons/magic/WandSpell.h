#pragma once

#include "core/ICoroutineRunner.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Transform.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class FireTornado;
class Pool;

// The names of the members are stored in assets/weapons/Spells.json.
enum class WandSpellType { None, Aero, Jumpo, Defendos, Fiero, Flameo, Tornados };

// One spell of a wand. Casting it uses nothing up; the wand decides when it is cast.
class WandSpell {
public:
    explicit WandSpell(WandSpellType type) : SpellType(type) {}
    virtual ~WandSpell() = default;
    WandSpell(const WandSpell&) = delete;

    const WandSpellType SpellType;

    virtual void Initialize(Ref<Transform> shootPoint, Ref<AudioSource> shootSoundSource, AudioClipRef shootSound,
                            Ref<Pool> projectilesPool);
    virtual void Tick() {}       // called every frame while the player holds a lasting spell
    virtual void FixedTick() {}  // called every physics step while the player holds a lasting spell
    virtual void Shoot() {}
    virtual void FinishShooting() {}

protected:
    void PlaySound() const;
    Ray View() const;  // through the middle of the screen

    Ref<Transform> _shootPoint;
    Ref<AudioSource> _shootSoundSource;
    AudioClipRef _shootSound;
    Ref<Pool> _projectilesPool;
    Ref<Camera> _camera;
};

// Shoots a projectile at the point that the player looks at.
class BulletSpell : public WandSpell {
public:
    using WandSpell::WandSpell;
    void Shoot() override;

private:
    Pose GetStart() const;  // the place of a new bolt, and the direction in which it flies

    static constexpr float _damage = 30, _maxDistance = 300;
};

// Places a shield round the player.
class DefendosSpell : public WandSpell {
public:
    DefendosSpell() : WandSpell(WandSpellType::Defendos) {}
    void Shoot() override;
};

// Lifts the player into the air.
class JumpoSpell : public WandSpell {
public:
    JumpoSpell() : WandSpell(WandSpellType::Jumpo) {}
    void Initialize(ICoroutineRunner& runner, Ref<ParticleSystem> fx);
    using WandSpell::Initialize;
    void Shoot() override;

private:
    Routine Lift();

    static constexpr float _jumpDuration = 0.4f;  // real seconds
    ICoroutineRunner* _coroutineRunner = nullptr;
    RoutineHandle _jumpCoroutine;
    Ref<ParticleSystem> _fx;
};

// Sets a ring of fire round the player.
class FlameoSpell : public WandSpell {
public:
    FlameoSpell() : WandSpell(WandSpellType::Flameo) {}
    void Initialize(ICoroutineRunner& runner) { _coroutineRunner = &runner; }
    using WandSpell::Initialize;
    void Shoot() override;

    static std::vector<Vector3> CirclePoints(Vector3 center, float radius, int count);

private:
    Routine SetFire();

    static constexpr float _firePrefabRadius = 2, _radus = 5;  // metres
    static constexpr int _flamesCount = 8;
    ICoroutineRunner* _coroutineRunner = nullptr;
    RoutineHandle _setFireCoroutine;
};

// A burning tornado that moves to the point that the player looks at while the button is held. There is only one, which
// is hidden in between.
class TornadosSpell : public WandSpell {
public:
    TornadosSpell() : WandSpell(WandSpellType::Tornados) {}
    void Initialize(Ref<GameObject> tornadoPrefab) { _tornadoPrefab = tornadoPrefab; }
    using WandSpell::Initialize;
    void Shoot() override;
    void FixedTick() override;
    void FinishShooting() override;

private:
    static constexpr float _maxDistance = 300;
    Ref<GameObject> _tornadoPrefab;
    Ref<FireTornado> _fireTornado;
};

}  // namespace game
