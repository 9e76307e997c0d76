#include "engine/data/Packs.h"

#include <zip.h>

#include "engine/data/Files.h"

namespace engine {

namespace {

using Path = std::filesystem::path;

constexpr size_t largestPack = 512 << 20;  // bytes; for the archive as well as its contents
constexpr zip_int64_t mostFiles = 20000;

// Returns the name of a file in an archive as a path. Returns nothing if it would lead out of the folder.
std::optional<Path> CheckedPath(std::string_view name) {
    Path path;
    for (size_t start = 0; start <= name.size();) {
        const size_t end = std::min(name.find('/', start), name.size());
        const std::string_view part = name.substr(start, end - start);
        if (Files::PlainName(part) != part) return {};
        path /= part;
        start = end + 1;
    }
    return path;
}

std::string UnpackInto(zip_t* archive, const Path& folder) {
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    if (count > mostFiles) return "it holds too many files";
    size_t left = largestPack;
    for (zip_int64_t i = 0; i < count; ++i) {
        const std::string name = zip_get_name(archive, zip_uint64_t(i), 0);
        if (name.ends_with('/')) continue;  // a folder
        const auto path = CheckedPath(name);
        if (!path) return "it holds a file with the name " + name;

        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, zip_uint64_t(i), 0),
                                                                      zip_fclose);
        if (!file) return zip_strerror(archive);
        // The sizes that the archive states may be wrong, so the bytes are counted.
        std::string content;
        char part[65536];
        zip_int64_t length;
        while ((length = zip_fread(file.get(), part, sizeof(part))) > 0) {
            if (size_t(length) > left) return "it is too large";
            left -= size_t(length);
            content.append(part, size_t(length));
        }
        std::string problem;
        if (length < 0) return zip_file_strerror(file.get());
        if (!Files::Write(folder / *path, content, &problem)) return problem;
    }
    return "";
}

// Unpacks a zip archive into a new folder, which only appears once it is complete. Returns what went wrong, or an empty
// string.
std::string Unpack(const std::string& bytes, const Path& folder) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &error) : nullptr;
    std::string problem;
    if (archive) {
        // The same pack may be unpacked twice at once, even by two games of one player. The first one to finish is
        // kept.
        const Path unfinished = Files::Unfinished(folder);
        problem = UnpackInto(archive, unfinished);
        if (problem.empty() && !Files::Move(unfinished, folder) && !Files::Exists(folder))
            problem = "it cannot be stored";
        Files::Delete(unfinished);
        zip_discard(archive);
    } else {
        problem = zip_error_strerror(&error);
        zip_source_free(source);
    }
    zip_error_fini(&error);
    return problem;
}

std::string NameIn(std::string_view address) {
    address = address.substr(0, address.find_first_of("?#"));
    return Files::PlainName(Path(address).stem().string()).value_or("Pack");
}

// Returns the folder for packs from this address or path. Each version has a folder within it.
Path HomeOfPack(const std::string& origin) {
    return Files::Root() / "AssetBundles" / (NameIn(origin) + "-" + std::to_string(std::hash<std::string>()(origin)));
}

// Unpacks one version and deletes the others.
std::string Keep(const std::string& bytes, const Path& folder) {
    std::string problem = Unpack(bytes, folder);
    if (problem.empty())
        for (auto& other : Files::Folders(folder.parent_path()))
            if (other != folder) Files::Delete(other);
    return problem;
}

}  // namespace

Pack::Pack(std::string name, Path folder) : ResourceFolder(std::move(folder)), name(std::move(name)) {
    scenePaths = PathsBelow({typeid(Scene), {".scene"}, nullptr}, "");
}

PackStore& Packs() { return World::Current().Module<PackStore>(); }

PackRef PackStore::Load(const std::string& name, const Path& folder) {
    std::erase_if(loaded, [](auto& pack) { return pack.expired(); });
    for (auto& each : loaded)
        if (auto pack = each.lock(); pack->Folder() == folder) return pack;
    auto pack = std::make_shared<Pack>(name, folder);
    loaded.push_back(pack);
    return pack;
}

PackRef PackStore::Find(std::string_view name) const {
    for (auto& each : loaded)
        if (auto pack = each.lock(); pack && pack->Name() == name) return pack;
    return nullptr;
}

PackRef PackStore::Open(const Path& path, std::string* problem) {
    std::error_code error;
    if (std::filesystem::is_directory(path, error)) return Load(path.filename(), path);
    std::string found;
    const auto bytes = Files::Read(path, &found);
    if (bytes) {
        const auto changed = std::filesystem::last_write_time(path, error).time_since_epoch().count();
        const Path folder = HomeOfPack(path) / std::to_string(changed);
        found = Keep(*bytes, folder);
        if (found.empty()) return Load(path.stem(), folder);
    }
    if (problem) *problem = found.empty() ? "there is no such file" : found;
    return nullptr;
}

bool PackStore::IsCached(const std::string& address, int version) const {
    return Files::Exists(HomeOfPack(address) / std::to_string(version));
}

Task<PackAnswer> PackStore::Download(WebRequest request, int version) {
    const Path folder = HomeOfPack(request.address) / std::to_string(version);
    const std::string name = NameIn(request.address);
    PackAnswer result;
    if (Files::Exists(folder)) {
        co_await NextFrame();
    } else {
        request.largest = largestPack;
        WebAnswer answer = co_await Web().Send(std::move(request));
        result.error = answer.error;
        if (answer.Succeeded()) {
            auto kept = InBackground([bytes = std::move(answer.body), folder] { return Keep(bytes, folder); });
            result.error = co_await kept;
        }
    }
    if (result.error.empty()) result.pack = Load(name, folder);
    co_return result;
}

}  // namespace engine
