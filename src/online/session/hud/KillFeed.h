#pragma once

#include <string>

#include "online/session/Team.h"

namespace game::TarnwickOnline {

// A line of the list that tells who killed whom. Its texts are as players typed them.
struct KillFeed {
    enum class KillFeedMessageType { WeaponKillEvent, TeamHighlightMessage, Message };

    std::string Killer, Killed;
    int KillerNumber = 0, KilledNumber = 0;  // numbers in the room
    std::string Message;                     // a sentence, or the name of the weapon that killed
    bool HeadShot = false;
    int GunID = -1;  // below 0: no gun
    Team KillerTeam = Team::None;
    float TimeToShow = 7;  // seconds
    KillFeedMessageType messageType = KillFeedMessageType::WeaponKillEvent;
};

}  // namespace game::TarnwickOnline
