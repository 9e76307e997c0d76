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

// Small values that the game remembers between runs: settings, flags, counters. A key holds one value, of the kind
// that was set last. Asking for one that is missing or of another kind gives `otherwise`.
// Changes are written a few seconds later, and at quit. Only they are: another game of this player may have written
// other keys into the same file. Counters and what happens only once belong to all his games: see Add and Change.
// Where the file can't be read at the start, only these two reach it: all else was set for somebody who is new here.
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

    // Counts up or down from what the file holds when it is written: what other games count is kept.
    void Add(std::string_view key, int more);
    void Add(std::string_view key, float more);
    // For what may happen only once, whichever game does it. `change` finds the values as they are stored now, sets
    // some, and answers whether it did; they are stored before this returns. It does nothing else: other games wait.
    // What it has asked for is known here from then on, whatever became of the change.
    Storing Change(const std::function<bool()>& change);

    bool Has(std::string_view key) const { return Find(key) != values.end(); }
    void Delete(std::string_view key);
    void DeleteAll();
    // Writes all changes before it returns. Answers whether that worked.
    bool Save();

    void EndFrame() override;

private:
    using Stored = std::variant<int, float, std::string>;
    using Values = std::map<std::string, Stored, std::less<>>;
    struct Changes {
        bool cleared = false;                  // before the keys
        std::set<std::string> keys;            // set or deleted
        std::map<std::string, Stored> counts;  // how much was added to others

        bool Any() const { return cleared || !keys.empty() || !counts.empty(); }
        void Set(const std::string& key);
        void Add(const std::string& key, const Stored& more);
    };
    // Damaged values are left out, and `complete` is false then.
    static Found Read(const std::filesystem::path& path, Values& values, bool& complete, std::string& problem);
    // What the file holds now, with these changes. Other keys stay as they are there; without a file all are as here.
    // Nothing while it can't be read.
    static std::optional<Values> Merge(const std::filesystem::path& path, const Values& values, const Changes& changes,
                                       std::string* problem);
    // Answers what is stored now.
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
    mutable std::optional<std::set<std::string>> asked;  // keys, by the change that is being made
    std::optional<double> nextRead;                      // real time; only while the file is there and can't be read
    // Only in a run that began without the file: what Change has found in it since, and may be set as always.
    std::optional<std::set<std::string>> known;
    double savedAt = 0;  // real time
    struct Writing;      // on a thread of its own, so that no frame waits for the disk
    std::unique_ptr<Writing> writing;
};

// The preferences of the current world.
PreferenceStore& Preferences();

}  // namespace engine
