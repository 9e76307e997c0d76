#include "engine/data/Preferences.h"

#include <future>
#include <utility>

#include "engine/data/FileLock.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

static constexpr double savedEvery = 5;  // seconds

namespace {

struct StoredPreferences {
    std::map<std::string, int> ints;
    std::map<std::string, float> floats;
    std::map<std::string, std::string> texts;

    RECORD_FIELDS(ints, floats, texts)
};

// The same as it is read: whatever somebody has put there.
struct FoundPreferences {
    Value ints, floats, texts;

    RECORD_FIELDS(ints, floats, texts)
};

// Adds the values of this kind. Answers whether all were.
template <class T> bool Add(const Value& found, auto& values) {
    const ValueTable* table = found.If<ValueTable>();
    if (!table) return found.IsNothing();
    bool complete = true;
    for (const std::pair<Value, Value>& entry : *table) {
        if (auto fitting = GeneralJson::Read<T>(GeneralJson::Write(entry.second)))
            values.emplace(*entry.first.If<std::string>(), std::move(*fitting));
        else
            complete = false;
    }
    return complete;
}

}  // namespace

PreferenceStore& Preferences() { return World::Current().Module<PreferenceStore>(); }

auto PreferenceStore::Read(const std::filesystem::path& path, bool& complete, std::string& problem)
    -> std::optional<Values> {
    const auto text = Files::Read(path, &problem);
    const auto found = text ? GeneralJson::Read<FoundPreferences>(*text, &problem) : std::nullopt;
    if (!found) return {};
    Values values;
    complete = Add<int>(found->ints, values);
    complete &= Add<float>(found->floats, values);
    complete &= Add<std::string>(found->texts, values);
    return values;
}

PreferenceStore::PreferenceStore() : path(Files::Root() / "Preferences.json") {
    std::string problem;
    bool complete = true;
    if (auto stored = Read(path, complete, problem)) {
        values = std::move(*stored);
        if (complete) return;
        Log::Error("Some preferences cannot be read and begin anew.");
        Files::SetAside(path);
        for (auto& [key, value] : values) changes.keys.insert(key);
    } else if (!problem.empty()) {
        Log::Error("The preferences cannot be read and begin anew: " + problem);
        Files::SetAside(path);
    }
}

struct PreferenceStore::Writing {
    std::future<bool> worked;
};

PreferenceStore::~PreferenceStore() { Save(); }

template <class T> static T Get(const auto& values, std::string_view key, T otherwise) {
    const auto entry = values.find(key);
    const T* value = entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
    return value ? *value : otherwise;
}
int PreferenceStore::GetInt(std::string_view key, int otherwise) const { return Get(values, key, otherwise); }
float PreferenceStore::GetFloat(std::string_view key, float otherwise) const { return Get(values, key, otherwise); }
std::string PreferenceStore::GetText(std::string_view key, std::string_view otherwise) const {
    return Get(values, key, std::string(otherwise));
}

void PreferenceStore::SetInt(std::string_view key, int value) { Set(key, value); }
void PreferenceStore::SetFloat(std::string_view key, float value) { Set(key, value); }
void PreferenceStore::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void PreferenceStore::Set(std::string_view key, Stored value) {
    auto [entry, isNew] = values.try_emplace(std::string(key));
    if (!isNew && entry->second == value) return;
    entry->second = std::move(value);
    changes.keys.emplace(key);
}

void PreferenceStore::Delete(std::string_view key) {
    const auto entry = values.find(key);
    if (entry == values.end()) return;
    values.erase(entry);
    changes.keys.emplace(key);
}

void PreferenceStore::DeleteAll() {
    values.clear();
    changes = {.cleared = true, .keys = {}};
}

bool PreferenceStore::Write(const std::filesystem::path& path, const Values& values, const Changes& changes,
                            std::string* problem) {
    const FileLock lock(path);
    bool complete = true;
    std::string damage;
    Values all = changes.cleared ? Values() : Read(path, complete, damage).value_or(values);
    for (const std::string& key : changes.keys) {
        const auto own = values.find(key);
        if (own == values.end())
            all.erase(key);
        else
            all.insert_or_assign(key, own->second);
    }
    StoredPreferences stored;
    for (auto& [key, value] : all) {
        if (auto* number = std::get_if<int>(&value))
            stored.ints[key] = *number;
        else if (auto* fraction = std::get_if<float>(&value))
            stored.floats[key] = *fraction;
        else
            stored.texts[key] = std::get<std::string>(value);
    }
    return Files::Write(path, GeneralJson::Write(stored, JsonStyle::Indented), problem);
}

void PreferenceStore::EndWriting() {
    if (!writing) return;
    if (!std::exchange(writing, {})->worked.get()) {
        Log::Warning("The preferences could not be saved.");
        changes.cleared |= beingWritten.cleared;
        changes.keys.merge(beingWritten.keys);
    }
    beingWritten = {};
}

bool PreferenceStore::Save() {
    EndWriting();
    if (!changes.Any()) return true;
    std::string problem;
    if (Write(path, values, changes, &problem)) {
        changes = {};
        return true;
    }
    Log::Error("The preferences could not be saved: " + problem);
    return false;
}

void PreferenceStore::EndFrame() {
    if (writing) {
        if (writing->worked.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        EndWriting();
    }
    if (!changes.Any() || Time().RealNow() < savedAt + savedEvery) return;
    savedAt = Time().RealNow();
    beingWritten = std::exchange(changes, {});
    auto write = [path = path, values = values, written = beingWritten] { return Write(path, values, written); };
    writing.reset(new Writing{std::async(std::launch::async, std::move(write))});
}

}  // namespace engine
