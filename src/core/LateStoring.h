#pragma once

#include <functional>
#include <vector>

#include "core/Singleton.h"

namespace game {

// Stores data that couldn't be stored at first. It tries again every few seconds and when the game ends.
class LateStoring : public NewestSingleton<LateStoring> {
public:
    // `store` is called again and again until it returns true, which means that nothing is left to store.
    static void Add(std::function<bool()> store);

    void Update() override;
    void OnApplicationQuit() override { TryAll(); }
    void OnDestroy() override { TryAll(); }  // changes may have been added since the game began to quit

private:
    void TryAll();

    std::vector<std::function<bool()>> waiting;
    double nextTry = 0;  // real time
};

}  // namespace game
