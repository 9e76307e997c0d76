#include "world/BuildingComponent.h"

#include <algorithm>
#include <utility>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/WeaponGravyGun.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Renderer.h"
#include "modes/arena/SoccerBall.h"
#include "player/LocalPlayer.h"
#include "world/WayOut.h"

namespace game {

using enum BuildingComponentType;

MethodTable BuildingComponent::Methods() {
    return Component::Methods().With(
        {{"SwitchInstallBuilding", &BuildingComponent::SwitchInstallBuilding, Caller::OwnerOrHost}});
}

std::vector<SnapPoints*> BuildingComponent::Sets() {
    std::vector<SnapPoints*> sets{&downSnapPoints};
    if (upperSnapPoints) sets.push_back(&*upperSnapPoints);
    return sets;
}

// --- Creation and looks ---

void BuildingComponent::Wake() {
    if (const auto gun = WeaponGravyGun::ExistingInstance(); gun && !gun->newBuildingSystem) {
        Destroy(*this);  // the object stays an ordinary thing
        return;
    }
    if (auto* save = GetComponent<SaveObject>()) save->block = true;
    interactableGravyObject = Ref<InteractableGravyObject>(GetComponent<InteractableGravyObject>());
    if (colliders.empty())
        for (Collider* collider : GetComponentsInChildren<Collider>()) colliders.emplace_back(collider);
    const auto between = [&](Side from, Side to) {
        return Vector3::Distance(downSnapPoints.GetPointBySide(from).place, downSnapPoints.GetPointBySide(to).place);
    };
    const float height = upperSnapPoints ? Vector3::Distance(upperSnapPoints->origin, downSnapPoints.origin) : 0;
    size = {between(Side::West, Side::East), height, between(Side::North, Side::South)};
}

void BuildingComponent::Start() {
    if (buildingInstalled || !interactableGravyObject) return;
    // Another player is placing the part, or his device says soon that it stands.
    if (!interactableGravyObject->IsMine()) {
        LetAimPass(true);
        return SetCollor(Color::Green);
    }
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    if (!interactableGravyObject->holded && !(gun && gun->awaitsPart)) {  // no player is going to place it
        if (!IsShared(gameObject)) return SwitchInstallBuilding(true);
        return CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, this, {true},
                                                                Target::All.LatestOnly());
    }
    LetBallsPass(true);
    HangDoors(false);
    SetCollor(Color::Red);  // until it touches the ground
    LetAimPass(true);
    // Keeps the part level on a slope.
    if (Body* body = interactableGravyObject->GORigidbody.Get()) body->SetFrozenAxes(Freeze::Rotation);
}

void BuildingComponent::Update() {
    if (buildingInstalled) return OpenDoors();
    if (interactableGravyObject && !interactableGravyObject->IsMine()) {
        if (!syncedColor.empty()) SetCollor(CustomGameplayTools::StringToColor(syncedColor));
    } else if (componentToSnap && block) {
        SetCollor(Color::Green);
    }
    SettleAbandoned();
}

bool BuildingComponent::IsPlannedHere() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    return gun && (gun->awaitsPart || gun->currentBuildingComponent == this);
}

// Ends a ghost whose player has left the room or is away. A new part is removed; one that had stood before is fixed
// where it is.
void BuildingComponent::SettleAbandoned() {
    constexpr float patience = 1;  // seconds
    const bool left = IsShared(gameObject) && MovesHere(gameObject) && !IsPlannedHere();
    abandoned = left ? abandoned + Time().Delta() : 0;
    if (abandoned < patience) return;
    if (!stoodBefore) return Remove(gameObject);
    CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, this, {true},
                                                     Target::All.LatestOnly());
}

void BuildingComponent::RememberLooks() {
    const auto& points = downSnapPoints.points;
    for (Renderer* renderer : GetComponentsInChildren<Renderer>()) {
        if (std::ranges::count(points, Ref<GameObject>(renderer->gameObject), &Point::stub)) continue;
        for (size_t i = 0; i < renderer->materials.size(); ++i)
            if (const MaterialRef& material = renderer->materials[i])
                looks.push_back({Ref<Renderer>(renderer), int(i), material->color, material->transparent});
    }
}

