#include "services/CountryDetector.h"

#include <cctype>

#include "core/Trimmed.h"
#include "engine/base/Log.h"
#include "engine/platform/Platform.h"

namespace game {

static std::string Upper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper) letter = char(std::toupper(uint8_t(letter)));
    return upper;
}

Task<std::string> CountryDetector::GetCountryCodeAsync() {
    const Device& device = Platform().device;
    for (const std::string& source : {device.networkCountry, device.region}) {
        if (source.size() != 2) continue;
        cachedCountryCode = Upper(source);
        Log::Info("[CountryDetector] Country: " + *cachedCountryCode);
        co_return *cachedCountryCode;
    }
    cachedCountryCode->clear();
    Log::Warning("[CountryDetector] Failed to determine country. Returning UNKNOWN.");
    co_return "UNKNOWN";
}

bool CountryDetector::IsCountryAllowedByExpression(std::string_view list) {
    const std::string country = GetCachedCountryCode();
    return !country.empty() && Upper(list).find(country) != list.npos;
}

Task<bool> CountryDetector::IsCountryAllowedByExpressionAsync(std::string list) {
    co_await GetCountryCodeAsync();
    co_return IsCountryAllowedByExpression(list);
}

}  // namespace game
