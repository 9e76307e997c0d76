/*
 * Casts the chosen spell of a wand, as a single delayed shot or, for Tornados, as one that runs
 * while the button is held. A subclass fills _spells, which owns the spells, and
 * ChangeCurrentSpell points _currentSpell at one of them. TryToAttack starts the arm animation at
 * once and leaves the shot to a coroutine. FireWand goes round that path for Tornados and ends it
 * with FinishShooting.
 */
#include "weapons/magic/WandWeapon.h"

#include <algorithm>

#include "engine/anim/Animator.h"
#include "engine/base/Coroutine.h"
#include "player/LocalPlayer.h"

namespace game {

using Ombrevo::Kestrune::Weapon;

void WandWeapon::Wake() {
    Weapon::Wake();
    if (_spells.empty()) InitializeSpells();
}

void WandWeapon::SetUp(WandSpell& spell, Ref<Transform> shootPoint) {
    const auto setup = std::ranges::find(_spellsConfig, spell.SpellType, &SpellSetup::SpellType);
    if (setup != _spellsConfig.end())
        spell.Initialize(shootPoint, _shootSoundSource, setup->ShootSound, setup->ProjectilesPool);
}

void WandWeapon::ChangeCurrentSpell(WandSpellType spellType) {
    // This may run before Wake, which then finds the list filled and doesn't add the spells twice.
    if (_spells.empty()) InitializeSpells();
    const auto chosen = std::ranges::find_if(_spells, [&](const auto& spell) { return spell->SpellType == spellType; });
    // Has to come before the pointer changes, as it is the old spell that must end.
    if (CurrentSpell() == WandSpellType::Tornados) _currentSpell->FinishShooting();
    if (chosen != _spells.end()) _currentSpell = chosen->get();
}

void WandWeapon::TryCastCurrentSpell() {
    if (_currentSpell) TryToAttack();
}

void WandWeapon::LateUpdate() {
    if (IsFireButtonPressed()) TryToAttack();
}

void WandWeapon::PlayCast() const {
    if (_mainAnimator) _mainAnimator->CrossFade("Fire", 0.05f, _mainAnimator->LayerIndex("Layer Overlay"));
}

void WandWeapon::TryToAttack() {
    const double now = Time().RealNow();
    // A negative time means no attack yet, so the first one passes. With a delay of 0.5 and an
    // attack at 10, a try at 10.5 is still refused.
    if (_lastAttackTime >= 0 && now - _lastAttackTime <= fireDelay) return;
    _lastAttackTime = now;
    PlayCast();
    StopRoutine(_attackCoroutine);
    _attackCoroutine = StartRoutine(Attack());
}

Routine WandWeapon::Attack() {
    co_await Seconds(0.1f);
    // Read after the wait, so a change of spell in the meantime shoots the new one.
    if (_currentSpell) _currentSpell->Shoot();
}

// --- Fire ---

void FireWand::InitializeSpells() {
    Add<BulletSpell>(WandSpellType::Fiero);
    Add<FlameoSpell>().Initialize(*this);
    Add<TornadosSpell>().Initialize(_fireTornadoPrefab);
}

void FireWand::TryToAttack() {
    if (!_currentSpell) return;
    if (!HoldsTornado()) return WandWeapon::TryToAttack();
    if (_castingSpellFromButton) return;
    _currentSpell->Shoot();
    PlayCast();
}

void FireWand::LateUpdate() {
    if (!_currentSpell) return;
    const bool pressed = IsFireButtonPressed();
    if (!pressed && _buttonWasPressed) {
        if (HoldsTornado()) _currentSpell->FinishShooting();
        _buttonWasPressed = _castingSpellFromButton = false;
    }
    if (!HoldsTornado()) return WandWeapon::LateUpdate();
    // One press shoots once: the flag set below stops the following frames until the release
    // clears it.
    if (!pressed || _buttonWasPressed) return;
    _buttonWasPressed = _castingSpellFromButton = true;
    _currentSpell->Shoot();
    PlayCast();
}

void FireWand::Update() {
    Weapon::Update();
    if (_buttonWasPressed && _currentSpell) _currentSpell->Tick();
}

void FireWand::PhysicsStep() {
    if (_buttonWasPressed && _currentSpell) _currentSpell->FixedTick();
}

void FireWand::OnDisable() {
    if (_currentSpell) _currentSpell->FinishShooting();
    _buttonWasPressed = _castingSpellFromButton = false;
}

// --- Wind ---

void WindWand::InitializeSpells() {
    Add<JumpoSpell>().Initialize(*this, _jumpFx);
    Add<BulletSpell>(WandSpellType::Aero);
    // The shield is placed round the player, not at the end of the wand.
    LocalPlayer* player = LocalPlayer::Instance();
    // Add has already set this spell up with firePoint; the second call passes the player's
    // transform instead.
    SetUp(Add<DefendosSpell>(), player ? Ref<Transform>(player->TargetTransform()) : Ref<Transform>());
}

}  // namespace game
