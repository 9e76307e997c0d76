#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

class MainKelvaryPanel;

// Opens the spawn panel. The button pulses while there is no actor on the map, and a hand points at it until it was
// pressed once. Neither happens in modes with other aims.
class KelvaryButton : public Component {
public:
    Ref<Transform> pivot;    // the part that swells
    Ref<Transform> lightFx;  // the glow behind the button
    Ref<GameObject> _tutorialHand;
    Ref<GameObject> cloudTutorial;  // another hint, which is shown before the hand
    Ref<MainKelvaryPanel> _mainKelvaryPanel;

    void Click();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }

    void Update() override;
    void OnDisable() override { sequence.Kill(); }

private:
    void Point();
    void Baunce();
    void Dim();

    Tween sequence;
    bool dimmed = false;
    bool hasPointed = false;  // the hand was shown, or isn't needed
};

}  // namespace game
