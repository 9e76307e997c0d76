#pragma once

namespace game::TarnwickOnline {

// Texts that matches show to players. {0} and {1} are filled in: see Format.
struct bl_GameTexts {
    // --- Modes ---
    static constexpr const char* TDM = "Team Death Match";
    static constexpr const char* FFA = "Free For All";
    static constexpr const char* CTF = "Capture The Flag";

    // --- Coming, leaving and dying ---
    static constexpr const char* JoinedInMatch = "Joined in the match";
    static constexpr const char* JoinIn = "Join in ";  // a team follows
    static constexpr const char* LeftOfMatch = "Left of match";
    static constexpr const char* CommittedSuicide = "Has committed suicide";
    static constexpr const char* DeathByFall = "Death by Fall";
    static constexpr const char* DeathByFire = "Has burned to death";
    static constexpr const char* HeadShot = "HeadShot!";
    static constexpr const char* HeatShotBonus = "HeadShot Bonus";
    static constexpr const char* KilledEnemy = "Enemy killed";
    static constexpr const char* KillingInAction = "KILLED IN ACTION";
    static constexpr const char* CaptureTheFlag = "Has capture Flag";
    static constexpr const char* ObtainedFlag = "Obtained at the {0} flag";
    static constexpr const char* ServerMesagge = "[Server]";
    static constexpr const char* OpenChatStart = "Press {0} to write to all, {1} to your team";

    // --- Guns ---
    static constexpr const char* OutOfAmmo = "Out of ammo";
    static constexpr const char* LowAmmo = "Low Ammo";
    static constexpr const char* PickUpWeapon = "Press {1} for pick up <color=#70ABFF>{0}</color>";

    // --- Warnings ---
    static constexpr const char* KillZoneMessage =
        "Return to the battlefield in\n<color=red><size=25>{0}</size>s</color>";
    static constexpr const char* AFKWarning = "You are AFK, you will be kicked in: {0}";
    static constexpr const char* Spectating = "Spectating";
    static constexpr const char* LeaveRoomConfirmation = "Are you sure to leave this room?";

    // --- The end of a round ---
    static constexpr const char* NoOneWonName = "No One";
    static constexpr const char* FinalOneMatch = "Return to Lobby in";
    static constexpr const char* FinalRounds = "Next Round in";
    static constexpr const char* FinalWinner = "Won this round!";
    static constexpr const char* WaitingPlayers = "WAITING FOR PLAYERS <b>{0} OF {1}</b>";
    static constexpr const char* RespawnIn = "RESPAWN IN: {0}";
    static constexpr const char* Kills = "Kills";
    static constexpr const char* Deaths = "Deaths";
    static constexpr const char* Score = "Score";
    static constexpr const char* TotalScore = "Total Score";

    static constexpr const char* PlayerStart = "PLAYER STAR:\n<size=8><color=black>{0}</color></size>";

    // --- Votes ---
    static constexpr const char* VoteBy = "VOTE BY: {0}";
    static constexpr const char* KickQuestion = "KICK '{0}'?";
    static constexpr const char* YouVote = "YOU VOTE {0}";
    static constexpr const char* KickConfirmation = "{0} HAS BEEN KICKED!";
    static constexpr const char* KickFailed = "{0} HAS NOT BEEN KICKED!";
};

}  // namespace game::TarnwickOnline
