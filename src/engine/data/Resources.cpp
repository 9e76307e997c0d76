/*
 * Finds or makes resources by type and path. Load asks Find, which keeps each result, even a
 * failure. For a new path MakeOrRead first asks Make and then, if that has nothing, tries the
 * files with the extensions of the type. Make builds sprites from textures, and templates through
 * builders registered by kind; for the built-in resources, registered makers are asked before
 * that. Makers and builders are shared by all folders.
 */
#include "engine/data/Resources.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/data/Files.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"

namespace engine {

// --- Files ---

std::shared_ptr<std::string> ResourceFile<std::string>::Read(const std::string& bytes, std::string&) {
    return std::make_shared<std::string>(bytes);
}

static std::span<const uint8_t> AsBytes(const std::string& bytes) {
    return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
}

std::shared_ptr<Texture> ResourceFile<Texture>::Read(const std::string& bytes, std::string& problem) {
    auto texture = Texture::FromBytes(AsBytes(bytes));
    if (!texture) problem = "it is no picture";
    return texture;
}

std::shared_ptr<AudioClip> ResourceFile<AudioClip>::Read(const std::string& bytes, std::string& problem) {
    auto clip = AudioClip::FromWav(AsBytes(bytes));
    if (!clip) problem = "it is no sound";
    return clip;
}

std::shared_ptr<Model> ResourceFile<Model>::Read(const std::string& bytes, std::string& problem) {
    std::vector<std::string> problems;
    auto model = std::make_shared<Model>(Model::Parse("model", bytes, problems));
    // The model is returned even with problems, so they are logged and it is used all the same.
    for (auto& each : problems) problem += (problem.empty() ? "" : "; ") + each;
    return model;
}

// Paths may come from another player, so they must not lead out of the folder.
static bool StaysInside(const std::filesystem::path& path) {
    // Compares whole parts of the path, so "a..b" passes, while "a/../b" is refused though it ends
    // inside.
    return path.is_relative() && std::find(path.begin(), path.end(), "..") == path.end();
}

ResourceFolder::Made ResourceFolder::Find(const Kind& kind, const std::string& path) {
    auto [entry, isNew] = made.try_emplace({kind.type, path});
    // The reference stays valid while nested loading adds entries, as std::map doesn't move its
    // nodes.
    Made& resource = entry->second;
    // The Ref of a template can outlive its object. Once that is destroyed, the template is made
    // anew, whereas a missing resource stays missing.
    const bool wasDestroyed =
        resource && kind.type == typeid(GameObject) && !*static_cast<Ref<GameObject>*>(resource.get());
    if (!isNew && !wasDestroyed) return resource;

    // While a resource is being made it counts as missing, or one that needs itself would never be finished.
    resource = nullptr;
    return resource = MakeOrRead(kind, path);
}

ResourceFolder::Made ResourceFolder::MakeOrRead(const Kind& kind, const std::string& path) {
    Made resource;
    if (!StaysInside(path)) return nullptr;
    try {
        resource = Make(kind.type, path);
        // Tries the endings in order until one gives a resource, so a damaged ".png" is logged and
        // a ".jpg" beside it can still be used. Templates and sprites have no `read` and come from
        // Make alone.
        for (size_t i = 0; i < kind.endings.size() && kind.read && !resource; ++i) {
            std::string problem;
            std::vector<std::string> unknown;
            // += appends to the file name, where / would begin a new part: "Icons/Hammer" becomes
            // "Icons/Hammer.png".
            const auto bytes = Files::Read((folder / path) += kind.endings[i], &problem);
            if (bytes) resource = kind.read(*bytes, problem, unknown);
            if (!problem.empty()) Log::Error(path + std::string(kind.endings[i]) + ": " + problem);
            if (!IsOfThisVersion()) continue;
            for (auto& name : unknown)
                Log::Error(path + std::string(kind.endings[i]) + ": there is no \"" + name + "\"");
        }
    } catch (...) {
        Log::Exception("loading " + path, std::current_exception());
    }
    return resource;
}

std::vector<std::string> ResourceFolder::PathsBelow(const Kind& kind, std::string_view path) {
    std::vector<std::string> paths;
    AddPaths(kind.type, paths);
    // The slash at the end keeps "Icons" from matching "IconsOld/Axe".
    const std::string start = path.empty() || path.ends_with('/') ? std::string(path) : std::string(path) + "/";
    std::erase_if(paths, [&](auto& each) { return !each.starts_with(start); });

    std::error_code error;
    // Without a folder it equals the end, so a path that leads out finds no files. A missing
    // folder sets `error`, which ends the loop too.
    std::filesystem::recursive_directory_iterator file;
    if (StaysInside(start)) file = std::filesystem::recursive_directory_iterator(folder / start, error);
    for (; !error && file != end(file); file.increment(error)) {
        // Cuts off the folder: "assets/Icons/Hammer.png" becomes "Icons/Hammer.png" and, without
        // the extension, a path for Load.
        std::filesystem::path found = file->path().lexically_relative(folder);
        const std::string ending = found.extension();
        if (std::find(kind.endings.begin(), kind.endings.end(), ending) != kind.endings.end())
            paths.push_back(found.replace_extension());
    }
    // A maker and a file, or a ".png" and a ".jpg", may give the same path. unique only removes
    // neighbours, so it needs the sorting.
    std::sort(paths.begin(), paths.end());
    paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
    return paths;
}

// --- Templates and sprites ---

namespace {

struct TemplateFile {
    std::string kind;
    RECORD_FIELDS(kind)
};

std::map<std::string, TemplateBuilder::Build>& Builders() {
    // Made at the first call, as static TemplateBuilders in other sources may register before the
    // statics of this one exist. Makers does the same.
    static std::map<std::string, TemplateBuilder::Build> builders;
    return builders;
}

}  // namespace

TemplateBuilder::TemplateBuilder(std::string kind, Build build) { Builders()[std::move(kind)] = std::move(build); }

ResourceFolder::Made ResourceFolder::Make(std::type_index type, const std::string& path) {
    if (type == typeid(Sprite)) {
        // Goes through Load, so the sprite shares the texture that is kept for this path.
        auto picture = Load<Texture>(path);
        return picture ? MakeSprite(std::move(picture)) : nullptr;
    }
    if (type != typeid(GameObject)) return nullptr;

    const auto json = Files::Read((folder / path) += ".template");
    if (!json) return nullptr;
    std::string problem;
    const auto file = GeneralJson::Read<TemplateFile>(*json, &problem);
    const auto builder = Builders().find(file ? file->kind : "");
    if (builder == Builders().end()) {
        Log::Error(path + ".template: " + (problem.empty() ? "there is no such kind of template" : problem));
        return nullptr;
    }
    GameObject& root = GameObject::CreateTemplate(std::filesystem::path(path).filename());
    try {
        builder->second(root, *json, *this);
    } catch (...) {
        // The unfinished template must not stay behind. MakeOrRead logs the exception and returns
        // null.
        Destroy(root);
        throw;
    }
    return std::make_shared<Ref<GameObject>>(root);
}

// --- Makers ---

static std::vector<detail::ResourceMakerEntry>& Makers() {
    static std::vector<detail::ResourceMakerEntry> makers;
    return makers;
}

void detail::Register(ResourceMakerEntry entry) {
    // Sorted so that the maker with the longest matching path is asked first.
    auto& makers = Makers();
    // "Prefabs/Lamp" with 12 characters goes before "Prefabs/" with 8. Among equal lengths the one
    // registered first stays first.
    const auto place =
        std::find_if(makers.begin(), makers.end(), [&](auto& other) { return other.path.size() < entry.path.size(); });
    makers.insert(place, std::move(entry));
}

BuiltInResources::BuiltInResources() : ResourceFolder(Files::Asset()) {}

BuiltInResources& Resources() { return World::Current().Module<BuiltInResources>(); }

ResourceFolder::Made BuiltInResources::Make(std::type_index type, const std::string& path) {
    for (auto& maker : Makers()) {
        if (maker.type != type || !path.starts_with(maker.path)) continue;
        // A maker of one resource needs the exact path: "Prefabs/Lamp" must not answer for
        // "Prefabs/Lamppost".
        if (!maker.path.ends_with('/') && path != maker.path) continue;
        if (auto resource = maker.make(path.substr(maker.path.size()))) return resource;
    }
    return ResourceFolder::Make(type, path);
}

void BuiltInResources::AddPaths(std::type_index type, std::vector<std::string>& paths) {
    for (auto& maker : Makers()) {
        // Make can turn a texture into a sprite, so makers of textures add their paths to the
        // sprites too.
        if (maker.type != type && !(type == typeid(Sprite) && maker.type == typeid(Texture))) continue;
        if (!maker.names) {
            paths.push_back(maker.path);
            continue;
        }
        for (auto& name : maker.names()) paths.push_back(maker.path + name);
    }
}

}  // namespace engine
