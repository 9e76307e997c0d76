#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Static.h"

namespace game::TarnwickOnline {

// The code by which friends find a lobby. It is the name of the lobby's room, and its first digits also say in which
// region that is. A device goes through all codes of a region before it repeats one. Its first code and its step are
// random, and kept as preferences.
class MultiplayerLobbyInviteCodeUtility {
public:
    static constexpr int InviteCodeLength = 5;
    static constexpr int InviteCodeSpace = 100000;
    static constexpr const char* DefaultRegionToken = "eu";
    static constexpr const char* SeedKey = "MultiplayerLobbyInviteSeed";
    static constexpr const char* StepKey = "MultiplayerLobbyInviteStep";
    static constexpr const char* CounterKey = "MultiplayerLobbyInviteCounter";  // number of the next code

    // --- The lobby that this player made or joined; empty without one ---
    static const std::string& CurrentInviteCode() { return *currentCode; }
    static const std::string& CurrentInviteRegionToken() { return *currentRegion; }
    static std::string GenerateNextInviteCode();  // for the region of the current connection
    static bool TrySetCurrentInviteCode(std::string_view code);
    static void ClearCurrentInviteCode();

    // --- Any code ---
    static std::string NormalizeInviteCode(std::string_view code);
    static bool IsInviteCodeFormatValid(std::string_view code);
    // Returns nothing for codes that belong to no region.
    static std::optional<std::string> TryGetRegionToken(std::string_view code);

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
