#include "engine/net/Password.h"

#include <crypt.h>

#include <memory>

namespace engine {

namespace {

std::string Digest(const std::string& password, const std::string& saltOrDigest) {
    auto work = std::make_unique<crypt_data>();
    const char* digest = crypt_r(password.c_str(), saltOrDigest.c_str(), work.get());
    return digest && digest[0] != '*' ? digest : "";
}

}  // namespace

std::string PasswordDigest(const std::string& password) {
    if (password.empty()) return {};
    // The lowest cost of this method: a server checks many passwords.
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    if (!crypt_gensalt_rn("$y$", 1, nullptr, 0, salt, sizeof salt)) throw std::runtime_error("no salt for a password");
    return Digest(password, salt);
}

bool MatchesPassword(const std::string& password, const std::string& digest) {
    return digest.empty() || Digest(password, digest) == digest;
}

}  // namespace engine
