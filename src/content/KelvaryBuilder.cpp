#include "content/KelvaryBuilder.h"

#include <cmath>

#include "actors/CombatActorBase.h"
#include "content/ObjectRestorer.h"
#include "content/SaveObject.h"
#include "content/SavedLines.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"

namespace game {

// --- Saving ---

Vector3 Saver::FindCenterPoint(const std::vector<Vector3>& points) {
    Vector3 sum;
    for (const Vector3 point : points) sum += point;
    return points.empty() ? sum : sum / float(points.size());
}

KelvarySaver Saver::Save() {
    objects.clear();
    std::vector<Vector3> places;
    for (SaveObject* object : FindComponents<SaveObject>()) {
        if (object->gameObject.Layer() == Layer::Garbage) continue;
        objects.emplace_back(object);
        places.push_back(object->transform.Position());
    }
    LoggerHelper::Log("[Saver] Save() objects count " + std::to_string(objects.size()));
    transform.SetPosition(FindCenterPoint(places).WithY(height));
    if (LocalPlayer* player = LocalPlayer::Instance()) {
        const Vector3 way = (player->TargetTransform().Position() - transform.Position()).WithY(0);
        if (way.Length() > 0.01f) transform.SetRotation(Quaternion::LookRotation(way));
    }
    KelvarySaver composition;
    for (const Ref<SaveObject>& object : objects) {
        auto record = object->SaveData();
        if (!record) continue;
        record->position = transform.InverseTransformPoint(object->transform.Position());
        record->rotation = transform.Rotation().Inverse() * object->transform.Rotation();
        composition.objects.push_back(std::move(*record));
    }
    SavedLines::Save(composition.Ropes, composition.Rails, &transform);
    return composition;
}

// --- Building ---

// Puts a character onto the ground, which lies higher or lower here than in the room where the composition was built.
static void StandOnGround(const CombatActorBase& actor) {
    constexpr float thin = 0.05f;  // metres that feet may sink into a thing
    const Vector3 feet = actor.transform.Position();
    for (const RaycastHit& hit :
         Physics().RaycastAll({feet + Vector3::Up * actor.currentHeight, Vector3::Down}, INFINITY,
                              Layer::Mask(Layer::Default, Layer::GravyGunObject), Triggers::Ignore)) {
        const bool isGround = hit.collider->Layer() == Layer::Default || hit.point.y < feet.y + thin;
        if (!isGround || hit.collider->transform.IsChildOf(actor.transform)) continue;
        return actor.transform.SetPosition(hit.point);
    }
}

// Whether the character lay or hung in the room only because of ice, death, balloons or levitation. Compositions don't
// keep these.
static bool StandsUp(const CombatActorBase& actor, const AbstractSavedObject& record) {
    const bool isTied = record.Number != 0 && !record.Levitates;
    return !actor.Flies() && !record.fixKinemtic && !isTied &&
           (record.dead || record.freezed || record.Levitates || !record.ballonsPositions.empty());
}

Task<> KelvaryBuilder::Build(KelvarySaver composition) {
    const Ref<KelvaryBuilder> self(this);
    saver = std::move(composition);
    ObjectRestorer restorer(false);
    const std::vector<AbstractSavedObject> records = saver.objects;
    const Ref<Transform> frame(anchor ? *anchor : transform);
    std::vector<Ref<CombatActorBase>> standing;
    for (const AbstractSavedObject& record : records) {
        GameObject* made = co_await restorer.Restore(record, frame);
        if (!self) break;
        if (!made) continue;
        gameObjects.emplace_back(made);
        auto* actor = made->GetComponent<CombatActorBase>();
        if (!actor) continue;
        const bool standsUp = StandsUp(*actor, record);
        if (standsUp) actor->transform.SetRotation(Quaternion::Euler(0, actor->transform.EulerAngles().y, 0));
        // In the room where the composition was built. Whoever hung in the air there, or stood on a thing, still does.
        constexpr float aboveFloor = 0.1f;  // metres
        if (standsUp || transform.InverseTransformPoint(actor->transform.Position()).y < aboveFloor)
            standing.emplace_back(actor);
    }
    for (const Ref<CombatActorBase>& actor : standing)
        if (actor) StandOnGround(*actor);
    co_await restorer.Finish();
    if (self) SavedLines::Restore(saver.Ropes, saver.Rails, frame.Get(), restorer);
    co_await restorer.LetGo();
}

void KelvaryBuilder::OnDestroy() {
    for (const Ref<GameObject>& object : gameObjects) {
        auto* actor = object ? object->GetComponent<CombatActorBase>() : nullptr;
        if (!object || (actor && actor->manikin)) continue;
        if (actor) actor->Die(true, false, true);
        Destroy(*object);
    }
}

static GameObject* MakeBuilder() {
    GameObject& builder = GameObject::CreateTemplate("KelvaryBuilder");
    builder.SetTag("KelvaryBuilder");
    // The builder is placed on the ground, but compositions are saved relative to a point above it.
    Transform& anchor = builder.AddChild("Anchor").GetTransform();
    anchor.SetLocalPosition({0, Saver::height, 0});
    builder.AddComponent<KelvaryBuilder>().anchor = anchor;
    return &builder;
}

static const ResourceMaker<GameObject> builder("Prefabs/Tools/KelvaryBuilder", MakeBuilder);

}  // namespace game
