#include "services/GameMapEventsSender.h"

#include "engine/base/Scenes.h"

namespace game {

void GameMapEventsSender::Update() {
    if (IsMapLoaded || GetScenes().Loaded().size() < 2 || GetScenes().Find("KelvaryRoom")) return;
    IsMapLoaded = true;
    OnMapLoaded();
}

}  // namespace game
