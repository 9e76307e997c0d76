#pragma once

#include "engine/base/Clock.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// Add it to a window that asks the player something. The buttons of the window don't react in its first second, since a
// press may still be meant for what had their place or their keys before.
class NewQuestion : public Component {
public:
    static void Add(GameObject& plate) {
        if (!plate.GetComponent<CanvasGroup>()) plate.AddComponent<CanvasGroup>();
        plate.AddComponent<NewQuestion>();
    }
    // Call this when the window asks something else: its buttons wait again.
    void AskAnew() {
        readyAt = Time().RealNow() + 1;
        Update();
    }

    void OnEnable() override { AskAnew(); }
    void OnDisable() override { SetReady(true); }
    void Update() override { SetReady(Time().RealNow() >= readyAt); }

private:
    void SetReady(bool ready) {
        if (auto* group = GetComponentInParent<CanvasGroup>(true)) group->interactable = ready;
    }

    double readyAt = 0;  // real time
};

}  // namespace game
