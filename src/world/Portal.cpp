#include "world/Portal.h"

#include <algorithm>
#include <string_view>

#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Ground.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "online/space/StartShip_Vehicle.h"
#include "player/LocalPlayer.h"
#include "world/BuildingComponent.h"
#include "world/MapBarrier.h"
#include "world/RopeLine.h"

namespace game {

void Portal::Set(PortalType type) {
    const ColorPreset& colors = type == PortalType::Entry ? _entryColors : _exitColors;
    if (_ringRenderer) {
        Material& ring = _ringRenderer->OwnMaterial();
        ring.color = colors.Ring;
        ring.glow = colors.Ring * 0.7f;
    }
    if (_deepRenderer) _deepRenderer->OwnMaterial().color = colors.Deep;
    if (_dustRenderer) _dustRenderer->startColor = _dustRenderer->startColorTo = colors.Dust;
}

void Portal::CreatePreview(Portal& partner) {
    _relatedPortal = partner;
    if (!partner._previewCamera || !_previewRenderer) return;
    const auto picture = std::make_shared<RenderTexture>(256, 256);
    Camera& camera = *partner._previewCamera;
    camera.gameObject.SetActive(true);
    camera.target = picture;
    camera.Draw();
    Destroy(camera.gameObject);
    Material& view = _previewRenderer->OwnMaterial();
    view.texture = picture;
    _previewRenderer->gameObject.SetActive(true);
}

void Portal::UpdateLastRelatedTeleportTime() {
    if (_relatedPortal) _relatedPortal->LastTeleportTime = Time().RealNow();
}

std::array<Ray, 2> Portal::GetRaysToCheckWalls() const {
    const auto aside = [&](float z) {
        return Ray{transform.Position(), transform.Up() + transform.TransformVector({0, 0, z})};
    };
    return {aside(-angle), aside(angle)};
}

static BuildingComponent* StandingPart(const Component& solid) {
    auto* part = solid.GetComponentInParent<BuildingComponent>();
    return part && part->buildingInstalled ? part : nullptr;
}

RaycastHit Portal::FindSurface(const Ray& ray, float distance, uint32_t layers) {
    RaycastHit nearest;
    for (const RaycastHit& hit :
         Physics().RaycastAll(ray, distance, layers | Layer::Mask(Layer::GravyGunObject), Triggers::Ignore))
        if ((layers >> hit.collider->Layer() & 1 || StandingPart(*hit.collider)) &&
            (!nearest || hit.distance < nearest.distance))
            nearest = hit;
    return nearest;
}

// Finds the surface that the portal is on. It then moves with that, such as the cabin of a lift, and closes when the
// surface is taken away.
void Portal::FindCarrier() {
    if (isCarried) return;
    const Ray back{transform.Position() + transform.Up() * 0.1f, -transform.Up()};
    const RaycastHit surface = FindSurface(back, 0.2f, Layer::Mask(Layer::Default));
    if (!surface || _loadOnStartup) return;
    isCarried = true;
    carrier = Ref<Transform>(surface.collider->transform);
    part = StandingPart(*surface.collider);
    isOnPart = bool(part);
    onCarrier = {carrier->InverseTransformPoint(transform.Position()),
                 carrier->Rotation().Inverse() * transform.Rotation()};
    NetworkView* view = surface.body && !part ? ViewOf(gameObject) : nullptr;
    if (view && view->IsMine() && GameObject::Find(carrier->Name()) == &carrier->gameObject)
        view->Call(&Portal::StandOn, Target::Others.LatestOnly(), carrier->Name(), onCarrier.position,
                   onCarrier.rotation);
}

void Portal::Update() {
    if (!isCarried) return;
    if (!carrier || (isOnPart && !(part && part->buildingInstalled))) {
        if (DecidesFor(gameObject)) Remove(gameObject);
        return;
    }
    const Vector3 place = carrier->TransformPoint(onCarrier.position);
    if ((place - transform.Position()).SqrLength() > 1e-6f)
        transform.SetPose(place, carrier->Rotation() * onCarrier.rotation);
}

void Portal::Start() {
    FindCarrier();
    if (_loadOnStartup) {
        Set(_startupPortalType);
        if (_startupRelatedPortal) CreatePreview(*_startupRelatedPortal);
    }
    const auto rays = GetRaysToCheckWalls();
    for (size_t i = 0; i < rays.size(); ++i) {
        const Vector3 way = rays[i].direction.Normalized();
        if (FindSurface({rays[i].origin, way}, lenghtToCheck, Layer::Mask(Layer::Default))) continue;
        outDirection = i == 0 ? OutDirection::Bacward : OutDirection::Forward;
        // Players who come out look away from the portal, so that they don't walk back into it.
        if (_portalSidePoint)
            _portalSidePoint->SetPose(transform.Position() + rays[i].direction * lenghtToCheck,
                                      Quaternion::LookRotation(rays[i].direction.WithY(0)));
        return;
    }
}

void Portal::OnTriggerEnter(Collider& other) {
    if (!_relatedPortal || other.IsTrigger() || Time().RealNow() - LastTeleportTime < 0.2) return;
    const Portal& exit = *_relatedPortal;
    const bool aside = exit.LiesOnFloor() && exit.outDirection != OutDirection::Upward;
    const Ref<Transform>& target = aside ? exit._portalSidePoint : exit._portalDefaultPoint;
    if (!target) return;
    const Vector3 direction = target->Position() - exit.transform.Position();
    const bool isPlayer = LocalPlayer::Is(other);
    if (!(isPlayer ? TakePlayer(*target) : TakeThing(other, *target, direction))) return;
    UpdateLastRelatedTeleportTime();
    // The partner may be so near that the player comes out in this opening, which would take him again and again.
    constexpr float near = 4;  // metres
    if (isPlayer && Vector3::Distance(transform.Position(), exit.transform.Position()) < near)
        LastTeleportTime = Time().RealNow();
}

// --- In a room ---

MethodTable Portal::Methods() {
    return Component::Methods().With(
        {{"SyncPortal", &Portal::SyncPortal, Caller::Owner}, {"StandOn", &Portal::StandOn, Caller::Owner}});
}

void Portal::StandOn(const std::string& mapPart, Vector3 place, Quaternion turn) {
    const GameObject* moving = GameObject::Find(mapPart);
    if (!moving || moving->Layer() != Layer::Default || !moving->GetComponent<Body>()) return;
    isCarried = true;
    carrier = Ref<Transform>(moving->GetTransform());
    onCarrier = {place, turn};
    Update();
}

void Portal::SyncPortal(int type, int partner) {
    Set(type == 0 ? PortalType::Entry : PortalType::Exit);
    if (partner < 1) return;
    StopRoutine(_setRelatedPortalRoutine);
    _setRelatedPortalRoutine = StartRoutine(WaitForPartner(partner));
}

// Waits for the partner, which may not have arrived on this device yet.
Routine Portal::WaitForPartner(int view) {
    while (true) {
        const NetworkView* found = Realtime().FindView(view);
        auto* partner = found ? found->GetComponent<Portal>() : nullptr;
        if (partner && partner != this) {
            CreatePreview(*partner);
            co_return;
        }
        co_await NextFrame();
    }
}

// --- What passes through ---

// Puts the player at the exit: upright, and completely between floor and ceiling.
bool Portal::TakePlayer(const Transform& target) const {
    LocalPlayer* player = LocalPlayer::Instance();
    const auto* body = player ? player->TargetTransform().GetComponent<CharacterController>() : nullptr;
    if (!body || !body->IsActiveAndEnabled()) return false;
    const float height = body->Height() * body->transform.LossyScale().y;
    const Vector3 middle = target.Position();
    const RaycastHit ceiling = FindGround({middle, Vector3::Up}, height / 2);
    const float top = ceiling ? ceiling.point.y - 0.05f : middle.y + height / 2;
    const RaycastHit floor = FindGround({middle, Vector3::Down}, height);
    const float feet = floor ? std::max(top - height, floor.point.y + 0.05f) : top - height;
    // The beam would drag the held thing after the player, through all walls.
    if (IGravityGun* gun = player->GravityGun(); gun && gun->HoldsThing()) gun->Throw();
    player->MoveTo(middle.WithY(feet));
    player->ApplyVelocity({});
    player->TurnTo(target.EulerAngles().y);
    return true;
}

// Whether it is a door or hangs on a rope of the map, like the seat of a swing.
static bool IsHungUp(const InteractableGravyObject& thing) {
    return thing.GetComponent<HingeJoint>() ||
           std::ranges::any_of(FindComponents<RopeLine>(), [&](auto* rope) { return rope->Holds(thing.transform); });
}

bool Portal::TakeThing(const Collider& part, const Transform& target, Vector3 direction) {
    static constexpr std::string_view tags[] = {"Allies", "Animal", "Bombs", "Bomb", "Enemy"};
    // The simpler fighters have a component of their own for this.
    if (auto* body = part.GetComponentInParent<TarnwickOnline::InteractableGravyObject>()) {
        if (!MovesHere(body->gameObject) || body->BalloonsActive()) return false;
        body->TeleportTo(target, direction);
        return true;
    }
    if (auto* ship = part.GetComponentInParent<TarnwickOnline::StartShip_Vehicle>()) {
        if (MovesHere(ship->gameObject)) ship->ForceMoveTo(target);
        return true;
    }
    auto* thing = part.GetComponentInParent<InteractableGravyObject>();
    if (!thing || !MovesHere(thing->gameObject) || StandingPart(*thing) || IsHungUp(*thing)) return false;
    if (!IsProp(thing->gameObject) && !std::ranges::count(tags, thing->Tag())) return false;
    // Riders, balloons and other things that are tied to it would stay behind and be dragged through the walls.
    if ((thing->combatActor && thing->combatActor->posses) || !thing->ropes.empty() || !thing->AllRails.empty() ||
        !thing->GetTiedObjects().empty() || thing->BalloonsActive())
        return false;
    thing->blockNormalize = true;
    const LocalPlayer* player = LocalPlayer::Instance();
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr; gun && gun->interactableGravyObject == thing)
        gun->Throw();
    thing->TeleportTo(target, direction);
    return true;
}

