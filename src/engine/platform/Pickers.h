#pragma once

#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace engine {

// The desktop's dialogs for choosing a picture or a file; the player is told where there are none. The game gets the
// path of a copy, which it may change or delete and which is gone at the next start; the player's own file is never
// touched.
class Pickers {
public:
    // The path of the copy; empty when the player chose nothing or a dialog is open already.
    Task<std::string> PickPicture(std::string title);
    Task<std::string> PickFile(std::string extension);
    // Lets the player save a copy of a file where he likes. Answers whether he did.
    Task<bool> Export(std::string path);
    bool IsBusy() const { return busy; }

    std::string folder;  // for the copies
    // Chosen without a dialog when it is set: a file, or where an export goes.
    std::string answer;

private:
    struct Question {
        std::string title;
        std::string patterns;  // of the files to choose from: "*.png *.jpg"
        std::string name;      // under which a file is to be saved; empty: one is to be chosen
    };
    Task<std::string> Ask(Question question);
    Task<std::string> Pick(Question question);

    bool busy = false;
    int copies = 0;
};

}  // namespace engine
