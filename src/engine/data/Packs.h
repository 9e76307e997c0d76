#pragma once

#include "engine/data/Resources.h"
#include "engine/net/Web.h"

namespace engine {

// A part of the game that is downloaded later: a folder of templates, pictures, records and scenes.
class Pack : public ResourceFolder {
public:
    static constexpr const char* extension = ".pack";  // extension of its archive on a server

    Pack(std::string name, std::filesystem::path folder);

    const std::string& Name() const { return name; }
    const std::filesystem::path& Folder() const { return folder; }
    // Paths for Scenes::Load, one for each ".scene" file of the pack: "Scenes/Desert". The scene's builders are
    // registered for the name of the file.
    const std::vector<std::string>& ScenePaths() const { return scenePaths; }

private:
    std::string name;
    std::vector<std::string> scenePaths;
};

using PackRef = std::shared_ptr<Pack>;

struct PackAnswer {
    PackRef pack;       // null if the download failed
    std::string error;  // reason of the failure
};

// Loads packs. A pack stays loaded as long as somebody holds its PackRef. Templates loaded from it stay valid even
// longer.
class PackStore : public WorldModule {
public:
    // Opens a folder or a zip archive on this machine. If it is neither, returns null and sets `problem`.
    PackRef Open(const std::filesystem::path& path, std::string* problem = nullptr);
    // Downloads a zip archive, unless this version from the same address is kept on this machine already. A new version
    // replaces the old one. The result comes in a later frame at the earliest.
    Task<PackAnswer> Download(WebRequest request, int version = 0);
    bool IsCached(const std::string& address, int version = 0) const;
    // Returns the loaded pack with this name, or null.
    PackRef Find(std::string_view name) const;

private:
    PackRef Load(const std::string& name, const std::filesystem::path& folder);

    std::vector<std::weak_ptr<Pack>> loaded;
};

// The packs of the current world.
PackStore& Packs();

}  // namespace engine
