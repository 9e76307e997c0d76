#include "vehicles/TrainButton.h"

#include "core/Authority.h"
#include "vehicles/train/TheTrain_Train.h"

namespace game {

void TrainButton::Start() {
    FollowTrain();
    Redraw();
}

void TrainButton::Update() { FollowTrain(); }

void TrainButton::FollowTrain() {
    const auto train = TheTrain_Train::Instance();
    const bool moves = train && train->IsMoveCommandActive();
    if (std::exchange(_isStarted, moves) != moves) Redraw();
}

void TrainButton::Redraw() {
    if (_startPanel) _startPanel->SetActive(!_isStarted);
    if (_stopPanel) _stopPanel->SetActive(_isStarted);
}

void TrainButton::Click() {
    const auto train = TheTrain_Train::Instance();
    if (!train) return;
    _isStarted = !train->IsMoveCommandActive();
    _isStarted ? train->StartMove() : train->StopMove();
    Redraw();
}

void TrainButton::ForceStop() {
    const auto train = TheTrain_Train::Instance();
    if (train && !IsShared(train->gameObject)) train->StopMove();
    FollowTrain();
}

}  // namespace game
