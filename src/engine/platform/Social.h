#pragma once

#include <functional>
#include <string>

namespace engine {

// The library of a social network, which counts how often the game is opened. This replacement only keeps the count.
class Social {
public:
    std::string initError;  // if set, Initialize fails with this error
    int activations = 0;

    bool IsInitialized() const { return initialized; }
    // `done` is called in a later frame, even after a failure. `shown` is called with false when the network covers the
    // game with a window of its own, and with true when that closes.
    void Initialize(std::function<void()> done, std::function<void(bool)> shown);
    void ActivateApp() { ++activations; }

    // Acts as if such a window had opened (false) or closed (true).
    void ShowGame(bool on);

private:
    bool initialized = false;
    std::function<void(bool)> onShown;
};

}  // namespace engine
