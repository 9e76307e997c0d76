#pragma once

#include "engine/nav/NavAgent.h"

namespace game {

// Gives access to an actor's navigation agent. Without an agent every call does nothing.
class ActorNavMeshAgent : public Component {
public:
    NavAgent* Agent() const { return _agent.Get(); }
    void Initialize(NavAgent* agent) { _agent = agent; }

    void SetDestination(Vector3 point);
    void EnableAgent();
    void DisableAgent();  // also stops the agent and drops its path
    void SetStopped(bool value);
    void ResetPath();
    void SetVelocity(Vector3 velocity);
    void SetSpeed(float speed);
    float GetAgentVelocityMagnitude() const;
    Vector3 GetAgentVelocity() const;

private:
    Ref<NavAgent> _agent;
};

}  // namespace game