void BuildingComponent::ForgetLooks() {
    looks.clear();
    tint.reset();
}

// Red means that the part may not stand here, white that it is solid; with all other colours it is a ghost.
void BuildingComponent::SetCollor(Color color) {
    if (tint == color) return;
    tint = color;
    block = color == Color::Red;
    const bool solid = color == Color::White;
    if (looks.empty()) RememberLooks();
    for (const Looks& own : looks) {
        if (!own.renderer) continue;
        Material& material = own.renderer->OwnMaterial(own.material);
        material.color = solid ? own.color : color.WithAlpha(own.transparent ? own.color.a : 0.3f);
        material.transparent = own.transparent || !solid;
    }
    syncedColor = CustomGameplayTools::ColorToString(color);
}

// --- Whether the part may stand here ---

// Whether the part rests on level ground. At the edges of triangles the normals of contacts can lean, so these are
// checked with a ray.
bool BuildingComponent::RestsOn(const Collision& collision) {
    constexpr float level = 0.8f, leaning = 0.1f;
    return std::ranges::any_of(collision.contacts, [&](const ContactPoint& contact) {
        if (contact.normal.y >= level || contact.normal.y < leaning) return contact.normal.y >= level;
        const RaycastHit ground = Physics().Raycast({contact.point + Vector3::Up * 0.1f, Vector3::Down}, 0.2f,
                                                    Layer::Mask(Layer::Default), Triggers::Ignore);
        return ground.collider == collision.collider && ground.normal.y >= level;
    });
}

Color BuildingComponent::ColorOnContact(const Collision& collision) const {
    const auto greenIf = [](bool fine) { return fine ? Color::Green : Color::Red; };
    if (type == Block) return Color::Green;
    const bool rests = RestsOn(collision);
    GameObject& touched = collision.Object();
    const bool onPart = touched.Tag() == "Buildings";
    if (!IsWall()) return greenIf(rests ? !onPart : bool(componentToSnap));
    if (rests && !onPart) return Color::Green;
    if (!componentToSnap || (rests && !touched.GetTransform().IsChildOf(componentToSnap->transform))) return Color::Red;
    return greenIf(returnableVector != Vector3::Zero);
}

void BuildingComponent::OnCollisionStay(const Collision& collision) {
    if (!buildingInstalled && !collision.contacts.empty()) SetCollor(ColorOnContact(collision));
}

void BuildingComponent::OnCollisionExit(const Collision&) {
    if (buildingInstalled || componentToSnap) return;
    SetCollor(Color::Red);
}

// --- Placing the part ---

void BuildingComponent::LetThingsOut() const {
    for (InteractableGravyObject* thing : FindThingsIn(gameObject)) LetOut(*thing);
}

void BuildingComponent::LetAimPass(bool pass) {
    const int layer = pass ? Layer::Buildings : Layer::GravyGunObject;
    gameObject.SetLayer(layer);
    for (const Ref<Collider>& collider : colliders)
        if (collider) collider->gameObject.SetLayer(layer);
}

void BuildingComponent::SwitchInstallBuilding(bool install) {
    const bool stood = std::exchange(buildingInstalled, install);
    stoodBefore |= !install;
    LetAimPass(!install);
    if (interactableGravyObject) {
        interactableGravyObject->Freeze(install);
        interactableGravyObject->SetHolded(false);
        NavObstacle::SwitchAll(gameObject, install);
    }
    if (auto* save = GetComponent<SaveObject>()) save->block = !install;
    LetBallsPass(!install);
    HangDoors(install);
    FindNeighbours(stood);
    SetCollor(install ? Color::White : Color::Red);
    if (install) LetThingsOut();
}

void BuildingComponent::FindNeighbours(bool stood) {
    if (buildingInstalled) LetDoorsPassGround();
    for (SnapPoints* set : Sets())
        for (Point& point : set->points) point = {point.side, point.place, {}, {}, {}, point.stub};
    for (BuildingComponent* part : FindComponents<BuildingComponent>()) {
        if (stood) part->RemoveComponentFromPoints(*this);
        if (!IsNear(*part)) continue;  // avoids work, as thousands of parts may stand in a map
        if (buildingInstalled) {
            LetDoorsPass(*part);
            part->LetDoorsPass(*this);
        }
        if (part->buildingInstalled) part->UpdateNeighbourPoints();
    }
    UpdateStubs();
}

