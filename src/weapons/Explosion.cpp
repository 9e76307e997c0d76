#include "weapons/Explosion.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"

namespace game {

GameObject& AddExplosion(GameObject& parent, const char* name, float loud, Vector3 place) {
    GameObject& explosion = parent.AddChild(name, place);
    explosion.SetActive(false);
    BuildEffect("explosion", explosion);
    auto& bang = explosion.AddComponent<AudioSource>();
    bang.clip = MakeSound("bang", 7);
    bang.spatialBlend = 1;
    bang.minDistance = loud;
    return explosion;
}

}  // namespace game
