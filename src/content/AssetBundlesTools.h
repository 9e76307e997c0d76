#pragma once

#include <functional>
#include <string>
#include <type_traits>

#include "engine/base/Task.h"
#include "engine/data/Packs.h"

namespace game {

enum class BundleGame { Offline, Online };

// Downloads packs for the offline and the online game.
class BundleServer {
public:
    struct Callbacks {
        std::function<void(PackRef)> onDownloaded;
        std::function<void(float)> onDownloadingProgress;
        std::function<void(const std::string&)> onServerError;
    };

    static std::string PrepareServerRequest(BundleGame game, const std::string& assetName);
    static std::string GetServerPath(BundleGame game, const std::string& assetName);
    static Task<> Download(BundleGame game, std::string assetName, Callbacks callbacks);
    static bool IsAssetDownloaded(const std::string& assetName);
    static void Log(const std::string& message);
};

// Downloads packs of templates by name from the maker's server, whose address is a setting. A pack is stored on this
// device and downloaded only once. The offline and the online game have a library each, see below.
template <BundleGame game> class BundleTools {
public:
    // Calls back in a later frame: the progress, from 0 to 1, and at the end the pack or an error. Any of the functions
    // may be missing. `gameObjectType` is passed to `onDownloaded`, so that one handler can serve several downloads.
    template <class Type>
    static void DownloadAssets(std::string assetName,
                               std::type_identity_t<std::function<void(PackRef, Type)>> onDownloaded,
                               std::function<void(float)> onDownloadingProgress,
                               std::function<void(const std::string&)> onServerError, Type gameObjectType) {
        BundleServer::Callbacks callbacks{{}, std::move(onDownloadingProgress), std::move(onServerError)};
        if (onDownloaded)
            callbacks.onDownloaded = [done = std::move(onDownloaded), gameObjectType](PackRef pack) {
                done(std::move(pack), gameObjectType);
            };
        BundleServer::Download(game, std::move(assetName), std::move(callbacks));
    }
    // The pack's address; empty if no server is set.
    static std::string GetServerPath(const std::string& assetName) {
        return BundleServer::GetServerPath(game, assetName);
    }
    // The part of the address that follows the server's own.
    static std::string PrepareServerRequest(const std::string& assetName) {
        return BundleServer::PrepareServerRequest(game, assetName);
    }
    // Whether the pack is stored on this device.
    static bool IsAssetDownloaded(const std::string& assetName) requires(game == BundleGame::Online) {
        return BundleServer::IsAssetDownloaded(assetName);
    }
};

namespace Quorvant::AssetBundles {
using AssetBundlesTools = BundleTools<BundleGame::Offline>;
}
namespace QuorvantCOnline::AssetBundles {
using AssetBundlesTools = BundleTools<BundleGame::Online>;
}

}  // namespace game
