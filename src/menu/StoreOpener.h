#pragma once

#include <string>

namespace game {

// The game's page where it is sold.
class StoreOpener {
public:
    static void OpenStorePage(const std::string& packageName);
};

}  // namespace game
