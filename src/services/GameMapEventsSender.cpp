#include "services/GameMapEventsSender.h"

#include "engine/base/Scenes.h"
#include "modes/ModeRules.h"

namespace game {

void GameMapEventsSender::Update() {
    if (IsMapLoaded || GetScenes().Loaded().size() < 2 || ModeRules::Current().BuildsCompositions()) return;
    IsMapLoaded = true;
    OnMapLoaded->Raise();
}

}  // namespace game
