#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/MeshRenderer.h"

namespace engine {
class Model;
}

namespace game {

namespace Trundor {
class CarController;
}

// The lights on the roof of a police car, which flash in turn, and its siren, which can be heard while a player sits in
// the car.
class PoliceLight : public Component {
public:
    struct PoliceLightStruct {
        MaterialRef onMaterial;
        int materialIndex = 0;  // index of the lamp's material in `mesh`
        Ref<GameObject> light;  // the light on the surroundings
    };

    Ref<MeshRenderer> mesh;
    std::vector<PoliceLightStruct> lights;  // in the order in which they flash
    float switchTime = 0.4f;                // seconds for which each lamp flashes in its turn
    int blinksInOneSwitch = 2;
    Ref<AudioSource> audioSource;
    bool isActive = false;

    // Adds lights to the lamps that the model has on its roof.
    static void AddTo(GameObject& car, const Model& model);

    void SwitchActive(bool on);

    void Start() override;
    void Update() override;

    static MethodTable Methods();

private:
    Routine Blink();
    void TurnOff();

    std::vector<MaterialRef> defaultMaterials;
    Ref<Trundor::CarController> carController;
    RoutineHandle blinkingRoutine;
};

}  // namespace game
