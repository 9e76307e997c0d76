/*
 * Stores and loads whole files, so that a reader finds either the old content or the new one.
 * Write fills a uniquely named file beside the target, brings it to the disk and renames it;
 * SetRoot deletes such files left by ended processes, which it knows by the process number in
 * their names. Failures go back to the caller, and those the system reports while reading or
 * writing are also collected in `troubles`, shared by all threads, until FileTrouble::TakeAll
 * fetches them. SetRoot must run before Root, which throws while no folder is set.
 */
#include "engine/data/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <csignal>
#include <cstring>
#include <mutex>
#include <set>
#include <stdexcept>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Utf8.h"
#include "engine/data/FileTrouble.h"

namespace engine {

namespace {

// Unfinished puts this at the end of its names and IsAbandoned looks for it there, so both must
// use the same ending.
constexpr std::string_view unfinishedEnding = ".new";
constexpr off_t largestFile = 1 << 30;  // bytes; no file of the game comes near this

Static<Files::Path> root;
// Lets IsAbandoned tell this process's own files from those of an earlier one with the same
// number.
const auto processStart = std::filesystem::file_time_type::clock::now();

// An open file, closed at the end of the block.
class Descriptor {
public:
    // O_CLOEXEC keeps the file from staying open in programs that this process starts. The mode
    // 0644 matters only together with O_CREAT.
    Descriptor(const Files::Path& path, int flags) : number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~Descriptor() {
        if (number >= 0) close(number);
    }
    Descriptor(const Descriptor&) = delete;
    operator int() const { return number; }

private:
    int number;
};

// Takes its message from errno, so it must be called before anything else that could change errno.
// Returns false so that callers can pass the result on.
bool Fail(std::string* problem) {
    if (problem) *problem = std::strerror(errno);
    return false;
}

// Collects the problems with files, on all threads, until FileTrouble::TakeAll.
class Troubles {
public:
    void NotStored(const Files::Path& path, int error) {
        // The exchange lets just one of several failing threads report. Cache files are sorted out
        // first, so that a failure there doesn't set the flag and hide a later one that matters.
        if (IsCache(path) || storingFails.exchange(true)) return;
        Add({FileTrouble::Kind::NotStored, path, std::strerror(error)});
    }
    void Stored(const Files::Path& path) {
        if (storingFails && !IsCache(path)) storingFails = false;
    }
    void NotRead(const Files::Path& path, int error) {
        if (IsCache(path)) return;
        const std::lock_guard lock(mutex);
        // A path that is already in the set has been reported and stays silent until Read takes it
        // out.
        if (!unreadable.insert(path).second) return;
        anyUnreadable = true;
        all.push_back({FileTrouble::Kind::NotRead, path, std::strerror(error)});
    }
    void Read(const Files::Path& path) {
        // The flag spares successful reads the lock as long as no file is known to be unreadable,
        // which is the usual case.
        if (!anyUnreadable) return;
        const std::lock_guard lock(mutex);
        unreadable.erase(path);
        anyUnreadable = !unreadable.empty();
    }
    void Add(FileTrouble trouble) {
        const std::lock_guard lock(mutex);
        all.push_back(std::move(trouble));
    }
    std::vector<FileTrouble> TakeAll() {
        const std::lock_guard lock(mutex);
        return std::exchange(all, {});
    }
    void BeginAnew() {
        const std::lock_guard lock(mutex);
        all.clear();
        unreadable.clear();
        storingFails = anyUnreadable = false;
    }

private:
    // Looks for a whole folder name: "/a/Cache/x" counts, but "/a/MyCache/x" and the path
    // "/a/Cache" itself don't.
    static bool IsCache(const Files::Path& path) { return path.native().find("/Cache/") != std::string::npos; }

    std::mutex mutex;
    std::vector<FileTrouble> all;
    std::set<Files::Path> unreadable;
    std::atomic<bool> storingFails = false, anyUnreadable = false;
} troubles;

bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        // A signal can interrupt the call before it has written anything; that is no failure, so
        // it tries again. A call may also write only a part, and the loop then goes on with the
        // rest.
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        bytes.remove_prefix(size_t(count));
    }
    return true;
}

// Returns the path of a hidden file next to this one: ".name.ending".
Files::Path Beside(const Files::Path& path, const std::string& ending) {
    return path.parent_path() / ("." + path.filename().string() + "." + ending);
}

// Gives the paths of the entries that `wanted` accepts. They are sorted because the system lists
// them in no certain order. An error ends the loop, so a missing folder gives an empty list.
std::vector<Files::Path> ListWhere(const Files::Path& folder, auto wanted) {
    std::vector<Files::Path> found;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (entry->path().filename().native()[0] != '.' && wanted(*entry)) found.push_back(entry->path());
    std::sort(found.begin(), found.end());
    return found;
}

