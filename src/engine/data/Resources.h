#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/World.h"
#include "engine/data/Json.h"

namespace engine {

class AudioClip;
class Model;
class Texture;
struct Sprite;

// The result of loading a resource, null if there is none. A template is a plain pointer: use it at once, or keep it as
// a Ref. Anything else is a shared pointer.
template <class T> using Resource = std::conditional_t<std::is_same_v<T, GameObject>, GameObject*, std::shared_ptr<T>>;

// Reads a T from the bytes of a file, and says which extensions such files have. Records, and lists and maps of them,
// are read as GeneralJson. Other types need a specialisation, or can only be made in code.
template <class T> struct ResourceFile {
    static constexpr bool isJson = detail::JsonRecord<T> || detail::JsonList<T> || detail::JsonMap<T>;
    static std::vector<std::string_view> Endings() {
        if constexpr (isJson) return {".json"};
        return {};
    }
    // If the bytes are damaged, returns null and sets `problem`.
    static std::shared_ptr<T> Read([[maybe_unused]] const std::string& bytes, [[maybe_unused]] std::string& problem,
                                   [[maybe_unused]] std::vector<std::string>& unknown) {
        if constexpr (isJson)
            if (auto value = GeneralJson::Read<T>(bytes, &problem, &unknown))
                return std::make_shared<T>(std::move(*value));
        return nullptr;
    }
};
template <> struct ResourceFile<std::string> {
    static std::vector<std::string_view> Endings() { return {".txt", ".json"}; }
    static std::shared_ptr<std::string> Read(const std::string& bytes, std::string& problem);
};
template <> struct ResourceFile<Texture> {
    static std::vector<std::string_view> Endings() { return {".png", ".jpg"}; }
    static std::shared_ptr<Texture> Read(const std::string& bytes, std::string& problem);
};
template <> struct ResourceFile<AudioClip> {
    static std::vector<std::string_view> Endings() { return {".wav"}; }
    static std::shared_ptr<AudioClip> Read(const std::string& bytes, std::string& problem);
};
template <> struct ResourceFile<Model> {
    static std::vector<std::string_view> Endings() { return {".json"}; }
    static std::shared_ptr<Model> Read(const std::string& bytes, std::string& problem);
};

// Loads resources by path, without the extension of the file: "Icons/Hammer". Each is made when it is first asked for
// and then kept, so the same path always returns the same object. Damaged files are logged and count as missing.
//
// A Sprite is the whole picture at that path. A template is a file with the extension ".template", see TemplateBuilder.
class ResourceFolder {
public:
    explicit ResourceFolder(std::filesystem::path folder) : folder(std::move(folder)) {}
    virtual ~ResourceFolder() = default;

    template <class T> Resource<T> Load(std::string_view path);
    // Returns a new object that is not kept here and is freed with its last owner: for large resources that are seldom
    // needed.
    template <class T> std::shared_ptr<T> LoadOwn(std::string_view path);
    // Loads in the next frame. Code that loads many resources can wait for each of them, so that the game doesn't stop.
    template <class T> Task<Resource<T>> LoadLater(std::string path);
    // Returns all resources below a path, sorted by path; without a path, all that exist.
    template <class T> std::vector<Resource<T>> LoadAll(std::string_view path = "");

protected:
    using Made = std::shared_ptr<void>;  // for a template it points to a Ref
    struct Kind {
        std::type_index type;
        std::vector<std::string_view> endings;
        Made (*read)(const std::string& bytes, std::string& problem, std::vector<std::string>& unknown);
    };
    // Makes resources that are not simply read from a file. Returns null if there is none.
    virtual Made Make(std::type_index type, const std::string& path);
    virtual void AddPaths(std::type_index /*type*/, std::vector<std::string>& /*paths*/) {}
    std::vector<std::string> PathsBelow(const Kind& kind, std::string_view path);
    // Returns whether the files belong to this version of the game, so that unknown members in them are misspelt.
    virtual bool IsOfThisVersion() const { return false; }

    std::filesystem::path folder;

private:
    template <class T> static Kind KindOf();
    Made Find(const Kind& kind, const std::string& path);
    Made MakeOrRead(const Kind& kind, const std::string& path);

