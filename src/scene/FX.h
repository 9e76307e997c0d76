#pragma once

#include <functional>

#include "engine/base/Component.h"

namespace game {

// An effect that is destroyed, or only switched off, when its last particle is gone.
class FX : public Component {
public:
    bool _destroyOnFinish = true;

    void Initialize(std::function<void()> onFinished) { _onFinished = std::move(onFinished); }
    void Start() override;

private:
    void Finished();
    std::function<void()> _onFinished;
};

}  // namespace game
