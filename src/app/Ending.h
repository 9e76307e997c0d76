#pragma once

namespace app {

// What would end the game at once lets it store everything first: a terminal that is closed, a file that may not get
// larger, a display that is gone.
class Ending {
public:
    static void Watch();         // signals
    static void WatchDisplay();  // the connection of the open window to its display
    static bool IsAsked();       // the player can't go on
    static bool IsDisplayGone();
};

}  // namespace app
