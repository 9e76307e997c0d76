#include "modes/roleplay/houses/Property.h"

#include <algorithm>
#include <set>

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/houses/HouseDoor.h"
#include "modes/roleplay/houses/PropertyManager.h"
#include "modes/roleplay/houses/PropertyPlot.h"
#include "online/building/BuildingPart.h"
#include "online/session/Belongings.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "world/HouseFurnishing.h"
#include "world/NightLights.h"

namespace game {

void Property::Wake() {
    plot = GetComponentInParent<PropertyPlot>();
    if (auto* night = FindComponent<NightLights>()) night->AddPanes(gameObject);
}

bool Property::isMine() const {
    const PropertyManager* houses = PropertyManager::Instance();
    return houses && plot && houses->Owns(plot->propertyPlotId) && !plot->IsTakenFrom(Realtime().Me().Number());
}

bool Property::HasInOwnDoor(const GameObject& thing) {
    return std::ranges::any_of(FindComponents<HouseDoor>(), [&](const HouseDoor* door) {
        const auto* house = door->GetComponentInParent<Property>();
        return house->isMine() && door->IsBarredBy(thing);
    });
}

// --- Rising ---

void Property::Rise(bool isBought) {
    ClearGround(isBought);
    transform.SetLocalScale(Vector3::Zero);
    Tweens::Scale(transform, Vector3::One, 1).Ease(Ease::InOutQuint).OnComplete([this] { OnRisen(); });
}

void Property::OnRisen() {
    Destroy(boxCollider);
    for (auto* solid : GetComponentsInChildren<Collider>(true))
        if (solid != boxCollider.Get()) solid->SetEnabled(true);
    for (auto* door : GetComponentsInChildren<HouseDoor>()) door->Serve();
    auto& furniture = gameObject.AddComponent<HouseFurnishing>();
    furniture.house = zone->GetBounds();
    furniture.Add(*furnishing);
}

// The object to which this collider belongs if it is fixed: a building part, or something frozen in the air. Null
// otherwise.
static GameObject* FixedThingOf(const Collider& solid) {
    if (auto* part = solid.GetComponentInParent<BrevaltCOnline::BuildingPart>()) return &part->gameObject;
    auto* thing = solid.GetComponentInParent<InteractableGravyObject>();
    return thing && thing->fixKinematic && !thing->combatActor ? &thing->gameObject : nullptr;
}

// Whether the part belongs to the house: its owner has placed it, or it stands outside the walls, like a porch that a
// friend's file has brought.
bool Property::IsOfHouse(const GameObject& part) const {
    const NetworkView* view = ViewOf(part);
    const Player* owner = Realtime().InRoom() ? Realtime().CurrentRoom()->Find(plot->owner) : nullptr;
    if (view && owner && HasPlaced(*owner, view->Creator())) return true;
    const Vector3 place = transform.InverseTransformPoint(part.GetTransform().Position()) - boxCollider->Center();
    const Vector3 half = boxCollider->Size() / 2;
    return std::abs(place.x) > half.x || std::abs(place.z) > half.z;
}

// Clears the ground for the house. Each device moves the player and the things that it controls, and removes what its
// player has built there. When the owner comes back to a house that he had before, its porch stays, and the files of
// others keep what they have built on the empty ground.
void Property::ClearGround(bool isBought) const {
    constexpr float beside = 0.6f;  // metres
    const Vector3 half = boxCollider->Size() / 2 + Vector3(beside, 0, beside);
    const Vector3 center = transform.TransformPoint(boxCollider->Center());
    std::set<Body*> inTheWay;
    std::set<GameObject*> fixed;
    for (Collider* each : Physics().OverlapBox(center, half, transform.Rotation(), AllLayers, Triggers::Ignore)) {
        if (GameObject* thing = FixedThingOf(*each)) {
            if (!isBought && IsOfHouse(*thing)) continue;
            // Otherwise the part would be built again tomorrow, inside the house.
            auto* part = thing->GetComponent<BrevaltCOnline::BuildingPart>();
            if (part && isBought) part->takenAwayBy = plot->owner;
            if (MovesHere(*thing)) fixed.insert(thing);
            continue;
        }
        Body* body = each->GetBody();
        const NetworkView* view = body ? ViewOf(body->gameObject) : nullptr;
        if (body && !body->IsKinematic() && (!view || view->IsMine())) inTheWay.insert(body);
    }
    for (GameObject* thing : fixed) Remove(*thing);
    // Moves all by the same distance, so that connected bodies stay together.
    const Vector3 way = transform.Forward() * (2 * half.z);
    for (Body* body : inTheWay) body->transform.SetPosition(body->transform.Position() + way);

    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->TargetTransform().gameObject.ActiveInHierarchy()) return;
    const Vector3 place = transform.InverseTransformPoint(player->TargetTransform().Position()) - boxCollider->Center();
    if (std::abs(place.x) < half.x && std::abs(place.y) < half.y && std::abs(place.z) < half.z)
        player->MoveTo(plot->buyPoint->Position());
}

// --- The owner inside the house ---

void Property::OnPlayerEntered() {
    const auto hud = MainUIManager::Instance();
    if (!isMine() || !hud || !hud->changeHouseButton) return;
    hud->changeHouseButton->OnClick.Add(*this, [this] {
        if (PropertyManager* houses = PropertyManager::Instance()) houses->OpenPropertySelectScreen(*plot);
    });
    hud->changeHouseButton->gameObject.SetActive(true);
}

void Property::OnPlayerLeft() {
    const auto hud = MainUIManager::Instance();
    if (!isMine() || !hud || !hud->changeHouseButton) return;
    hud->changeHouseButton->OnClick.Clear();
    hud->changeHouseButton->gameObject.SetActive(false);
    if (PropertyManager* houses = PropertyManager::Instance()) houses->ClosePropertySelectScreen();
}

}  // namespace game
