#pragma once

#include <string>

#include "engine/base/Task.h"

namespace engine {

struct StoreAnswer {
    std::string error;  // its name; empty when all went well
    bool ticket = false;
};

// The shop that the game came from. The stand-in shows no review prompt and has no page of its own.
class Store {
public:
    std::string reviewError;  // what the next requests fail with
    int reviewsShown = 0;

    // A review needs a ticket first, and is then shown once.
    Task<StoreAnswer> RequestReview();
    Task<StoreAnswer> ShowReview();
    // The page of a game in the shop's own application. Answers whether there is one.
    bool OpenPage(const std::string&) { return false; }
};

}  // namespace engine
