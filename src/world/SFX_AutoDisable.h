#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"

namespace game {

// For an object with a sound that plays when the object is activated: deactivates it again after the sound has ended.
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
