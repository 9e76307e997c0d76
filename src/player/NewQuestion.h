#pragma once

#include "engine/base/Clock.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// On a plate that asks the player something, or on what comes with the question. Others have had its place and its
// keys, and his press may still be meant for them: so its buttons hear nothing in its first second.
class NewQuestion : public Component {
public:
    static void Add(GameObject& plate) {
        if (!plate.GetComponent<CanvasGroup>()) plate.AddComponent<CanvasGroup>();
        plate.AddComponent<NewQuestion>();
    }
    // It asks something else from now on.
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
