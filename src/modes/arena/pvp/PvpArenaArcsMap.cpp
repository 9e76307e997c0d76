#include "modes/arena/pvp/PvpArenaArcsMap.h"

#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaHandler.h"

namespace game {

void PvpArenaArcsMap::Wake() {
    if (!_mainArc || !_mainArcTopPoint) return;
    _mainArcStartPosition = _mainArc->Position();
    _arcOffset = _mainArcTopPoint->Position() - _mainArcStartPosition;
    if (const auto* arena = PvpArenaHandler::Instance()) SetArcsForAreaProgress(arena->CurrentStage());
}

void PvpArenaArcsMap::SetArcsForAreaProgress(int currentProgress) {
    const int completed = PvpArenaStage::Of(currentProgress).area - 1;
    while (int(_arcsModels.size()) < completed)
        CreateArc(_mainArcStartPosition + _arcOffset * float(_arcsModels.size()));
    _mainArc->SetPosition(_mainArcStartPosition + _arcOffset * float(_arcsModels.size()));
}

void PvpArenaArcsMap::CreateArc(Vector3 position) {
    _arcsModels.emplace_back(Instantiate(*_arcPrefab, position, _mainArc->Rotation(), _arcsParent.Get()));
}

}  // namespace game
