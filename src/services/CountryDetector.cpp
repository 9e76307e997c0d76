#include "services/CountryDetector.h"

#include "core/Lower.h"
#include "core/RemoteConfig.h"
#include "core/Trimmed.h"
#include "engine/base/Log.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

bool IsValidIsoCode(std::string_view code) { return code.size() == 2; }

std::string WithoutQuotes(std::string text, char quote) {
    const size_t first = text.find_first_not_of(quote);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(quote) - first + 1);
}

}  // namespace

// --- The three sources ---

std::string CountryDetector::GetSimCountryCode() { return Upper(Platform().device.networkCountry); }
std::string CountryDetector::GetRegionCountryCode() { return Upper(Platform().device.region); }

Task<std::string> CountryDetector::GetIpCountryCodeAsync() {
    const std::string service = Platform().Setting("addressService");
    if (service.empty() || !Web().IsReachable()) co_return "";
    WebRequest request(service + "/country");
    request.timeout = 5;
    const WebAnswer answer = co_await Web().Send(std::move(request));
    if (answer.Succeeded()) co_return Upper(Trimmed(answer.body));
    Log::Error("[CountryDetector] IP check error: " + answer.error);
    co_return "";
}

Task<std::string> CountryDetector::GetCountryCodeAsync() {
    std::string code = GetSimCountryCode(), source = "from SIM";
    if (!IsValidIsoCode(code)) {
        code = GetRegionCountryCode();
        source = "from device locale";
    }
    if (!IsValidIsoCode(code)) {
        code = co_await GetIpCountryCodeAsync();
        source = "via IP";
    }
    s_cachedCountryCode = IsValidIsoCode(code) ? code : "";
    if (s_cachedCountryCode->empty()) {
        Log::Warning("[CountryDetector] Failed to determine country. Returning UNKNOWN.");
        co_return "UNKNOWN";
    }
    Log::Info("[CountryDetector] Country obtained " + source + ": " + code);
    co_return code;
}

void CountryDetector::PreloadCountryCode() {
    if (s_cachedCountryCode->empty()) PreloadCountryCodeAsync();
}

Task<> CountryDetector::PreloadCountryCodeAsync() { co_await GetCountryCodeAsync(); }

void CountryDetector::ClearCache() {
    s_cachedCountryCode->clear();
    s_cachedExprCountriesJson->clear();
}

// --- Lists of countries ---

std::string CountryDetector::GetCachedExprCountriesJson() {
    if (s_cachedExprCountriesJson->empty())
        s_cachedExprCountriesJson = RemoteConfig::GetValue("EXPR_COUNTRY", std::string());
    return *s_cachedExprCountriesJson;
}

bool CountryDetector::IsCountryAllowedByExpression(std::string_view exprJson) {
    const std::string country = GetCachedCountryCode();
    if (country.empty()) return false;
    std::string list = Trimmed(exprJson);
    if (list.empty()) list = Trimmed(GetCachedExprCountriesJson());
    if (list.starts_with('[') && list.ends_with(']')) list = list.substr(1, list.size() - 2);
    for (size_t start = 0; start < list.size();) {
        const size_t end = std::min(list.find(',', start), list.size());
        const std::string piece = WithoutQuotes(WithoutQuotes(Trimmed(list.substr(start, end - start)), '"'), '\'');
        if (Upper(piece).find(country) != piece.npos) return true;
        start = end + 1;
    }
    return false;
}

Task<bool> CountryDetector::IsCountryAllowedByExpressionAsync(std::string exprJson) {
    co_await GetCountryCodeAsync();
    co_return IsCountryAllowedByExpression(exprJson);
}

}  // namespace game
