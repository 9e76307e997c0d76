#include "services/AF_EventsHandler.h"

#include "core/DateConverter.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

constexpr const char *FirstSessionDateKey = "FirstSessionDate", *AppOpenDaySentEventKey = "AppOpenDaySentEvent";
constexpr const char *TotalIntersKey = "IntersTotal", *TotalRewardedKey = "RewardedTotal";

void CountOne(const char* key) { Preferences().SetInt(key, Preferences().GetInt(key) + 1); }

}  // namespace

AnalyticsSink& AF_EventsHandler::Service() { return Platform().Analytics("attribution"); }

void AF_EventsHandler::LogAdRevenue(const std::string& network, double dollars, const ValueTable& parameters) {
    ValueTable report{{"network", network}, {"mediation", "mediation"}, {"currency", "USD"}, {"revenue", dollars}};
    for (const auto& [name, value] : parameters) report.Set(name, value);
    Service().Report("ad_revenue", report);
}

void AF_EventsHandler::AwakeSingleton() {
    OnNewSessionStarted();
    TryToSendSessionDayEvent();
    Ads& ads = Platform().ads;
    ads.OnRewarded.Add(*this, &AF_EventsHandler::OnRewardedAdComleted);
    ads.OnHidden.Add(*this, [this](const AdFormat& format) {
        if (format == AdFormat::Interstitial) OnInterstitialAdComleted();
    });
    Platform().console.Add(*this, "Add a day of use", [this] { AddDayToSession(); });
}

void AF_EventsHandler::OnDestroy() {
    Platform().ads.OnRewarded.RemoveAll(*this);
    Platform().ads.OnHidden.RemoveAll(*this);
}

int AF_EventsHandler::GetCurrentSessionDay() {
    if (const auto first = DateConverter::ReadMoment(Preferences().GetText(FirstSessionDateKey))) {
        const int day = int((Time().UtcDate() - *first) / 86400) + 1;
        LoggerHelper::Log(Format("[AF_EventsHandler] Current session Day: {0}", day));
        return day;
    }
    const std::string now = DateConverter::WriteMoment(Time().UtcDate());
    Preferences().SetText(FirstSessionDateKey, now);
    Preferences().Save();
    LoggerHelper::Log("[AF_EventsHandler] First session started today: " + now);
    return 1;
}

bool AF_EventsHandler::IsAppOpenDaySent(int day) const { return Preferences().GetInt(AppOpenDaySentEventKey) >= day; }
void AF_EventsHandler::SaveAppOpenDaySent(int day) { Preferences().SetInt(AppOpenDaySentEventKey, day); }

void AF_EventsHandler::TryToSendSessionDayEvent() {
    if (_currentSessionDay != AppOpenDay || IsAppOpenDaySent(AppOpenDay)) return;
    Service().Report(Format("app_open_day_{0}", AppOpenDay));
    SaveAppOpenDaySent(AppOpenDay);
}

int AF_EventsHandler::GetIntersWatched() const { return Preferences().GetInt(TotalIntersKey); }
int AF_EventsHandler::GetRewardedWatched() const { return Preferences().GetInt(TotalRewardedKey); }
void AF_EventsHandler::AddIntersWatched() { CountOne(TotalIntersKey); }
void AF_EventsHandler::AddRewardedWatched() { CountOne(TotalRewardedKey); }

void AF_EventsHandler::OnInterstitialAdComleted() {
    AddIntersWatched();
    if (GetIntersWatched() == IntersTotalSend_AF) Service().Report(Format("int_viewed_{0}", IntersTotalSend_AF));
}

void AF_EventsHandler::OnRewardedAdComleted() {
    AddRewardedWatched();
    if (GetRewardedWatched() == RewardedTotalSend_AF) Service().Report(Format("rv_watched_{0}", RewardedTotalSend_AF));
}

void AF_EventsHandler::AddDayToSession() {
    const auto first = DateConverter::ReadMoment(Preferences().GetText(FirstSessionDateKey));
    Preferences().SetText(FirstSessionDateKey,
                          DateConverter::WriteMoment(first.value_or(Time().UtcDate()).AddDays(-1)));
    Preferences().Save();
    OnNewSessionStarted();
    TryToSendSessionDayEvent();
    LoggerHelper::Log(Format("[AF_EventsHandler] AddDayToSession(): _currentSessionDay = {0}, AppOpenDay = {1}",
                             _currentSessionDay, AppOpenDay));
}

// --- Revenue ---

ValueTable AttributionAdRevenueSender::GetAdditionalReportParams(const PaidImpression& adInfo,
                                                                 std::string_view adType) {
    return {{"country", Platform().ads.country},
            {"ad_unit", adInfo.unit},
            {"ad_type", adType},
            {"placement", adInfo.placement}};
}

void AttributionAdRevenueSender::SendAdReport(const std::string& networkName, double revenue,
                                              const ValueTable& additionalParams) {
    AF_EventsHandler::LogAdRevenue(networkName, revenue, additionalParams);
}

void AttributionAdRevenueSender::OnEnable() {
    Platform().ads.OnRevenuePaid.Add(*this, [this](const PaidImpression& adInfo) {
        SendAdReport(adInfo.network, adInfo.revenue, GetAdditionalReportParams(adInfo, NameOf(adInfo.format)));
    });
}

void AttributionAdRevenueSender::OnDisable() { Platform().ads.OnRevenuePaid.RemoveAll(*this); }

}  // namespace game
