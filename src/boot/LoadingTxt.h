#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/Text.h"

namespace game {

// The caption "Loading" with its running dots.
class LoadingTxt : public Component {
public:
    Ref<Text> loadTxt;
    bool _autoStart = false;

    Routine LoadTxt();  // animates the dots; another component may run it, too
    void StopCoroutine();

    void OnEnable() override;
    void OnDisable() override { StopCoroutine(); }

private:
    RoutineHandle _loadingAnimation;
};

}  // namespace game
