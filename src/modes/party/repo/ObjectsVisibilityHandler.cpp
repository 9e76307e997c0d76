#include "modes/party/repo/ObjectsVisibilityHandler.h"

#include "engine/base/World.h"
#include "player/LocalPlayer.h"

namespace game::Logic::RepoMazeMod {

ObjectsVisibilityHandler::ObjectsVisibilityHandler(const std::vector<Ref<Transform>>& items, float maxCircleDistance,
                                                   float checkInterval)
    : _maxCircleDistance(maxCircleDistance), _checkInterval(checkInterval), _lastCheckTime(Time().RealNow()) {
    for (const auto& item : items)
        if (item) Add(*item);
}

void ObjectsVisibilityHandler::Add(Transform& item) {
    if (auto* mazeItem = item.GetComponent<IMazeItem>()) _mazeItems.emplace_back(mazeItem);
}

void ObjectsVisibilityHandler::Tick() {
    if (_checkInterval != 0) {
        if (Time().RealNow() <= _lastCheckTime + _checkInterval) return;
        _lastCheckTime = Time().RealNow();
    }
    CheckObjectsVisibility();
}

void ObjectsVisibilityHandler::CheckObjectsVisibility() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (_mazeItems.empty() || !player || !player->TargetTransform().gameObject.ActiveInHierarchy()) return;
    const Vector3 here = player->TargetTransform().Position();
    const int count = int(_mazeItems.size()), half = count / 2;
    for (int i = _listPart == 0 ? half : count - 1; i >= (_listPart == 0 ? 0 : half); --i) {
        IMazeItem* item = _mazeItems[size_t(i)].Get();
        if (!item || !item->GameObject()) {
            _mazeItems.erase(_mazeItems.begin() + i);
            continue;
        }
        const float distance = Vector3::Distance(here, item->GameObject()->GetTransform().Position());
        distance <= _maxCircleDistance ? item->EnableComponents() : item->DisableComponents();
    }
    _listPart = 1 - _listPart;
}

}  // namespace game::Logic::RepoMazeMod
