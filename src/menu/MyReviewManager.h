#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"

namespace game {

// Asks for a review on the second day, once.
class MyReviewManager : public Component {
public:
    void Start() override;

protected:
    static Task<> AskForReview();  // unless he has been asked

private:
    static Task<> RequestReview();

    static inline Static<bool> isAsking{false};
};

namespace TarnwickOnline {

// Asks when the menu opens for the second time.
class MyReviewManager : public game::MyReviewManager {
public:
    void Start() override;
};

}  // namespace TarnwickOnline

}  // namespace game
