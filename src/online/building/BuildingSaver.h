#pragma once

#include <deque>
#include <future>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/data/Files.h"
#include "online/building/BuildingPart.h"
#include "online/session/Allowance.h"

namespace game::BrevaltCOnline {

// Saves what is built with the construction kit, in one file for each map, and builds it again the next time.
//
// Each device has its own file, and only some devices of a room write theirs ("keepers"). The player who
// opened the room is a keeper. With a code or a password the others are his friends: a friend becomes a keeper when
// what is built here is already in his file, or when he builds something and his file is empty. In a public room a
// guest becomes one only if he builds while he is alone and his file is empty; he is one again when he comes back to
// what he has built that way. All other files stay as they are, since they hold other buildings.
//
// A keeper saves everything that stands at the end. What he has built himself, or brought along in his file, also stays
// in the file if it was destroyed, so that it is there again the next time, unless he, a friend or its builder removed
// it on purpose.
//
// Parts of the file that do not stand yet are built once everything that others have built here has arrived. Parts on a
// plot of the role-play city are left to PlotAreaSaveManager.
class BuildingSaver : public game::Singleton<BuildingSaver> {
public:
    struct SaveData {
        std::vector<BuildingPart::SaveSettings> Data;

        RECORD_FIELDS(Data)
    };

    bool m_UseAutoSaver = false;
    float m_AutoSaverInterval = 60;  // real seconds in which changes gather before they are saved
    bool m_LoadBuildingAtStart = true;
    bool m_SaveBuildingAtExit = true;  // also saves when the scene closes; without changes there is nothing to save
    Event<> OnStartSaveEvent, OnStartLoadingEvent;
    Event<std::vector<BuildingPart*>> OnEndingSaveEvent;
    Event<std::vector<BuildingPart*>, int64_t> OnEndingLoadingEvent;  // milliseconds

    const Files::Path& GetSavePath();
    void Save(const Files::Path& path);
    void Load(const Files::Path& path);
    void ForceSave() { Save(GetSavePath()); }
    void ForceLoad() { Load(GetSavePath()); }

    void Start() override;
    void Update() override;
    void OnSceneClosing() override { OnApplicationQuit(); }
    void OnApplicationQuit() override;

private:
    void NotePlaced(BuildingPart* part);
    void NoteDestroyed(BuildingPart* part);
    static bool IsKept(const BuildingPart& part);  // whether the part belongs in the file: it stands, and not on a plot
    bool IsAlike(const BuildingPart::SaveSettings& record, const BuildingPart& part) const;
    bool BeginsToKeep(const BuildingPart& placed, bool isOfHisFile) const;
    bool IsTimeToPutUp() const;
    void PutUpMissing();
    SaveData Records() const;  // the records for the file
    void BeginSaving(const Files::Path& path);
    void EndSaving();  // waits until the file is written
    bool MayReplaceFile();
    // Also keeps what another game of this player has added to the file since it was `known`.
    static bool Write(const Files::Path& path, SaveData records, const SaveData& known);

    float m_TimerAutoSave = 0;
    Files::Path m_SavePath;
    // The player's own parts are in one of these three lists, as the file is to hold them.
    std::unordered_map<const BuildingPart*, BuildingPart::SaveSettings> ownParts;  // parts that stand
    std::vector<BuildingPart::SaveSettings> gone;    // parts that were destroyed, or cannot be built here
    std::deque<BuildingPart::SaveSettings> missing;  // parts from the file that are still to be built
    Allowance pace{80, 1500};  // limits how fast missing parts are built: the server refuses more objects
    SaveData known;            // contents of the file when this game last read or wrote it
    SaveData beingSaved;       // becomes `known` once the file is written
    bool hasHouse = false;     // the file was not empty at the start
    double lastPlaced = 0;     // real time at which anybody's part was last placed
    bool keeps = false;        // this device is a keeper; it stays one while the scene is open
    bool unsaved = false;      // something has changed since the file was written
    bool hasQuit = false;
    bool unread = false;       // the file exists but cannot be read now: it is not overwritten, and read again later
    double nextTry = 0;        // real time at which the file is read again
    std::future<bool> saving;  // writes the file in the background; answers whether that went well
};

}  // namespace game::BrevaltCOnline
