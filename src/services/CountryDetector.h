#pragma once

#include <string>
#include <string_view>

#include "engine/base/Static.h"
#include "engine/base/Task.h"

namespace game {

// Finds out in which country the player is: by his mobile network, else by the region that his device is set to, else
// by his internet address. Countries are two capital letters. An empty text stands for one that is not known.
class CountryDetector {
public:
    static Task<std::string> GetCountryCodeAsync();  // or "UNKNOWN"
    static std::string GetCachedCountryCode() { return *s_cachedCountryCode; }
    static void PreloadCountryCode();
    static Task<> PreloadCountryCodeAsync();
    static void ClearCache();

    // Whether the list, such as ["DE","FR"] or DE, FR, names the player's country. Without a list it is the remote one.
    static bool IsCountryAllowedByExpression(std::string_view exprJson);
    static Task<bool> IsCountryAllowedByExpressionAsync(std::string exprJson);  // finds the country out first
    static std::string GetCachedExprCountriesJson();

    static std::string GetSimCountryCode();
    static std::string GetRegionCountryCode();
    static Task<std::string> GetIpCountryCodeAsync();

private:
    static inline Static<std::string> s_cachedCountryCode, s_cachedExprCountriesJson;
};

}  // namespace game
