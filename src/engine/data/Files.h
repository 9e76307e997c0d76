#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// The files that the game keeps. Nothing here throws. What was stored survives a full disk and an interruption at any
// moment: a file is replaced in one step or not at all. Names that begin with a dot are the engine's own (unfinished
// and damaged files) and are never listed.
class Files {
public:
    using Path = std::filesystem::path;

    // The folder that belongs to this player of this world, where everything is kept between runs. It is set once,
    // before anything asks for it. What games that were killed left unfinished there is removed.
    static const Path& Root();
    static void SetRoot(Path folder);

    // Something that is shipped with the game, by its path below the assets folder, or that folder itself.
    static Path Asset(std::string_view name = {});

    static bool Exists(const Path& path);
    // Nothing when the file is missing, cannot be read or has more than a gigabyte; `problem` tells these from the
    // first. Without it, the last is logged.
    static std::optional<std::string> Read(const Path& path, std::string* problem = nullptr);
    // Writes the whole file, in folders that are made as needed. Answers whether it is safely stored; if not, what was
    // there before still is.
    static bool Write(const Path& path, std::string_view bytes, std::string* problem = nullptr);
    // Moves a damaged file out of the way, so that the next write does not destroy what may still be saved from it.
    static bool SetAside(const Path& path);
    // A file, or a folder with all that is in it. True when it is gone, also when it never was there.
    static bool Delete(const Path& path);
    // Refuses to replace anything.
    static bool Move(const Path& from, const Path& to);
    static bool MakeFolder(const Path& path);

    // The files of a folder in the order of their names, of one extension (".json") if it is given. Nothing for a
    // folder that is missing.
    static std::vector<Path> List(const Path& folder, std::string_view extension = "");
    static std::vector<Path> Folders(const Path& folder);

    // A name for something that becomes `path` once it is complete. It tells which process works on it, so that what
    // stays behind is known.
    static Path Unfinished(const Path& path);

    // Turns a name from a player, a peer or a server into the name of a file: without what cannot stand in one or
    // would lead to another folder. Nothing when nothing is left.
    static std::optional<std::string> PlainName(std::string_view name);
};

}  // namespace engine
