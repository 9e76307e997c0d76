#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "online/session/GameModeSettings.h"
#include "online/session/Team.h"
#include "online/session/bl_GunInfo.h"

namespace game::TarnwickOnline {

// The rules, guns, modes and teams of the matches in rooms. They are the same on all devices.
struct bl_GameData {
    enum class AmmunitionType { Clips, Bullets };
    enum class LeaveSpectatorMode { AllowSelectTeam, ReturnToLobby };
    enum class KillFeedWeaponShowMode { WeaponName, WeaponIcon };

    // --- Guns ---
    bool CanFireWhileRunning = true;  // players who walk always run
    bool DropGunOnDeath = true;
    AmmunitionType AmmoType = AmmunitionType::Bullets;
    bool realisticBullets = true;    // bullets need time and fall
    int BulletHitDetectionStep = 1;  // physics steps between two tests of a bullet's way
    bool BulletTracer = true;
    bool bulletDecals = true;
    bool showProjectilesTrails = true;
    bool SelfGrenadeDamage = true;
    bool ArriveKitsCauseDamage = false;

    // --- Health ---
    bool HealthRegeneration = true;
    bool allowFallDamage = true;
    bool ShowBlood = true;
    float PlayerRespawnTime = 5;  // seconds that a dead body stays

    // --- What players see ---
    bool showDamageIndicator = true;
    bool showDeathIcons = true;
    bool ShowTeamMateHealthBar = true;
    bool CalculateNetworkFootSteps = true;  // steps of other players are heard
    bool showCrosshair = true;
    KillFeedWeaponShowMode killFeedWeaponShowMode = KillFeedWeaponShowMode::WeaponName;
    Color highLightColor = Color::White;

    // --- The match ---
    bool useCountDownOnStart = false;
    int CountDownTime = 5;  // seconds
    bool CanChangeTeam = true;
    int MaxChangeTeamTimes = 3;
    int maxSuicideAttempts = 3;  // one more, and the player is sent to the main menu
    bool DetectAFK = true;
    float AFKTimeLimit = 600;  // seconds
    bool MasterCanKickPlayers = true;
    LeaveSpectatorMode onLeaveSpectatorMode = LeaveSpectatorMode::AllowSelectTeam;
    int afterMatchCountdown = 10;  // seconds
    int ScorePerKill = 50, ScorePerHeadShot = 25, ScoreForWinMatch = 100, ScorePerTimePlayed = 1;

    // --- Teams and their bodies ---
    std::string Team1Name = "Team1", Team2Name = "Team2";
    Color Team1Color, Team2Color;
    std::string Player1 = "Player1", Player2 = "Player2";  // names of the templates

    std::vector<GameModeSettings> gameModes;
    std::vector<bl_GunInfo> AllWeapons;  // indexed by their ids

    static const bl_GameData& Instance();

    const bl_GunInfo& GetWeapon(int id) const;     // an unknown id gives the first gun
    int GetWeaponID(std::string_view name) const;  // -1 for an unknown name
};

}  // namespace game::TarnwickOnline
