/*
 * Keeps small values in memory and merges what has changed into a JSON file that several running
 * games may share. Setters change `values` and note in `changes` which keys were set and which
 * sums were added. EndFrame moves `changes` to `beingWritten` and starts a thread that merges them
 * into the file under a lock; EndWriting collects the result. Save and Change write on the calling
 * thread, and call EndWriting first so that two writes of this store don't overlap.
 */
#include "engine/data/Preferences.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <limits>
#include <thread>
#include <utility>

#include "engine/data/FileLock.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Stored.h"

namespace engine {

static constexpr double savedEvery = 5;  // seconds between two writes

namespace {

// One map for each type, as a JSON number doesn't say whether it was an int or a float.
struct StoredPreferences {
    std::map<std::string, int> ints;
    std::map<std::string, float> floats;
    std::map<std::string, std::string> texts;

    RECORD_FIELDS(ints, floats, texts)
};

// The same file for reading, where a player may have put anything.
struct FoundPreferences {
    // Untyped, so that one entry of the wrong type doesn't make the whole record unreadable.
    Value ints, floats, texts;

    RECORD_FIELDS(ints, floats, texts)
};

// Adds the values of this type. Returns false if some have another type.
template <class T> bool Take(const Value& found, auto& values) {
    const ValueTable* table = found.If<ValueTable>();
    if (!table) return found.IsNothing();
    bool complete = true;
    for (const std::pair<Value, Value>& entry : *table) {
        // Each entry is converted on its own, so a wrong one is left out and the rest are kept.
        // emplace doesn't replace: a key in both `ints` and `texts` keeps its int, as Read takes
        // the ints first.
        if (auto fitting = GeneralJson::Read<T>(GeneralJson::Write(entry.second)))
            values.emplace(*entry.first.If<std::string>(), std::move(*fitting));
        else
            complete = false;
    }
    return complete;
}

}  // namespace

PreferenceStore& Preferences() { return World::Current().Module<PreferenceStore>(); }

Found PreferenceStore::Read(const std::filesystem::path& path, Values& values, bool& complete, std::string& problem) {
    FoundPreferences stored;
    const Found found = ReadRecord<GeneralJson>(path, stored, problem);
    if (found != Found::Whole) return found;
    values.clear();
    complete = Take<int>(stored.ints, values);
    // &= calls Take even if an earlier group was incomplete, where && would skip the rest.
    complete &= Take<float>(stored.floats, values);
    complete &= Take<std::string>(stored.texts, values);
    return found;
}

PreferenceStore::PreferenceStore() : path(Files::Root() / "Preferences.json") {
    std::string problem;
    bool complete = true;
    Found found = Read(path, values, complete, problem);
    // Waits up to 5 seconds, as a disk that wakes up takes a moment. The game can't begin before: the preferences say
    // who the player is.
    using namespace std::chrono;
    const auto end = steady_clock::now() + seconds(5);
    while (found == Found::Unreadable && steady_clock::now() < end) {
        std::this_thread::sleep_for(milliseconds(50));
        found = Read(path, values, complete, problem);
    }
    if (found == Found::Unreadable) {
        Log::Error("The preferences cannot be read now: " + problem);
        nextRead = Time().RealNow() + savedEvery;
        // An empty set makes IsKnown false for each key, so that a plain Set doesn't overwrite a
        // stored value that nobody has seen.
        keysReadLater.emplace();
    }
    if (found == Found::Damaged) Log::Error("The preferences cannot be read and begin anew: " + problem);
    if (!complete) Log::Error("Some preferences cannot be read and begin anew.");
    if (found == Found::Damaged || !complete) Files::SetAside(path);
    // The file was set aside, so the values that could be read are now only in memory. Marked as
    // changed, they go into the new file with the next write.
    if (!complete)
        for (auto& [key, value] : values) changes.keys.insert(key);
}

struct PreferenceStore::Writing {
    std::future<std::optional<Values>> stored;
};

PreferenceStore::~PreferenceStore() { Save(); }

auto PreferenceStore::Find(std::string_view key) const -> Values::const_iterator {
    // Notes a key even if it has no value, so that Change also learns that another game has
    // deleted it.
    if (keysRead) keysRead->emplace(key);
    return values.find(key);
}

template <class T> T PreferenceStore::Get(std::string_view key, T otherwise) const {
    const auto entry = Find(key);
    const T* value = entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
    return value ? *value : otherwise;
}
int PreferenceStore::GetInt(std::string_view key, int otherwise) const { return Get(key, otherwise); }
float PreferenceStore::GetFloat(std::string_view key, float otherwise) const { return Get(key, otherwise); }
std::string PreferenceStore::GetText(std::string_view key, std::string_view otherwise) const {
    return Get(key, std::string(otherwise));
}

void PreferenceStore::SetInt(std::string_view key, int value) { Set(key, value); }
void PreferenceStore::SetFloat(std::string_view key, float value) { Set(key, value); }
void PreferenceStore::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool PreferenceStore::IsKnown(std::string_view key) const {
    return !keysReadLater || keysReadLater->contains(std::string(key));
}

void PreferenceStore::Set(std::string_view key, Stored value) {
    auto [entry, isNew] = values.try_emplace(std::string(key));
    // A new entry begins as the int 0. Without the test of `isNew`, SetInt with 0 for a new key
    // would look unchanged and not be written.
    if (!isNew && entry->second == value) return;
    entry->second = std::move(value);
    if (keysRead || IsKnown(key)) changes.Set(std::string(key));
}

static auto Sum(int count, int more) {
    // Adds in 64 bits, as int overflow is undefined: 2147483647 and 1 stay at 2147483647.
    return int(
        std::clamp<int64_t>(int64_t(count) + more, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
static auto Sum(float count, float more) { return count + more; }

// Adds to a number. A value of another type counts as 0.
static void AddTo(auto& value, const auto& more) {
    // The type of the addend decides the type of the result: 0.5 added to the int 5 gives the
    // float 0.5. A text adds nothing.
    std::visit(
        [&]<class T>(const T& difference) {
            const T* count = std::get_if<T>(&value);
            if constexpr (!std::is_same_v<T, std::string>) value = Sum(count ? *count : T(), difference);
        },
        more);
}

template <class T> void PreferenceStore::Count(std::string_view key, T more) {
    if (more == T()) return;
    AddTo(values[std::string(key)], Stored(more));
    // Needs no IsKnown, as the sum is added to whatever the file holds by then.
    changes.Add(std::string(key), more);
}
void PreferenceStore::Add(std::string_view key, int more) { Count(key, more); }
void PreferenceStore::Add(std::string_view key, float more) { Count(key, more); }

void PreferenceStore::Changes::Set(const std::string& key) {
    keys.insert(key);
    // The value to be written includes the sum already. After Add of 5 and Set to 20, a sum left
    // here would make Merge store 25.
    counts.erase(key);
}

// If the key was also set, its value is written as it is here, with the sum included.
void PreferenceStore::Changes::Add(const std::string& key, const Stored& more) {
    if (!keys.contains(key)) AddTo(counts[key], more);
}

void PreferenceStore::Delete(std::string_view key) {
    const auto entry = values.find(key);
    if (entry == values.end()) return;
    values.erase(entry);
    // A key noted as changed but absent from `values` tells Merge to erase it from the file.
    if (keysRead || IsKnown(key)) changes.Set(std::string(key));
}

void PreferenceStore::DeleteAll() {
    values.clear();
    changes = {.cleared = true, .keys = {}, .counts = {}};
    // Nothing in the file is to be kept any more, so all keys can be set as usual.
    keysReadLater.reset();
}

auto PreferenceStore::Merge(const std::filesystem::path& path, const Values& values, const Changes& changes,
                            std::string* problem) -> std::optional<Values> {
    Values all;
    bool complete = true;
    std::string damage;
    const Found found = changes.cleared ? Found::Whole : Read(path, all, complete, damage);
    if (found == Found::Unreadable) {
        if (problem) *problem = damage;
        return {};
    }
    if (found == Found::Damaged) Files::SetAside(path);
    // With no file, or a damaged one that was just set aside, there is nothing to merge into, so
    // `values` are stored in full.
    if (found != Found::Whole) return values;
    for (const std::string& key : changes.keys) {
        const auto own = values.find(key);
        if (own == values.end())
            all.erase(key);
        else
            all.insert_or_assign(key, own->second);
    }
    // Adds to the number in the file, not to the one known here: if this game read 10 and added 3
    // while another made it 12, the result is 15.
    for (const auto& [key, more] : changes.counts) AddTo(all[key], more);
    return all;
}

auto PreferenceStore::Write(const std::filesystem::path& path, const Values& values, const Changes& changes,
                            std::string* problem) -> std::optional<Values> {
    // Held from the reading in Merge until the file is written, or what another game stores in
    // between would be lost.
    const FileLock lock(path);
    std::optional<Values> all = Merge(path, values, changes, problem);
    if (!all) return {};
    StoredPreferences stored;
    for (auto& [key, value] : *all) {
        if (auto* number = std::get_if<int>(&value))
            stored.ints[key] = *number;
        else if (auto* fraction = std::get_if<float>(&value))
            stored.floats[key] = *fraction;
        else
            stored.texts[key] = std::get<std::string>(value);
    }
    if (!Files::Write(path, GeneralJson::Write(stored, JsonStyle::Indented), problem)) all.reset();
    return all;
}

void PreferenceStore::TakeOver(const Values& stored, const std::set<std::string>& keys) {
    for (const std::string& key : keys) {
        if (const auto value = stored.find(key); value != stored.end())
            values.insert_or_assign(key, value->second);
        else
            values.erase(key);
    }
    if (keysReadLater) keysReadLater->insert(keys.begin(), keys.end());
}

// Takes over the sums that are stored now, with what other games have added. Other values stay as this game has set
// them.
void PreferenceStore::TakeOverCounts(const Values& stored, const Changes& written) {
    for (const auto& [key, more] : written.counts) {
        // Set or deleted since the write began, so the state here is newer.
        if (changes.keys.contains(key)) continue;
        Stored& count = values[key] = stored.at(key);
        // Sums added while the thread was writing aren't in `stored` yet. If 15 was stored and 1
        // was added since, the value becomes 16.
        if (const auto since = changes.counts.find(key); since != changes.counts.end()) AddTo(count, since->second);
    }
}

void PreferenceStore::EndWriting() {
    if (!writing) return;
    if (const auto stored = std::exchange(writing, {})->stored.get()) {
        TakeOverCounts(*stored, beingWritten);
    } else {
        Log::Warning("The preferences could not be saved.");
        // Puts the failed changes back beside newer ones: a failed sum of 3 and 1 added since
        // become 4. For a key that was set, Changes::Set drops the sum added since, as its entry
        // in `values` includes it.
        changes.cleared |= beingWritten.cleared;
        for (const auto& [key, more] : beingWritten.counts) changes.Add(key, more);
        for (const std::string& key : beingWritten.keys) changes.Set(key);
    }
    beingWritten = {};
}

bool PreferenceStore::Save() {
    EndWriting();
    if (!changes.Any()) return true;
    std::string problem;
    const auto stored = Write(path, values, changes, &problem);
    if (!stored) {
        Log::Error("The preferences could not be saved: " + problem);
        return false;
    }
    // `changes` is emptied before the call, or TakeOverCounts would take the sums just stored for
    // newer ones and add them twice.
    TakeOverCounts(*stored, std::exchange(changes, {}));
    return true;
}

Storing PreferenceStore::Change(const std::function<bool()>& change) {
    EndWriting();
    const FileLock lock(path);
    std::string problem;
    const auto found = Merge(path, values, changes, &problem);
    if (!found) {
        Log::Error("The preferences cannot be read now: " + problem);
        return Storing::Failed;
    }
    // `change` works on the stored values with this game's pending changes. Its own values wait in
    // `own`, as other keys must stay as they are here.
    Values own = std::exchange(values, *found);
    const Changes changesBefore = changes;
    keysRead.emplace();
    const bool changed = change();
    const auto keys = *std::exchange(keysRead, std::nullopt);
    const auto stored = changed ? Write(path, values, changes, &problem) : found;
    std::swap(own, values);
    TakeOver(stored ? *stored : *found, keys);
    if (!changed) return Storing::Unneeded;
    if (!stored) {
        Log::Error("The preferences could not be saved: " + problem);
        // Drops what `change` has set, but keeps the changes that were waiting before.
        changes = changesBefore;
        return Storing::Failed;
    }
    // `change` may have set keys without reading them, and their values went out with the swap.
    TakeOver(*stored, changes.keys);
    TakeOverCounts(*stored, std::exchange(changes, {}));
    return Storing::Done;
}

void PreferenceStore::EndFrame() {
    if (writing) {
        // Only asks, without waiting. Until the thread is done no other is started.
        if (writing->stored.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        EndWriting();
    }
    if (nextRead && Time().RealNow() >= *nextRead) {
        nextRead = Time().RealNow() + savedEvery;
        if (auto found = Merge(path, values, changes, nullptr)) {
            values.merge(*found);  // values that this run has set are kept
            nextRead.reset();
        }
    }
    if (!changes.Any() || Time().RealNow() < savedAt + savedEvery) return;
    savedAt = Time().RealNow();
    beingWritten = std::exchange(changes, {});
    // The thread gets copies and calls a static method, so the game can go on changing `values`
    // and `changes` meanwhile.
    auto write = [path = path, values = values, written = beingWritten] { return Write(path, values, written); };
    writing.reset(new Writing{std::async(std::launch::async, std::move(write))});
}

}  // namespace engine
