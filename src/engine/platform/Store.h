#pragma once

#include <string>

#include "engine/base/Task.h"

namespace engine {

struct StoreAnswer {
    std::string error;  // name of the error; empty if there was none
    bool ticket = false;
};

// The shop where the player got the game. This replacement shows no review prompt and has no pages.
class Store {
public:
    std::string reviewError;  // if set, the next requests fail with this error
    int reviewsShown = 0;

    // RequestReview gives a ticket, which allows one call of ShowReview.
    Task<StoreAnswer> RequestReview();
    Task<StoreAnswer> ShowReview();
    // Opens the page of a game in the shop's own application. Returns whether there is one.
    bool OpenPage(const std::string&) { return false; }
};

}  // namespace engine
