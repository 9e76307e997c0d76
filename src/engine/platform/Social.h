#pragma once

#include <functional>
#include <string>

namespace engine {

// The kit of a social network, which counts how often the game is opened. The stand-in keeps the count to itself.
class Social {
public:
    std::string initError;  // what Initialize fails with
    int activations = 0;

    bool IsInitialized() const { return initialized; }
    // `done` is called in a later frame, also after a failure; `shown` whenever the kit covers the game with a window
    // of its own (false) or takes that away.
    void Initialize(std::function<void()> done, std::function<void(bool)> shown);
    void ActivateApp() { ++activations; }

    // Plays such a window.
    void ShowGame(bool on);

private:
    bool initialized = false;
    std::function<void(bool)> onShown;
};

}  // namespace engine
