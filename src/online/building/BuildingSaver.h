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

// Keeps what stands in a scene from one time to the next, whoever has built it. Who opened the room does, also when he
// comes back to it. His friends, who know a code or a password, do, too, if what they have kept stands there, or once
// they build and have kept nothing yet; in a public room only who has kept nothing yet and builds there alone. All
// others leave their own files alone: they hold other buildings.
//
// What he has built himself or brought along leaves his file only by his own hand, and among friends by anybody's:
// whatever else becomes of it, it stands there again the next time. What strangers build is kept if it stands in the
// end.
//
// What a keeper's file holds and doesn't stand is put up once. What lies on a plot belongs to the plot, which keeps it.
class BuildingSaver : public game::Singleton<BuildingSaver> {
public:
    struct SaveData {
        std::vector<BuildingPart::SaveSettings> Data;

        RECORD_FIELDS(Data)
    };

    bool m_UseAutoSaver = false;
    float m_AutoSaverInterval = 60;  // real seconds in which changes gather before they are saved
    bool m_LoadBuildingAtStart = true;
    bool m_SaveBuildingAtExit = true;  // also when the scene closes; without changes there is nothing to save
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
    static bool IsKept(const BuildingPart& part);  // it stands, and is not of a plot
    bool IsAlike(const BuildingPart::SaveSettings& record, const BuildingPart& part) const;
    bool BeginsToKeep(const BuildingPart& placed, bool isOfHisFile) const;
    bool IsTimeToPutUp() const;
    void PutUpMissing();
    SaveData Records() const;  // what the file is to hold
    void BeginSaving(const Files::Path& path);
    void EndSaving();  // waits for the disk
    bool MayReplaceFile();
    static bool Write(const Files::Path& path, const SaveData& records);

    float m_TimerAutoSave = 0;
    Files::Path m_SavePath;
    // What stands and is his, as the file is to hold it.
    std::unordered_map<const BuildingPart*, BuildingPart::SaveSettings> his;
    std::vector<BuildingPart::SaveSettings> gone;    // his, too, but this time it stands no longer, or can't
    std::deque<BuildingPart::SaveSettings> missing;  // the file holds them, and they haven't stood here so far
    Allowance pace{80, 1500};                        // parts that are put up: the server refuses what comes faster
    bool hasHouse = false;                           // in the file
    double lastPlaced = 0;                           // real time at which a part came last
    bool keeps = false;                              // this device does, for as long as the scene is open
    bool unsaved = false;                            // the file may hold something else
    bool hasQuit = false;
    // There is a file that couldn't be read so far. It is tried again, and nothing is written over it.
    bool unread = false;
    double nextTry = 0;        // real time
    std::future<bool> saving;  // in the background
};

}  // namespace game::BrevaltCOnline
