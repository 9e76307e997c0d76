#include "core/TellOfFiles.h"

#include "core/TellPlayer.h"
#include "engine/data/FileTrouble.h"

namespace game {

static bool IsBelow(const Files::Path& path, const Files::Path& folder) {
    return path.native().starts_with(folder.native() + "/");
}

void TellOfFiles() {
    for (const auto& [kind, path, reason, aside] : FileTrouble::TakeAll()) {
        const std::string name = path.filename().string();
        if (kind == FileTrouble::Kind::NotStored)
            TellPlayer("It could not be saved. (" + reason + ")");
        else if (kind == FileTrouble::Kind::PutAside)
            TellPlayer(name + " was damaged, so a new one was started. The damaged one is now " + aside.string());
        else if (IsBelow(path, Files::Root()))
            TellPlayer(name + " can't be read now (" + reason + "). Nothing in it was changed.");
    }
}

}  // namespace game
