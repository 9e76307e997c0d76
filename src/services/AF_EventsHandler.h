#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/DateTime.h"
#include "engine/base/Value.h"

namespace engine {
class AnalyticsSink;
struct PaidImpression;
enum class AdFormat;
}  // namespace engine

namespace game {

// Reports to the attribution service, which knows where players come from, that a player keeps playing: on his third
// day, after his first interstitial and after his sixth rewarded ad.
class AF_EventsHandler : public FirstSingleton<AF_EventsHandler> {
public:
    static constexpr int AppOpenDay = 3, IntersTotalSend_AF = 1, RewardedTotalSend_AF = 6;

    static AnalyticsSink& Service();
    static void LogAdRevenue(const std::string& network, double dollars, const ValueTable& parameters);

    int GetCurrentSessionDay();  // 1 on the day of the first start
    void TryToSendSessionDayEvent();
    bool IsAppOpenDaySent(int day) const;
    void SaveAppOpenDaySent(int day);
    int GetIntersWatched() const;  // number since the game was installed
    int GetRewardedWatched() const;
    void AddIntersWatched();
    void AddRewardedWatched();
    void OnInterstitialAdComleted();
    void OnRewardedAdComleted();
    void OnNewSessionStarted() { _currentSessionDay = GetCurrentSessionDay(); }
    void AddDayToSession();  // for tests: acts as if the player had started one day earlier

    void AwakeSingleton() override;
    void OnDestroy() override;

private:
    int _currentSessionDay = 0;
};

// Reports how much each ad has earned. AdMediation does the same, so a game with both would count each ad twice. No
// scene of the game has this component.
class AttributionAdRevenueSender : public Component {
public:
    static ValueTable GetAdditionalReportParams(const PaidImpression& adInfo, std::string_view adType);
    void SendAdReport(const std::string& networkName, double revenue, const ValueTable& additionalParams);

    void Wake() override { gameObject.KeepAcrossScenes(); }
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace game
