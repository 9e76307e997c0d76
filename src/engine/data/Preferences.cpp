#include "engine/data/Preferences.h"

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

PreferenceStore::PreferenceStore() : path(Files::Root() / "Preferences.json") {
    std::string problem;
    const auto text = Files::Read(path, &problem);
    std::optional<FoundPreferences> stored;
    if (text) stored = GeneralJson::Read<FoundPreferences>(*text, &problem);
    if (stored) {
        bool complete = Add<int>(stored->ints, values);
        complete &= Add<float>(stored->floats, values);
        complete &= Add<std::string>(stored->texts, values);
        if (complete) return;
        Log::Error("Some preferences cannot be read and begin anew.");
        Files::SetAside(path);
        changed = true;
    } else if (!problem.empty()) {
        Log::Error("The preferences cannot be read and begin anew: " + problem);
        Files::SetAside(path);
    }
}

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

void PreferenceStore::Set(std::string_view key, Stored value) {
    auto [entry, isNew] = values.try_emplace(std::string(key));
    if (!isNew && entry->second == value) return;
    entry->second = std::move(value);
    changed = true;
}

void PreferenceStore::Delete(std::string_view key) {
    const auto entry = values.find(key);
    if (entry == values.end()) return;
    values.erase(entry);
    changed = true;
}

void PreferenceStore::DeleteAll() {
    changed = changed || !values.empty();
    values.clear();
}

std::string PreferenceStore::ToText() const {
    StoredPreferences stored;
    for (auto& [key, value] : values) {
        if (auto* number = std::get_if<int>(&value))
            stored.ints[key] = *number;
        else if (auto* fraction = std::get_if<float>(&value))
            stored.floats[key] = *fraction;
        else
            stored.texts[key] = std::get<std::string>(value);
    }
    return GeneralJson::Write(stored, JsonStyle::Indented);
}

void PreferenceStore::EndWriting() {
    if (!writing.valid() || writing.get()) return;
    Log::Warning("The preferences could not be saved.");
    changed = true;
}

bool PreferenceStore::Save() {
    EndWriting();
    std::string problem;
    if (changed) changed = !Files::Write(path, ToText(), &problem);
    if (changed) Log::Error("The preferences could not be saved: " + problem);
    return !changed;
}

void PreferenceStore::EndFrame() {
    if (writing.valid()) {
        if (writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        EndWriting();
    }
    if (!changed || Time().RealNow() < savedAt + savedEvery) return;
    savedAt = Time().RealNow();
    changed = false;
    writing = std::async(std::launch::async, [path = path, text = ToText()] { return Files::Write(path, text); });
}

}  // namespace engine
