#pragma once

#include <string>

namespace engine {

// A salted digest of a room's password, fit to be shown to everybody as a property. Empty for an empty password.
std::string PasswordDigest(const std::string& password);
// Whether the text is the password of this digest. Everything fits an empty digest.
bool MatchesPassword(const std::string& password, const std::string& digest);

}  // namespace engine