// Returns whether this file was left unfinished by a process that has ended.
bool IsAbandoned(const std::filesystem::directory_entry& entry) {
    // Undoes what Unfinished has built: ".save.json.4711-3.new" loses its ending, the part after
    // the last dot is "4711-3", and the process is 4711. A name without a positive number and a
    // "-" after it is left alone.
    std::string name = entry.path().filename();
    if (name[0] != '.' || !name.ends_with(unfinishedEnding)) return false;
    name.resize(name.size() - unfinishedEnding.size());
    int process = 0;
    const char* number = name.c_str() + name.rfind('.') + 1;
    if (auto [rest, error] = std::from_chars(number, name.c_str() + name.size(), process);
        error != std::errc() || *rest != '-' || process <= 0)
        return false;
    std::error_code error;
    // An earlier process may have had the same number as this one.
    if (process == getpid()) return entry.last_write_time(error) < processStart && !error;
    // Signal 0 sends nothing and only checks whether the process exists. With an error other than
    // ESRCH, such as a lack of permission, the process may still run, so its file stays.
    return kill(process, 0) != 0 && errno == ESRCH;
}

void RemoveAbandoned(const Files::Path& folder) {
    // Collects first and deletes afterwards, so that the folders don't change under the running
    // iterator.
    std::vector<Files::Path> abandoned;
    std::error_code error;
    std::filesystem::recursive_directory_iterator entry(
        folder, std::filesystem::directory_options::skip_permission_denied, error);
    for (; !error && entry != end(entry); entry.increment(error)) {
        if (!IsAbandoned(*entry)) continue;
        abandoned.push_back(entry->path());
        // An unfinished entry can be a folder, which is deleted with its content; there is no need
        // to look inside.
        entry.disable_recursion_pending();
    }
    for (auto& path : abandoned) Files::Delete(path);
}

}  // namespace

const Files::Path& Files::Root() {
    if (root->empty()) throw std::logic_error("the folder for stored files was not set");
    return *root;
}

void Files::SetRoot(Path folder) {
    std::error_code error;
    // The game joins its paths with others, so they must be absolute.
    const Path whole = std::filesystem::absolute(folder, error);
    // If the path can't be made absolute, the folder is used as it was given.
    root = error ? std::move(folder) : whole;
    RemoveAbandoned(*root);
    troubles.BeginAnew();
}

Files::Path Files::Asset(std::string_view name) {
    // A copy of the game has its data beside the program. A build uses those of the project.
    static const Path folder = [] {
        std::error_code error;
        const Path beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "assets";
        return std::filesystem::is_directory(beside, error) ? beside : Path(KELVARY_ASSETS);
    }();
    // Joining an empty name would add a slash to the end of the folder's path.
    return name.empty() ? folder : folder / name;
}

bool Files::Exists(const Path& path) {
    std::error_code error;
    return std::filesystem::exists(path, error);
}

// Any failure of stat gives an empty text, not only a missing file. The space after each number
// keeps 1, 23 apart from 12, 3.
std::string Files::Version(const Path& path) {
    struct stat status {};
    if (stat(path.c_str(), &status) != 0) return {};
    std::string version;
    // Each Write makes a new file, which has a number of its own even if the clock has not moved on.
    for (const auto part : {int64_t(status.st_ino), int64_t(status.st_size), int64_t(status.st_mtim.tv_sec),
                            int64_t(status.st_mtim.tv_nsec)})
        version += std::to_string(part) + " ";
    return version;
}

std::optional<std::string> Files::Read(const Path& path, std::string* problem) {
    if (problem) problem->clear();
    const Descriptor file(path, O_RDONLY);
    if (file < 0) {
        // ENOTDIR means that a part of the path is a file instead of a folder, so there can't be
        // such a file either. Both cases count as missing and are not reported.
        if (errno == ENOENT || errno == ENOTDIR) return {};
        Fail(problem);
        troubles.NotRead(path, errno);
        return {};
    }
    struct stat status {};
    fstat(file, &status);
    // Sets errno itself, as no system call has failed here, so that Fail finds a fitting message.
    // Unlike the other failures, this one isn't added to `troubles`.
    auto refuse = [&] {
        errno = EFBIG;
        Fail(problem);
        if (!problem) Log::Error(path.string() + " is too large to be read");
        return std::nullopt;
    };
    if (status.st_size > largestFile) return refuse();
    // Has room for one byte more than expected, which shows whether the file has ended or has grown.
    std::string bytes(S_ISREG(status.st_mode) ? size_t(status.st_size) + 1 : 0, '\0');
    size_t length = 0;
    while (true) {
        // A file of 100 bytes gets room for 101: the first read fills 100, the second returns 0
        // and ends the loop. If the file has grown and fills all 101, the room becomes 151. The
        // minimum of 1 gets an empty buffer going, as for a pipe, whose size isn't known
        // beforehand.
        if (length == bytes.size()) bytes.resize(length + std::max<size_t>(1, length / 2));
        const ssize_t count = read(file, bytes.data() + length, bytes.size() - length);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) {
            Fail(problem);
            troubles.NotRead(path, errno);
            return {};
        }
        if (count == 0) break;
        length += size_t(count);
        // Checked again because the file may grow while it is read, or may have given no true
        // size.
        if (length > size_t(largestFile)) return refuse();
    }
    bytes.resize(length);
    troubles.Read(path);
    return bytes;
}

