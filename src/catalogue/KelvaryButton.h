#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

class MainKelvaryPanel;

// Opens the spawn panel. While nobody lives on the map it pulses, and a hand points at it until it was pressed once;
// neither where the player has other aims.
class KelvaryButton : public Component {
public:
    Ref<Transform> pivot;    // what swells
    Ref<Transform> lightFx;  // the glow behind it
    Ref<GameObject> _tutorialHand;
    Ref<GameObject> cloudTutorial;  // an earlier hint, which goes first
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
    bool hasPointed = false;  // or need not
};

}  // namespace game
