#pragma once

#include <string>

namespace game::BrevaltCOnline {

// A mark on a part of the construction kit, by which its builder can prove that he has built it. He needs the proof on
// a later evening, when another player's game has put the part up again and the server knows that player as its
// creator.
//
// The mark consists of a random text and the digest of a secret. Only the builder's game can work out the secret, from
// the text and the id of its data folder. All players see the secret when he takes the part away, so every part has a
// mark of its own.
struct BuildersMark {
    static std::string New();
    // Returns the secret of the mark, or an empty text if the player on this device has not made the mark.
    static std::string SecretOf(const std::string& mark);
    static bool Proves(const std::string& secret, const std::string& mark);
};

}  // namespace game::BrevaltCOnline
