#pragma once

#include <memory>
#include <string>

#include "engine/base/EnumNames.h"
#include "engine/base/Task.h"
#include "engine/data/Packs.h"
#include "engine/platform/PackDelivery.h"

namespace game {

// Fetches packs one after the other and gives up on those that stall or lose the connection.
class PlayAssetDeliveryService {
public:
    // The pack, or null when it did not come.
    Task<PackRef> LoadAssetBundleAsync(std::string assetBundleName);

    // The latest request, also when it has ended; null before the first.
    const std::shared_ptr<PackRequest>& Request() const { return _request; }
    float Fraction() const { return _request ? _request->Progress() : 0; }
    float Progress() const { return Fraction() * 100; }
    int GetProgressPercent() const;
    bool IsDownloading() const { return _request && !_request->IsDone(); }
    std::string Status() const { return _request ? std::string(NameOf(_request->Status())) : std::string(); }

private:
    static constexpr float _internetCheckInterval = 2.5f;

    std::shared_ptr<PackRequest> _request;
};

}  // namespace game
