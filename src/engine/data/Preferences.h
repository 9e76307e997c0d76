#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/World.h"

namespace engine {

enum class Found;
enum class Storing;

// Small values that the game remembers between runs: settings, flags, counters. A key holds one value, of the type that
// was set last. If a value is missing or has another type, `otherwise` is returned.
//
// Changes are written a few seconds later, and at quit. Only changed keys are written, as another game of the same
// player may have written other keys to the same file. Use Add for counters and Change for what may happen only once:
// these include what the other games have stored.
//
// If the file can't be read at the start, only Add and Change are written: all other values were set as for a new
// player.
class PreferenceStore : public WorldModule {
public:
    PreferenceStore();
    ~PreferenceStore() override;

    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = "") const;
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);

    // Adds to the number in the file when the file is written, so that what other games have added is kept.
    void Add(std::string_view key, int more);
    void Add(std::string_view key, float more);
    // For changes that may happen only once, whichever game makes them. `change` sees the values as they are stored
    // now, sets some, and returns whether it did; they are stored before this returns. It must do nothing else, as
    // other games wait for the lock. Afterwards all values that `change` has read are up to date here, even if the
    // change failed.
    Storing Change(const std::function<bool()>& change);

    bool Has(std::string_view key) const { return Find(key) != values.end(); }
    void Delete(std::string_view key);
    void DeleteAll();
    // Writes all changes before it returns. Returns whether that worked.
    bool Save();

    void EndFrame() override;

private:
    using Stored = std::variant<int, float, std::string>;
    using Values = std::map<std::string, Stored, std::less<>>;
    struct Changes {
        bool cleared = false;                  // all values were deleted before `keys` were set
        std::set<std::string> keys;            // keys that were set or deleted
        std::map<std::string, Stored> counts;  // sums added to other keys

        bool Any() const { return cleared || !keys.empty() || !counts.empty(); }
        void Set(const std::string& key);
        void Add(const std::string& key, const Stored& more);
    };
    // `complete` is false if some values are damaged; these are left out.
    static Found Read(const std::filesystem::path& path, Values& values, bool& complete, std::string& problem);
    // Returns the values that the file holds now, with these changes. Other keys stay as in the file; if there is no
    // file, all are taken from `values`. Returns nothing if the file can't be read.
    static std::optional<Values> Merge(const std::filesystem::path& path, const Values& values, const Changes& changes,
                                       std::string* problem);
    // Returns the values that are stored now, or nothing if writing failed.
    static std::optional<Values> Write(const std::filesystem::path& path, const Values& values, const Changes& changes,
                                       std::string* problem = nullptr);
    void TakeOverCounts(const Values& stored, const Changes& written);
    template <class T> void Count(std::string_view key, T more);
    void TakeOver(const Values& stored, const std::set<std::string>& keys);
    Values::const_iterator Find(std::string_view key) const;
    template <class T> T Get(std::string_view key, T otherwise) const;
    void Set(std::string_view key, Stored value);
    bool IsKnown(std::string_view key) const;
    void EndWriting();

    std::filesystem::path path;
    Values values;
    Changes changes, beingWritten;
    mutable std::optional<std::set<std::string>> keysRead;  // keys that the running `change` has read
    std::optional<double> nextRead;  // real time of the next attempt to read a file that exists but couldn't be read
    // Only set if the file couldn't be read at the start: keys that Change has read since. They can be set as usual.
    std::optional<std::set<std::string>> keysReadLater;
    double savedAt = 0;  // real time of the last write
    struct Writing;      // writes on a thread of its own, so that no frame waits for the disk
    std::unique_ptr<Writing> writing;
};

// The preferences of the current world.
PreferenceStore& Preferences();

}  // namespace engine
