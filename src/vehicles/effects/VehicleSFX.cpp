#include "vehicles/effects/VehicleSFX.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "vehicles/kit/VehicleController.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

void VehicleSFX::Start() {
    Vehicle = Ref<VehicleController>(GetComponentInParent<VehicleController>(true));
    if (!Vehicle) {
        Log::Error("[" + Name() + "] VehicleSFX without VehicleController in parent");
        SetEnabled(false);
        return;
    }
    Vehicle->CollisionAction.Add(*this, &VehicleSFX::PlayCollisionSound);
    Vehicle->CollisionStayAction.Add(*this, &VehicleSFX::PlayCollisionStayAction);
    if (WheelsEffectSourceRef) WheelsEffectSourceRef->volume = 0;
    if (FrictionEffectSourceRef) {
        FrictionEffectSourceRef->volume = 0;
        FrictionEffectSourceRef->Stop();
    }
}

void VehicleSFX::Update() {
    if (!Vehicle) return;
    UpdateWheels();
    UpdateFrictions();
}

void VehicleSFX::UpdateWheels() {
    // Nothing changes while a vehicle is parked and its tyres are silent.
    const auto isSilent = [](const auto& each) {
        return each.second.Sliding < 0.01f && each.second.Source->volume == 0;
    };
    if (Vehicle->CurrentSpeed == 0 && !WheelSounds.empty() && std::ranges::all_of(WheelSounds, isSilent)) return;
    for (const Ref<Wheel>& wheel : Vehicle->Wheels) {
        if (!WheelsEffectSourceRef || !wheel || wheel->IsDead() || !wheel->CurrentGroundConfig()) continue;
        WheelSoundData& sound = WheelSounds[wheel->CurrentGroundConfig()];
        if (!sound.Source) {
            const AudioSource& pattern = *WheelsEffectSourceRef;
            sound.Source = pattern.gameObject.AddComponent<AudioSource>([&](AudioSource& made) {
                made.playOnWake = pattern.playOnWake;
                made.spatialBlend = pattern.spatialBlend;
                made.group = pattern.group;
                made.loop = true;
                made.clip = wheel->CurrentGroundConfig()->IdleAudioClip;
                made.volume = 0;
            });
            sound.Source->Stop();
        }
        ++sound.WheelsCount;
        sound.Slip = std::max(sound.Slip, wheel->SlipNormalized);
    }
    const float speed = Math::Clamp01(Vehicle->CurrentSpeed / 30);
    for (auto& [ground, sound] : WheelSounds) {
        AudioSource& source = *sound.Source;
        // A screech fades. If it ended with the slip of single frames, it would stutter on kerbs and at the limit.
        sound.Sliding = std::max(sound.Slip, Math::Lerp(sound.Sliding, 0, 5 * Time().Delta()));
        const bool slides = sound.Sliding >= (source.clip == ground->SlipAudioClip ? 0.2f : 0.4f);
        const AudioClipRef& clip = slides ? ground->SlipAudioClip : ground->IdleAudioClip;
        float volume = slides ? Math::Clamp01(sound.Sliding) : speed;
        if (clip && clip != source.clip) {
            source.Stop();  // a sound that plays keeps its clip
            source.clip = clip;
        }
        if (speed == 0 || sound.WheelsCount == 0 || !clip) volume = 0;
        if (PlayerIn && IsMoving) {
            source.volume = Math::Lerp(source.volume, volume, 10 * Time().Delta());
            source.pitch = 0.7f + 0.5f * Math::Clamp01(source.volume);
        } else {
            source.volume = 0;
        }
        if (volume == 0 && source.volume < 0.001f) source.volume = 0;
        sound.Slip = 0;
        sound.WheelsCount = 0;
        if (source.volume == 0 && source.IsPlaying()) source.Stop();
        if (source.volume > 0 && !source.IsPlaying()) source.Play();
    }
}

