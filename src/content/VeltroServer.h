#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/DateTime.h"
#include "engine/base/Static.h"
#include "engine/math/Color.h"
#include "engine/render/Texture.h"

namespace game {

namespace Veltro::Server::API {

struct ContentUploadInfoPreset;

// What is to be said about a name under which something shall be shared.
enum class NameCheckStatus { None, Avaliable, IsNotAvaliable, TooLong, ContainsNotOnlyLatin };

// Asks the maker's servers. The settings tell where they are; without them every request fails, except for houses and
// plots, which are kept on this machine then. Each operation returns at once and calls back in a later frame, with
// nothing when it failed; the caller may be gone by then. Neither tokens nor the player's identity are written to the
// log.
class VeltroServer {
public:
    using Callback = std::function<void(std::optional<std::string> answer)>;

    // --- What players share ---
    static inline Static<int> loads{0};            // pages of the list that have come
    static inline Static<bool> debugBuild{false};  // lists what waits to be approved instead
    static void GetAllContent(Callback done);      // the next page: ContentInfoPreset
    static void GetContentAmount(Callback done);
    static void GetModerationContentCount(Callback done);
    // What speaks against the name, or Avaliable; None when nobody could be asked.
    static void IsContentNameAvailable(std::string name, std::function<void(std::vector<NameCheckStatus>)> done);
    static void UploadContent(const ContentUploadInfoPreset& info, Callback done);
    static void DownloadContent(int64_t contentId, Callback done);  // counts one more download
    static void DeleteContentById(Callback done, int64_t contentId);
    static void ApproveContentById(Callback done, int64_t contentId);

    // --- Pictures ---
    // Hands over the address at which the PNG file is kept, or an empty text after three attempts.
    static void UploadImage(std::string image, std::string fileName, std::function<void(std::string)> done);
    // A picture from the web, or as it was kept on this device. Null when there is none.
    static void GetImage(std::string link, std::function<void(SpriteRef)> done);

    // --- What the player owns ---
    static void GetCoinsAmount(Callback done);
    static void UpdateCoinsAmount(Callback done, int value);
    static void GetPlayersPropertiesAll(Callback done);  // houses, by plot
    static void AddPlayersProperty(Callback done, int propertyId, int propertyPlotId);
    static bool KeepsPlotsHere();  // the settings name no server for them
    static void GetPlotData(Callback done);
    static void SetPlotData(int plot, std::string data, Callback done);

    // --- Who the player is ---
    // For these servers only. It opens what he owns there, so nobody else may see it: others get ShownId.
    static std::string deviceId();
    static std::string GetDeviceIdOverride();  // from the command line or the environment
    static std::string ShownId();

    // --- Texts, pictures, times ---
    static bool IsLatinSymbolsOnly(std::string_view text);  // and numbers
    static bool IsValidURL(std::string_view text);
    static std::string CreateMD5(std::string_view text);  // "9E-10-…"
    static std::string ColorToHex(Color color);
    static std::string ConvertSpriteToBase64(const SpriteRef& sprite);
    static SpriteRef ConvertBase64ToSprite(const std::string& text);  // null when it is no picture
    // A picture as Base64 text, 256 pixels wide and high; empty when it is none.
    static std::string ResizeImage(const std::string& base64);
    static int64_t ToUnixTimeSeconds(DateTime utc);
    static DateTime FromUnixTimeSeconds(int64_t seconds) { return DateTime::FromUnixSeconds(double(seconds)); }

    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);

    class Time {
    public:
        // Asks a public service for the seconds since 1970. Without its answer this device's clock counts.
        static void GetServerTime(std::function<void(int64_t)> done);
    };

private:
    static inline Static<std::optional<std::string>> _deviceIdOverride;  // looked for once
};

}  // namespace Veltro::Server::API

using Veltro::Server::API::VeltroServer;

}  // namespace game
