#include "catalogue/KelvaryButton.h"

#include "actors/ActorsController.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/ModeRules.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "services/AnalticsManager.h"

namespace game {

static constexpr const char* wasPressed = "EditorTutorialShown";

void KelvaryButton::Point() {
    if (hasPointed || (cloudTutorial && cloudTutorial->ActiveInHierarchy())) return;
    hasPointed = true;
    const bool isWanted = ModeRules::Current().LeadsToFirstFight() && Preferences().GetInt(wasPressed) != 1;
    if (_tutorialHand) _tutorialHand->SetActive(isWanted);
}

void KelvaryButton::Update() {
    Point();
    const ActorsController* actors = ActorsController::Instance();
    if ((actors && !actors->CombatActors.empty()) || !ModeRules::Current().LeadsToFirstFight())
        Dim();
    else if (!sequence.IsPlaying())
        Baunce();
}

void KelvaryButton::Baunce() {
    if (!lightFx || !pivot) return;
    dimmed = false;
    sequence = Tweens::Sequence()
                   .Append(Tweens::Scale(*lightFx, {10, 10, 1}, 0.5f).Ease(Ease::Linear))
                   .Join(Tweens::Scale(*pivot, {1.1f, 1.1f, 1}, 0.5f).Ease(Ease::Linear))
                   .Append(Tweens::Scale(*pivot, Vector3::One, 0.5f).Ease(Ease::Linear));
}

void KelvaryButton::Dim() {
    if (dimmed || !lightFx) return;
    dimmed = true;
    sequence.Kill();
    Tweens::Scale(*lightFx, {0, 0, 1}, 0.5f).Ease(Ease::Linear);
}

void KelvaryButton::Click() {
    Preferences().SetInt(wasPressed, 1);
    if (_tutorialHand) _tutorialHand->SetActive(false);
    UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_0_OpenBox);
    if (!_mainKelvaryPanel) _mainKelvaryPanel = Ref<MainKelvaryPanel>(FindComponent<MainKelvaryPanel>(true));
    if (_mainKelvaryPanel) _mainKelvaryPanel->Show();
}

}  // namespace game
