#include "modes/roleplay/police/FirefightingQuest.h"

#include <algorithm>
#include <array>

#include "core/Layers.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetPlayer.h"
#include "world/FireField.h"

namespace game {

MethodTable FirefightingQuest::Methods() {
    return QuestBase::Methods().With(
        {{"SetPosition", &FirefightingQuest::SetPosition, Caller::Creator},
         {"SpawnFireField", &FirefightingQuest::SpawnFireField, Caller::Creator},
         {"DeactivateFireField", &FirefightingQuest::DeactivateFireField, Caller::Anybody}});
}

void FirefightingQuest::OnQuestStarted() {
    Log::Info("Quest started: " + questData.questName);
    const auto text = [this](size_t i) {
        return i < questData.objectives.size() ? questData.objectives[i] : QuestsConfig::QuestData::Objective();
    };
    constexpr float near = 20;  // metres
    const auto isThere = [this] {
        const NetPlayer* player = NetPlayer::Instance();
        return player && Vector3::Distance(player->Whereabouts(), transform.Position()) <= near;
    };
    const auto add = [](std::vector<QuestObjectiveRef>& list, std::string description, std::function<bool()> condition,
                        Vector3 target, bool marker) {
        auto& objective = *list.emplace_back(std::make_shared<QuestObjective>());
        objective.Description = std::move(description);
        objective.condition = std::move(condition);
        objective.TargetPosition = target;
        objective.HasMarker = marker;
    };
    add(objectives, text(0).target, isThere, transform.Position(), text(0).hasMarker);
    InitFireFields();
    add(objectives, text(1).target, {}, {}, text(1).hasMarker);
    for (const Ref<FireField>& fire : fireFields)
        add(
            objectives.back()->subObjectives, "", [fire] { return !fire || fire->hp <= 0; }, fire->transform.Position(),
            true);
}

void FirefightingQuest::OnQuestCompleted() {
    Log::Info("Quest Finished: " + questData.questName);
    RemoveForAll();
}

// --- Placing the fires ---

// Places each fire by searching from a free point above the quest for the nearest surface in any direction. The surface
// must be visible from the ground, as not every firefighter can fly, and not behind the walls of a player's house.
void FirefightingQuest::InitFireFields() {
    constexpr int tries = 10000;
    std::array ways{Vector3::Forward, Vector3::Up, Vector3::Down, Vector3::Back, Vector3::Right, Vector3::Left};
    const Vector3 middle = transform.Position();
    const auto isSeen = [eyes = middle + Vector3::Up * 1.7f](const RaycastHit& place) {
        return !Physics().Linecast(eyes, place.point + place.normal * 0.1f,
                                   Layer::Mask(Layer::Default, Layer::GravyGunObject), Triggers::Ignore);
    };
    const auto findSurface = [&]() -> std::pair<Vector3, Vector3> {
        for (int i = 0; i < tries; ++i) {
            const Vector3 place = middle + Vector3::Up * radius + Random().InUnitSphere() * radius;
            if (Physics().Raycast({middle, (place - middle).Normalized()}, radius, Layer::Mask(Layer::Default)))
                continue;
            for (size_t left = ways.size(); left > 1; --left)
                std::swap(ways[left - 1], ways[size_t(Random().Range(0, int(left)))]);
            for (const Vector3 way : ways)
                if (const RaycastHit hit = CheckPointForFire(place, way);
                    hit && Vector3::Dot(way, hit.normal) <= 0 && isSeen(hit))
                    return {hit.point, hit.normal};
        }
        return {middle, Vector3::Up};
    };
    for (int i = 0; i < fireFieldsAmount; ++i) {
        const auto [point, normal] = findSurface();
        View().Call(&FirefightingQuest::SpawnFireField, Target::All.Buffered(), point, normal);
    }
}

RaycastHit FirefightingQuest::CheckPointForFire(Vector3 point, Vector3 direction) const {
    return Physics().Raycast({point, direction}, radius, Layer::Mask(Layer::Default), Triggers::Ignore);
}

void FirefightingQuest::SetPosition(Vector3 position) {
    if (fireFields.empty()) QuestBase::SetPosition(position);
}

// Limits the number of fires. Those of a failed job burn on for a while, beside those of the player's next one.
bool FirefightingQuest::MayBurnMore() const {
    size_t ofPlayer = 0;
    for (const auto* quest : FindComponents<FirefightingQuest>())
        if (quest->View().Creator() == View().Creator()) ofPlayer += quest->fireFields.size();
    return int(fireFields.size()) < fireFieldsAmount && int(ofPlayer) < 3 * fireFieldsAmount;
}

void FirefightingQuest::SpawnFireField(Vector3 point, Vector3 normal) {
    const bool isNear = Vector3::Distance(point, transform.Position()) <= 3 * radius + 1;
    if (!fireFieldPrefab || !MayBurnMore() || !isNear || normal == Vector3()) return;
    GameObject& fire = Instantiate(*fireFieldPrefab, &transform);
    fire.GetTransform().SetPose(point, Quaternion::LookRotation(normal));
    fire.SetActive(true);
    auto* field = fire.GetComponent<FireField>();
    field->SetFx(normal);
    fireFields.emplace_back(field);
}

void FirefightingQuest::DeactivateFireField(int index, float hp) {
    if (index < 0 || index >= int(fireFields.size()) || !fireFields[size_t(index)]) return;
    FireField& fire = *fireFields[size_t(index)];
    fire.gameObject.SetActive(false);
    fire.hp = std::min(hp, 0.0f);
}

}  // namespace game
