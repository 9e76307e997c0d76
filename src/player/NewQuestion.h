#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Component.h"

namespace game {

// On a plate that asks the player something. Others have had its place and its keys, and his press may still be meant
// for them: so it hears nothing in its first second.
class NewQuestion : public Component {
public:
    bool Hears() const { return Time().RealNow() >= readyAt; }
    // It asks something else from now on.
    void AskAnew() { readyAt = Time().RealNow() + 1; }

    void OnEnable() override { AskAnew(); }

private:
    double readyAt = 0;  // real time
};

}  // namespace game
