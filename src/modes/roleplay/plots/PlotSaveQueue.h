#pragma once

#include <string>
#include <vector>

#include "content/VeltroServer.h"
#include "engine/base/Event.h"
#include "engine/base/World.h"
#include "engine/data/Json.h"

namespace game {

// Sends the player's plot to the service that stores it, and loads it from there. Only one save is sent at a time; the
// newest one waits behind it. The queue belongs to no scene, so the last changes arrive even after the player has left
// the map, and at the end of the game if the main loop leaves enough time. A save that fails is sent again with growing
// pauses, also in the next run, until it or a later one is accepted.
class PlotSaveQueue : public WorldModule {
public:
    struct Save {
        int plot = -1;        // number of the plot; -1: the player has none
        std::string json;     // a PlotStateData
        int objects = 0;      // number of objects in `json`
        std::string roomKey;  // room in which it was saved

        RECORD_FIELDS(plot, json, objects, roomKey)
    };

    // Returns false, and does nothing, if a save of the same plot with more objects is still being sent.
    bool QueuePlotSave(Save save);
    // Asks for the stored plot after all saves have been sent. `done` gets nothing if they can't be sent.
    void Load(VeltroServer::Callback done);

    // Tells whether the service has accepted a save, and whether another one waits.
    Event<const Save&, bool /*accepted*/, bool /*hasPendingSave*/> OnAnswer;

    bool HasOpenWork() const override { return _saveInProgress; }

private:
    void SendPlotSave();
    void OnPlotSaved(bool accepted);
    bool ShouldKeepBetterSaveSnapshot(const Save& save) const;

    std::optional<Save> active, pending;  // `active` is being sent, or waits to be sent again
    bool _saveInProgress = false;
    int attempts = 0;           // number of attempts that have failed in a row
    bool knowsLastRun = false;  // the unsent save of the last run has been read, or replaced by a newer one
    std::vector<VeltroServer::Callback> loads;  // callbacks of requests that wait for the saves to be sent
};

PlotSaveQueue& PlotSaves();  // of the current world

}  // namespace game
