#pragma once

#include <future>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/data/Files.h"
#include "online/building/BuildingPart.h"

namespace game::BrevaltCOnline {

// Keeps what stands in a scene from one time to the next. Who was the room's host when he entered does, for all who
// build there, also once another is host. All others leave their own files alone: they hold other buildings.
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
    void LateUpdate() override;
    void OnDestroy() override;
    void OnApplicationQuit() override;

private:
    void NoteChange(BuildingPart*) { changed = true; }
    void TakeRecords();
    void BeginSaving(const Files::Path& path);
    void EndSaving();  // waits for the disk
    bool MayReplaceFile();
    static bool Write(const Files::Path& path, const SaveData& records);

    float m_TimerAutoSave = 0;
    Files::Path m_SavePath;
    // What stands, as of the end of the last frame: when the scene closes, the parts may be gone before this is.
    SaveData records;
    std::vector<BuildingPart::SaveSettings> unknown;  // of templates that this game lacks: they stay in the file
    bool keeps = false;                               // this device does, for as long as the scene is open
    bool changed = false;                             // perhaps, since the records were taken
    bool unsaved = false;                             // the records differ from what the file holds
    bool hasQuit = false;
    // There is a file that couldn't be read so far. It is tried again, and nothing is written over it.
    bool unread = false;
    double nextTry = 0;        // real time
    std::future<bool> saving;  // in the background
};

}  // namespace game::BrevaltCOnline
