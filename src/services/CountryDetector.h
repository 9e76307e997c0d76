#pragma once

#include <string>
#include <string_view>

#include "engine/base/Static.h"
#include "engine/base/Task.h"

namespace game {

// Finds out in which country the player is: by his mobile network, else by the region that his device is set to.
class CountryDetector {
public:
    static Task<std::string> GetCountryCodeAsync();                           // two capital letters, or "UNKNOWN"
    static std::string GetCachedCountryCode() { return *cachedCountryCode; }  // empty: not known

    // Whether the list, such as ["DE","FR"] or DE, FR, names the player's country. Not known: no.
    static bool IsCountryAllowedByExpression(std::string_view list);
    static Task<bool> IsCountryAllowedByExpressionAsync(std::string list);  // finds it out first

private:
    static inline Static<std::string> cachedCountryCode;
};

}  // namespace game
