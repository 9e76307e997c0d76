#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Static.h"

namespace game::TarnwickOnline {

// The code by which friends find a lobby: the name of its room, and by its first digits also the region that it is in.
// A device makes all codes of a region in turn before it repeats one. Where it begins, and its step, are drawn once and
// kept as preferences.
class MultiplayerLobbyInviteCodeUtility {
public:
    static constexpr int InviteCodeLength = 5;
    static constexpr int InviteCodeSpace = 100000;
    static constexpr const char* DefaultRegionToken = "eu";
    static constexpr const char* SeedKey = "MultiplayerLobbyInviteSeed";
    static constexpr const char* StepKey = "MultiplayerLobbyInviteStep";
    static constexpr const char* CounterKey = "MultiplayerLobbyInviteCounter";  // of the next code

    // --- Of the lobby that this player made or joined; empty without one ---
    static const std::string& CurrentInviteCode() { return *currentCode; }
    static const std::string& CurrentInviteRegionToken() { return *currentRegion; }
    static std::string GenerateNextInviteCode();  // for the region of now
    static bool TrySetCurrentInviteCode(std::string_view code);
    static void ClearCurrentInviteCode();

    // --- Any code ---
    static std::string NormalizeInviteCode(std::string_view code);
    static bool IsInviteCodeFormatValid(std::string_view code);
    static std::optional<std::string> TryGetRegionToken(std::string_view code);  // of some codes there is none

    // --- Regions ---
    static std::string NormalizeRegionToken(std::string_view token);
    static std::string GetCurrentRegionToken();
    static int GetInviteCodeBucketIndex(std::string_view regionToken);
    static std::string GenerateUniqueInviteCode(std::string_view regionToken);

private:
    static int GenerateUniqueNumericSuffix();

    static inline Static<std::string> currentCode, currentRegion;
};

}  // namespace game::TarnwickOnline
