#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"

namespace game {

class AdjustableUi;
class MainUIManager;

// What stands for a control of the play screen while the player arranges it. It has the control's name.
class AdjustableUiElement : public Component, public HandlesPress {
public:
    Ref<AdjustableUi> adjustableUi;
    Ref<CanvasRect> control;

    Vector3 Center() const;
    Vector2 Size() const;  // canvas units, as it is scaled
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
};

// The screen on which the player drags the controls to where he wants them and sizes them with a slider. The play
// screen follows once he has saved and left.
class AdjustableUi : public SingletonHolder<AdjustableUi> {
public:
    std::vector<Ref<CanvasRect>> controls;  // of the play screen, that can be moved
    Ref<GameObject> elements;               // what stands for them; made when it first opens
    Ref<GameObject> glowFx;                 // round the one that is dragged, 100 units large
    Ref<Slider> scaleSlider;
    Ref<MainUIManager> mainUi;
    Ref<CanvasGroup> canvasGroup;
    float lenght = 0.85f;  // part of the screen's height that can be reached

    void SwitchActive(bool activate);
    void SaveElements(bool saveDefault);
    void ApplyElementsSettings(bool reset);
    void SetSize(float size);
    void UpdateSlider();
    void SwitchGlowFx(bool on);
    void Select(AdjustableUiElement& element, const Pointer& pointer);
    void Release();

    void Wake() override { instance = Ref<AdjustableUi>(this); }
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    void MakeElements();
    void ShowPlayScreen();
    bool IsAtHome(const AdjustableUiElement& element) const;

    std::vector<Ref<AdjustableUiElement>> adjustableUiElements;
    Ref<AdjustableUiElement> currentElement;
    int pointerId = 0;
    bool pressed = false;
    bool isUnknown = false;  // where he had put them couldn't be read when this opened
    Vector2 targetDir;       // from the pointer to the element
};

}  // namespace game
