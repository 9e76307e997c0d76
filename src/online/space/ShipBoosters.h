#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Slider.h"

namespace game {

class NetPlayer;

namespace TarnwickOnline {

// Something in space that makes a ship better. Only who flies into it has it; for all others it is gone too, also for
// those who come later.
class MissionLoot : public Component, public RealtimeListener {
public:
    enum class Type { Speed, Invisibility, Ship };

    Type _type = Type::Speed;

    void Start() override { OnRoomProperties({}); }
    void OnJoinedRoom() override { OnRoomProperties({}); }
    void OnRoomProperties(const ValueTable&) override;
    void OnTriggerEnter(Collider& other) override;

private:
    std::string TakenKey() const;  // of the room
};

// What the player has collected with his ship: speed and invisibility last for a while, and a better ship comes at
// once.
class ShipBoosters : public Singleton<ShipBoosters> {
public:
    // Shows how long one lasts.
    struct BoosterRendererPreset {
        Ref<GameObject> Holder;
        Ref<Slider> TimerLine;
    };
    BoosterRendererPreset _speedBoosterRenderer, _invisibilityBoosterRenderer;

    void ActivateBooster(MissionLoot::Type type);
    bool BoosterSpeedActive() const { return _boosterSpeedValue > 0; }
    bool BoosterInvisibilityActive() const { return _boosterInvisibilityValue > 0; }
    // The same of any player of the room: enemies don't see him.
    static bool Hides(const NetPlayer& player);

    void Update() override;
    void OnDestroy() override;

private:
    void Apply(MissionLoot::Type type);
    void ReplaceShip();
    static void Show(const BoosterRendererPreset& shown, float value);
    void TellRoom();

    float _boosterSpeedValue = 0, _boosterInvisibilityValue = 0;  // seconds
    bool told = false;                                            // the other players were told that he is invisible
};

}  // namespace TarnwickOnline

}  // namespace game
