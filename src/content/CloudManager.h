#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "content/ContentPresets.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"

namespace game {

class SavePreset;

// What players share: the list of it as far as it was fetched, and the way into it for a save of this player's. There
// is one for the whole run.
class CloudManager : public FirstSingleton<CloudManager> {
public:
    using Row = Veltro::Server::API::ContentInfoPreset;

    static constexpr int loadInOneIteration = 11;  // one more than a page has
    static constexpr int maxNameLenght = 30;       // of what is shared, in units of two bytes
    static constexpr int OneIterationLoad() { return loadInOneIteration - 1; }
    static int AllContentAmount() { return Instance() ? Instance()->allContentAmount : 0; }

    std::vector<Row> allContent;  // in the order in which it came
    bool initialized = false;     // the first page has come
    int allContentAmount = 0;     // by the server's count
    bool allContentAmountGot = false;
    Event<> OnContentLoaded, OnContentFailed;  // a page came, or nothing was to be had

    void InitializeContent();  // fetches the first page, once there is a connection
    void LoadContent();        // fetches the next one
    bool HasMore() const;      // on the server
    void UpdateAllContentAmount();
    void SetAllContentAmount(const std::optional<std::string>& answer);
    // Takes in a page. What is damaged is left out. False when it is no page at all.
    bool DeserializeLoadedContent(const std::string& text);

    // Calls back with nothing when it failed. Others see it once the maker has approved it.
    void UploadToCloud(const SavePreset& savePreset, std::function<void(std::optional<std::string>)> result);

private:
    Routine FetchFirst();

    RoutineHandle starting;
    bool isLoading = false, isUnknown = false;  // the count could not be had
    bool isEmptyPage = false;                   // the last page: whatever the count says, there is no more
};

}  // namespace game
