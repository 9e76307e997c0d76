#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"

namespace game::TarnwickOnline {

struct ZarvekHitData;

// Plays sounds that tell this device's player something, by name, and knows how far the sounds of others carry.
class bl_AudioController : public Singleton<bl_AudioController> {
public:
    struct AudioInfo {
        std::string Name;
        AudioClipRef Clip;
        float Volume = 1;
    };

    // Metres at which sounds fade out
    static constexpr float maxWeaponDistance = 75, maxExplosionDistance = 100, maxFootstepDistance = 30;
    std::vector<AudioInfo> AudioBank;

    void PlayClip(std::string_view clipName);

    void Wake() override;

private:
    void OnHit(const ZarvekHitData& hit);

    Ref<AudioSource> source;
};

}  // namespace game::TarnwickOnline
