#include "online/building/BuildingSaver.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Stored.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/building/BuildingManager.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/session/NetCore.h"

namespace game::BrevaltCOnline {

using TarnwickOnline::NetCore;

// He had to know a code or a password to come in. What a room says of itself may be a stranger's lie.
static bool IsAmongFriends(const Room& room) {
    using Codes = TarnwickOnline::MultiplayerLobbyInviteCodeUtility;
    return !NetCore::LastSelectedRoom().Password.empty() || Codes::CurrentInviteCode() == room.Name();
}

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
        manager->OnPlacingBuildingPartEvent.Add(*this, &BuildingSaver::NotePlaced);
        manager->OnDestroyingBuildingPartEvent.Add(*this, &BuildingSaver::NoteDestroyed);
    }
    keeps = !NetCore::IsOnline() || Realtime().Me().HasOpenedRoom();
    const bool isNew = !Realtime().InRoom() || Realtime().Me().Number() == 1;
    lastPlaced = isNew ? -INFINITY : Time().RealNow();  // else what others have built is on its way
    if (m_LoadBuildingAtStart) Load(m_SavePath);
}

// --- Who keeps what stands ---

// Two kinds of wall that fill one gap are alike, too.
bool BuildingSaver::IsAlike(const BuildingPart::SaveSettings& record, const BuildingPart& part) const {
    constexpr float nearest = 0.05f;  // metres
    if (Vector3::Distance(record.m_Position, part.transform.Position()) >= nearest) return false;
    const BuildingPart* original = BuildingManager::Instance()->GetBuildingPartByIdentifier(record.m_Identifier);
    return original && original->m_GeneralSettings.m_Type == part.m_GeneralSettings.m_Type;
}

void BuildingSaver::NotePlaced(BuildingPart* part) {
    changed = true;
    lastPlaced = Time().RealNow();
    const auto isIt = [&](const auto& record) { return IsAlike(record, *part); };
    const bool isOfHisFile = std::erase_if(missing, isIt) > 0;
    std::erase_if(unseen, isIt);
    keeps = keeps || BeginsToKeep(*part, isOfHisFile);
}

// The host can make everything vanish, if his game is a changed one.
void BuildingSaver::NoteDestroyed(BuildingPart* part) {
    changed = true;
    const Room* room = Realtime().CurrentRoom();
    if (room && keeps && IsKept(*part) && !part->isTakenAway && !part->MayDemolish(room->Host()))
        unseen.push_back(part->GetSaveData());
}

// In a public room only who has kept nothing so far: what strangers add to a house would stand there for good.
bool BuildingSaver::BeginsToKeep(const BuildingPart& placed, bool isOfHisFile) const {
    const Room* room = Realtime().CurrentRoom();
    if (!room || unread) return false;
    const bool isAmongFriends = IsAmongFriends(*room);
    if (hasHouse) return isAmongFriends && isOfHisFile;
    const NetworkView* view = ViewOf(placed.gameObject);
    const bool isHis = view && view->Creator() == Realtime().Me().Number();
    return isHis && (isAmongFriends || room->PlayerCount() == 1) &&
           !PlotArea::IsInsideAnyPlot(placed.transform.Position());
}

// What others have built, or bring along as well, arrives over seconds. So they take turns.
bool BuildingSaver::IsTimeToPutUp() const {
    constexpr double pause = 3;  // seconds
    const Room* room = Realtime().CurrentRoom();
    const auto turn = room ? std::ranges::find(room->Players(), true, &Player::IsMe) - room->Players().begin() : 0;
    return Time().RealNow() >= lastPlaced + pause * double(turn + 1);
}

// --- The file ---

// At the end what was built meanwhile joins what the file holds.
bool BuildingSaver::MayReplaceFile() {
    if (!unread) return true;
    SaveData former;
    std::string problem;
    if (ReadRecord<PlainJson>(m_SavePath, former, problem) == Found::Unreadable) return false;
    unread = false;
    for (auto* list : {&unseen, &records.Data}) list->insert(list->end(), former.Data.begin(), former.Data.end());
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
    if (keeps && !missing.empty() && IsTimeToPutUp()) PutUpMissing();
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

bool BuildingSaver::IsKept(const BuildingPart& part) {
    return part.IsStanding() && !PlotArea::IsInsideAnyPlot(part.transform.Position()) &&
           !PlotAreaSaveManager::IsOfHouse(part);
}

void BuildingSaver::TakeRecords() {
    const auto manager = BuildingManager::Instance();
    if (!manager || !keeps) return;
    changed = false;
    std::vector<BuildingPart::SaveSettings> now;
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && IsKept(*part)) now.push_back(part->GetSaveData());
    now.insert(now.end(), missing.begin(), missing.end());
    now.insert(now.end(), unseen.begin(), unseen.end());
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
    if (!manager) return;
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
    for (const BuildingPart::SaveSettings& record : data.Data) {
        if (!manager->GetBuildingPartByIdentifier(record.m_Identifier)) {
            Log::Warning("<b>Brevalt</b> : The Building Part reference with the name: <b>" + record.m_Name +
                         "</b> does not exists in Building Manager.");
            unseen.push_back(record);
        } else if (record.m_Position.IsFinite() && record.m_Rotation.IsFinite() && record.m_Scale.IsFinite() &&
                   !PlotArea::IsInsideAnyPlot(record.m_Position)) {
            missing.push_back(record);
        }
    }
    if (path == m_SavePath) {
        hasHouse = !missing.empty() || !unseen.empty();
        records.Data.assign(missing.begin(), missing.end());
        records.Data.insert(records.Data.end(), unseen.begin(), unseen.end());
    } else {
        changed = true;
    }
    for (const Ref<BuildingPart>& part : std::vector(manager->RegisteredBuildingParts()))
        if (part && part->State() == BuildingPart::StateType::PLACED) NotePlaced(part.Get());
}

void BuildingSaver::PutUpMissing() {
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    const auto began = std::chrono::steady_clock::now();
    OnStartLoadingEvent();
    std::vector<BuildingPart*> parts;
    records.Data.resize(records.Data.size() - missing.size() - unseen.size());
    while (!missing.empty() && pace.Take(0)) {  // each that stands takes its doubles from the list
        const BuildingPart::SaveSettings record = missing.front();
        missing.pop_front();
        const BuildingPart* original = manager->GetBuildingPartByIdentifier(record.m_Identifier);
        if (auto* part = manager->PlaceBuildingPart(original, record.m_Position, record.m_Rotation, record.m_Scale))
            parts.push_back(part);
        else
            unseen.push_back(record);
    }
    for (const BuildingPart* part : parts) records.Data.push_back(part->GetSaveData());
    records.Data.insert(records.Data.end(), missing.begin(), missing.end());
    records.Data.insert(records.Data.end(), unseen.begin(), unseen.end());
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - began);
    OnEndingLoadingEvent(parts, time.count());
    if (parts.empty()) return;
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%.2f", double(time.count()) / 1000);
    Log::Info("Loading of " + std::to_string(parts.size()) + " Building Parts in " + seconds + " seconds.");
}

}  // namespace game::BrevaltCOnline
