#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "modes/party/repo/IMazeItem.h"

namespace game::Logic::RepoMazeMod {

class IObjectsVisibilityHandler {
public:
    virtual ~IObjectsVisibilityHandler() = default;
    virtual void Tick() = 0;
};

// Lets the player grab only items near him, which saves work for all others. Each check covers one half of the list.
class ObjectsVisibilityHandler : public IObjectsVisibilityHandler {
public:
    // `maxCircleDistance` in metres; `checkInterval` in real seconds, 0 checks at every tick.
    ObjectsVisibilityHandler(const std::vector<Ref<Transform>>& items, float maxCircleDistance = 10,
                             float checkInterval = 0.15f);
    void Add(Transform& item);
    void Tick() override;
    void CheckObjectsVisibility();

private:
    std::vector<Ref<IMazeItem>> _mazeItems;
    float _maxCircleDistance, _checkInterval;
    double _lastCheckTime;
    int _listPart = 0;
};

}  // namespace game::Logic::RepoMazeMod
