#include "world/GuidedMissile.h"

#include "core/UsualFrame.h"
#include "engine/base/World.h"
#include "player/LookJoystick.h"
#include "player/ViewController.h"
#include "weapons/MissileExplosiveButton.h"
#include "weapons/PlayerShield.h"

namespace game {

void GuidedMissile::Start() {
    Rocket::Start();
    if (auto* button = FindComponent<MissileExplosiveButton>(true))
        button->OnClick.Add(*this, &GuidedMissile::Explosion);
}

void GuidedMissile::OnEnable() {
    Rocket::OnEnable();
    PlayerShield::LetPass(gameObject);
}

void GuidedMissile::ActivateMissile() {
    if (ViewController* view = ViewController::Instance()) view->ActivateMissile(*this);
}

void GuidedMissile::Explosion(Vector3 normal) {
    Rocket::Explosion(normal);
    DeactivateMissile();
}

void GuidedMissile::DeactivateMissile() {
    ViewController* view = ViewController::Instance();
    if (view && view->guidedMissile == this) view->ActivateCharacter(false);
}

void GuidedMissile::Update() {
    Rocket::Update();
    dragged += LookJoystick::DeltaPos();
}

void GuidedMissile::PhysicsStep() {
    const Vector2 drag = std::exchange(dragged, {});
    const float turn = lookRotationSpeed * UsualFrame;
    if (drag == Vector2::Zero)
        transform.SetEulerAngles({transform.EulerAngles().x, transform.EulerAngles().y, 0});
    else
        transform.SetRotation(transform.Rotation() * Quaternion::Euler(-drag.y * turn, drag.x * turn, 0));
    Rocket::PhysicsStep();
}

}  // namespace game
