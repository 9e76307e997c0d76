#include "modes/arena/SoccerGoal.h"

#include "engine/physics/Collider.h"
#include "modes/arena/SoccerMatchManager.h"

namespace game {

void SoccerGoal::Wake() {
    if (auto* mouth = GetComponent<Collider>()) mouth->SetTrigger(true);
}

// Called as long as the ball is in the goal, which may have entered it while no device ran the match.
void SoccerGoal::OnTriggerStay(Collider& other) {
    auto* ball = other.GetComponentInParent<SoccerBall>();
    if (!ball) ball = other.GetComponentInChildren<SoccerBall>();
    if (const auto match = SoccerMatchManager::Instance(); match && ball) match->TryScore(this, ball);
}

}  // namespace game
