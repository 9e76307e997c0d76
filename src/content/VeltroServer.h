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

// Results of checking a name for a shared save. None: the server could not be asked.
enum class NameCheckStatus { None, Avaliable, IsNotAvaliable, TooLong, ContainsNotOnlyLatin };

// Sends requests to the maker's servers. The settings name their addresses; without these every request fails, except
// for houses and plots, which are then stored on this machine. Each function returns at once and calls back in a later
// frame, with nothing if it failed; the caller may be gone by then. Neither tokens nor the player's identity are
// written to the log.
class VeltroServer {
public:
    using Callback = std::function<void(std::optional<std::string> answer)>;

    // --- Shared saves ---
    static inline Static<int> loads{0};            // number of pages of the list that have arrived
    static inline Static<bool> debugBuild{false};  // the list has the saves that wait for approval instead
    static void GetAllContent(Callback done);      // the next page, as a list of ContentInfoPreset
    static void GetContentAmount(Callback done);
    static void GetModerationContentCount(Callback done);
    // Calls back with everything that is wrong with the name, or Avaliable; None if the server could not be asked.
    static void IsContentNameAvailable(std::string name, std::function<void(std::vector<NameCheckStatus>)> done);
    static void UploadContent(const ContentUploadInfoPreset& info, Callback done);
    static void DownloadContent(int64_t contentId, Callback done);  // counts one more download
    static void DeleteContentById(Callback done, int64_t contentId);
    static void ApproveContentById(Callback done, int64_t contentId);

    // --- Pictures ---
    // Calls back with the address of the stored PNG file, or with an empty text after three failed attempts.
    static void UploadImage(std::string image, std::string fileName, std::function<void(std::string)> done);
    // Loads a picture from the web, or from this device if it was loaded before. Calls back with null if there is none.
    static void GetImage(std::string link, std::function<void(SpriteRef)> done);

    // --- What the player owns ---
    static void GetCoinsAmount(Callback done);
    static void UpdateCoinsAmount(Callback done, int value);
    static void GetPlayersPropertiesAll(Callback done);  // the houses of the player and their plots
    static void AddPlayersProperty(Callback done, int propertyId, int propertyPlotId);
    static bool KeepsPlotsHere();  // true if the settings name no server for plots
    static void GetPlotData(Callback done);
    static void SetPlotData(int plot, std::string data, Callback done);

    // --- Who the player is ---
    // The id for these servers only. Whoever knows it has access to the player's things there, so others must get
    // ShownId.
    static std::string deviceId();
    static std::string GetDeviceIdOverride();  // from the command line or the environment
    static std::string ShownId();

    // --- Texts, pictures, times ---
    static bool IsLatinSymbolsOnly(std::string_view text);  // numbers and punctuation are allowed as well
    static bool IsValidURL(std::string_view text);
    static std::string CreateMD5(std::string_view text);  // "9E-10-…"
    static std::string ColorToHex(Color color);
    static std::string ConvertSpriteToBase64(const SpriteRef& sprite);
    static SpriteRef ConvertBase64ToSprite(const std::string& text);  // null if the text is no picture
    // Makes a picture as Base64 text 256 pixels wide and high. Empty if it is no picture.
    static std::string ResizeImage(const std::string& base64);
    static int64_t ToUnixTimeSeconds(DateTime utc);
    static DateTime FromUnixTimeSeconds(int64_t seconds) { return DateTime::FromUnixSeconds(double(seconds)); }

    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);

    class Time {
    public:
        // Asks a public service for the seconds since 1970. If it doesn't answer, this device's clock is used.
        static void GetServerTime(std::function<void(int64_t)> done);
    };

private:
    static inline Static<std::optional<std::string>> _deviceIdOverride;  // read only once
};

}  // namespace Veltro::Server::API

using Veltro::Server::API::VeltroServer;

}  // namespace game
