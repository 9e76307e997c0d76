#include "modes/roleplay/plots/PlotSaveQueue.h"

#include <algorithm>
#include <utility>

#include "core/Format.h"
#include "core/RecordFile.h"
#include "core/Trimmed.h"
#include "engine/base/Log.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

constexpr float longestPause = 30;  // seconds

// File with the newest save, which exists until the service has accepted it.
Files::Path UnsavedFile() { return Files::Root() / "UnsavedPlot.json"; }

// False for pages of proxies and the like, which aren't answers of the service.
bool IsAnswer(const std::optional<std::string>& text) {
    std::string problem;
    if (text) GeneralJson::Read<Value>(*text, &problem);
    return text && problem.empty();
}

}  // namespace

PlotSaveQueue& PlotSaves() { return World::Current().Module<PlotSaveQueue>(); }

bool PlotSaveQueue::ShouldKeepBetterSaveSnapshot(const Save& save) const {
    if (!_saveInProgress || save.plot < 0) return false;
    const Save& ahead = pending ? *pending : *active;
    return ahead.plot == save.plot && ahead.roomKey == save.roomKey && ahead.objects > save.objects;
}

bool PlotSaveQueue::QueuePlotSave(Save save) {
    if (ShouldKeepBetterSaveSnapshot(save)) {
        Log::Warning(Format("[PlotAreaSave] Skip queuing smaller plot snapshot. plot={0}, objects={1}", save.plot,
                            save.objects));
        return false;
    }
    knowsLastRun = true;  // the new save replaces that of the last run
    if (!VeltroServer::KeepsPlotsHere()) RecordFile::Save(UnsavedFile(), save);
    (_saveInProgress ? pending : active) = std::move(save);
    if (!_saveInProgress) SendPlotSave();
    return true;
}

void PlotSaveQueue::SendPlotSave() {
    Log::Info(Format("[PlotAreaSave] Start saving plot={0}, objects={1}, jsonSize={2}", active->plot, active->objects,
                     active->json.size()));
    _saveInProgress = true;
    VeltroServer::SetPlotData(active->plot, active->json,
                              [this](const std::optional<std::string>& answer) { OnPlotSaved(IsAnswer(answer)); });
}

void PlotSaveQueue::OnPlotSaved(bool accepted) {
    _saveInProgress = false;
    const Save save = *active;
    const bool hasPendingSave = pending.has_value();
    if (hasPendingSave || accepted) active = std::exchange(pending, {});
    attempts = accepted ? 0 : attempts + 1;
    if (!accepted) {
        Log::Error("[PlotAreaSave] Save failed.");
        const float pause = std::min(float(1 << std::min(attempts - 1, 5)), longestPause);
        Platform().After(pause, [this, attempt = attempts] {
            if (attempt == attempts && active && !_saveInProgress) SendPlotSave();
        });
    } else if (active) {
        SendPlotSave();
    } else {
        Files::Delete(UnsavedFile());
    }
    if (!active || !accepted)
        for (const VeltroServer::Callback& done : std::exchange(loads, {}))
            accepted ? VeltroServer::GetPlotData(done) : done({});
    OnAnswer(save, accepted, hasPendingSave);
}

void PlotSaveQueue::Load(VeltroServer::Callback done) {
    if (!knowsLastRun && Files::Exists(UnsavedFile())) {
        active = RecordFile::Load<Save>(UnsavedFile());
        if (!active && Files::Exists(UnsavedFile())) return done({});  // the file may be readable next time
    }
    knowsLastRun = true;
    if (!active) return VeltroServer::GetPlotData(std::move(done));
    loads.push_back(std::move(done));
    if (!_saveInProgress) SendPlotSave();
}

}  // namespace game
