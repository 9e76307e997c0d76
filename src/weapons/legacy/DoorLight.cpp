#include "weapons/legacy/DoorLight.h"

#include "engine/physics/Collider.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void DoorLight::Start() {
    if (lamp) lamp->SetEnabled(false);
}

void DoorLight::OnTriggerEnter(Collider& other) {
    if (lamp && other.Tag() == "Player") lamp->SetEnabled(true);
}

void DoorLight::OnTriggerExit(Collider& other) {
    if (lamp && other.Tag() == "Player") lamp->SetEnabled(false);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
