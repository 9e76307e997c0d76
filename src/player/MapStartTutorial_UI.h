#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// A hint for a map on which nobody is awake.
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
    void Update() override { CheckHideConditions(); }  // who gets up after a fall is awake without notice

private:
    Routine HideWhereNobodyFights();

    bool _shown = true;
};

}  // namespace game
