#pragma once

#include <functional>
#include <vector>

#include "core/Singleton.h"

namespace game {

// Stores what couldn't be stored when it happened: it tries again every few seconds and when the game ends.
class LateStoring : public NewestSingleton<LateStoring> {
public:
    // `store` answers whether nothing is left to do, and is called until then.
    static void Add(std::function<bool()> store);

    void Update() override;
    void OnApplicationQuit() override { TryAll(); }
    void OnDestroy() override { TryAll(); }  // something may still have happened since

private:
    void TryAll();

    std::vector<std::function<bool()>> waiting;
    double nextTry = 0;  // real time
};

}  // namespace game
