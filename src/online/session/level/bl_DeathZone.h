#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game {
class NetPlayer;
}

namespace game::TarnwickOnline {

// A forbidden part of a map. A player who stays there dies when the time is over.
class bl_DeathZone : public Component {
public:
    bool instaKill = false;
    int countDown = 5;  // seconds
    // {0} stands for the seconds; empty: the usual message.
    std::string CustomMessage = "you're in a zone prohibited \n returns to the playing area or die at \n";

    void Update() override;

private:
    bool HasInside(const NetPlayer& player) const;
    void Warn(int seconds) const;
    void End();

    Ref<NetPlayer> counted;        // the body that is in the zone; the time of another body begins anew
    double dies = 0, nextTry = 0;  // game time
    int shown = -1;
};

// The warning that a player reads in a death zone.
class KillZoneWarning : public Singleton<KillZoneWarning> {
public:
    Ref<GameObject> content;
    Ref<Text> text;
};

}  // namespace game::TarnwickOnline
