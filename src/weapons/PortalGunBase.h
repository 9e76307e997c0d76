#pragma once

#include "engine/physics/RaycastHit.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class Portal;
enum class PortalType;

// What the portal guns of both kinds of play have in common: each shot places a portal on the surface that the player
// looks at, first an entry, then its exit, then the next pair.
class PortalGunBase {
public:
    uint32_t layerMask = 0;
    Color _entryStatusColor, _exitStatusColor;
    Ref<ParticleSystem> _statusEffect;  // tells which comes next

    virtual ~PortalGunBase() = default;
    void BuildParts(GameObject& gun);

    void Reset();        // an entry comes next
    void ResetStatus();  // and the last portal stays alone
    void RedrawStatus();

protected:
    void Shoot(const Ray& view);
    virtual Portal* Place(Vector3 point, Quaternion turn, PortalType type) = 0;  // null when it cannot
    virtual void Link(Portal& entry, Portal& exit) = 0;

private:
    PortalType _lastPortalType{};  // of the next one; at first an entry
    Ref<Portal> _lastPortal;
};

}  // namespace game
