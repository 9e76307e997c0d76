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

// Keeps what stands on the player's plot of the role-play city: builds it up again when he comes, and saves it whenever
// it has changed. It knows everything that was spawned since it woke; without one, nothing is kept.
//
// Only what he himself places, moves or removes changes it. What others carry off or blow up stands again tomorrow,
// also where nobody can tell who it was, unless he has put something else there.
//
// Nothing is sent before it is known what is stored, and nothing that would replace a building which does not stand
// here.
class PlotAreaSaveManager : public NewestSingleton<PlotAreaSaveManager>, public RealtimeListener {
public:
    // What is stored of a thing.
    struct Kept {
        PlotObjectData data;
        Bounds space;         // the space that the object fills
        double placedAt = 0;  // by its owner; real time
        double lostAt = 0;    // by somebody else; 0: it is there
    };
    struct TrackedPlotObject {
        Ref<GameObject> object;
        Ref<SaveObject> saveObject = {};
        GameObjectType spawnedType = GameObjectType::None;
        std::string spawnedLoadedBundleId = {};
        Ref<BuildingBlock> buildingBlock = {};
        Ref<BrevaltCOnline::BuildingPart> construction = {};  // of the kit; its identifier is the bundle's id
        // How it stands on the plot; nothing while it does not. What somebody carries counts as it stood before.
        struct Stand {
            Vector3 position;
            Quaternion rotation;
            Vector3 scale;
            bool IsLike(const Stand& other) const;
        };
        std::optional<Stand> seen = {};  // when that was last looked at
        double movesUntil = 0;           // if it moves until then, that is its owner's doing; real time
        bool isRemoved = false;          // by its owner, from now on
        std::optional<Kept> kept = {};   // as its owner left it
    };

    std::vector<Ref<PlotArea>> _plots;

    // --- What was spawned ---
    static void RegisterSpawnedObject(GameObject& object, SaveObject& saveObject);  // once
    static void RegisterSpawnedBlock(BuildingBlock& block);
    static void RegisterConstruction(BrevaltCOnline::BuildingPart& part);
    static void UnregisterSpawnedObject(const GameObject& object);
    // The player of this device does something to it that moves or resizes it; or he takes it away.
    static void MovedByPlayer(const GameObject& object);
    static void RemovedByPlayer(const GameObject& object);
    static void SetSpawnedObjectStableData(const GameObject& object, GameObjectType type, std::string bundleId);
    // Whether this part of the construction kit comes and goes with the house on a plot.
    static bool IsOfHouse(const BrevaltCOnline::BuildingPart& part);

    // --- Loading (PlotAreaSaveManager.Load.cpp) ---
    static bool IsRolePlayMap();
    // Whether it is the plot that the player has bought here, or come back to.
    bool IsCurrentPlot(const PlotArea& plot) const { return plot.GetSaveIndex() == _currentPlotSaveIndex; }
    // Whether the player has a plot that is stored and is not his in this room, or not yet.
    bool HasUnbuiltPlot() const;
    // Whether it can't be found out now what he has.
    bool IsServiceAway() const { return !_loaded && failedLoads > 0; }

    // --- Saving. Each does nothing without a manager. ---
    static void SetCurrentPlot(PlotArea& plot, bool markChanged);  // bought, or restored
    // The service may never hear of a plot that he buys before it has answered. With this note its price isn't lost.
    static Storing NotePrice(int price);
    static void SaveCurrentPlot();
    static void SaveNoPlot();
    static void SaveCurrentPlotBeforeExitToMenu();  // only what has changed
    PlotStateData CollectPlotState(const PlotArea& plot);

    void AwakeSingleton() override;
    void Start() override;
    void Update() override;
    void OnSceneClosing() override;
    void OnApplicationFocus(bool focused) override;
    void OnApplicationQuit() override;
    void OnPlayerLeft(Player& player) override;
    void OnHostSwitched(Player& host) override;

private:
    TrackedPlotObject* Find(const GameObject& object);
    PlotArea* GetCurrentPlayerPlot() const;  // the plot that the player on this device owns; may be null
    PlotArea* GetPlot(int saveIndex) const;
    static std::string GetCurrentRoomKey();

    void TryStartLoad();
    void OnPlotDataLoaded(const std::optional<std::string>& answer);
    Task<> Restore(Ref<PlotArea> plot, PlotStateData state);
    Task<int> RestorePlotObjects(Ref<PlotArea> plot, PlotStateData state);
    void FinishLoadAttempt(bool loaded);
    static void Tell(const char* text);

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
    std::vector<Kept> tornDown;  // what somebody else has destroyed: tomorrow it stands again
    Ref<BrevaltCOnline::BuildingManager> kit;
    int _currentPlotSaveIndex = -1;  // of the plot that is his here

    bool _loadRequested = false, _loaded = false, _suppressSpawnSaveDuringRestore = false;
    std::string _loadRoomKey;
    int storedPlot = -1;        // as the service says; -1: none, or not known
    bool savesNothing = false;  // what is stored must not be replaced from here
    int failedLoads = 0;
    double nextLoad = 0;  // real time

    bool _plotChangedThisSession = false;
    double firstChange = 0, _installSaveTime = 0;  // real time; 0: no save is due
    double nextLook = 0;
    bool toldOfFailure = false;
};

}  // namespace game
