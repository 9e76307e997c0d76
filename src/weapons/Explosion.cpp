#include "weapons/Explosion.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"

namespace game {

GameObject& AddExplosion(GameObject& parent, const char* name, float loud, Vector3 place) {
    GameObject& explosion = parent.AddChild(name, place);
    explosion.SetActive(false);
    BuildEffect("explosion", explosion);
    AddPlacedSound(explosion, {.clip = MakeSound("bang", 7), .minDistance = loud});
    return explosion;
}

}  // namespace game
