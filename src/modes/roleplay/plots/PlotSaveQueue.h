#pragma once

#include <string>
#include <vector>

#include "content/VeltroServer.h"
#include "engine/base/Event.h"
#include "engine/base/World.h"
#include "engine/data/Json.h"

namespace game {

// The way of the player's plot to the service that keeps it, and back. One save at a time is on its way, and the newest
// waits behind it. It belongs to no scene: what he has built last arrives also when he has left, at quit for as long as
// the main loop lets it. What the service does not take is sent again with growing pauses, in the next run, too, until
// that or a later save is accepted.
class PlotSaveQueue : public WorldModule {
public:
    struct Save {
        int plot = -1;        // -1: he has none
        std::string json;     // a PlotStateData
        int objects = 0;      // in it
        std::string roomKey;  // where it was made

        RECORD_FIELDS(plot, json, objects, roomKey)
    };

    // A smaller snapshot of the same plot gives way to a larger one that is on its way: then it answers false.
    bool QueuePlotSave(Save save);
    // Asks for the stored plot, once all saves have arrived. Nothing comes back while they cannot.
    void Load(VeltroServer::Callback done);

    // What became of a save, and whether another one waits.
    Event<const Save&, bool /*accepted*/, bool /*hasPendingSave*/> OnAnswer;

    bool HasOpenWork() const override { return _saveInProgress; }

private:
    void SendPlotSave();
    void OnPlotSaved(bool accepted);
    bool ShouldKeepBetterSaveSnapshot(const Save& save) const;

    std::optional<Save> active, pending;  // the first is on its way, or is sent again after a pause
    bool _saveInProgress = false;
    int attempts = 0;  // number of attempts that have failed in a row
    bool knowsLastRun = false;
    std::vector<VeltroServer::Callback> loads;  // callbacks of requests that wait for the saves to be sent
};

PlotSaveQueue& PlotSaves();  // of the current world

}  // namespace game
