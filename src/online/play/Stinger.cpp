#include "online/play/Stinger.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "online/play/SeenMissile.h"
#include "player/GuidedMissile.h"
#include "player/ShootButton.h"
#include "weapons/Pool.h"

namespace game::TarnwickOnline {

Stinger& Stinger::Build(GameObject& gun) {
    auto& launcher = gun.AddComponent<Stinger>();
    // The launch is heard although its player is away with the missile.
    launcher.fireSound = gun.AddChild("Launch").AddComponent<AudioSource>();
    launcher.fireSound->playOnWake = false;
    launcher.fireSound->clip = MakeSound("shot.launcher", 14);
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
    missile->SetDamage(damage, &transform.Root());  // its blast spares him
    missile->shotBy = *this;
    missile->ActivateMissile();
    SeenMissile::Follow(*missile);
}

}  // namespace game::TarnwickOnline
