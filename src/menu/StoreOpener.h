#pragma once

#include <string>

namespace game {

// Opens the game's page in the store.
class StoreOpener {
public:
    static void OpenStorePage(const std::string& packageName);
};

}  // namespace game
