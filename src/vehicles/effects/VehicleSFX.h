#pragma once

#include <unordered_map>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

class VehicleController;

// The sound of hitting something on these layers at a speed between the two.
struct ColissionEvent {
    engine::AudioClipRef AudioClip;
    uint32_t CollisionMask = 0;
    float MinMagnitudeCollision = 0, MaxMagnitudeCollision = 0;  // metres a second; the upper one may be infinite
};

// What a vehicle sounds like: tyres on their ground, blows and scraping.
class VehicleSFX : public Component {
public:
    Ref<AudioSource> WheelsEffectSourceRef;  // the pattern for the tyres; each kind of ground gets a source of its own
    float MinTimeBetweenCollisions = 0.1f;   // seconds
    float DefaultMagnitudeDivider = 20;      // metres a second of a blow as loud as it gets
    AudioClipRef DefaultCollisionClip;
    std::vector<ColissionEvent> CollisionEvents;  // the first that fits counts
    Ref<AudioSource> FrictionEffectSourceRef;     // the same for scraping
    float PlayFrictionTime = 0.5f;                // seconds after which a scrape has faded
    AudioClipRef DefaultFrictionClip;
    std::vector<ColissionEvent> FrictionEvents;

    // Tyres sound only with both. Cars that know who sits in them write these.
    bool PlayerIn = true, IsMoving = true;

    Ref<VehicleController> Vehicle;

    void PlayCollisionSound(VehicleController& vehicle, const Collision& collision);
    void PlayBlow(int layer, Vector3 place, float magnitude);  // from something of this layer
    void PlayCollisionStayAction(VehicleController& vehicle, const Collision& collision);
    void PlayFrictionSound(const Collision& collision, float magnitude);
    std::pair<AudioClipRef, float> GetClipForCollision(int layer, float magnitude) const;  // with its divider
    AudioClipRef GetClipForFriction(int layer, float magnitude) const;

    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct WheelSoundData {
        Ref<AudioSource> Source;
        float Slip = 0;
        int WheelsCount = 0;
    };
    struct FrictionSoundData {
        Ref<AudioSource> Source;
        double LastFrictionTime = 0;
    };
    void UpdateWheels();
    void UpdateFrictions();

    std::unordered_map<GroundConfigRef, WheelSoundData> WheelSounds;
    std::unordered_map<AudioClipRef, FrictionSoundData> FrictionSounds;
    double LastCollisionTime = -1e9;
};

}  // namespace game::Trundor
