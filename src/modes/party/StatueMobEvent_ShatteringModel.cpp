#include "modes/party/StatueMobEvent_ShatteringModel.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "modes/party/StatueMobEventHandler.h"

namespace game {

// Random index among the last entries of a list that is sorted by height.
template <class List> static int PickHigh(const List& list) {
    const int count = int(list.size());
    return Random().Range(std::max(0, count - StatueMobEvent_ShatteringModel::RandomSelectionPoolSize), count);
}

void StatueMobEvent_ShatteringModel::OnEnable() {
    if (auto* event = StatueMobEventHandler::Instance())
        event->OnEventEnded.Add(*this, &StatueMobEvent_ShatteringModel::OnEventEnded);
}

void StatueMobEvent_ShatteringModel::OnDisable() {
    if (auto* event = StatueMobEventHandler::Instance())
        event->OnEventEnded.Remove(*this, &StatueMobEvent_ShatteringModel::OnEventEnded);
}

void StatueMobEvent_ShatteringModel::Initialize(float timeMinutes, float timeLeftSeconds) {
    if (std::exchange(_initialized, true)) return;
    _totalTime = float(Math::RoundToInt(timeMinutes));
    _savedData.Refresh();  // reads the file again, as the template may have read it before its last change
    _fallenPieceIndexes = {_savedData->FallenPieceIndexes.begin(), _savedData->FallenPieceIndexes.end()};
    LoggerHelper::Log(Format("[StatueMobEventHandler] LoadData  _fallenPieces: {0}", int(_fallenPieceIndexes.size())));
    ListPieces();
    FallOffline(timeLeftSeconds);
    RemoveFallen();
    if (!_pieces.empty()) shattering = StartRoutine(Shatter(timeLeftSeconds));
}

void StatueMobEvent_ShatteringModel::RememberFallen() {
    _savedData.Change([here = _fallenPieceIndexes](StatueMobData& data) {
        std::set<int> fallen = here;
        fallen.insert(data.FallenPieceIndexes.begin(), data.FallenPieceIndexes.end());
        data.FallenPieceIndexes = {fallen.begin(), fallen.end()};
    });
}

void StatueMobEvent_ShatteringModel::ListPieces() {
    std::vector<Transform*> all = _targetObject->Children();
    std::ranges::stable_sort(all, {}, [](const Transform* piece) { return piece->Position().y; });
    for (Transform* piece : all) _pieces.push_back({int(_pieces.size()), piece->gameObject});
}

float StatueMobEvent_ShatteringModel::Elapsed(float timeLeftSeconds) const {
    const float total = _totalTime * 60;
    return std::clamp(total - timeLeftSeconds, 0.0f, total);
}

void StatueMobEvent_ShatteringModel::FallOffline(float timeLeftSeconds) {
    if (_pieces.empty() || _totalTime <= 0) return;
    const int count = int(_pieces.size());
    const float perPiece = _totalTime * 60 / float(count);
    const int due = std::clamp(int(std::floor(Elapsed(timeLeftSeconds) / perPiece)), 0, count);
    int missing = due - int(_fallenPieceIndexes.size());
    if (missing < 1) return;
    std::vector<int> standing;
    for (const PieceData& piece : _pieces)
        if (!_fallenPieceIndexes.contains(piece.OriginalIndex)) standing.push_back(piece.OriginalIndex);
    for (; missing > 0 && !standing.empty(); --missing) {
        const auto next = standing.begin() + PickHigh(standing);
        _fallenPieceIndexes.insert(*next);
        standing.erase(next);
    }
    RememberFallen();
}

void StatueMobEvent_ShatteringModel::RemoveFallen() {
    std::erase_if(_pieces, [&](const PieceData& piece) {
        const bool fallen = _fallenPieceIndexes.contains(piece.OriginalIndex);
        if (fallen && piece.GameObject) Destroy(*piece.GameObject);
        return fallen;
    });
}

Routine StatueMobEvent_ShatteringModel::Shatter(float timeLeftSeconds) {
    const size_t count = _pieces.size() + _fallenPieceIndexes.size();
    if (_totalTime <= 0 || count == 0) co_return;
    const float perPiece = _totalTime * 60 / float(count);
    const float first = perPiece * float(_fallenPieceIndexes.size() + 1) - Elapsed(timeLeftSeconds);
    if (first > 0) co_await RealSeconds(first);
    while (!_pieces.empty()) {
        Vector3 place;
        if (DropPiece(place)) ShowDebris(place);
        if (!_pieces.empty()) co_await RealSeconds(perPiece);
    }
}

void StatueMobEvent_ShatteringModel::ShowDebris(Vector3 place) {
    if (_stoneCrackSounds) _stoneCrackSounds->PlayRandomSound();
    if (!_debrisObject || !_debrisFX) return;
    Transform& debris = _debrisObject->GetTransform();
    debris.SetPosition(place);
    debris.SetRotation(Quaternion::LookRotation((place - _center->Position()).Normalized()));
    _debrisObject->SetActive(true);
    _debrisFX->Play();
}

bool StatueMobEvent_ShatteringModel::DropPiece(Vector3& place) {
    const auto next = _pieces.begin() + PickHigh(_pieces);
    const PieceData piece = *next;
    _pieces.erase(next);
    if (!piece.GameObject) return false;
    GameObject& stone = *piece.GameObject;
    place = stone.GetTransform().Position();
    auto& solid = stone.AddComponent<MeshCollider>();
    solid.SetConvex(true);
    if (const auto* looks = stone.GetComponent<MeshRenderer>()) solid.SetMesh(looks->mesh);
    auto& body = stone.AddComponent<Body>();
    body.SetContinuous(true);
    body.AddForce((place - _targetObject->Position()).Normalized().WithY(0) * OutwardForce, ForceMode::Impulse);
    _fallenPieceIndexes.insert(piece.OriginalIndex);
    LoggerHelper::Log(Format("[StatueMobEventHandler] SaveFallenPiece {0}", piece.OriginalIndex));
    RememberFallen();
    return true;
}

void StatueMobEvent_ShatteringModel::OnEventEnded() {
    if (std::exchange(_isEventFinished, true)) return;
    StopRoutine(shattering);
    if (!_pieces.empty() && _stoneCrackSounds) _stoneCrackSounds->PlayRandomSound();
    StartRoutine(ShatterAll());
}

Routine StatueMobEvent_ShatteringModel::ShatterAll() {
    for (Vector3 place; !_pieces.empty();) {
        DropPiece(place);
        co_await NextFrame();
    }
}

}  // namespace game
