#pragma once

#include <string>
#include <string_view>

#include "engine/base/Static.h"
#include "engine/base/Task.h"

namespace game {

// Finds out in which country the player is: by his mobile network, or else by the region set on his device, or else by
// his internet address. Countries are codes of two capital letters; an empty text means unknown.
class CountryDetector {
public:
    static Task<std::string> GetCountryCodeAsync();  // "UNKNOWN" if no way succeeds
    static std::string GetCachedCountryCode() { return *s_cachedCountryCode; }
    static void PreloadCountryCode();
    static Task<> PreloadCountryCodeAsync();
    static void ClearCache();

    // Whether a list such as ["DE","FR"] or DE, FR contains the player's country. If the list is empty, the one from
    // the remote settings is used.
    static bool IsCountryAllowedByExpression(std::string_view exprJson);
    static Task<bool> IsCountryAllowedByExpressionAsync(std::string exprJson);  // finds out the country first
    static std::string GetCachedExprCountriesJson();

    static std::string GetSimCountryCode();
    static std::string GetRegionCountryCode();
    static Task<std::string> GetIpCountryCodeAsync();

private:
    static inline Static<std::string> s_cachedCountryCode, s_cachedExprCountriesJson;
};

}  // namespace game
