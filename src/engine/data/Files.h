#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// Reads and writes the files that the game keeps. Nothing here throws. Stored files survive a full disk and an
// interruption at any moment: a file is replaced completely or not at all. Files whose names begin with a dot are the
// engine's own (unfinished and damaged ones) and are never listed.
class Files {
public:
    using Path = std::filesystem::path;

    // The folder where this world keeps everything between runs. It must be set once, before anything asks for it.
    // SetRoot also deletes the unfinished files that killed games have left there.
    static const Path& Root();
    static void SetRoot(Path folder);

    // Returns the path of something shipped with the game, given its path below the assets folder; or that folder
    // itself.
    static Path Asset(std::string_view name = {});

    static bool Exists(const Path& path);
    // Returns a text that is another one whenever the file has changed, and empty if there is no such file.
    static std::string Version(const Path& path);
    // Returns nothing if the file is missing, can't be read or is larger than a gigabyte. `problem` stays empty if it
    // is only missing. Without `problem`, a file that is too large is logged.
    static std::optional<std::string> Read(const Path& path, std::string* problem = nullptr);
    // Writes the whole file, and creates folders as needed. Returns whether it is safely stored; if not, the old file
    // is unchanged.
    static bool Write(const Path& path, std::string_view bytes, std::string* problem = nullptr);
    // Moves a damaged file out of the way, so that the next write doesn't destroy what could still be saved from it.
    static bool SetAside(const Path& path);
    // Deletes a file, or a folder with everything in it. Returns true if it is gone, even if it never existed.
    static bool Delete(const Path& path);
    // Fails if `to` exists.
    static bool Move(const Path& from, const Path& to);
    static bool MakeFolder(const Path& path);

    // Returns the files of a folder, sorted by name; only those with this extension (".json") if one is given. A
    // missing folder counts as empty.
    static std::vector<Path> List(const Path& folder, std::string_view extension = "");
    static std::vector<Path> Folders(const Path& folder);

    // Returns a name under which to write something that is renamed to `path` once it is complete. The name contains
    // the number of this process, so that leftovers of killed games are recognised.
    static Path Unfinished(const Path& path);

    // Turns a name from a player, another device or a server into a safe file name, without characters that are not
    // allowed or would lead to another folder. Returns nothing if no character is left.
    static std::optional<std::string> PlainName(std::string_view name);
};

}  // namespace engine
