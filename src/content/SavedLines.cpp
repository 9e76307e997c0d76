#include "content/SavedLines.h"

#include "catalogue/InteractableGravyObject.h"
#include "content/ObjectRestorer.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/HouseFurnishing.h"

namespace game {

namespace {

// Returns the nearest thing to which a saved end can have been tied; null if there is none. Looks only among the parts
// of `object`, or if that is null, `onMap` tells whether the end was tied to a thing of the map.
Collider* Find(Vector3 point, const GameObject* object, bool onMap) {
    constexpr uint32_t holds = Layer::Mask(Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll, Layer::Default);
    constexpr float touching = 0.05f;       // metres
    const float reach = object ? 5 : 0.5f;  // metres; an end may lie in the hollow of its object
    Collider* found = nullptr;
    float nearest = INFINITY;
    if (!object) HouseFurnishing::ShowAt(point);
    for (Collider* collider : Physics().OverlapSphere(point, reach, holds, Triggers::Ignore)) {
        if (object && !collider->transform.IsChildOf(object->GetTransform())) continue;
        if (onMap && collider->GetComponentInParent<SaveObject>(true)) continue;
        // Things that stand on the ground are preferred to the ground.
        const float behind = collider->Layer() == Layer::Default ? touching : 0;
        const float distance = Vector3::Distance(collider->ClosestPoint(point), point) + behind;
        if (distance >= nearest) continue;
        nearest = distance;
        found = collider;
    }
    return found;
}

MyRope::Hit HitAt(Collider& collider, Vector3 point) {
    RaycastHit hit;
    hit.collider = collider;
    hit.body = Ref<Body>(collider.GetBody());
    hit.point = point;
    return MyRope::Hit(hit);
}

// Returns the number that the object at this end has in files; 0 if it belongs to the map.
int NumberOf(const Ref<Transform>& end) {
    const auto* object = end ? end->GetComponentInParent<SaveObject>(true) : nullptr;
    return object ? object->Id() : 0;
}

// Returns the two things to which a rope or rail was tied.
std::pair<Collider*, Collider*> FindEnds(const AbstractSavedRail& line, const GameObject* first,
                                         const GameObject* second) {
    return {Find(line.startPoint, first, line.First == 0 && line.Second != 0),
            Find(line.endPoint, second, line.Second == 0 && line.First != 0)};
}

template <class Record, class Marker>
void SaveAll(const std::vector<Ref<Marker>>& markers, std::vector<Record>& records, const Transform* frame) {
    for (const Ref<Marker>& marker : markers) {
        auto record = marker ? marker->SaveData() : std::nullopt;
        if (!record) continue;
        if (frame)
            for (Vector3* end : {&record->startPoint, &record->endPoint}) *end = frame->InverseTransformPoint(*end);
        records.push_back(*record);
    }
}

// Makes a saved rope or rail between its two ends. It is removed again if there is nothing to tie it to.
template <class Marker, class Record>
void Make(const char* original, Record record, const Transform* frame, const ObjectRestorer& restorer) {
    for (Vector3* end : {&record.startPoint, &record.endPoint})
        *end = frame ? frame->TransformPoint(*end) : restorer.PlaceNow({*end, {}}).position;
    if (!record.startPoint.IsFinite() || !record.endPoint.IsFinite()) return;
    GameObject& line = Instantiate(*Resources().Load<GameObject>(original),
                                   (record.startPoint + record.endPoint) * 0.5f, Quaternion::Identity);
    auto* marker = line.GetComponent<Marker>();
    if (!marker->Generate(record, restorer.Find(record.First), restorer.Find(record.Second))) Destroy(line);
}

}  // namespace

void SavedLines::Save(std::vector<AbstractSavedRope>& ropes, std::vector<AbstractSavedRail>& rails,
                      const Transform* frame) {
    SaveAll(*SaveManager::ropesToSave, ropes, frame);
    SaveAll(*SaveManager::railsToSave, rails, frame);
}

void SavedLines::Restore(const std::vector<AbstractSavedRope>& ropes, const std::vector<AbstractSavedRail>& rails,
                         const Transform* frame, const ObjectRestorer& restorer) {
    for (const AbstractSavedRope& rope : ropes)
        Make<SaveRope>(rope.IsRod ? "Prefabs/Tools/Rod" : "Prefabs/Tools/Rope", rope, frame, restorer);
    for (const AbstractSavedRail& rail : rails) Make<SaveRail>("Prefabs/Tools/Rail", rail, frame, restorer);
}

void SaveRope::Wake() { SaveManager::ropesToSave->emplace_back(this); }

std::optional<AbstractSavedRope> SaveRope::SaveData() const {
    const auto* tie = GetComponent<MyRope>();
    if (!tie->rope || !tie->rope->IsTied()) return {};
    return AbstractSavedRope{{tie->rope->FirstPoint(), tie->rope->SecondPoint(), NumberOf(tie->firstHit.transform),
                              NumberOf(tie->secondHit.transform)},
                             tie->isRod,
                             tie->Length()};
}

bool SaveRope::Generate(const AbstractSavedRope& record, const GameObject* first, const GameObject* second) {
    const auto [start, end] = FindEnds(record, first, second);
    if (!start || !end) return false;
    auto& rope = *GetComponent<MyRope>();
    rope.SetStartPoint(HitAt(*start, record.startPoint));
    rope.fromSave = true;
    if (!rope.SetEndPoint(HitAt(*end, record.endPoint))) return false;
    constexpr float longest = 1000;  // metres; only a damaged file has longer ones
    if (record.Length > 0 && record.Length < longest) rope.SetLength(record.Length);
    return true;
}

void SaveRail::Wake() { SaveManager::railsToSave->emplace_back(this); }

std::optional<AbstractSavedRail> SaveRail::SaveData() const {
    const auto* rail = GetComponent<Rail>();
    if (!rail->secondRb || !rail->points[0] || !rail->points[1]) return {};
    AbstractSavedRail record{rail->points[0]->Position(), rail->points[1]->Position(), NumberOf(rail->points[0]),
                             NumberOf(rail->points[1])};
    // Rails to dead characters have no saved pose, as the joint holds one of their limbs.
    if (const FixedJoint* joint = rail->DirectJoint()) {
        record.Position = joint->Rest().position;
        record.Rotation = joint->Rest().rotation;
    }
    return record;
}

bool SaveRail::Generate(const AbstractSavedRail& record, const GameObject* first, const GameObject* second) {
    const auto [start, end] = FindEnds(record, first, second);
    auto& rail = *GetComponent<Rail>();
    if (!start || !end || !rail.TrySetFirstPoint(HitAt(*start, record.startPoint)) ||
        !rail.TrySetSecondPoint(HitAt(*end, record.endPoint)))
        return false;
    ObjectRestorer::SetRest(*rail.joint, record.Position, record.Rotation, !first || !second);
    for (const Ref<InteractableGravyObject>& thing : rail.gravyObjects)  // a rail to a car sets things free
        if (thing && thing->fixKinematic) thing->SetRbKinematic(true);
    return true;
}

}  // namespace game
