#include <filesystem>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/data/FileLock.h"
#include "engine/data/Files.h"
#include "engine/platform/Platform.h"

namespace engine {

using Json = nlohmann::json;

NLOHMANN_JSON_SERIALIZE_ENUM(DeviceKind, {{DeviceKind::Computer, "Computer"},
                                          {DeviceKind::Phone, "Phone"},
                                          {DeviceKind::Tablet, "Tablet"}})
NLOHMANN_JSON_SERIALIZE_ENUM(Permission, {{Permission::Granted, "Granted"},
                                          {Permission::Denied, "Denied"},
                                          {Permission::ShouldAsk, "ShouldAsk"}})
using AdEnd = Ads::Behaviour::End;
NLOHMANN_JSON_SERIALIZE_ENUM(AdEnd, {{AdEnd::Rewarded, "Rewarded"},
                                     {AdEnd::ClosedEarly, "ClosedEarly"},
                                     {AdEnd::Failed, "Failed"}})

// Sets the fields that the JSON text mentions and leaves the others as they are.
class SettingsPart {
public:
    explicit SettingsPart(const Json& json) : json(json) {}
    template <class T> SettingsPart& Set(const char* name, T& field) {
        if (auto found = json.find(name); found != json.end()) found->get_to(field);
        return *this;
    }
    // Adds the entries to those that the table has already.
    template <class T> SettingsPart& Add(const char* name, std::map<std::string, T>& table) {
        if (auto found = json.find(name); found != json.end())
            for (auto& [key, value] : found->items()) value.get_to(table[key]);
        return *this;
    }
    SettingsPart In(const char* name) const {
        static const Json nothing = Json::object();
        auto found = json.find(name);
        return SettingsPart(found == json.end() ? nothing : *found);
    }

private:
    const Json& json;
};

static void from_json(const Json& json, PackDelivery::Behaviour& behaviour) {
    SettingsPart(json)
        .Set("seconds", behaviour.seconds)
        .Set("stopsAt", behaviour.stopsAt)
        .Set("error", behaviour.error)
        .Set("bytes", behaviour.bytes)
        .Set("sizeSeconds", behaviour.sizeSeconds);
}

static void Configure(RemoteSettings& remote, const SettingsPart& all) {
    all.In("remoteSettings").Set("seconds", remote.seconds).Add("values", remote.values);
}

void PlatformServices::Configure(std::string_view text) {
    try {
        const Json json = Json::parse(text);
        const SettingsPart all(json);
        all.In("device")
            .Set("kind", device.kind)
            .Set("language", device.language)
            .Set("region", device.region)
            .Set("networkCountry", device.networkCountry)
            .Add("permissions", device.permissions)
            .Add("permissionAnswers", device.permissionAnswers);
        all.In("ads")
            .Set("available", ads.behaviour.available)
            .Set("loadSeconds", ads.behaviour.loadSeconds)
            .Set("showSeconds", ads.behaviour.showSeconds)
            .Set("end", ads.behaviour.end)
            .Set("revenue", ads.behaviour.revenue)
            .Set("bid", ads.behaviour.bid)
            .Set("country", ads.country);
        engine::Configure(remoteSettings, all);
        all.In("packs").Set("folder", packs.folder).Set("usual", packs.usual).Add("special", packs.special);
        all.In("store").Set("reviewError", store.reviewError);
        all.In("social").Set("error", social.initError);
        all.In("push").Set("status", push.status).Set("token", push.token);
        all.In("pickers").Set("answer", pickers.answer);
        SettingsPart(json).Add("settings", settings);
    } catch (const Json::exception& error) {
        throw std::runtime_error(error.what());
    }
}

static std::string NewId() {
    std::random_device random;
    std::string id;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[random() % 16];
    return id;
}

void PlatformServices::ReadSettings(const std::function<void(const std::string&)>& take) const {
    for (const std::filesystem::path& file : settingsFiles) {
        const auto text = Files::Read(file);
        try {
            if (text) take(*text);
        } catch (const std::exception& error) {
            Log::Error(file.string() + " is wrong: " + error.what());
        }
    }
}

void PlatformServices::ReloadRemoteSettings() {
    const auto before = remoteSettings.values;
    ReadSettings([&](const std::string& text) {
        const Json json = Json::parse(text);
        engine::Configure(remoteSettings, SettingsPart(json));
    });
    if (remoteSettings.IsReady() && remoteSettings.values != before) remoteSettings.OnUpdated();
}

// Reads the id of this installation. At the first start, stores a new one.
static void ReadDeviceId(const std::filesystem::path& file) {
    constexpr float pause = 5;  // seconds
    const FileLock lock(file);  // another game may start for the first time in the same moment
    std::string problem;
    const auto id = Files::Read(file, &problem);
    if (!problem.empty())  // the file exists but can't be read now, so it tries again later
        Platform().After(pause, [file] { ReadDeviceId(file); });
    else if (id && !id->empty())
        Platform().device.id = *id;
    else
        Files::Write(file, Platform().device.id);
}

void PlatformServices::LoadSettings(const std::string& dataFolder) {
    // Such as "de_DE.UTF-8".
    const char* locale = std::getenv("LANG");
    if (const std::string name = locale ? locale : ""; name.size() >= 5 && name[2] == '_') {
        device.region = name.substr(3, 2);
        device.language = name.starts_with("zh") ? "zh-" + device.region : name.substr(0, 2);
    }

    const std::filesystem::path folder = dataFolder;
    settingsFiles = {Files::Asset("platform/settings.json"), folder / "settings.json"};
    ReadSettings([&](const std::string& text) { Configure(text); });

    device.id = NewId();
    ReadDeviceId(folder / "device-id");

    pickers.folder = (folder / "Picked").string();
    Files::Delete(pickers.folder);
}

}  // namespace engine
