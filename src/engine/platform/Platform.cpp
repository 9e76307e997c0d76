#include "engine/platform/Platform.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/platform/ChildProcess.h"

namespace engine {

PlatformServices& Platform() { return World::Current().Module<PlatformServices>(); }

PlatformServices::PlatformServices() {
    // Several players can run in one process, so each gets an id of its own.
    static int made = 0;
    device.id = "device-" + std::to_string(++made);
    packs.folder = Files::Asset("packs");
    pickers.folder = (std::filesystem::temp_directory_path() / ("kelvary-" + device.id)).string();
}

PlatformServices::~PlatformServices() = default;

void PlatformServices::After(float seconds, std::function<void()> function) {
    timers.push_back({Time().RealNow() + seconds, std::move(function)});
}

void PlatformServices::ReadInput() {
    // Timers that these functions add are for a later frame.
    const double now = Time().RealNow();
    std::vector<Timer> due;
    std::erase_if(timers, [&](Timer& timer) {
        if (timer.due > now) return false;
        due.push_back(std::move(timer));
        return true;
    });
    std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) { return a.due < b.due; });
    for (Timer& timer : due) {
        try {
            timer.function();
        } catch (...) {
            Log::Exception("a platform service", std::current_exception());
        }
    }
    packs.Update();
    std::erase_if(browsers, [&](Browser& browser) {
        if (!browser.process->IsDone()) return false;
        constexpr double isOpen = 60;  // seconds; a browser that ran for longer had opened the page
        if (browser.process->HasFailed() && now - browser.startedAt < isOpen) TellAddress(browser.address);
        return true;
    });
}

void PlatformServices::Tell(const std::string& text) {
    Log::Warning(text);
    if (onTrouble) onTrouble(text);
}

void PlatformServices::TellAddress(const std::string& address) {
    Tell("No browser could be opened. The page is " + address);
}

std::string PlatformServices::Setting(const std::string& name) const {
    auto found = settings.find(name);
    return found == settings.end() ? "" : found->second;
}

// --- Links ---

// The address is passed to a program of the system, which could take any other text for a file or an option.
static bool IsWebAddress(std::string_view address) {
    const size_t scheme = address.starts_with("https://") ? 8 : address.starts_with("http://") ? 7 : 0;
    if (scheme == 0 || address.size() > 2000) return false;
    auto isPlain = [](char letter) { return std::isalnum(uint8_t(letter)) && uint8_t(letter) < 128; };
    auto allowed = [&](char letter) {
        return isPlain(letter) || std::string_view("-._~:/?#[]@!$&'()*+,;=%").find(letter) != std::string_view::npos;
    };
    const std::string_view host = address.substr(scheme, address.find_first_of("/?#", scheme) - scheme);
    return !host.empty() && isPlain(host[0]) && std::all_of(address.begin(), address.end(), allowed) &&
           std::all_of(host.begin(), host.end(),
                       [&](char letter) { return isPlain(letter) || letter == '.' || letter == '-' || letter == ':'; });
}

bool PlatformServices::OpenLink(const std::string& address) {
    if (!IsWebAddress(address)) {
        Log::Warning("not opened, since it is no web address: " + address.substr(0, 200));
        return false;
    }
    openedLinks.push_back(address);
    if (!usesSystem) return true;
    try {
        browsers.push_back({std::make_unique<ChildProcess>(std::vector<std::string>{"xdg-open", address}, true),
                            address, Time().RealNow()});
    } catch (const std::runtime_error& error) {
        Log::Warning(error.what());
        TellAddress(address);
    }
    return true;
}

// --- Small services ---

void AnalyticsSink::Activate() {
    Platform().After(0, [this] {
        active = true;
        OnActivated();
    });
}

void AnalyticsSink::Report(std::string event, ValueTable parameters) {
    Keep({std::move(event), "", std::move(parameters)});
}

void AnalyticsSink::ReportJson(std::string event, std::string json) { Keep({std::move(event), std::move(json), {}}); }

void AnalyticsSink::Keep(AnalyticsReport report) {
    constexpr size_t most = 1000;
    reports.push_back(std::move(report));
    if (reports.size() > most) reports.pop_front();
}

int AnalyticsSink::Count(std::string_view event) const {
    return int(std::count_if(reports.begin(), reports.end(), [&](auto& report) { return report.event == event; }));
}

void Social::Initialize(std::function<void()> done, std::function<void(bool)> shown) {
    onShown = std::move(shown);
    Platform().After(0, [this, done = std::move(done)] {
        initialized = initError.empty();
        if (done) done();
    });
}

void Social::ShowGame(bool on) {
    if (onShown) onShown(on);
}

void RemoteSettings::Request() {
    if (std::exchange(requested, true)) return;
    Platform().After(seconds, [this] {
        ready = true;
        OnUpdated();
    });
}

std::string RemoteSettings::Get(const std::string& key, const std::string& otherwise) const {
    auto found = values.find(key);
    return ready && found != values.end() ? found->second : otherwise;
}

int Notifications::Schedule(Notification notification) {
    notification.id = int(scheduled.size()) + 1;
    scheduled.push_back(std::move(notification));
    return scheduled.back().id;
}

Task<std::string> PushMessages::FetchToken() {
    co_await NextFrame();
    if (token.empty()) throw std::runtime_error("this device gets no push messages");
    co_return token;
}

Task<StoreAnswer> Store::RequestReview() {
    co_await NextFrame();
    co_return StoreAnswer{reviewError, reviewError.empty()};
}

Task<StoreAnswer> Store::ShowReview() {
    co_await NextFrame();
    if (reviewError.empty()) ++reviewsShown;
    co_return StoreAnswer{reviewError, false};
}

Permission Device::Check(const std::string& permission) const {
    auto found = permissions.find(permission);
    return found == permissions.end() ? Permission::Granted : found->second;
}

Task<Permission> Device::Request(std::string permission) {
    co_await NextFrame();
    if (Check(permission) != Permission::Granted) {
        auto answer = permissionAnswers.find(permission);
        permissions[permission] = answer == permissionAnswers.end() ? Permission::Granted : answer->second;
    }
    co_return Check(permission);
}

void Device::CopyText(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string Device::CopiedText() const {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return "";
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void DebugConsole::Add(Object& owner, std::string name, std::function<void()> action) {
    std::erase_if(entries, [](Entry& entry) { return !entry.owner; });
    entries.push_back({owner, std::move(name), std::move(action)});
}

std::vector<std::string> DebugConsole::Names() const {
    std::vector<std::string> names;
    for (auto& entry : entries)
        if (entry.owner) names.push_back(entry.name);
    return names;
}

bool DebugConsole::Run(const std::string& name) {
    for (auto& entry : entries) {
        if (!entry.owner || entry.name != name) continue;
        auto action = entry.action;  // a copy, as the action may add others
        action();
        return true;
    }
    return false;
}

}  // namespace engine
