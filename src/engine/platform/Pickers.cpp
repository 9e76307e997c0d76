#include "engine/platform/Pickers.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/platform/ChildProcess.h"
#include "engine/platform/Platform.h"

namespace engine {

// What the player chose in a dialog.
Task<std::string> Pickers::Ask(std::vector<std::string> options) {
    if (!answer.empty() || !Platform().usesSystem) co_return answer;
    options.insert(options.begin(), {"zenity", "--file-selection"});
    std::unique_ptr<ChildProcess> dialog;
    try {
        dialog = std::make_unique<ChildProcess>(options);
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("no file can be chosen: ") + error.what());
        co_return "";
    }
    co_await Until([&] { return dialog->IsDone(); });
    std::string chosen = dialog->Output();
    if (chosen.ends_with('\n')) chosen.pop_back();
    co_return chosen;
}

Task<std::string> Pickers::Pick(std::vector<std::string> options) {
    if (busy) co_return "";
    busy = true;
    const std::filesystem::path chosen = co_await Ask(std::move(options));
    busy = false;
    std::error_code problem;
    if (chosen.empty() || !std::filesystem::is_regular_file(chosen, problem)) co_return "";
    // Each in a folder of its own: the file keeps its name.
    const std::filesystem::path copy = std::filesystem::path(folder) / std::to_string(++copies) / chosen.filename();
    std::filesystem::create_directories(copy.parent_path(), problem);
    std::filesystem::copy_file(chosen, copy, std::filesystem::copy_options::overwrite_existing, problem);
    if (problem) {
        Log::Error("the chosen file cannot be copied: " + problem.message());
        co_return "";
    }
    co_return copy.string();
}

Task<std::string> Pickers::PickPicture(std::string title) {
    return Pick({"--title=" + title, "--file-filter=*.png *.jpg *.jpeg *.PNG *.JPG *.JPEG"});
}

Task<std::string> Pickers::PickFile(std::string extension) { return Pick({"--file-filter=*." + extension}); }

Task<bool> Pickers::Export(std::string path) {
    if (busy) co_return false;
    busy = true;
    const std::string name = std::filesystem::path(path).filename().string();
    std::vector<std::string> options{"--save", "--confirm-overwrite", "--filename=" + name};
    const std::string target = co_await Ask(std::move(options));
    busy = false;
    if (target.empty()) co_return false;
    const auto bytes = Files::Read(path);
    co_return bytes&& Files::Write(target, *bytes);
}

}  // namespace engine
