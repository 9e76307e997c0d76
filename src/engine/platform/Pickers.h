#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace engine {

class ChildProcess;

// Lets the player choose a picture or a file in a dialog of the desktop. If there is no such dialog, the player is told
// so. The game gets the path of a copy, which it may change or delete and which is deleted at the next start; the
// player's own file is never touched. If another dialog is asked for while one is open, the old one is closed and
// returns nothing: the player has probably lost it behind the game.
class Pickers {
public:
    Pickers();
    ~Pickers();

    // Both return the path of the copy, or an empty text if the player chose nothing or was told that it can't be read.
    // The copy of a picture in another format than PNG and JPEG is a PNG if a program of the desktop can read it.
    Task<std::string> PickPicture(std::string title);
    Task<std::string> PickFile(std::string extension);
    // Lets the player choose where to save a copy of a file. Returns whether it was saved. The file is read at once, so
    // it may change or be deleted meanwhile.
    Task<bool> Export(std::string path);

    std::string folder;  // for the copies
    // If set, it is taken as the player's choice and no dialog is opened: a file, or where to save an export.
    std::string answer;

private:
    struct Question {
        std::string title;
        std::string patterns;  // of the files to choose from: "*.png *.jpg"
        std::string name;      // suggested name of a file to save; empty: a file is to be opened
    };
    Task<std::string> Ask(Question question);
    Task<std::string> Pick(Question question);

    std::unique_ptr<ChildProcess> dialog;  // the one opened last, or the program that reads its picture
    int questions = 0;
    int copies = 0;
};

}  // namespace engine