namespace {

constexpr Vector2 half(0.75f, 1.1f);  // half of the opening's width and length

// Makes an oval that faces up, with the upper edge of the picture at its upper end.
MeshRef Oval(Vector2 size) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices.push_back({});
    mesh->uv.push_back({0.5f, 0.5f});
    constexpr uint32_t corners = 40;
    for (uint32_t i = 0; i < corners; ++i) {
        const float turn = 2 * Pi * float(i) / corners, x = std::sin(turn), z = std::cos(turn);
        mesh->vertices.push_back({x * size.x, 0, z * size.y});
        // The oval shows only a part of the square picture, as it is narrower.
        mesh->uv.push_back({0.5f - x * 0.5f * size.x / size.y, 0.5f - z * 0.5f});
        mesh->triangles.insert(mesh->triangles.end(), {0, i + 1, (i + 1) % corners + 1});
    }
    mesh->normals.assign(mesh->vertices.size(), Vector3::Up);
    return mesh;
}

// Adds an oval at this height above the surface, in front of the mouldings and carpets of a room.
MeshRenderer& AddOval(GameObject& portal, const char* name, Vector2 size, float height) {
    GameObject& object = portal.AddChild(name, {0, height, 0});
    return object.AddComponent<MeshRenderer>([&](MeshRenderer& oval) {
        oval.mesh = Oval(size);
        auto material = std::make_shared<Material>(name);
        material->unlit = true;
        oval.materials = {material};
        oval.castsShadows = false;
    });
}

