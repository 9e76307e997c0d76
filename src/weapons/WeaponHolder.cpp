#include "weapons/WeaponHolder.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Model.h"
#include "engine/render/SpriteRenderer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/PlayerMorphHandler.h"
#include "services/AnalticsManager.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

void WeaponHolder::OnTriggerEnter(Collider& other) {
    const auto player = Character::Instance();
    if (other.Tag() != "Player" || !player) return;
    const auto* morph = PlayerMorphHandler::Instance();
    flownInto = player->IsAway();
    if (!flownInto && player->CanChangeWeapon() && !(morph && morph->IsMorphed())) Take();
}

void WeaponHolder::OnTriggerStay(Collider& other) {
    if (flownInto) OnTriggerEnter(other);
}

void WeaponHolder::Take() {
    const auto player = Character::Instance();
    const auto* held = player->EquippedWeapon();
    if (!held || held->weaponType != WeaponType::ToolGun) {
        player->OnTryInventoryNext(weaponType);
        player->SetAmunitionFullAll();
    }
    if (auto* panel = ChangeWeaponPanel::Instance()) panel->SetDefaultWeaponType(weaponType);
    CloudAnalyticManager::TryTriggerEvent("weapon_picked_up");
    gameObject.SetActive(false);
}

// Counts as in view also if only its surroundings are, up to 3.5 m away.
bool WeaponHolder::IsInView(const Camera& camera) const {
    constexpr float reach = 3.5f;  // metres
    const Vector3 middle = (spritePivot ? *spritePivot : transform).Position();
    const Vector3 view = camera.WorldToViewportPoint(middle);
    if (!IsNear(camera) || view.z <= -0.4f) return false;
    const Vector3 corners[] = {{reach, 0, 0}, {-reach, 0, 0}, {0, 0, reach}, {0, 0, -reach}};
    return IsWithin(view) || std::ranges::any_of(corners, [&](Vector3 corner) {
               return camera.WorldToViewportPoint(middle + corner).z > -0.2f;
           });
}

void WeaponHolder::OnSeen(const Camera& camera) {
    if (spritePivot) spritePivot->LookAt(camera.transform.Position());
}

namespace {

GameObject* MakePickup(const std::string& name) {
    const auto type = EnumFromName<WeaponType>(name);
    if (!type) return nullptr;
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetLayer(Layer::Interactable);
    BuildModel("pickup", object);
    auto& reach = object.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 0.8f, 0});
    reach.SetRadius(0.9f);
    GameObject& picture = object.AddChild("Picture", {0, 0.95f, 0});
    auto& sprite = picture.AddComponent<SpriteRenderer>();
    sprite.sprite = WeaponPicture(*type);
    sprite.flipX = true;  // not mirrored for the player who looks at it
    auto& holder = object.AddComponent<WeaponHolder>();
    holder.weaponType = *type;
    holder.spritePivot = picture.GetTransform();
    return &object;
}

// A map names the pickups by their weapon types: "Pickups/Revolver".
const ResourceMaker<GameObject> pickups("Prefabs/Pickups/", MakePickup, [] {
    std::vector<std::string> names;
    for (const auto& [type, row] : WeaponRows()) names.push_back(row.type);
    return names;
});

}  // namespace

}  // namespace game
