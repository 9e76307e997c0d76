#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace engine {

class ChildProcess;

// The desktop's dialogs for choosing a picture or a file; the player is told where there are none. The game gets the
// path of a copy, which it may change or delete and which is gone at the next start; the player's own file is never
// touched. Whoever asks again has lost the dialog that is open, behind the game perhaps: it ends as if he had closed
// it.
class Pickers {
public:
    Pickers();
    ~Pickers();

    // The path of the copy; empty when the player chose nothing.
    Task<std::string> PickPicture(std::string title);
    Task<std::string> PickFile(std::string extension);
    // Lets the player save a copy of a file where he likes. Answers whether he did. The file itself is read at once,
    // and may then change or go.
    Task<bool> Export(std::string path);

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

    std::unique_ptr<ChildProcess> dialog;  // the last one
    int questions = 0;
    int copies = 0;
};

}  // namespace engine
