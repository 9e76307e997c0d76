#include "online/play/Stinger.h"

#include "engine/data/Resources.h"
#include "online/play/SeenMissile.h"
#include "player/ShootButton.h"
#include "weapons/Pool.h"
#include "world/GuidedMissile.h"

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
    object.GetTransform().SetPose(view.At(2), Quaternion::LookRotation(view.direction));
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
