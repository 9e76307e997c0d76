#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/data/Stored.h"
#include "engine/math/Geometry.h"
#include "engine/net/RealtimeListener.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotSaveQueue.h"
#include "modes/roleplay/plots/PlotStateData.h"
#include "online/building/BuildingPart.h"

namespace game {

class BuildingBlock;
class SaveObject;
namespace BrevaltCOnline {
class BuildingManager;
}

// Saves what stands on the local player's plot in the role-play city whenever it has changed, and builds it up again
// when he comes back. It tracks all objects that are spawned while it exists.
//
// The saved plot changes only when the owner himself places, moves or removes something with his tools. Things that
// others carry off or destroy are there again next time, also if it isn't known who did it, and so is furniture that
// was pushed about. They don't come back if the owner has put something else in their place.
//
// Nothing is saved before the stored plot is known, nor anything that would replace stored buildings which couldn't be
// built here. An unchanged plot isn't saved either, as another game of this player may have built on since.
class PlotAreaSaveManager : public NewestSingleton<PlotAreaSaveManager>, public RealtimeListener {
public:
    // The stored state of an object.
    struct Kept {
        PlotObjectData data;
        Bounds space;         // the space that the object fills
        double placedAt = 0;  // real time at which the owner placed it
        double lostAt = 0;    // real time at which it was pushed away or somebody else removed it; 0: it is there
    };
    struct TrackedPlotObject {
        Ref<GameObject> object;
        Ref<SaveObject> saveObject = {};
        GameObjectType spawnedType = GameObjectType::None;
        std::string spawnedLoadedBundleId = {};
        Ref<BuildingBlock> buildingBlock = {};
        // Set for a part of the construction kit; spawnedLoadedBundleId is then its identifier.
        Ref<BrevaltCOnline::BuildingPart> construction = {};
        // Pose and size on the plot, or nothing while the object isn't there. An object that somebody carries keeps its
        // last one.
        struct Stand {
            Vector3 position;
            Quaternion rotation;
            Vector3 scale;
            bool IsLike(const Stand& other) const;
        };
        std::optional<Stand> seen = {};  // as found at the last check
        double movesUntil = 0;           // real time until which movements count as done by the owner
        bool isRemoved = false;          // the owner is removing it
        std::optional<Kept> kept = {};   // the object as its owner left it, which is saved
    };

    std::vector<Ref<PlotArea>> _plots;

    // --- Spawned objects ---
    // Does nothing if the object is registered already.
    static void RegisterSpawnedObject(GameObject& object, SaveObject& saveObject);
    static void RegisterSpawnedBlock(BuildingBlock& block);
    static void RegisterConstruction(BrevaltCOnline::BuildingPart& part);
    static void UnregisterSpawnedObject(const GameObject& object);
    // Called when the local player moves or resizes the object, or when he removes it.
    static void MovedByPlayer(const GameObject& object);
    static void RemovedByPlayer(const GameObject& object);
    static void SetSpawnedObjectStableData(const GameObject& object, GameObjectType type, std::string bundleId);
    // True if this part of the construction kit belongs to a house on a plot, with which it comes and goes.
    static bool IsOfHouse(const BrevaltCOnline::BuildingPart& part);

    // --- Loading (PlotAreaSaveManager.Load.cpp) ---
    static bool IsRolePlayMap();
    // True if the player has bought this plot in this room or has got it back.
    bool IsCurrentPlot(const PlotArea& plot) const { return plot.GetSaveIndex() == _currentPlotSaveIndex; }
    // True if the player has a stored plot that isn't his in this room, or not yet.
    bool HasUnbuiltPlot() const;
    // True if the stored plot can't be loaded at present.
    bool IsServiceAway() const { return !_loaded && failedLoads > 0; }

    // --- Saving. These do nothing if there is no manager. ---
    static void SetCurrentPlot(PlotArea& plot, bool markChanged);  // call it when the plot is bought or given back
    // Remembers the price of a plot that is bought before the service has answered. If it never answers, the player
    // gets his coins back.
    static Storing NotePrice(int price);
    static void SaveCurrentPlot();
    static void SaveNoPlot();
    static void SaveCurrentPlotBeforeExitToMenu();
    PlotStateData CollectPlotState(const PlotArea& plot);

    void AwakeSingleton() override;
    void Start() override;
    void Update() override;
    void OnSceneClosing() override;
    void OnApplicationFocus(bool focused) override;
    void OnApplicationQuit() override;
    void OnPlayerLeft(Player& player) override;
    void OnHostSwitched(Player& host) override;
    void OnRefused(int code, const std::string& text) override;

private:
    TrackedPlotObject* Find(const GameObject& object);
    PlotArea* GetCurrentPlayerPlot() const;  // the plot that the local player owns; null if he has none
    PlotArea* GetPlot(int saveIndex) const;
    static std::string GetCurrentRoomKey();

    void TryStartLoad();
    void OnPlotDataLoaded(const std::optional<std::string>& answer);
    Task<> Restore(Ref<PlotArea> plot, PlotStateData state);
    Task<int> RestorePlotObjects(Ref<PlotArea> plot, PlotStateData state);
    void FinishLoadAttempt(bool loaded);
    void SaveNothingHere();  // called when a part of the stored plot could not be built

    std::optional<TrackedPlotObject::Stand> StandOf(const TrackedPlotObject& entry, const PlotArea& plot) const;
    static PlotObjectData DataOf(const TrackedPlotObject& entry);
    static Kept KeptAs(const TrackedPlotObject& entry);
    bool IsFilledAgain(const Kept& lost) const;
    void Forget(const TrackedPlotObject& entry);
    void LookForChanges();
    void MarkChanged();
    bool CanSave() const;
    void SavePlot();
    void OnSaved(const PlotSaveQueue::Save& save, bool accepted, bool hasPendingSave);
    void SettlePrice();
    void RemoveThingsOfLeavers();

    bool IsBuiltForPlot(const BrevaltCOnline::BuildingPart& part) const;
    void LookForPlayLayer();

    std::vector<TrackedPlotObject> _spawnedObjects;
    std::vector<Kept> destroyedByOthers;  // are still saved
    Ref<BrevaltCOnline::BuildingManager> kit;
    int _currentPlotSaveIndex = -1;  // number of the plot that the player has in this room; -1: none

    bool _loadRequested = false, _loaded = false, _suppressSpawnSaveDuringRestore = false;
    std::string _loadRoomKey;
    int storedPlot = -1;        // number of the plot that the service has stored; -1: none, or not known
    bool savesNothing = false;  // saving would replace stored buildings that don't stand here
    int failedLoads = 0;
    double nextLoad = 0;  // real time

    std::string savedState;                        // the plot as this game has loaded or saved it last
    double firstChange = 0, _installSaveTime = 0;  // real time; _installSaveTime is 0 if no save is due
    double nextLook = 0;
    bool toldOfFailure = false;
};

}  // namespace game
