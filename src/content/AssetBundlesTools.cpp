/*
 * Builds the addresses of packs, downloads the packs and reports the outcome through callbacks.
 * GetServerPath puts the server's setting in front of what PrepareServerRequest returns, and both
 * Download and IsAssetDownloaded use that address, so they mean the same stored pack. Online packs
 * are also kept by name in _cachedAssets, where Download looks before it sends a request.
 */
#include "content/AssetBundlesTools.h"

#include <map>

#include "core/LoggerHelper.h"
#include "engine/base/Static.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

// Packs that the online game has downloaded. They stay loaded.
const Static<std::map<std::string, PackRef>> _cachedAssets;

}  // namespace

void BundleServer::Log(const std::string& message) {
    LoggerHelper::Log("<color=#C157F6>[AssetBundlesServer]: " + message + "</color>");
}

std::string BundleServer::PrepareServerRequest(BundleGame game, const std::string& assetName) {
    const Device& device = Platform().device;
    std::string request = device.applicationId + "/android/" + device.applicationVersion;
    // For version 1.2 of an application named app, the pack siren gives app/android/1.2/siren plus
    // the extension. Offline, an empty name ends the request at the version.
    if (game == BundleGame::Online || !assetName.empty()) request += "/" + WebEncode(assetName) + Pack::extension;
    return request;
}

std::string BundleServer::GetServerPath(BundleGame game, const std::string& assetName) {
    std::string host = Platform().Setting("bundleServer");
    while (host.ends_with('/')) host.pop_back();
    return host.empty() ? "" : host + "/bundles/" + PrepareServerRequest(game, assetName);
}

bool BundleServer::IsAssetDownloaded(const std::string& assetName) {
    // The address contains the application's version, so a pack stored under another version
    // doesn't count.
    const bool downloaded = Packs().IsCached(GetServerPath(BundleGame::Online, assetName));
    Log(assetName + " is " + (downloaded ? "downloaded!" : "not downlaoded!"));
    return downloaded;
}

Task<> BundleServer::Download(BundleGame game, std::string assetName, Callbacks callbacks) {
    const bool online = game == BundleGame::Online;
    const auto progress = [&](float part) {
        if (callbacks.onDownloadingProgress) callbacks.onDownloadingProgress(part);
    };
    const auto succeed = [&](const PackRef& pack) {
        if (callbacks.onDownloaded) callbacks.onDownloaded(pack);
    };
    // Waits first so that even a pack from _cachedAssets is reported in a later frame, not inside
    // the caller's own call.
    co_await NextFrame();
    if (online && _cachedAssets->contains(assetName)) {
        progress(1);
        succeed(_cachedAssets->at(assetName));
        co_return;
    }
    WebRequest request(GetServerPath(game, assetName));
    // Copied, not moved, since progress still calls it after the download.
    request.onProgress = callbacks.onDownloadingProgress;
    if (online) Log("Sent request to server - " + request.address);
    const PackAnswer answer = co_await Packs().Download(std::move(request));
    progress(1);
    if (!answer.pack) {
        Log("Server return error: " + answer.error);
        if (callbacks.onServerError) callbacks.onServerError(answer.error);
        co_return;
    }
    Log(online ? "Asset bundle downloaded!" : "Asset bundle loaded successfully!");
    // Another download of the same pack may have been faster: then all callers get that one.
    succeed(online ? _cachedAssets->emplace(assetName, answer.pack).first->second : answer.pack);
}

}  // namespace game