void VehicleSFX::UpdateFrictions() {
    const float speed = Math::Clamp01(Vehicle->CurrentSpeed / 30);
    for (auto& [clip, sound] : FrictionSounds) {
        if (!sound.Source || !sound.Source->IsPlaying()) continue;
        const float faded = float(Time().Now() - sound.LastFrictionTime) / PlayFrictionTime;
        sound.Source->pitch = faded < 1 ? 0.4f + 0.8f * speed : 0;
        sound.Source->volume = faded < 1 ? speed * (1 - faded) : 0;
        if (faded >= 1) sound.Source->Stop();
    }
}

static const ColissionEvent* FirstMatch(const std::vector<ColissionEvent>& events, int layer, float magnitude) {
    for (const ColissionEvent& event : events)
        if (event.CollisionMask >> layer & 1 && magnitude >= event.MinMagnitudeCollision &&
            magnitude < event.MaxMagnitudeCollision)
            return &event;
    return nullptr;
}

std::pair<AudioClipRef, float> VehicleSFX::GetClipForCollision(int layer, float magnitude) const {
    const ColissionEvent* event = FirstMatch(CollisionEvents, layer, magnitude);
    if (!event) return {DefaultCollisionClip, DefaultMagnitudeDivider};
    const bool endless = std::isinf(event->MaxMagnitudeCollision);
    return {event->AudioClip, endless ? DefaultMagnitudeDivider : event->MaxMagnitudeCollision};
}

AudioClipRef VehicleSFX::GetClipForFriction(int layer, float magnitude) const {
    const ColissionEvent* event = FirstMatch(FrictionEvents, layer, magnitude);
    return event ? event->AudioClip : DefaultFrictionClip;
}

void VehicleSFX::PlayCollisionSound(VehicleController& vehicle, const Collision& collision) {
    if (!vehicle.VehicleIsVisible() || collision.contacts.empty() ||
        Time().Now() - LastCollisionTime < MinTimeBetweenCollisions)
        return;
    LastCollisionTime = Time().Now();
    const float magnitude = collision.relativeVelocity.Length();
    const ContactPoint& contact = collision.contacts.front();
    if (Vector3::Dot(collision.relativeVelocity.Normalized(), contact.normal) < 0.2f) {
        PlayFrictionSound(collision, magnitude);
        return;
    }
    PlayBlow(collision.Object().Layer(), contact.point, magnitude);
}

void VehicleSFX::PlayBlow(int layer, Vector3 place, float magnitude) {
    const auto [clip, divider] = GetClipForCollision(layer, magnitude);
    if (clip) AudioSource::PlayAt(clip, place, Math::Clamp01(magnitude / std::clamp(divider, 0.01f, 40.0f)));
}

void VehicleSFX::PlayCollisionStayAction(VehicleController&, const Collision& collision) {
    PlayFrictionSound(collision, collision.relativeVelocity.Length());
}

void VehicleSFX::PlayFrictionSound(const Collision& collision, float magnitude) {
    if (!FrictionEffectSourceRef || Vehicle->CurrentSpeed < 1 || !collision.collider) return;
    const AudioClipRef clip = GetClipForFriction(collision.collider->Layer(), magnitude);
    if (!clip) return;
    FrictionSoundData& sound = FrictionSounds[clip];
    if (!sound.Source) {
        const AudioSource& pattern = *FrictionEffectSourceRef;
        sound.Source = pattern.gameObject.AddComponent<AudioSource>([&](AudioSource& made) {
            made.playOnWake = false;
            made.spatialBlend = pattern.spatialBlend;
            made.group = pattern.group;
            made.loop = true;
            made.clip = clip;
            made.volume = 0;
        });
    }
    sound.LastFrictionTime = Time().Now();
    if (!sound.Source->IsPlaying()) sound.Source->Play();
}

void VehicleSFX::OnDestroy() {
    for (auto& [ground, sound] : WheelSounds)
        if (sound.Source) sound.Source->Stop();
    for (auto& [clip, sound] : FrictionSounds)
        if (sound.Source) sound.Source->Stop();
}

}  // namespace game::Trundor
