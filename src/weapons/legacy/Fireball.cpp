#include "weapons/legacy/Fireball.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/Decal.h"
#include "engine/render/Light.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/legacy/ExplosionScript.h"

namespace game::Ombrevo::Kestrune::Legacy {

void BuildFireball(GameObject& object, float size) {
    BuildEffect("explosion", object);
    object.GetTransform().SetLocalScale(Vector3::One * size);
    AddPlacedSound(object, {.playOnWake = false, .minDistance = 9 * size});
    auto& script = object.AddComponent<ExplosionScript>();
    for (unsigned seed : {21u, 22u, 23u}) script.explosionSounds.push_back(MakeSound("bang", seed));
    GameObject& flash = object.AddChild("Flash", {0, 1, 0});
    auto& lamp = flash.AddComponent<Light>();
    lamp.color = *PaletteColor("orange+");
    lamp.intensity = 6;
    lamp.range = 12 * size;
    script.lightFlash = lamp;
}

void AddBurntPatch(GameObject& object, float width) {
    GameObject& burnt = object.AddChild("Burnt", {0, 0.02f, 0}, Quaternion::Euler(90, 0, 0));
    auto& patch = burnt.AddComponent<Decal>();
    patch.size = {width, width};
    patch.color = Color(0.08f, 0.07f, 0.09f, 0.6f);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
