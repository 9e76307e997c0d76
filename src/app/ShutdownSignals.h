#pragma once

namespace app {

// Lets the game store everything before it ends, when something would otherwise end it at once: its terminal is closed,
// a file has reached its largest allowed size, or the display is gone.
class ShutdownSignals {
public:
    static void Watch();         // handles the signals
    static void WatchDisplay();  // handles a lost connection between the open window and its display
    static bool MustQuit();      // returns whether the game should quit, as the player can't go on
    static bool IsDisplayGone();
};

}  // namespace app
