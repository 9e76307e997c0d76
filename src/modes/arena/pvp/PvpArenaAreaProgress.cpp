#include "modes/arena/pvp/PvpArenaAreaProgress.h"

#include "core/Format.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "modes/arena/pvp/PvpArenaHandler.h"

namespace game {

PvpArenaStage PvpArenaStage::Of(int currentProgress) {
    constexpr int first = PvpArenaHandler::FirstAreaStagesCount, later = PvpArenaHandler::DefaultAreaStagesCount;
    if (currentProgress <= first) return {1, currentProgress, first};
    const int beyond = currentProgress - first - 1;
    return {2 + beyond / later, beyond % later + 1, later};
}

void PvpArenaAreaProgress::Show() {
    if (const auto* arena = PvpArenaHandler::Instance()) RedrawUI(arena->CurrentStage());
    gameObject.SetActive(true);
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->alpha = 0;
    Tweens::Fade(*_canvasGroup, 1, 0.35f);
}

void PvpArenaAreaProgress::Hide() {
    Tweens::Kill(*_canvasGroup);
    gameObject.SetActive(false);
}

void PvpArenaAreaProgress::RedrawUI(int currentProgress) {
    const auto at = PvpArenaStage::Of(currentProgress);
    ShowElements(at);
    _areaText->SetText(Format("{0}.Area {1}/{2}", at.area, at.stage, at.stages));
    RedrawElements(at);
}

void PvpArenaAreaProgress::ShowElements(const PvpArenaStage& at) {
    for (size_t i = 0; i < _fillItems.size(); ++i) int(i) < at.stages ? _fillItems[i]->Show() : _fillItems[i]->Hide();
    const float width = at.area == 1 ? 150 : 242;
    _panelRect->SetSizeDelta({width, _panelRect->SizeDelta().y});
}

void PvpArenaAreaProgress::RedrawElements(const PvpArenaStage& at) {
    for (int i = 0; i < int(_fillItems.size()); ++i) {
        auto& fill = *_fillItems[i];
        i < at.stage - 1 ? fill.SetFinished() : i == at.stage - 1 ? fill.SetCurrent() : fill.SetEmpty();
    }
}

}  // namespace game
