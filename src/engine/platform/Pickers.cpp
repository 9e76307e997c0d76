#include "engine/platform/Pickers.h"

#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/platform/ChildProcess.h"
#include "engine/platform/Platform.h"

namespace engine {

// Returns the commands of the dialog programs that may be installed.
static std::vector<std::vector<std::string>> DialogsFor(const std::string& title, const std::string& patterns,
                                                        const std::string& name) {
    std::vector<std::string> common{"--file-selection", "--title=" + title}, ofDesktop{"kdialog", "--title", title};
    if (name.empty()) {
        common.push_back("--file-filter=" + patterns);
        ofDesktop.insert(ofDesktop.end(), {"--getopenfilename", ".", patterns});
    } else {
        common.insert(common.end(), {"--save", "--confirm-overwrite", "--filename=" + name});
        ofDesktop.insert(ofDesktop.end(), {"--getsavefilename", "./" + name});
    }
    std::vector<std::vector<std::string>> dialogs{{"zenity"}, ofDesktop, {"yad"}};
    for (const int one : {0, 2}) dialogs[one].insert(dialogs[one].end(), common.begin(), common.end());
    return dialogs;
}

Pickers::Pickers() = default;
Pickers::~Pickers() = default;

// Shows the dialog and returns what the player has chosen.
Task<std::string> Pickers::Ask(Question question) {
    if (!answer.empty() || !Platform().usesSystem) co_return answer;
    const int number = ++questions;
    dialog = nullptr;
    for (const auto& command : DialogsFor(question.title, question.patterns, question.name)) {
        try {
            dialog = std::make_unique<ChildProcess>(command);
            break;
        } catch (const std::runtime_error&) {
            // This program isn't installed; the next one may be.
        }
    }
    if (!dialog) {
        Platform().Tell("No file dialog: install zenity, kdialog or yad");
        co_return "";
    }
    co_await Until([&] { return number != questions || dialog->IsDone(); });
    if (number != questions) co_return "";
    std::string chosen = dialog->Output();
    if (chosen.ends_with('\n')) chosen.pop_back();
    co_return chosen;
}

Task<std::string> Pickers::Pick(Question question) {
    const std::filesystem::path chosen = co_await Ask(std::move(question));
    if (chosen.empty()) co_return "";
    // Each copy is in a folder of its own, so that the file keeps its name.
    const std::filesystem::path copy = std::filesystem::path(folder) / std::to_string(++copies) / chosen.filename();
    std::error_code problem;
    std::filesystem::create_directories(copy.parent_path(), problem);
    std::filesystem::copy_file(chosen, copy, std::filesystem::copy_options::overwrite_existing, problem);
    if (problem) {  // the player may have pulled out the stick with the file
        Platform().Tell(chosen.filename().string() + " can't be read (" + problem.message() + ")");
        co_return "";
    }
    co_return copy.string();
}

Task<std::string> Pickers::PickPicture(std::string title) {
    const std::string patterns =
        "*.png *.jpg *.jpeg *.webp *.heic *.avif *.gif *.bmp *.PNG *.JPG *.JPEG *.WEBP *.HEIC *.AVIF *.GIF *.BMP";
    Question question{title.empty() ? "Choose a picture" : title, patterns, ""};
    const std::string picture = co_await Pick(std::move(question));
    const int first = std::ifstream(picture).get();
    const bool isPngOrJpeg = first == 0x89 || first == 0xff;
    if (picture.empty() || isPngOrJpeg || !Platform().usesSystem) co_return picture;
    const std::string png = picture + ".png", side = "1024";  // pixels
    const int number = ++questions;
    try {
        // A small file can claim so many pixels that they would fill the memory of the whole machine.
        dialog = std::make_unique<ChildProcess>(std::vector<std::string>{
            "/usr/bin/prlimit", "--data=1000000000", "gdk-pixbuf-thumbnailer", "-s", side, picture, png});
    } catch (const std::runtime_error&) {
        co_return picture;
    }
    co_await Until([&] { return number != questions || dialog->IsDone(); });
    co_return number != questions ? "" : dialog->HasFailed() ? picture : png;
}

Task<std::string> Pickers::PickFile(std::string extension) { return Pick({"Choose a file", "*." + extension, ""}); }

Task<bool> Pickers::Export(std::string path) {
    const auto bytes = Files::Read(path);
    if (!bytes) co_return false;
    const std::string name = std::filesystem::path(path).filename().string();
    Question question{"Save a copy", "", name};
    const std::string target = co_await Ask(std::move(question));
    co_return !target.empty() && Files::Write(target, *bytes);
}

}  // namespace engine
