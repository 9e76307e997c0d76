#include "scene/FX.h"

#include "engine/render/ParticleSystem.h"

namespace game {

void FX::Start() {
    if (ParticleSystem* particles = GetComponent<ParticleSystem>()) particles->OnStopped.Add(*this, &FX::Finished);
}

void FX::Finished() {
    if (_onFinished) _onFinished();
    if (_destroyOnFinish)
        Destroy(gameObject);
    else
        gameObject.SetActive(false);
}

}  // namespace game
