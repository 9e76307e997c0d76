#include "weapons/attachments/Attachments.h"

#include "engine/base/Routine.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/kit/Bootstraper.h"

namespace game::Ombrevo::Kestrune {

void Scope::Wake() {
    meshRenderer = GetComponentInChildren<MeshRenderer>();
    if (meshRenderer && materialIndex >= 0 && materialIndex < int(meshRenderer->materials.size()))
        materialDefault = meshRenderer->materials[materialIndex];
}

void Scope::ShowLens(const MaterialRef& material) {
    if (meshRenderer && materialIndex >= 0 && materialIndex < int(meshRenderer->materials.size()))
        meshRenderer->materials[materialIndex] = material;
}

void Muzzle::Wake() {
    if (prefabFlashParticles) {
        auto& flash = Instantiate(*prefabFlashParticles, socket.Get());
        flash.GetTransform().SetLocalPose(Vector3::Zero, Quaternion::Identity);
        particles = flash.GetComponent<ParticleSystem>();
    }
    if (prefabFlashLight) {
        auto& light = Instantiate(*prefabFlashLight, socket.Get());
        light.GetTransform().SetLocalPose(flashLightOffset, Quaternion::Identity);
        flashLight = light.GetComponent<Light>();
        flashLight->SetEnabled(false);
    }
}

void Muzzle::Effect() {
    if (particles) particles->Emit(flashParticlesCount);
    if (!flashLight) return;
    flashLight->SetEnabled(true);
    StartRoutine(SwitchLightOff());
}

Routine Muzzle::SwitchLightOff() {
    co_await Seconds(flashLightDuration);
    flashLight->SetEnabled(false);
}

// Switches the light off if the weapon is put away right after a shot, since that stops the routine.
void Muzzle::OnDisable() {
    if (flashLight) flashLight->SetEnabled(false);
}

void Laser::Wake() {
    if (laserTransform) beamParent = laserTransform->Parent();
}

void Laser::Update() {
    if (!laserTransform || !beamParent) return;
    float length = beamMaxDistance;
    const Ray ray{laserTransform->Position(), beamParent->Forward()};
    if (const auto hit = Physics().Raycast(ray, beamMaxDistance, QueryLayers, Triggers::Ignore))
        length = hit.distance * 5;
    beamParent->SetLocalScale({beamThickness, beamThickness, length});
}

void Laser::Toggle() {
    active = !active;
    Reapply();
    if (toggleClip) Bootstraper::Get<IAudioManagerService>().PlayOneShot(toggleClip, toggleAudioSettings);
}

void Laser::Reapply() {
    if (laserTransform) laserTransform->gameObject.SetActive(active);
}

void Laser::Hide() {
    if (laserTransform) laserTransform->gameObject.SetActive(false);
}

}  // namespace game::Ombrevo::Kestrune
