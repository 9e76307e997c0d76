#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// A grenade that calls for a strike from above. Once it lies still, it marks the place with beams, counts down, and
// everything around it is struck. All devices show it; that of the player who threw it does the damage, even after his
// death.
class GrenadeOrbitalStrike : public Component {
public:
    std::vector<Ref<LineRenderer>> _rays;
    float grenadeTimer = 5;  // seconds
    Ref<GameObject> explosionPrefab;
    float radius = 25;  // metres
    Ref<AudioSource> impactSound;
    float spin = 10;  // impulse that sets the grenade rolling: the same on all devices, so that it rests in one place
    bool onlySeen = false;  // thrown by another player, whose device does the damage

    static std::string TimeLeft(float seconds);  // "Inbound: 04:98"

    void Start() override;
    void LateUpdate() override;
    void OnCollisionEnter(const Collision&) override;
    void OnDestroy() override;

private:
    Routine CountDown();
    void ShowPanel();
    void Strike();

    Ref<GameObject> _inboundPanel;
    Ref<Image> _inboundValue;
    Ref<Text> _inboundTime;
};

}  // namespace game::TarnwickOnline
