#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"

namespace game {

// Asks the player for a review on the second day on which he starts the game. It asks only once.
class MyReviewManager : public Component {
public:
    void Start() override;

protected:
    static Task<> AskForReview();  // does nothing if the player has been asked before

private:
    static Task<> RequestReview();

    static inline Static<bool> isAsking{false};
};

namespace TarnwickOnline {

// Asks for a review when the menu opens for the second time.
class MyReviewManager : public game::MyReviewManager {
public:
    void Start() override;
};

}  // namespace TarnwickOnline

}  // namespace game
