#pragma once

#include "engine/ui/Text.h"
#include "modes/party/steal/StealMode_Spot.h"

namespace game::Logic::StealMode {

// Shows above a spot how much money waits there, while the player is near.
class IncomeDisplay : public Component {
public:
    Ref<GameObject> _display;
    Ref<Text> _text;
    Ref<StealMode_Spot> _spot;

    void OnEnable() override { _spot->OnChangedMoney.Add(*this, &IncomeDisplay::Redraw); }
    void OnDisable() override;
    void Update() override;

    void Show();  // hides the display if there is nothing to collect
    void Hide();
    void Redraw();
    void CheckDistanceToPlayer();

private:
    static constexpr double _checkDistanceTimer = 2;  // real seconds
    static constexpr float seenFrom = 18;             // metres

    double _checkDistanceLastTime = -_checkDistanceTimer;
};

// Turns a label towards the player's camera, and shrinks it when the camera comes near.
class FacesViewer : public Component {
public:
    void Start() override { size = transform.LocalScale(); }
    void LateUpdate() override;

private:
    static constexpr float fullSizeFrom = 4;  // metres

    Vector3 size;
};

}  // namespace game::Logic::StealMode
