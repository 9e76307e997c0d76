#pragma once

#include <memory>
#include <string>

#include "engine/base/EnumNames.h"
#include "engine/base/Task.h"
#include "engine/data/Packs.h"
#include "engine/platform/PackDelivery.h"

namespace game {

// Downloads packs one after the other. It gives up on a pack when its download stalls or the connection is lost.
class PlayAssetDeliveryService {
public:
    // Returns the pack, or null if it could not be loaded.
    Task<PackRef> LoadAssetBundleAsync(std::string assetBundleName);

    // The latest request, also after it has ended; null before the first one.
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
