#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"

namespace game {

// Asks for a review on the second day, once.
class MyReviewManager : public Component {
public:
    void Start() override;

private:
    Task<> AskForReview();
};

}  // namespace game
