#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/World.h"

namespace engine {

// Small values that the game remembers between runs: settings, flags, counters. A key holds one value, of the kind
// that was set last. Asking for one that is missing or of another kind gives `otherwise`.
//
// Changes are written a few seconds later, and at quit. Only they are: another game may have written other keys into
// the same file.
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

    bool Has(std::string_view key) const { return values.contains(key); }
    void Delete(std::string_view key);
    void DeleteAll();
    // Writes all changes before it returns. Answers whether that worked.
    bool Save();

    void EndFrame() override;

private:
    using Stored = std::variant<int, float, std::string>;
    using Values = std::map<std::string, Stored, std::less<>>;
    struct Changes {
        bool cleared = false;        // before the keys
        std::set<std::string> keys;  // set or deleted

        bool Any() const { return cleared || !keys.empty(); }
    };
    // Nothing for a file that is missing or no record. Damaged values are left out, and `complete` is false then.
    static std::optional<Values> Read(const std::filesystem::path& path, bool& complete, std::string& problem);
    // Puts the changes into the file. Other keys stay as they are there; without a file all are written.
    static bool Write(const std::filesystem::path& path, const Values& values, const Changes& changes,
                      std::string* problem = nullptr);
    void Set(std::string_view key, Stored value);
    void EndWriting();

    std::filesystem::path path;
    Values values;
    Changes changes, beingWritten;
    double savedAt = 0;  // real time
    struct Writing;      // on a thread of its own, so that no frame waits for the disk
    std::unique_ptr<Writing> writing;
};

// The preferences of the current world.
PreferenceStore& Preferences();

}  // namespace engine
