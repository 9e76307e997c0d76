#include "online/building/BuildingSaver.h"

#include <algorithm>
#include <chrono>

#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Stored.h"
#include "engine/net/RealtimeClient.h"
#include "online/building/BuildingManager.h"
#include "online/session/Authority.h"

namespace game::BrevaltCOnline {

static bool IsSame(const BuildingPart::SaveSettings& a, const BuildingPart::SaveSettings& b) {
    return a.m_Identifier == b.m_Identifier && a.m_Position == b.m_Position && a.m_Rotation == b.m_Rotation &&
           a.m_Scale == b.m_Scale;
}

const Files::Path& BuildingSaver::GetSavePath() {
    if (m_SavePath.empty()) {
        std::string scene = CustomGameplayTools::GetActiveSceneName();
        std::erase(scene, ' ');
        m_SavePath = Files::Root() / ("data_" + Files::PlainName(scene).value_or("") + "_save.txt");
    }
    return m_SavePath;
}

void BuildingSaver::Start() {
    m_SavePath.clear();
    GetSavePath();  // while the scene is there to be asked for its name
    m_TimerAutoSave = m_AutoSaverInterval;
    if (const auto manager = BuildingManager::Instance()) {
        manager->OnPlacingBuildingPartEvent.Add(*this, &BuildingSaver::NoteChange);
        manager->OnDestroyingBuildingPartEvent.Add(*this, &BuildingSaver::NoteChange);
    }
    keeps = DecidesForRoom();
    if (m_LoadBuildingAtStart) Load(m_SavePath);
}

// At the end what was built meanwhile joins what the file holds.
bool BuildingSaver::MayReplaceFile() {
    if (!unread) return true;
    SaveData former;
    std::string problem;
    if (ReadRecord<PlainJson>(m_SavePath, former, problem) == Found::Unreadable) return false;
    unread = false;
    for (auto* list : {&unknown, &records.Data}) list->insert(list->end(), former.Data.begin(), former.Data.end());
    return true;
}

// No frame waits for the disk.
void BuildingSaver::Update() {
    if (saving.valid()) {
        if (saving.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        EndSaving();
    }
    if (unread && Time().RealNow() >= nextTry) Load(m_SavePath);
    if (!m_UseAutoSaver || !unsaved || unread || hasQuit) return;
    m_TimerAutoSave -= Time().RealDelta();
    if (m_TimerAutoSave > 0) return;
    m_TimerAutoSave = m_AutoSaverInterval;
    BeginSaving(m_SavePath);
}

void BuildingSaver::LateUpdate() {
    if (changed) TakeRecords();
}

void BuildingSaver::OnApplicationQuit() {
    EndSaving();
    if (changed) TakeRecords();
    if (m_SaveBuildingAtExit && unsaved) ForceSave();
    hasQuit = true;
}

void BuildingSaver::OnDestroy() {
    EndSaving();
    if (m_SaveBuildingAtExit && !hasQuit && unsaved && MayReplaceFile()) Write(m_SavePath, records);
}

void BuildingSaver::TakeRecords() {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    changed = false;
    std::vector<BuildingPart::SaveSettings> now;
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && part->State() != BuildingPart::StateType::PREVIEW && part->State() != BuildingPart::StateType::NONE)
            now.push_back(part->GetSaveData());
    now.insert(now.end(), unknown.begin(), unknown.end());
    if (std::ranges::equal(now, records.Data, IsSame)) return;
    records.Data = std::move(now);
    unsaved = true;
}

bool BuildingSaver::Write(const Files::Path& path, const SaveData& records) {
    if (records.Data.empty()) return Files::Delete(path);
    return Files::Write(path, PlainJson::Write(records));
}

void BuildingSaver::Save(const Files::Path& path) {
    BeginSaving(path);
    EndSaving();
}

void BuildingSaver::BeginSaving(const Files::Path& path) {
    if (!BuildingManager::Instance() || !keeps || (path == m_SavePath && !MayReplaceFile())) return;
    EndSaving();
    OnStartSaveEvent();
    TakeRecords();
    if (path == m_SavePath) unsaved = false;
    saving = std::async(std::launch::async, [path, now = records] { return Write(path, now); });
}

void BuildingSaver::EndSaving() {
    if (!saving.valid()) return;
    if (!saving.get())
        unsaved = true;
    else if (!records.Data.empty())
        Log::Info("<b>Brevalt</b> : Save of " + std::to_string(records.Data.size()) + " Building Parts.");
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    std::vector<BuildingPart*> parts;
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && part->State() == BuildingPart::StateType::PLACED) parts.push_back(part.Get());
    OnEndingSaveEvent(parts);
}

void BuildingSaver::Load(const Files::Path& path) {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    SaveData data;
    std::string problem;
    const Found found = ReadRecord<PlainJson>(path, data, problem);
    if (!problem.empty()) Log::Error("The buildings of " + path.filename().string() + " cannot be read: " + problem);
    if (found == Found::Damaged) Files::SetAside(path);
    if (path == m_SavePath) {
        constexpr double pause = 5;  // seconds
        unread = found == Found::Unreadable;
        nextTry = Time().RealNow() + pause;
    }
    if (found != Found::Whole) return;
    const auto began = std::chrono::steady_clock::now();
    OnStartLoadingEvent();
    std::vector<BuildingPart*> parts;
    for (const BuildingPart::SaveSettings& record : data.Data) {
        const BuildingPart* original = manager->GetBuildingPartByIdentifier(record.m_Identifier);
        if (!original) {
            Log::Warning("<b>Brevalt</b> : The Building Part reference with the name: <b>" + record.m_Name +
                         "</b> does not exists in Building Manager.");
            unknown.push_back(record);
        } else if (record.m_Position.IsFinite() && record.m_Rotation.IsFinite() && record.m_Scale.IsFinite()) {
            if (auto* part = manager->PlaceBuildingPart(original, record.m_Position, record.m_Rotation, record.m_Scale))
                parts.push_back(part);
        }
    }
    if (path == m_SavePath) {  // so far nothing differs from it
        records.Data.clear();
        for (const BuildingPart* part : parts) records.Data.push_back(part->GetSaveData());
        records.Data.insert(records.Data.end(), unknown.begin(), unknown.end());
    }
    changed = true;
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - began);
    OnEndingLoadingEvent(parts, time.count());
    if (parts.empty()) return;
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%.2f", double(time.count()) / 1000);
    Log::Info("Loading of " + std::to_string(parts.size()) + " Building Parts in " + seconds + " seconds.");
}

}  // namespace game::BrevaltCOnline
