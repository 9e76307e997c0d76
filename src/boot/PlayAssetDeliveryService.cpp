/*
 * Loads one pack by polling its request once a frame until it is done, has stalled or has lost the
 * connection, and then opens the delivered file. Each of these failures gives the caller null. The
 * latest request stays in _request, where the progress getters read it while the task waits, so
 * overlapping calls would make them report only the newer pack.
 */
#include "boot/PlayAssetDeliveryService.h"

#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

int PlayAssetDeliveryService::GetProgressPercent() const { return Math::RoundToInt(Progress()); }

Task<PackRef> PlayAssetDeliveryService::LoadAssetBundleAsync(std::string assetBundleName) {
    const std::shared_ptr<PackRequest> request = Platform().packs.Retrieve(assetBundleName);
    _request = request;
    const double startTime = Time().RealNow();
    double lastChange = startTime, nextCheck = startTime + _internetCheckInterval;
    float lastProgress = 0;
    float stallLimit = 10;  // real seconds without progress before it gives up
    while (!request->IsDone()) {
        // Once the download has been seen in the background, the longer limit stays for the rest
        // of this request.
        if (ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
            loader && loader->IsDownloadingInBackground())
            stallLimit = 40;
        const double now = Time().RealNow();
        const float progress = request->Progress();
        // Only a new maximum restarts the stall clock. If progress last rose at 12 s, the request
        // is cancelled at 22 s, or at 52 s with the background limit.
        if (progress > lastProgress) {
            lastProgress = progress;
            lastChange = now;
        }
        if (now - lastChange >= stallLimit && now - startTime >= 10) {
            LoggerHelper::LogError(
                Format("[PAD_Service] Timeout + no progress change for {0}. Cancelling request. "
                       "LastProgress {1}, Progress {2},  progressStallTimeout {3}",
                       assetBundleName, lastProgress, progress, stallLimit));
            request->Cancel();
            co_return nullptr;
        }
        if (now >= nextCheck) {
            nextCheck = now + _internetCheckInterval;
            const bool reachable = Web().IsReachable();
            LoggerHelper::Log(Format("[PAD_Service] Loading {0}, progress: {1}, internet: {2}", assetBundleName,
                                     progress, reachable));
            if (!reachable) {
                LoggerHelper::LogError("[PAD_Service] Internet lost during download of " + assetBundleName);
                request->Cancel();
                co_return nullptr;
            }
        }
        co_await NextFrame();
    }
    // Either the request or the opening of the file can fill in the problem, so both kinds of
    // failure share the log lines below.
    std::string problem = request->Error();
    PackRef pack;
    if (problem.empty()) pack = Packs().Open(request->Path(), &problem);
    if (!pack) {
        Log::Error(Format("PAD Error {0}: {1}", assetBundleName, problem));
        Log::Error(Format("PAD Status {0}: {1}", assetBundleName, NameOf(request->Status())));
    }
    co_return pack;
}

}  // namespace game
