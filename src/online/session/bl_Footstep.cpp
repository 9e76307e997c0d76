#include "online/session/bl_Footstep.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::TarnwickOnline {

// Sounds of steps by the tag of the ground. All other ground sounds like the first.
static constexpr struct {
    std::string_view tag, sound;
} grounds[] = {{"Wood", "step.wood"},   {"Dirt", "step.grass"},  {"Concrete", "step.stone"},
               {"Water", "step.water"}, {"Metal", "step.metal"}, {"Train", "step.metal"},
               {"Ship", "step.metal"},  {"Car", "step.metal"},   {"Vehicles", "step.metal"}};

std::string_view bl_Footstep::SoundBelow(const Transform& feet) {
    constexpr uint32_t solid = Layer::Mask(Layer::Default, Layer::Obstacle, Layer::GravyGunObject, Layer::Ship);
    const RaycastHit ground =
        Physics().Raycast({feet.Position() + Vector3::Up * 0.5f, Vector3::Down}, 2.2f, solid, Triggers::Ignore);
    const std::string_view tag = ground ? ground.collider->Tag() : std::string_view();
    const auto* found = std::ranges::find(grounds, tag, [](const auto& each) { return each.tag; });
    return (found == std::end(grounds) ? grounds : found)->sound;
}

void bl_Footstep::Walk(float metres) { Move(metres, stride, true); }
void bl_Footstep::Climb(float metres) { Move(metres, rung, false); }

void bl_Footstep::Move(float metres, float length, bool onGround) {
    sinceStep += metres;
    if (sinceStep < length) return;
    sinceStep = 0;
    constexpr unsigned different = 4;
    if (!source || !source->IsActiveAndEnabled()) return;
    source->clip = MakeSound(onGround ? SoundBelow(transform) : grounds->sound, ++steps % different);
    source->Play();
}

void bl_Footstep::Play(const AudioClipRef& sound, float volume) {
    if (source && sound && source->IsActiveAndEnabled()) source->PlayOneShot(sound, volume);
}

}  // namespace game::TarnwickOnline
