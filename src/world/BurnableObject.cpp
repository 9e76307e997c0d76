#include "world/BurnableObject.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "core/Authority.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Scenes.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEffect.h"

namespace game {

namespace {

// Bounds of all visible parts, in the object's own coordinates.
Bounds MeasureOf(const GameObject& thing) {
    const Transform& root = thing.GetTransform();
    Bounds all;
    bool any = false;
    for (const MeshRenderer* part : thing.GetComponentsInChildren<MeshRenderer>()) {
        if (!part->mesh) continue;
        const Bounds bounds = part->mesh->GetBounds();
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
            const Vector3 point = root.InverseTransformPoint(
                part->transform.TransformPoint(bounds.center + Vector3::Scale(bounds.extents, side)));
            if (!any) all = Bounds(point, {});
            any = true;
            all.Encapsulate(point);
        }
    }
    return all;
}

void Scale(ParticleRange& range, float factor) { range = {range.low * factor, range.high * factor}; }

// Adds flames all over the thing: a wall burns along its whole length, a chair like a torch.
GameObject& AddFlamesAllOver(GameObject& thing, const Bounds& bounds) {
    const Vector3 size = bounds.Size();
    GameObject& fire = thing.AddChild("Fire");
    fire.SetActive(false);
    fire.GetTransform().SetLocalPosition(bounds.center);
    GameObject& steam = fire.AddChild("Steam");
    steam.SetActive(false);
    ParticleSystem& puff = BuildEffect("steam", steam);
    BuildEffect("fire", fire);
    const float surface = size.x * size.y + size.y * size.z + size.z * size.x;
    const float more = std::clamp(surface / 1.5f, 0.5f, 4.0f);
    const float larger = std::clamp((size.x + size.y + size.z) / 3, 0.4f, 1.5f);
    for (ParticleSystem* flames : fire.GetComponentsInChildren<ParticleSystem>(true)) {
        flames->shape = ParticleSystem::Shape::Box;
        flames->shapePlace.position = {};
        flames->shapeSize = Vector3(size.x, size.z, size.y) + Vector3::One * 0.3f;  // the z of the effect goes up
        Scale(flames->startSize, larger);
        if (flames != &puff) flames->rate *= more;
    }
    for (ParticleSystem::Burst& burst : puff.bursts) burst = {0, int(burst.least * more), int(burst.most * more)};
    AddPlacedSound(fire, {.clip = MakeSound("fire"), .loop = true, .volume = 0.35f});
    return fire;
}

// Leaves soot, embers and charred pieces where the thing was.
void LeaveAshes(const Transform& place, const Bounds& bounds) {
    const Vector3 size = bounds.Size();
    GameObject& ashes = GameObject::Create("Ashes");
    ashes.GetTransform().SetPose(place.TransformPoint(bounds.center), place.Rotation());
    BuildEffect("burnt-away", ashes);
    const float more = std::clamp((size.x * size.y + size.y * size.z + size.z * size.x) / 3, 0.4f, 3.0f);
    for (ParticleSystem* part : ashes.GetComponentsInChildren<ParticleSystem>()) {
        part->shapeSize = Vector3(size.x, size.z, size.y);  // the z of the effect goes up
        for (ParticleSystem::Burst& burst : part->bursts) burst = {0, int(burst.least * more), int(burst.most * more)};
    }
    Destroy(ashes, 3);
}

}  // namespace

void BurnableObject::OnFireBegins() {
    bounds = MeasureOf(gameObject);
    if (!fireFx) fireFx = AddFlamesAllOver(gameObject, bounds);
}

// All devices count, as another one may take the object over while it burns.
void BurnableObject::SufferFire() {
    health -= 10;
    if (health <= 0 && !blockDestroy && MovesHere(gameObject)) Remove(gameObject);
}

void BurnableObject::OnDestroy() {
    constexpr float nearlyBurnt = 20;  // other devices may be a little behind the one that removes the object
    if (burned && health <= nearlyBurnt && gameObject.GetScene().IsLoaded()) LeaveAshes(transform, bounds);
}

namespace {

void MakeBurnable(GameObjectType, const CatalogueRow& row, GameObject& root) {
    if (!row.fireproof) root.AddComponent<BurnableObject>();
}

const ArchetypePart burnable[] = {{"prop", 310, MakeBurnable},
                                  {"furniture", 310, MakeBurnable},
                                  {"building part", 310, MakeBurnable},
                                  {"block", 310, MakeBurnable}};

}  // namespace

}  // namespace game
