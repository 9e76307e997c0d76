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

// A stand-in for a control of the play screen while the player arranges the controls. Has the control's name.
class AdjustableUiElement : public Component, public HandlesPress {
public:
    Ref<AdjustableUi> adjustableUi;
    Ref<CanvasRect> control;

    Vector3 Center() const;
    Vector2 Size() const;  // canvas units, with its scale
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
};

// The screen on which the player drags the controls to new places and sizes them with a slider. The play screen returns
// once the player has saved and left.
class AdjustableUi : public SingletonHolder<AdjustableUi> {
public:
    std::vector<Ref<CanvasRect>> controls;  // controls of the play screen that can be moved
    Ref<GameObject> elements;               // parent of the stand-ins; they are made when the screen first opens
    Ref<GameObject> glowFx;                 // around the control that is dragged, 100 units large
    Ref<Slider> scaleSlider;
    Ref<MainUIManager> mainUi;
    Ref<CanvasGroup> canvasGroup;
    // Controls can be dragged up to this part of the screen's height. Those that stand higher can stay there.
    float lenght = 0.85f;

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
    bool isUnknown = false;  // the file with the stored places couldn't be read when the screen opened
    Vector2 takenAt;         // place of the element when it was pressed
    Vector2 targetDir;       // from the pointer to the element
};

}  // namespace game
