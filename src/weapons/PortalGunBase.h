#pragma once

#include "engine/physics/RaycastHit.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class Portal;
enum class PortalType;

// The common part of the portal guns for offline play and rooms. Each shot places a portal on the surface that the
// player looks at: first an entry, then its exit, then the next pair.
class PortalGunBase {
public:
    uint32_t layerMask = 0;
    Color _entryStatusColor, _exitStatusColor;
    Ref<ParticleSystem> _statusEffect;  // the colour shows whether an entry or an exit comes next

    virtual ~PortalGunBase() = default;
    void BuildParts(GameObject& gun);

    void Reset();        // makes the next portal an entry
    void ResetStatus();  // the same; the last portal gets no exit any more
    void RedrawStatus();

protected:
    void Shoot(const Ray& view);
    virtual Portal* Place(Vector3 point, Quaternion turn, PortalType type) = 0;  // null if it can't be placed
    virtual void Link(Portal& entry, Portal& exit) = 0;

private:
    PortalType _lastPortalType{};  // type of the next portal, in spite of the name; at first an entry
    Ref<Portal> _lastPortal;
};

}  // namespace game
