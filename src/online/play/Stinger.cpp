#include "online/play/Stinger.h"

#include "engine/data/Resources.h"
#include "online/play/SeenMissile.h"
#include "player/ShootButton.h"
#include "weapons/Pool.h"
#include "world/GuidedMissile.h"
#include "world/MapBarrier.h"

namespace game::TarnwickOnline {

Stinger& Stinger::Build(GameObject& gun) {
    auto& launcher = gun.AddComponent<Stinger>();
    launcher.pool = GameObject::Create("Missiles", &gun.GetTransform().Root()).AddComponent<Pool>([](Pool& pool) {
        pool.orig = Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile");
        pool.capacity = 1;
        pool.passesOwner = true;
    });
    return launcher;
}

void Stinger::OnFireDown() {
    if (auto* button = ShootButton::Instance()) button->CancellPress();  // one missile a press
    if (!pool) return;
    const Ray view = View();
    GameObject& object = pool->GetFromPool();
    object.GetTransform().SetParent(nullptr);
    // With a wall or the ground right before the player, the missile would begin behind it.
    const Vector3 start = FindWall(view.origin, view.At(2)) ? view.origin : view.At(2);
    object.GetTransform().SetPose(start, Quaternion::LookRotation(view.direction));
    object.SetActive(true);
    ShowShot(GunType::Shocker, view.At(10));
    auto* missile = object.GetComponent<GuidedMissile>();
    if (!missile) return;
    missile->SetDamage(damage, &transform.Root());  // the blast does not harm the player himself
    missile->shotBy = *this;
    missile->ActivateMissile();
    SeenMissile::Follow(*missile);
}

}  // namespace game::TarnwickOnline
