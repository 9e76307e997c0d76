#pragma once

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/WeaponGravyGun.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/render/Camera.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "player/GravyButton.h"

namespace game {

// The real player on a large floor, holding the gravity gun.
class BuilderScene : public PlayerScene {
public:
    GravyButton& button;
    WeaponGravyGun& gun;
    Transform& eyes;

    BuilderScene()
        : button(*FindComponent<GravyButton>(true)),
          gun(dynamic_cast<WeaponGravyGun&>(Take(Ombrevo::Kestrune::WeaponType::GravyGun))),
          eyes(player.GetCameraWorld()->transform) {}

    GameObject* Template(GameObjectType type) {
        const Task<GameObject*> load = GameObjectManager::Instance()->ConvertEnumToPrefab(type);
        RunUntil([&] { return load.IsDone(); });
        return load.Result();
    }
    // Places an object and lets it settle, as if it had been there before.
    InteractableGravyObject& Put(GameObjectType type, Vector3 place) {
        const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
            Ref<GameObject>(Template(type)), place, Quaternion::Identity, false, false);
        RunSeconds(1);
        return *made.Result()->GetComponent<InteractableGravyObject>();
    }
    void Select(GameObjectType type) {
        const Task<> selection = GameObjectManager::Instance()->SetCurrentGO(type);
        RunUntil([&] { return selection.IsDone(); });
    }

    // Turns the player's view to this point, as the mouse does.
    void LookAt(Vector3 point) {
        for (int i = 0; i < 200; ++i) {
            const Vector3 way = (point - eyes.Position()).Normalized(), forward = eyes.Forward();
            const float yaw = Vector3::SignedAngle(forward.WithY(0), way.WithY(0), Vector3::Up);
            const float pitch = (std::asin(way.y) - std::asin(forward.y)) * RadiansToDegrees;
            if (std::abs(yaw) < 0.05f && std::abs(pitch) < 0.05f) break;
            Turn({yaw, pitch});
        }
        RunFrames(1);
    }
    // Turns the player's view by these degrees in one frame.
    void Turn(Vector2 degrees, double seconds = 1.0 / 60) {
        player.OnLook(degrees * 5);
        Step(seconds);
        player.OnLook({});
    }
    void Hold(bool on) {
        on ? button.OnPointerDown(finger) : button.OnPointerUp(finger);
        RunFrames(2);
    }
    void Fire() {
        gun.Fire();
        RunFrames(2);
    }

private:
    Pointer finger;
};

// The widest gap in any joint of a person's body, in metres.
inline float Stretch(const InteractableGravyObject& person) {
    float worst = 0;
    for (const CharacterJoint* joint : person.GetComponentsInChildren<CharacterJoint>()) {
        const Transform& partner = joint->ConnectedBody()->transform;
        worst = std::max(worst, Vector3::Distance(joint->transform.TransformPoint(joint->anchor),
                                                  partner.TransformPoint(joint->connectedAnchor)));
    }
    return worst;
}

}  // namespace game
