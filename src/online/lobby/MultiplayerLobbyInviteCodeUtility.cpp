#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "core/Format.h"
#include "core/Lower.h"
#include "core/Trimmed.h"
#include "engine/base/Log.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"

namespace game::TarnwickOnline {

namespace {

// Do not change the order, as the codes depend on it. The codes after those of the last region belong to all regions
// that are not listed.
constexpr std::array regionTokensInCodeOrder{"eu", "us", "usw", "ussc", "uae", "cae",  "sa", "tr",
                                             "kr", "za", "jp",  "in",   "hk",  "asia", "au", "ru"};
constexpr int unsupportedRegionBucketIndex = int(regionTokensInCodeOrder.size());
constexpr int inviteCodeBucketCount = unsupportedRegionBucketIndex + 1;
constexpr int inviteCodesPerBucket = MultiplayerLobbyInviteCodeUtility::InviteCodeSpace / inviteCodeBucketCount;

int NormalizeCounter(int value) {
    const int rest = value % inviteCodesPerBucket;
    return rest < 0 ? rest + inviteCodesPerBucket : rest;
}

// Returns the next valid step: only one without a common divisor leads through all codes.
int NormalizeStep(int value) {
    int step = std::max(NormalizeCounter(value), 1);
    while (std::gcd(step, inviteCodesPerBucket) != 1) step = step + 1 == inviteCodesPerBucket ? 1 : step + 1;
    return step;
}

int CreateEntropyValue() { return UniqueRandom().Range(0, inviteCodesPerBucket); }

int GetOrCreate(const char* key, int (*normalize)(int)) {
    if (!Preferences().Has(key)) Preferences().SetInt(key, normalize(CreateEntropyValue()));
    return normalize(Preferences().GetInt(key));
}

bool IsDigit(char sign) { return sign >= '0' && sign <= '9'; }

}  // namespace

std::string MultiplayerLobbyInviteCodeUtility::GenerateNextInviteCode() {
    currentRegion = GetCurrentRegionToken();
    currentCode = GenerateUniqueInviteCode(*currentRegion);
    return *currentCode;
}

bool MultiplayerLobbyInviteCodeUtility::TrySetCurrentInviteCode(std::string_view code) {
    const auto region = TryGetRegionToken(code);
    if (!region) return false;
    currentCode = NormalizeInviteCode(code);
    currentRegion = *region;
    return true;
}

void MultiplayerLobbyInviteCodeUtility::ClearCurrentInviteCode() {
    currentCode->clear();
    currentRegion->clear();
}

std::string MultiplayerLobbyInviteCodeUtility::NormalizeInviteCode(std::string_view code) { return Trimmed(code); }

bool MultiplayerLobbyInviteCodeUtility::IsInviteCodeFormatValid(std::string_view code) {
    const std::string digits = NormalizeInviteCode(code);
    return digits.size() == InviteCodeLength && std::ranges::all_of(digits, IsDigit);
}

std::optional<std::string> MultiplayerLobbyInviteCodeUtility::TryGetRegionToken(std::string_view code) {
    if (!IsInviteCodeFormatValid(code)) return {};
    const int bucket = std::stoi(NormalizeInviteCode(code)) / inviteCodesPerBucket;
    if (bucket >= unsupportedRegionBucketIndex) return {};
    return regionTokensInCodeOrder[size_t(bucket)];
}

std::string MultiplayerLobbyInviteCodeUtility::NormalizeRegionToken(std::string_view token) {
    const std::string name = Lower(Trimmed(token));
    return name.substr(0, name.find('/'));  // "eu/*" is Europe, too
}

std::string MultiplayerLobbyInviteCodeUtility::GetCurrentRegionToken() {
    for (const std::string& region :
         {Realtime().CurrentRegion(), Preferences().GetText("CurrentRegion"), Preferences().GetText("LastConfig")}) {
        const std::string token = NormalizeRegionToken(region);
        if (!token.empty()) return token;
    }
    return DefaultRegionToken;
}

int MultiplayerLobbyInviteCodeUtility::GetInviteCodeBucketIndex(std::string_view regionToken) {
    const auto found = std::ranges::find(regionTokensInCodeOrder, Lower(regionToken));
    if (found == regionTokensInCodeOrder.end())
        Log::Warning(
            Format("The region {0} has no invite codes. Nobody can join by the code that it gets.", regionToken));
    return int(found - regionTokensInCodeOrder.begin());
}

std::string MultiplayerLobbyInviteCodeUtility::GenerateUniqueInviteCode(std::string_view regionToken) {
    return Format("{0:D5}",
                  GetInviteCodeBucketIndex(regionToken) * inviteCodesPerBucket + GenerateUniqueNumericSuffix());
}

int MultiplayerLobbyInviteCodeUtility::GenerateUniqueNumericSuffix() {
    const int seed = GetOrCreate(SeedKey, NormalizeCounter);
    const int step = GetOrCreate(StepKey, NormalizeStep);
    const int counter = GetOrCreate(CounterKey, NormalizeCounter);
    Preferences().SetInt(CounterKey, (counter + 1) % inviteCodesPerBucket);
    Preferences().Save();
    return int((int64_t(counter) * step + seed) % inviteCodesPerBucket);
}

}  // namespace game::TarnwickOnline
