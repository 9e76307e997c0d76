#include "online/building/BuildingSaver.h"

#include <chrono>

#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/building/BuildingManager.h"
#include "online/session/Authority.h"

namespace game::BrevaltCOnline {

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

void BuildingSaver::Update() {
    if (!m_UseAutoSaver) return;
    m_TimerAutoSave -= Time().Delta();
    if (m_TimerAutoSave > 0) return;
    ForceSave();
    m_TimerAutoSave = m_AutoSaverInterval;
}

void BuildingSaver::LateUpdate() {
    if (changed) TakeRecords();
}

void BuildingSaver::OnApplicationQuit() {
    if (m_SaveBuildingAtExit) ForceSave();
    saved = true;
}

void BuildingSaver::OnDestroy() {
    if (m_SaveBuildingAtExit && !saved && keeps) Write(m_SavePath);
}

void BuildingSaver::TakeRecords() {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    changed = false;
    records.Data.clear();
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && part->State() != BuildingPart::StateType::PREVIEW && part->State() != BuildingPart::StateType::NONE)
            records.Data.push_back(part->GetSaveData());
    records.Data.insert(records.Data.end(), unknown.begin(), unknown.end());
}

bool BuildingSaver::Write(const Files::Path& path) const {
    if (records.Data.empty()) return Files::Delete(path);
    return Files::Write(path, PlainJson::Write(records));
}

void BuildingSaver::Save(const Files::Path& path) {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    OnStartSaveEvent();
    TakeRecords();
    if (Write(path) && !records.Data.empty())
        Log::Info("<b>Brevalt</b> : Save of " + std::to_string(records.Data.size()) + " Building Parts.");
    std::vector<BuildingPart*> parts;
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && part->State() == BuildingPart::StateType::PLACED) parts.push_back(part.Get());
    OnEndingSaveEvent(parts);
}

void BuildingSaver::Load(const Files::Path& path) {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    std::string problem;
    const auto text = Files::Read(path, &problem);
    const auto data = text ? PlainJson::Read<SaveData>(*text, &problem) : std::nullopt;
    if (!problem.empty()) {
        Log::Error("The buildings of " + path.filename().string() + " cannot be read: " + problem);
        Files::SetAside(path);
    }
    if (!data) return;
    const auto began = std::chrono::steady_clock::now();
    OnStartLoadingEvent();
    std::vector<BuildingPart*> parts;
    for (const BuildingPart::SaveSettings& record : data->Data) {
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
    changed = true;
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - began);
    OnEndingLoadingEvent(parts, time.count());
    if (parts.empty()) return;
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%.2f", double(time.count()) / 1000);
    Log::Info("Loading of " + std::to_string(parts.size()) + " Building Parts in " + seconds + " seconds.");
}

}  // namespace game::BrevaltCOnline
