#pragma once

#include "core/ICoroutineRunner.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Transform.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class FireTornado;
class Pool;

// Stored in the catalogue of spells by their names.
enum class WandSpellType { None, Aero, Jumpo, Defendos, Fiero, Flameo, Tornados };

// What a wand can do. It costs nothing; the wand says when.
class WandSpell {
public:
    explicit WandSpell(WandSpellType type) : SpellType(type) {}
    virtual ~WandSpell() = default;
    WandSpell(const WandSpell&) = delete;

    const WandSpellType SpellType;

    virtual void Initialize(Ref<Transform> shootPoint, Ref<AudioSource> shootSoundSource, AudioClipRef shootSound,
                            Ref<Pool> projectilesPool);
    virtual void Tick() {}       // every frame and every physics step for which a spell is held
    virtual void FixedTick() {}  //
    virtual void Shoot() {}
    virtual void FinishShooting() {}

protected:
    void PlaySound() const;
    Ray View() const;  // through the middle of the picture

    Ref<Transform> _shootPoint;
    Ref<AudioSource> _shootSoundSource;
    AudioClipRef _shootSound;
    Ref<Pool> _projectilesPool;
    Ref<Camera> _camera;
};

// Sends a bolt to what the player looks at.
class BulletSpell : public WandSpell {
public:
    using WandSpell::WandSpell;
    void Shoot() override;

private:
    Vector3 GetShootDirection() const;

    static constexpr float _damage = 30, _maxDistance = 300;
};

// Leaves a shield where the player stands.
class DefendosSpell : public WandSpell {
public:
    DefendosSpell() : WandSpell(WandSpellType::Defendos) {}
    void Shoot() override;
};

// Carries the player up.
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

// Rings the player with fires.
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

// A burning tornado that runs to where the player looks while the button is held. There is one, which waits unseen.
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