bool Files::Write(const Path& path, std::string_view bytes, std::string* problem) {
    if (!MakeFolder(path.parent_path())) {
        Fail(problem);
        troubles.NotStored(path, errno);
        return false;
    }
    // Lies in the same folder as the target and thus on the same disk, which rename needs to
    // replace the old file in one step.
    const Path unfinished = Unfinished(path);
    bool written = false;
    {
        const Descriptor file(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
        // The bytes must be on the disk before the rename. Otherwise a power failure could leave
        // the new name with incomplete content and the old file gone.
        written = file >= 0 && WriteAll(file, bytes) && fsync(file) == 0;
    }
    if (!written || rename(unfinished.c_str(), path.c_str()) != 0) {
        Fail(problem);
        troubles.NotStored(path, errno);
        // Comes after the error has been reported, as unlink may change errno.
        unlink(unfinished.c_str());
        return false;
    }
    // The folder must reach the disk as well, as it holds the new name.
    const Descriptor folder(path.parent_path(), O_RDONLY | O_DIRECTORY);
    if (folder >= 0) fsync(folder);
    troubles.Stored(path);
    return true;
}

// The first damaged "save.json" becomes ".save.json.1.damaged", the next one
// ".save.json.2.damaged", so earlier ones are kept. With 999 of them it gives up and the file
// stays where it is.
bool Files::SetAside(const Path& path) {
    for (int number = 1; number < 1000; ++number) {
        const Path aside = Beside(path, std::to_string(number) + ".damaged");
        if (Exists(aside)) continue;
        if (rename(path.c_str(), aside.c_str()) != 0) return false;
        troubles.Add({FileTrouble::Kind::PutAside, path, "", aside});
        return true;
    }
    return false;
}

std::vector<FileTrouble> FileTrouble::TakeAll() { return troubles.TakeAll(); }

bool Files::Delete(const Path& path) {
    std::error_code error;
    // A path that doesn't exist is no error for remove_all, so it counts as deleted.
    std::filesystem::remove_all(path, error);
    return !error;
}

bool Files::Move(const Path& from, const Path& to) {
    // The check is needed because rename would replace an existing file without a word.
    if (Exists(to) || !MakeFolder(to.parent_path())) return false;
    if (rename(from.c_str(), to.c_str()) == 0) return true;
    if (errno != EXDEV) return false;
    const auto bytes = Read(from);  // the target is on another disk
    // The source is deleted only after the copy is stored. If that deletion fails, both exist and
    // the result is false. Folders can't be moved this way, as Read fails on them.
    return bytes && Write(to, *bytes) && Delete(from);
}

bool Files::MakeFolder(const Path& path) {
    // The parent of a bare file name is empty and stands for the current folder.
    if (path.empty()) return true;
    std::error_code error;
    std::filesystem::create_directories(path, error);
    // Write reports errno after a failure here, so the library's error code is handed over in it.
    errno = error.value();
    return !error;
}

std::vector<Files::Path> Files::List(const Path& folder, std::string_view extension) {
    return ListWhere(folder, [&](auto& entry) {
        std::error_code error;
        return entry.is_regular_file(error) && (extension.empty() || entry.path().extension() == extension);
    });
}

std::vector<Files::Path> Files::Folders(const Path& folder) {
    return ListWhere(folder, [](auto& entry) {
        std::error_code error;
        return entry.is_directory(error);
    });
}

Files::Path Files::Unfinished(const Path& path) {
    // Two games of one player, or two threads, must not write to the same unfinished file.
    static std::atomic<int> number = 0;
    // Process 4711 gets "a/.save.json.4711-0.new" for "a/save.json", and a higher number with each
    // call, whatever the path. IsAbandoned depends on this form.
    return Beside(path, std::to_string(getpid()) + "-" + std::to_string(number++) + std::string(unfinishedEnding));
}

std::optional<std::string> Files::PlainName(std::string_view name) {
    std::string plain;
    for (char letter : name) {
        // The cast is needed where char is signed: the bytes of letters beyond ASCII would be
        // negative there, and thus below 32.
        const bool refused = uint8_t(letter) < 32 || letter == 127 || letter == '/' || letter == '\\';
        // Drops dots and spaces as long as nothing has been kept: "../../x.json" becomes "x.json".
        // So neither ".." nor a hidden name, which List would leave out, can result.
        const bool hides = plain.empty() && (letter == '.' || letter == ' ');
        if (!refused && !hides) plain += letter;
    }
    // File systems allow 255 bytes; some are left for an extension and a number. No letter is cut in two.
    size_t length = std::min<size_t>(plain.size(), 180);
    while (length < plain.size() && ContinuesLetter(plain[length])) --length;
    plain.resize(length);
    // Comes after the cut, which can leave a space at the end. If nothing is left, npos + 1 is 0,
    // which is valid here.
    plain.erase(plain.find_last_not_of(' ') + 1);
    if (plain.empty()) return {};
    return plain;
}

}  // namespace engine
