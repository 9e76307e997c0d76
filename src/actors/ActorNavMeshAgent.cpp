#include "actors/ActorNavMeshAgent.h"

namespace game {

void ActorNavMeshAgent::SetDestination(Vector3 point) {
    if (_agent) _agent->SetDestination(point);
}

void ActorNavMeshAgent::EnableAgent() {
    if (_agent) _agent->SetEnabled(true);
}

void ActorNavMeshAgent::DisableAgent() {
    if (!_agent) return;
    SetStopped(true);
    ResetPath();
    _agent->SetEnabled(false);
}

void ActorNavMeshAgent::SetStopped(bool value) {
    if (_agent && _agent->Enabled()) _agent->SetStopped(value);
}

void ActorNavMeshAgent::ResetPath() {
    if (_agent && _agent->Enabled()) _agent->ResetPath();
}

void ActorNavMeshAgent::SetVelocity(Vector3 velocity) {
    if (_agent) _agent->SetVelocity(velocity);
}

void ActorNavMeshAgent::SetSpeed(float speed) {
    if (_agent) _agent->speed = speed;
}

float ActorNavMeshAgent::GetAgentVelocityMagnitude() const { return GetAgentVelocity().Length(); }

Vector3 ActorNavMeshAgent::GetAgentVelocity() const { return _agent ? _agent->Velocity() : Vector3(); }

}  // namespace game
