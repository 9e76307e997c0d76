#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"

namespace game {

// Beside a sound that plays whenever its object is switched on: switches that off once it is over.
class SFX_AutoDisable : public Component {
public:
    void Start() override { _source = GetComponent<AudioSource>(); }
    void Update() override {
        if (!_source || !_source->IsPlaying()) gameObject.SetActive(false);
    }

private:
    Ref<AudioSource> _source;
};

}  // namespace game
