#include "content/SavedLines.h"

#include "content/SaveManager.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"

namespace game {

namespace {

// Returns the nearest thing that a saved end can have been tied to; null if there is none.
Collider* Find(Vector3 point) {
    constexpr uint32_t holds = Layer::Mask(Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll, Layer::Default);
    constexpr float reach = 0.5f, touching = 0.05f;  // metres
    Collider* found = nullptr;
    float nearest = INFINITY;
    for (Collider* collider : Physics().OverlapSphere(point, reach, holds, Triggers::Ignore)) {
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
template <class Marker, class Record> void Make(const char* original, Record record, const Transform* frame) {
    if (frame)
        for (Vector3* end : {&record.startPoint, &record.endPoint}) *end = frame->TransformPoint(*end);
    if (!record.startPoint.IsFinite() || !record.endPoint.IsFinite()) return;
    GameObject& line = Instantiate(*Resources().Load<GameObject>(original),
                                   (record.startPoint + record.endPoint) * 0.5f, Quaternion::Identity);
    if (!line.GetComponent<Marker>()->Generate(record)) Destroy(line);
}

}  // namespace

void SavedLines::Save(std::vector<AbstractSavedRope>& ropes, std::vector<AbstractSavedRail>& rails,
                      const Transform* frame) {
    SaveAll(*SaveManager::ropesToSave, ropes, frame);
    SaveAll(*SaveManager::railsToSave, rails, frame);
}

void SavedLines::Restore(const std::vector<AbstractSavedRope>& ropes, const std::vector<AbstractSavedRail>& rails,
                         const Transform* frame) {
    for (const AbstractSavedRope& rope : ropes)
        Make<SaveRope>(rope.IsRod ? "Prefabs/Tools/Rod" : "Prefabs/Tools/Rope", rope, frame);
    for (const AbstractSavedRail& rail : rails) Make<SaveRail>("Prefabs/Tools/Rail", rail, frame);
}

void SaveRope::Wake() { SaveManager::ropesToSave->emplace_back(this); }

std::optional<AbstractSavedRope> SaveRope::SaveData() const {
    const auto* tie = GetComponent<MyRope>();
    if (!tie->rope || !tie->rope->IsTied()) return {};
    return AbstractSavedRope{{tie->rope->FirstPoint(), tie->rope->SecondPoint()}, tie->isRod};
}

bool SaveRope::Generate(const AbstractSavedRope& record) {
    Collider *first = Find(record.startPoint), *second = Find(record.endPoint);
    if (!first || !second) return false;
    auto& rope = *GetComponent<MyRope>();
    rope.SetStartPoint(HitAt(*first, record.startPoint));
    rope.fromSave = true;
    return rope.SetEndPoint(HitAt(*second, record.endPoint));
}

void SaveRail::Wake() { SaveManager::railsToSave->emplace_back(this); }

std::optional<AbstractSavedRail> SaveRail::SaveData() const {
    const auto* rail = GetComponent<Rail>();
    if (!rail->secondRb || !rail->points[0] || !rail->points[1]) return {};
    return AbstractSavedRail{rail->points[0]->Position(), rail->points[1]->Position()};
}

bool SaveRail::Generate(const AbstractSavedRail& record) {
    Collider *first = Find(record.startPoint), *second = Find(record.endPoint);
    auto& rail = *GetComponent<Rail>();
    return first && second && rail.TrySetFirstPoint(HitAt(*first, record.startPoint)) &&
           rail.TrySetSecondPoint(HitAt(*second, record.endPoint));
}

}  // namespace game