Transform& AddPoint(GameObject& portal, const char* name, Vector3 place) {
    Transform& point = portal.AddChild(name).GetTransform();
    // Looks away from the surface, with its upper side where that of the picture is.
    point.SetLocalPose(place, Quaternion::LookRotation(Vector3::Up, Vector3::Back));
    return point;
}

GameObject* MakePortal() {
    GameObject& object = GameObject::CreateTemplate("Portal");
    object.SetLayer(Layer::IgnoreRaycast);
    auto& opening = object.AddComponent<BoxCollider>();
    opening.SetTrigger(true);
    opening.SetSize({half.x * 1.7f, 0.9f, half.y * 1.8f});
    opening.SetCenter({0, 0.35f, 0});

    auto& portal = object.AddComponent<Portal>();
    portal._entryColors = {*PaletteColor("orange"), *PaletteColor("yellow"), *PaletteColor("red--")};
    portal._exitColors = {*PaletteColor("blue"), *PaletteColor("glass"), *PaletteColor("navy")};
    GameObject& ring = object.AddChild("Ring");
    BuildModel("portal-ring", ring, {.colors = {}, .colliders = false});
    portal._ringRenderer = ring.GetComponent<MeshRenderer>();
    portal._deepRenderer = AddOval(object, "Deep", half, 0.07f);
    portal._previewRenderer = AddOval(object, "Preview", half * 0.97f, 0.08f);
    portal._previewRenderer->gameObject.SetActive(false);
    GameObject& dust = object.AddChild("Dust");
    portal._dustRenderer = BuildEffect("portal", dust);

    portal._portalDefaultPoint = AddPoint(object, "Out", {0, 1, 0});
    portal._portalSidePoint = AddPoint(object, "OutAside", {0, 1.4f, 0});
    Transform& eye = AddPoint(object, "PreviewCamera", {0, 0.3f, 0});
    eye.gameObject.SetActive(false);
    portal._previewCamera = eye.gameObject.AddComponent<Camera>([](Camera& camera) {
        camera.SetEnabled(false);
        camera.fieldOfView = 75;
        camera.layerMask = ~Layer::Mask(Layer::UI, Layer::PlayerParts);
    });
    AddPlacedSound(object, {.clip = MakeSound("magic", 12)});
    return &object;
}

const ResourceMaker<GameObject> portal("Prefabs/World/Portal", MakePortal);
const ResourceMaker<GameObject> inRoom("Network/Prefabs/Weapons/Portal", [] {
    GameObject* object = MakePortal();
    object->AddComponent<NetworkView>().streaming = false;
    return object;
});

}  // namespace

}  // namespace game