void BuildingComponent::SettleOnGround() {
    if (componentToSnap) return;
    uint32_t layers = Layer::Mask(Layer::Default);
    if (type == Block) layers |= Layer::Mask(Layer::GravyGunObject);  // stands on built floors, too
    transform.SetPosition(OnGround(transform.Position(), layers).value_or(transform.Position()));
}

// Returns where a part stands on the ground near a place, if there is any.
std::optional<Vector3> BuildingComponent::OnGround(Vector3 place, uint32_t layers) {
    constexpr float deepest = 0.25f, sunk = 0.04f;
    const RaycastHit ground =
        Physics().Raycast({place + Vector3::Up * deepest, Vector3::Down}, 2 * deepest, layers, Triggers::Ignore);
    return ground ? std::optional(place.WithY(ground.point.y - sunk)) : std::nullopt;
}

void BuildingComponent::HangDoors(bool install) {
    for (const Door& door : doors) {
        if (!door.doorRb) continue;
        for (Collider* collider : door.doorRb->GetComponentsInChildren<Collider>()) collider->SetEnabled(install);
        auto* hinge = door.doorRb->GetComponent<HingeJoint>();
        if (install && !hinge) {
            door.doorRb->gameObject.AddComponent<HingeJoint>([&](HingeJoint& made) {
                made.useSpring = true;
                made.spring = {500, 100, 0};
                made.axis = Vector3::Up;
                made.anchor = {door.offsetX, 0, 0};
                made.Connect(GetComponent<Body>());
            });
        } else if (!install) {
            if (hinge) DestroyNow(*hinge);
            door.doorRb->transform.SetLocalRotation(Quaternion::Identity);
        }
        door.doorRb->SetKinematic(!install);
    }
}

// Swings doors away from players who come near, and from monsters and people on their way. A player passes through the
// leaf meanwhile: if he had to push it, it would keep him from climbing the threshold.
void BuildingComponent::OpenDoors() const {
    constexpr int pause = 4;  // frames from one look to the next, as a village has hundreds of doors and people
    if (doors.empty() || (Time().Frame() + Id()) % pause != 0) return;
    std::vector<std::pair<const Transform*, float>> passers;  // with half the width of each
    for (PlayerBody* player : FindComponents<PlayerBody>()) passers.emplace_back(&player->TargetTransform(), 0.0f);
    if (const ActorsController* actors = ActorsController::Instance())
        for (const Ref<CombatActorBase>& actor : actors->CombatActors)
            if (actor && actor->isActive && !actor->dead) passers.emplace_back(&actor->transform, actor->girth);
    for (const Door& door : doors) {
        auto* hinge = door.doorRb ? door.doorRb->GetComponent<HingeJoint>() : nullptr;
        if (!hinge) continue;
        float open = 0;
        for (const auto& [body, wide] : passers) {
            const Vector3 way =
                transform.InverseTransformPoint(body->Position()) - door.doorRb->transform.LocalPosition();
            if (std::abs(way.x) >= 1.5f + wide || std::abs(way.y) >= 2 || std::abs(way.z) >= 1.4f + wide) continue;
            if (open == 0) open = (way.z < 0 ? -85.0f : 85.0f) * door.side;
            for (Collider* leaf : door.doorRb->GetComponentsInChildren<Collider>())
                for (Collider* solid : body->GetComponents<Collider>()) Physics().IgnoreCollision(*leaf, *solid);
        }
        // An open door stays open until everybody has passed.
        if (open == 0 || hinge->spring.targetPosition == 0) hinge->spring.targetPosition = open;
    }
}

// Lets the leaves of doors pass through other parts, as they swing over the floors behind them.
void BuildingComponent::LetDoorsPass(const BuildingComponent& other) const {
    for (const Door& door : doors) {
        if (!door.doorRb || this == &other) continue;
        for (Collider* leaf : door.doorRb->GetComponentsInChildren<Collider>())
            for (const Ref<Collider>& collider : other.colliders)
                if (collider) Physics().IgnoreCollision(*leaf, *collider);
    }
}

