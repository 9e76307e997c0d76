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

// Holds the list of saves that players share, as far as it was downloaded, and uploads saves of this player. There is
// one for the whole run.
class CloudManager : public FirstSingleton<CloudManager> {
public:
    using Row = Veltro::Server::API::ContentInfoPreset;

    static constexpr int loadInOneIteration = 11;  // one more than the rows of a page
    static constexpr int maxNameLenght = 30;       // longest name of a shared save, in units of two bytes
    static constexpr int OneIterationLoad() { return loadInOneIteration - 1; }
    static int AllContentAmount() { return Instance() ? Instance()->allContentAmount : 0; }

    std::vector<Row> allContent;  // in the order of the pages
    bool initialized = false;     // the first page has arrived
    int allContentAmount = 0;     // number of shared saves, as the server counts them
    bool allContentAmountGot = false;
    Event<> OnContentLoaded, OnContentFailed;  // raised when a page has arrived, and when none could be downloaded

    void InitializeContent();  // downloads the first page, once there is a connection
    void LoadContent();        // downloads the next page
    bool HasMore() const;      // the server has more pages
    void UpdateAllContentAmount();
    void SetAllContentAmount(const std::optional<std::string>& answer);
    // Adds the rows of a page, except damaged ones. Returns false if the text is no page.
    bool DeserializeLoadedContent(const std::string& text);

    // Calls back with nothing if the upload failed. Other players see the save once the maker has approved it.
    void UploadToCloud(const SavePreset& savePreset, std::function<void(std::optional<std::string>)> result);

private:
    Routine FetchFirst();

    RoutineHandle starting;
    bool isLoading = false, isUnknown = false;  // isUnknown: the server did not tell the number of shared saves
    bool isEmptyPage = false;  // the last page was empty: there are no more, whatever the server's count says
};

}  // namespace game
