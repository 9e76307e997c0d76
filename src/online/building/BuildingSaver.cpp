#include "online/building/BuildingSaver.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/FileLock.h"
#include "engine/data/Stored.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/building/BuildingManager.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/session/Belongings.h"
#include "online/session/NetCore.h"

namespace game::BrevaltCOnline {

using TarnwickOnline::NetCore;

static constexpr float nearest = 0.05f;  // metres between two parts in different places

// Whether everybody had to know a code or a password to enter. Asks what this game knows, not the properties of the
// room: any host can write those.
static bool IsAmongFriends() {
    using Codes = TarnwickOnline::MultiplayerLobbyInviteCodeUtility;
    const Room* room = Realtime().CurrentRoom();
    return room && (!NetCore::LastSelectedRoom().Password.empty() || Codes::CurrentInviteCode() == room->Name());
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
    GetSavePath();  // now, as the scene can no longer be asked for its name when it closes
    m_TimerAutoSave = m_AutoSaverInterval;
    if (const auto manager = BuildingManager::Instance()) {
        manager->OnPlacingBuildingPartEvent.Add(*this, &BuildingSaver::NotePlaced);
        manager->OnDestroyingBuildingPartEvent.Add(*this, &BuildingSaver::NoteDestroyed);
    }
    keeps = !GameStatus::IsOnline() || Realtime().Me().HasOpenedRoom();
    const bool isNew = !Realtime().InRoom() || Realtime().Me().Number() == 1;
    lastPlaced = isNew ? -INFINITY : Time().RealNow();  // in an older room the parts of the others are still arriving
    if (m_LoadBuildingAtStart) Load(m_SavePath);
}

// --- Which device saves the buildings ---

// Whether the part stands where the record says and is of the same type. Its kind may differ, such as a window for a
// wall.
bool BuildingSaver::IsAlike(const BuildingPart::SaveSettings& record, const BuildingPart& part) const {
    if (Vector3::Distance(record.m_Position, part.transform.Position()) >= nearest) return false;
    const BuildingPart* original = BuildingManager::Instance()->GetBuildingPartByIdentifier(record.m_Identifier);
    return original && original->m_GeneralSettings.m_Type == part.m_GeneralSettings.m_Type;
}

void BuildingSaver::NotePlaced(BuildingPart* part) {
    unsaved = true;
    lastPlaced = Time().RealNow();
    const NetworkView* view = ViewOf(part->gameObject);
    if (!view || HasPlaced(Realtime().Me(), view->Creator())) ownParts[part] = part->GetSaveData();
    const auto isIt = [&](const BuildingPart::SaveSettings& record) {
        if (!IsAlike(record, *part)) return false;
        // If a stranger has replaced the player's part with another one, the player's stays in the file.
        ownParts.try_emplace(part, IsAmongFriends() ? part->GetSaveData() : record);
        return true;
    };
    const bool isOfHisFile = std::erase_if(missing, isIt) > 0;
    std::erase_if(gone, isIt);
    keeps = keeps || BeginsToKeep(*part, isOfHisFile);
}

void BuildingSaver::NoteDestroyed(BuildingPart* part) {
    const auto record = ownParts.extract(part);
    if (!IsKept(*part)) return;
    unsaved = true;
    const auto taker = part->takenAwayBy;
    if (!record || (taker && (taker == Realtime().Me().Number() || IsAmongFriends()))) return;
    // The record counts: a stranger may have set a part of his own in its place.
    if (!BuildersMark::Proves(part->shownSecret, record.mapped().m_BuildersMark)) gone.push_back(record.mapped());
}

// Returns whether this device becomes a keeper now; see the class. A guest of a public room whose file already holds
// buildings becomes one only where he has built these himself: what strangers add elsewhere would stay in his file for
// good.
bool BuildingSaver::BeginsToKeep(const BuildingPart& placed, bool isOfHisFile) const {
    const Room* room = Realtime().CurrentRoom();
    if (!room || unread) return false;
    const NetworkView* view = ViewOf(placed.gameObject);
    const int builder = view ? view->Creator() : 0;
    const Player& me = Realtime().Me();
    if (hasHouse) return isOfHisFile && (IsAmongFriends() || me.Had(builder));
    return builder == me.Number() && (IsAmongFriends() || room->PlayerCount() == 1) && IsKept(placed);
}

// Whether nothing was placed for some seconds. What stands in the room arrives bit by bit, and friends may build the
// same house from their files, so each player waits a little longer than the one before him.
bool BuildingSaver::IsTimeToPutUp() const {
    constexpr double pause = 3;  // seconds
    const Room* room = Realtime().CurrentRoom();
    const auto turn = room ? std::ranges::find(room->Players(), true, &Player::IsMe) - room->Players().begin() : 0;
    return Time().RealNow() >= lastPlaced + pause * double(turn + 1);
}

// --- The file ---

// False while the file cannot be read. Once it can, its parts are added to what is going to be written.
bool BuildingSaver::MayReplaceFile() {
    if (!unread) return true;
    SaveData former;
    std::string problem;
    if (ReadRecord<PlainJson>(m_SavePath, former, problem) == Found::Unreadable) return false;
    unread = false;
    gone.insert(gone.end(), former.Data.begin(), former.Data.end());
    known = std::move(former);
    return true;
}

void BuildingSaver::Update() {
    if (keeps && !missing.empty() && IsTimeToPutUp()) PutUpMissing();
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

void BuildingSaver::OnApplicationQuit() {
    EndSaving();
    if (m_SaveBuildingAtExit && unsaved && !hasQuit) ForceSave();
    hasQuit = true;
}

bool BuildingSaver::IsKept(const BuildingPart& part) {
    return part.IsStanding() && !PlotArea::IsInsideAnyPlot(part.transform.Position()) &&
           !PlotAreaSaveManager::IsOfHouse(part);
}

BuildingSaver::SaveData BuildingSaver::Records() const {
    SaveData all;
    for (const Ref<BuildingPart>& part : BuildingManager::Instance()->RegisteredBuildingParts())
        if (part && IsKept(*part)) {
            const auto record = ownParts.find(part.Get());
            all.Data.push_back(record == ownParts.end() ? part->GetSaveData() : record->second);
        }
    all.Data.insert(all.Data.end(), missing.begin(), missing.end());
    all.Data.insert(all.Data.end(), gone.begin(), gone.end());
    return all;
}

bool BuildingSaver::Write(const Files::Path& path, SaveData records, const SaveData& known) {
    const FileLock lock(path);
    SaveData stored;
    std::string problem;
    if (ReadRecord<PlainJson>(path, stored, problem) == Found::Unreadable) return false;
    for (const BuildingPart::SaveSettings& part : stored.Data) {
        const auto isIt = [&](const BuildingPart::SaveSettings& other) {
            return Vector3::Distance(part.m_Position, other.m_Position) < nearest &&
                   part.m_Identifier == other.m_Identifier;
        };
        if (std::ranges::none_of(known.Data, isIt) && std::ranges::none_of(records.Data, isIt))
            records.Data.push_back(part);
    }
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
    if (path == m_SavePath) unsaved = false;
    beingSaved = Records();
    saving =
        std::async(std::launch::async, [path, now = beingSaved, before = known] { return Write(path, now, before); });
}

void BuildingSaver::EndSaving() {
    if (!saving.valid()) return;
    const bool isStored = saving.get();
    unsaved = unsaved || !isStored;
    if (isStored) known = std::move(beingSaved);
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    std::vector<BuildingPart*> parts;
    for (const Ref<BuildingPart>& part : manager->RegisteredBuildingParts())
        if (part && part->State() == BuildingPart::StateType::PLACED) parts.push_back(part.Get());
    if (isStored && !parts.empty())
        Log::Info("<b>Brevalt</b> : Save of " + std::to_string(parts.size()) + " Building Parts.");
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
        known = data;
    }
    for (const BuildingPart::SaveSettings& record : data.Data) {
        if (!manager->GetBuildingPartByIdentifier(record.m_Identifier)) {
            Log::Warning("<b>Brevalt</b> : The Building Part reference with the name: <b>" + record.m_Name +
                         "</b> does not exists in Building Manager.");
            gone.push_back(record);
        } else if (record.m_Position.IsFinite() && record.m_Rotation.IsFinite() && record.m_Scale.IsFinite() &&
                   !PlotArea::IsInsideAnyPlot(record.m_Position)) {
            missing.push_back(record);
        }
    }
    // Lower parts are built first, as a part falls only with older ones: see BuildingPhysicsCondition::OnDestroying.
    std::ranges::stable_sort(missing, {}, [](const auto& record) { return record.m_Position.y; });
    if (path == m_SavePath)
        hasHouse = !missing.empty() || !gone.empty();
    else
        unsaved = true;
    for (const Ref<BuildingPart>& part : std::vector(manager->RegisteredBuildingParts()))
        if (part && part->State() == BuildingPart::StateType::PLACED) NotePlaced(part.Get());
}

void BuildingSaver::PutUpMissing() {
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    const auto began = std::chrono::steady_clock::now();
    OnStartLoadingEvent();
    std::vector<BuildingPart*> parts;
    const bool wasUnsaved = unsaved;
    while (!missing.empty() && pace.Take(0)) {  // NotePlaced removes records of the same place from the list
        const BuildingPart::SaveSettings record = missing.front();
        missing.pop_front();
        const BuildingPart* original = manager->GetBuildingPartByIdentifier(record.m_Identifier);
        if (auto* part = manager->PlaceBuildingPart(original, record.m_Position, record.m_Rotation, record.m_Scale,
                                                    true, record.m_BuildersMark))
            parts.push_back(part);
        else
            gone.push_back(record);
    }
    unsaved = wasUnsaved;  // the file already holds these parts
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - began);
    OnEndingLoadingEvent(parts, time.count());
    if (parts.empty()) return;
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%.2f", double(time.count()) / 1000);
    Log::Info("Loading of " + std::to_string(parts.size()) + " Building Parts in " + seconds + " seconds.");
}

}  // namespace game::BrevaltCOnline
