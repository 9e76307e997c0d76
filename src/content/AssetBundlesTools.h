#pragma once

#include <functional>
#include <string>
#include <type_traits>

#include "engine/base/Task.h"
#include "engine/data/Packs.h"

namespace game {

enum class BundleGame { Offline, Online };

// What the libraries of both games have in common.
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

// Fetches packs of templates by name from the maker's server, whose address is a setting. A pack that came once is kept
// on this device and not asked for again. The offline and the online game have a library each, see below.
template <BundleGame game> class BundleTools {
public:
    // Calls back in a later frame, any of the functions may be missing: the progress, from 0 to 1, and at the end the
    // pack or what went wrong. The type is handed back, so that one handler can serve several downloads.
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
    // Where the server has it; empty when no server is set.
    static std::string GetServerPath(const std::string& assetName) {
        return BundleServer::GetServerPath(game, assetName);
    }
    // The part of that behind the server's own address.
    static std::string PrepareServerRequest(const std::string& assetName) {
        return BundleServer::PrepareServerRequest(game, assetName);
    }
    // Whether it is kept on this device.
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
