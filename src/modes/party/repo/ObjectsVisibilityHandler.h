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

// Lets the player take what is near him, and spares the rest the work. Each check sees to one half of the list.
class ObjectsVisibilityHandler : public IObjectsVisibilityHandler {
public:
    // Metres, and real seconds between two checks; 0 checks at every tick.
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
