#include "player/PointerManager.h"

#include <cmath>

#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "modes/roleplay/quests/QuestBase.h"
#include "modes/roleplay/quests/QuestObjective.h"
#include "player/ViewController.h"

namespace game {

static bool IsMarked(const QuestObjective& objective) {
    return objective.HasMarker && !(objective.TargetPosition == Vector3::Zero);
}

void PointerManager::RemoveWhere(auto condition) {
    std::erase_if(pointers, [&](const PointerAndTarget& pointer) {
        const bool ends = !pointer.quest || condition(pointer);
        if (ends && pointer.pointerIcon) Destroy(pointer.pointerIcon->gameObject);
        return ends;
    });
}

void PointerManager::SetCurrentPointerPos(QuestBase& quest, const QuestObjectiveRef& objective) {
    Deactivate(quest);
    if (objective->subObjectives.empty() && IsMarked(*objective)) AddNewPointer(quest, objective);
    for (const QuestObjectiveRef& part : objective->subObjectives)
        if (IsMarked(*part)) AddNewPointer(quest, part);
}

void PointerManager::AddNewPointer(QuestBase& quest, const QuestObjectiveRef& objective) {
    pointers.push_back({Ref<QuestBase>(quest), Ref<PointerIcon>(MakeIcon(quest.questData.markerIco)), objective});
}

PointerIcon& PointerManager::MakeIcon(SpriteRef sign) {
    auto& icon = *Instantiate(pointerPrefab->gameObject, &transform).GetComponent<PointerIcon>();
    icon.gameObject.SetActive(true);
    icon.mainIcon->sprite = std::move(sign);
    return icon;
}

void PointerManager::Deactivate(const QuestBase& quest) {
    RemoveWhere([&](const PointerAndTarget& pointer) { return pointer.quest == &quest; });
}

std::optional<Vector3> PointerManager::NextTarget() const {
    if (pointers.empty()) return {};
    return pointers.front().subObjective->TargetPosition;
}

void PointerManager::LateUpdate() {
    RemoveWhere([](const PointerAndTarget& pointer) { return pointer.subObjective->wasCompleted; });
    for (const PointerAndTarget& pointer : pointers) Point(*pointer.pointerIcon, pointer.subObjective->TargetPosition);
}

void PointerManager::Point(PointerIcon& icon, Vector3 target) const {
    const ViewController* view = ViewController::Instance();
    if (!view || !view->currentCamera || !view->currentTarget) return;
    const Transform& eyes = view->currentCamera->transform;  // in a vehicle they can look aside
    const float side = Vector3::SignedAngle(eyes.Forward().WithY(0), (target - eyes.Position()).WithY(0), Vector3::Up);
    Vector3 corners[4];  // lower left, upper left, upper right
    GetComponent<CanvasRect>()->GetWorldCorners(corners);
    const Vector3 low = corners[0], high = corners[2];

    Vector3 point = view->currentCamera->WorldToScreenPoint(target);
    // If the target is behind the camera, the icon goes to the side to which the player has to turn.
    if (std::abs(side) > 90) {
        point.x = side > 0 ? high.x : low.x;
        point.y = low.y + high.y - point.y;
    }
    icon.transform.SetPosition({Math::Clamp(point.x, low.x, high.x), Math::Clamp(point.y, low.y, high.y), 0});
    icon.distanceTxt->SetText(
        std::to_string(Math::RoundToInt(Vector3::Distance(view->currentTarget->Position(), target))));
}

}  // namespace game