// Lets the leaves of doors pass through the ground. Their lower edge is sunk into it with the whole part, and they
// would be stuck.
void BuildingComponent::LetDoorsPassGround() const {
    constexpr float reach = 1.2f;  // metres, of a leaf
    for (const Door& door : doors) {
        if (!door.doorRb) continue;
        const auto leaf = door.doorRb->GetComponentsInChildren<Collider>();
        for (Collider* ground : Physics().OverlapSphere(door.doorRb->transform.Position(), reach,
                                                        Layer::Mask(Layer::Default), Triggers::Ignore))
            for (Collider* collider : leaf) Physics().IgnoreCollision(*collider, *ground);
    }
}

// Lets soccer balls pass through a ghost.
void BuildingComponent::LetBallsPass(bool pass) const {
    for (SoccerBall* ball : FindComponents<SoccerBall>()) ball->SetCollisionsIgnored(colliders, pass);
}

// --- Neighbours ---

bool BuildingComponent::IsNear(const BuildingComponent& part) const {
    // More than the distance between any two parts that touch.
    const float reach = size.Length() + part.size.Length() + 1;
    return (part.transform.Position() - transform.Position()).SqrLength() < reach * reach;
}

void BuildingComponent::RemoveComponentFromPoints(const BuildingComponent& part) {
    for (SnapPoints* set : Sets())
        for (Point& point : set->points)
            for (auto* slot : {&point.northPerpendicularBuildingComponent, &point.southPerpendicularBuildingComponent,
                               &point.parallelBuildingComponent})
                if (*slot == &part) *slot = {};
}

void BuildingComponent::UpdateNeighbourPoints() {
    const float reach = type == Floor ? 0.4f : 0.2f;
    for (SnapPoints* set : Sets()) {
        for (Point& point : set->points) {
            if (point.northPerpendicularBuildingComponent && point.southPerpendicularBuildingComponent) continue;
            const auto near =
                Physics().OverlapSphere(World(point), reach, Layer::Mask(Layer::GravyGunObject), Triggers::Ignore);
            for (Collider* collider : near) {
                auto* part = collider->GetComponentInParent<BuildingComponent>();
                if (!part || part == this || !part->buildingInstalled || !CanSnapTo(*part)) continue;
                const bool atEnd = point.side == Side::East || point.side == Side::West;
                if (type != Floor && atEnd && part->type == Floor) continue;
                const bool north = type == Floor ? part->type != Stairs
                                                 : transform.InverseTransformPoint(part->transform.Position()).z > 0;
                (north ? point.northPerpendicularBuildingComponent : point.southPerpendicularBuildingComponent) = part;
            }
        }
    }
    if (upperSnapPoints) UpdateParallelPoint();
    UpdateStubs();
}

// Finds the wall that continues this one at each end, by looking half a width beyond it.
void BuildingComponent::UpdateParallelPoint() {
    for (SnapPoints* set : Sets()) {
        for (Point& point : set->points) {
            if (point.parallelBuildingComponent || (point.side != Side::East && point.side != Side::West)) continue;
            const Vector3 low = World(downSnapPoints.GetPointBySide(point.side));
            const Vector3 middle = (low + World(upperSnapPoints->GetPointBySide(point.side))) / 2;
            const Vector3 way = point.side == Side::West ? -transform.Right() : transform.Right();
            for (const RaycastHit& hit : Physics().RaycastAll({middle - way * 0.01f, way}, size.x / 2,
                                                              Layer::Mask(Layer::GravyGunObject), Triggers::Ignore)) {
                auto* part = hit.collider->GetComponentInParent<BuildingComponent>();
                if (part && part != this && part->buildingInstalled && part->IsWall() &&
                    std::abs(Vector3::Dot(part->transform.Right(), transform.Right())) > 0.9f)
                    point.parallelBuildingComponent = part;
            }
        }
    }
}

// Shows the laths over joints: walls have them towards the wall that continues them, floors towards whatever stands at
// their edge.
void BuildingComponent::UpdateStubs() {
    for (const Point& point : downSnapPoints.points) {
        if (!point.stub) continue;
        const bool joined =
            bool(IsWall() ? point.parallelBuildingComponent : point.northPerpendicularBuildingComponent);
        point.stub->SetActive(buildingInstalled && joined);
    }
}

}  // namespace game
