#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// A hint on how to begin a fight, shown on a map while no actor is awake.
class MapStartTutorial_UI : public Component {
public:
    Ref<GameObject> _content;
    Ref<CanvasGroup> _canvasGroup;

    void CheckShowConditions();
    void CheckHideConditions();
    void Show();
    void Hide();
    void HideInstant();

    void Start() override { StartRoutine(HideWhereNobodyFights()); }
    void OnEnable() override;
    void OnDisable() override;
    // Checks every frame, since no event tells that a monster has got up after a fall and is awake.
    void Update() override;

private:
    Routine HideWhereNobodyFights();

    bool _shown = true;
};

}  // namespace game
