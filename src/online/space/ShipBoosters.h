#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Slider.h"

namespace game {

class NetPlayer;

namespace TarnwickOnline {

// A booster that hangs in space. Only the player who flies into it gets it. It disappears for all others, too, also for
// players who join later, and comes back once the mission is won.
class MissionLoot : public Component, public RealtimeListener {
public:
    enum class Type { Speed, Invisibility, Ship };

    Type _type = Type::Speed;

    void Start() override { OnRoomProperties({}); }
    void OnJoinedRoom() override { OnRoomProperties({}); }
    void OnRoomProperties(const ValueTable&) override;
    void OnTriggerEnter(Collider& other) override;
    void Update() override;

private:
    std::string TakenKey() const;  // key of the room's property that says during which mission it was taken

    int takenDuring = -1;  // number of missions that had been won when somebody took it; -1: nobody has
    bool isThere = true;
};

// The boosters that the player has collected with his ship: speed and invisibility last for a while, and a better ship
// replaces his own at once.
class ShipBoosters : public Singleton<ShipBoosters> {
public:
    // Shows how long a booster still lasts.
    struct BoosterRendererPreset {
        Ref<GameObject> Holder;
        Ref<Slider> TimerLine;
    };
    BoosterRendererPreset _speedBoosterRenderer, _invisibilityBoosterRenderer;

    void ActivateBooster(MissionLoot::Type type);
    bool BoosterSpeedActive() const { return _boosterSpeedValue > 0; }
    bool BoosterInvisibilityActive() const { return _boosterInvisibilityValue > 0; }
    // Whether a player of the room is invisible to enemies.
    static bool Hides(const NetPlayer& player);

    void Update() override;
    void OnDestroy() override;

private:
    void Apply(MissionLoot::Type type);
    void ReplaceShip();
    static void Show(const BoosterRendererPreset& shown, float value);
    void TellRoom();

    float _boosterSpeedValue = 0, _boosterInvisibilityValue = 0;  // seconds that are left
    bool told = false;                                            // the room knows that the player is invisible
};

}  // namespace TarnwickOnline

}  // namespace game
