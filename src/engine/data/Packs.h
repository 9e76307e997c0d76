#pragma once

#include "engine/data/Resources.h"
#include "engine/net/Web.h"

namespace engine {

// A part of the game that is not installed with it: a folder of templates, pictures, records and scenes.
class Pack : public ResourceFolder {
public:
    static constexpr const char* extension = ".pack";  // of its archive on a server

    Pack(std::string name, std::filesystem::path folder);

    const std::string& Name() const { return name; }
    const std::filesystem::path& Folder() const { return folder; }
    // Its files ".scene" as paths for Scenes::Load: "Scenes/Desert". The scene's builders have the file's name.
    const std::vector<std::string>& ScenePaths() const { return scenePaths; }

private:
    std::string name;
    std::vector<std::string> scenePaths;
};

using PackRef = std::shared_ptr<Pack>;

struct PackAnswer {
    PackRef pack;       // null when it did not come
    std::string error;  // why
};

// Packs stay loaded for as long as somebody holds them. Templates that were taken from one outlive it.
class PackStore : public WorldModule {
public:
    // A folder or zip archive on this machine. Null, and the problem, when it is neither.
    PackRef Open(const std::filesystem::path& path, std::string* problem = nullptr);
    // A zip archive from the web, or from what is kept on this device of the same address and version. Another version
    // takes its place. The answer comes in a later frame.
    Task<PackAnswer> Download(WebRequest request, int version = 0);
    bool IsCached(const std::string& address, int version = 0) const;
    // The loaded pack of this name.
    PackRef Find(std::string_view name) const;

private:
    PackRef Load(const std::string& name, const std::filesystem::path& folder);

    std::vector<std::weak_ptr<Pack>> loaded;
};

// The packs of the current world.
PackStore& Packs();

}  // namespace engine