    std::map<std::pair<std::type_index, std::string>, Made> made;
};

// Registers a function that makes resources in code. It is a static object in the source that defines the function:
//
//     static const ResourceMaker<GameObject> lamp("Prefabs/Lamp", MakeLamp);
//     static const ResourceMaker<GameObject> cars("PrefabsForLoad/Vehicles/", MakeCar, CarNames);
//
// Templates begin with GameObject::CreateTemplate.
template <class T> class ResourceMaker {
public:
    ResourceMaker(std::string path, std::function<Resource<T>()> make);
    // Makes all resources below a folder. `make` gets the rest of the path and returns null if there is no such
    // resource; `names` returns all that exist.
    ResourceMaker(std::string folder, std::function<Resource<T>(const std::string& name)> make,
                  std::function<std::vector<std::string>()> names);
};

// Registers the builder for one kind of template files. Such a file is a JSON record whose member "kind" names the
// builder. The builder reads the other members, and finds whatever they refer to in the same folder.
class TemplateBuilder {
public:
    using Build = std::function<void(GameObject& root, const std::string& json, ResourceFolder& folder)>;
    TemplateBuilder(std::string kind, Build build);
};

// Everything that the game is shipped with: the files below assets/, and what the registered makers make.
class BuiltInResources : public WorldModule, public ResourceFolder {
public:
    BuiltInResources();
    // Reads from another folder instead of assets/, for tests of such files. Call it before anything is loaded.
    void ReadFrom(std::filesystem::path another) { folder = std::move(another); }

private:
    Made Make(std::type_index type, const std::string& path) override;
    void AddPaths(std::type_index type, std::vector<std::string>& paths) override;
    bool IsOfThisVersion() const override { return true; }
};

// The built-in resources of the current world.
BuiltInResources& Resources();

// --- Implementation ---

namespace detail {

struct ResourceMakerEntry {
    std::type_index type;
    std::string path;  // ends in "/" if it is a folder
    std::function<std::shared_ptr<void>(const std::string& name)> make;
    std::function<std::vector<std::string>()> names;
};
void Register(ResourceMakerEntry entry);

template <class T> std::shared_ptr<void> KeepResource(Resource<T> resource) {
    if constexpr (std::is_same_v<T, GameObject>)
        return resource ? std::make_shared<Ref<GameObject>>(resource) : nullptr;
    else
        return resource;
}

}  // namespace detail

template <class T> ResourceMaker<T>::ResourceMaker(std::string path, std::function<Resource<T>()> make) {
    detail::Register({typeid(T),
                      std::move(path),
                      [make = std::move(make)](const std::string&) { return detail::KeepResource<T>(make()); },
                      {}});
}

template <class T>
ResourceMaker<T>::ResourceMaker(std::string folder, std::function<Resource<T>(const std::string& name)> make,
                                std::function<std::vector<std::string>()> names) {
    detail::Register({typeid(T), std::move(folder),
                      [make = std::move(make)](const std::string& name) { return detail::KeepResource<T>(make(name)); },
                      std::move(names)});
}

template <class T> ResourceFolder::Kind ResourceFolder::KindOf() {
    if constexpr (std::is_same_v<T, GameObject>)
        return {typeid(T), {".template"}, nullptr};
    else if constexpr (std::is_same_v<T, Sprite>)
        return {typeid(T), ResourceFile<Texture>::Endings(), nullptr};
    else
        return {typeid(T), ResourceFile<T>::Endings(),
                [](const std::string& bytes, std::string& problem, std::vector<std::string>& unknown) -> Made {
                    if constexpr (requires { ResourceFile<T>::Read(bytes, problem, unknown); })
                        return ResourceFile<T>::Read(bytes, problem, unknown);
                    else
                        return ResourceFile<T>::Read(bytes, problem);
                }};
}

template <class T> Resource<T> ResourceFolder::Load(std::string_view path) {
    const Made found = Find(KindOf<T>(), std::string(path));
    if constexpr (std::is_same_v<T, GameObject>)
        return found ? static_cast<Ref<GameObject>*>(found.get())->Get() : nullptr;
    else
        return std::static_pointer_cast<T>(found);
}

template <class T> std::shared_ptr<T> ResourceFolder::LoadOwn(std::string_view path) {
    return std::static_pointer_cast<T>(MakeOrRead(KindOf<T>(), std::string(path)));
}

template <class T> Task<Resource<T>> ResourceFolder::LoadLater(std::string path) {
    co_await NextFrame();
    co_return Load<T>(path);
}

template <class T> std::vector<Resource<T>> ResourceFolder::LoadAll(std::string_view path) {
    std::vector<Resource<T>> all;
    for (auto& each : PathsBelow(KindOf<T>(), path))
        if (auto resource = Load<T>(each)) all.push_back(std::move(resource));
    return all;
}

}  // namespace engine
