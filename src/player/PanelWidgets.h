#pragma once

#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

// Small parts that many panels use.

// Resizes a panel between open and closed.
class ScaleSwitcher : public Component {
public:
    Vector2 openScale, closedScale;  // canvas units
    float transitionTime = 0.25f;    // seconds

    void SwitchScale(bool open);
};

// Moves a text that is wider than its window to and fro.
class TextScroller : public Component {
public:
    Ref<CanvasRect> txtRect, maskRect;

    void Start() override { StartRoutine(Measure()); }

private:
    Routine Measure();
    void Scroll();

    Vector3 defaultPosition;
};

// Writes the value on the handle of a slider.
class SliderHandlerController : public Component {
public:
    Ref<Slider> slider;
    Ref<Text> handlerTxt;
    bool addPersentageSymbol = true;

    void Update() override;
};

// Also writes the smallest and the largest value beside the slider.
class SliderController : public SliderHandlerController {
public:
    Ref<Text> minTxt, maxTxt;

    void Update() override;
};

// A check box that can be linked to another one: a tap changes both.
class CheckBox : public Component {
public:
    Ref<CheckBox> secondBox;
    Ref<GameObject> checkMark;

    void OnClick(bool fromButton);
};

// A slider for the volume of the whole game.
class VolumeManager : public Component {
public:
    Ref<Slider> slider;  // if not set: the one on this object

    void SetVolume(float volume);

    void Start() override;
};

// Characters that stand in one row on a screen. No scene of the game has this component.
class CharactersRow : public Component {
public:
    std::vector<Ref<GameObject>> row;
};

// Opens a web page when its button is clicked.
class ButtonLink : public Component {
public:
    std::string page;

    void OpenLink(const std::string& link);
    void Wake() override;
};

}  // namespace game
