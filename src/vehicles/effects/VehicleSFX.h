#pragma once

#include <unordered_map>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

class VehicleController;

// The sound of hitting something on these layers, at a speed from the minimum up to the maximum.
struct ColissionEvent {
    engine::AudioClipRef AudioClip;
    uint32_t CollisionMask = 0;
    float MinMagnitudeCollision = 0, MaxMagnitudeCollision = 0;  // metres a second; the upper one may be infinite
};

// The sounds of a vehicle besides its engine: tyres on their ground, blows and scraping.
class VehicleSFX : public Component {
public:
    Ref<AudioSource> WheelsEffectSourceRef;  // the pattern for the tyres; each kind of ground gets a source of its own
    float MinTimeBetweenCollisions = 0.1f;   // seconds
    float DefaultMagnitudeDivider = 20;      // metres a second of the loudest blow
    AudioClipRef DefaultCollisionClip;
    std::vector<ColissionEvent> CollisionEvents;  // the first one that matches is played
    Ref<AudioSource> FrictionEffectSourceRef;     // the same pattern for scraping
    float PlayFrictionTime = 0.5f;                // seconds after which a scrape has faded
    AudioClipRef DefaultFrictionClip;
    std::vector<ColissionEvent> FrictionEvents;

    // Tyres make sounds only while both are true. Cars set them; for others they stay true.
    bool PlayerIn = true, IsMoving = true;

    Ref<VehicleController> Vehicle;

    void PlayCollisionSound(VehicleController& vehicle, const Collision& collision);
    void PlayBlow(int layer, Vector3 place, float magnitude);  // `layer` is that of the thing that was hit
    void PlayCollisionStayAction(VehicleController& vehicle, const Collision& collision);
    void PlayFrictionSound(const Collision& collision, float magnitude);
    // The clip, and the speed at which it is loudest.
    std::pair<AudioClipRef, float> GetClipForCollision(int layer, float magnitude) const;
    AudioClipRef GetClipForFriction(int layer, float magnitude) const;

    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct WheelSoundData {
        Ref<AudioSource> Source;
        float Slip = 0;     // of this frame
        float Sliding = 0;  // the greatest slip of the last moments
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
