#include "modes/party/steal/LuckyBox.h"

#include <utility>

#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/StealModeUI.h"

namespace game::Logic::StealMode {

void LuckyBox::MoveTo(Vector3 position, std::function<void()> onReached) {
    _targetPosition = position;
    _onReachedPoint = std::move(onReached);
    _actorNavMeshAgent->EnableAgent();
    _actorNavMeshAgent->SetDestination(position);
}

void LuckyBox::Update() {
    if (!_onReachedPoint) return;
    const Vector3 way = (_targetPosition - transform.Position()).WithY(0);
    if (way != Vector3::Zero) transform.SetRotation(Quaternion::LookRotation(way));
    if (HasArrived(transform.Position(), _targetPosition)) std::exchange(_onReachedPoint, nullptr)();
}

void LuckyBox::Interact() {
    if (const auto screen = StealModeUI::Instance()) screen->ShowGetFreeButton(_onUnlocked);
}

void LuckyBox::FinishInteraction() {
    if (const auto screen = StealModeUI::Instance()) screen->HideGetFreeButton();
}

}  // namespace game::Logic::StealMode
