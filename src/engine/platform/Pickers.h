#pragma once

#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace engine {

// The system's dialogs for choosing a picture or a file. The game gets the path of a copy, which it may change or
// delete and which is gone at the next start; the player's own file is never touched.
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
    Task<std::string> Ask(std::vector<std::string> options);
    Task<std::string> Pick(std::vector<std::string> options);

    bool busy = false;
    int copies = 0;
};

}  // namespace engine
