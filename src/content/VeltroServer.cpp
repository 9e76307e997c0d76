#include "content/VeltroServer.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "content/CloudManager.h"
#include "content/ContentPresets.h"
#include "content/SaveReader.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Digest.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/data/Base64.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "modes/roleplay/plots/LandRegistry.h"

namespace game::Veltro::Server::API {

namespace {

constexpr size_t largestAnswer = 32 << 20, largestPicture = 8 << 20;  // bytes
constexpr float timeToRead = 60, timeToWrite = 300;                   // seconds
constexpr int largestIcon = 2048;                                     // pixels a side
constexpr std::string_view iconFolder = "kelvary_icons/";

// Returns an address on one of the maker's servers; empty if the settings name none.
std::string AddressOn(const char* host, std::string_view path) {
    std::string address = Platform().Setting(host);
    while (address.ends_with('/')) address.pop_back();
    return address.empty() ? address : address.append(path);
}
std::string TableAddress() { return AddressOn("makerServer", "/rest/v1/kelvary_users_content"); }
std::string StorageAddress() { return AddressOn("makerServer", "/storage/v1/object/"); }

// Makes a text ready for the log: tokens and ids are hidden, and long texts are cut.
std::string ForLog(std::string text) {
    const std::string escaped = GeneralJson::Write(VeltroServer::deviceId());
    for (const std::string& secret :
         {escaped.substr(1, escaped.size() - 2), VeltroServer::deviceId(), Platform().device.id,
          Platform().Setting("makerToken"), Platform().Setting("plotToken")})
        for (size_t at = 0; !secret.empty() && (at = text.find(secret, at)) != text.npos; at += 3)
            text.replace(at, secret.size(), "***");
    size_t length = 400;
    if (text.size() <= length) return text;
    while (ContinuesLetter(text[length])) --length;
    return text.substr(0, length) + "…";
}

void Fail(const VeltroServer::Callback& done, const std::string& line) {
    Log::Error(ForLog(line));
    if (done) done({});
}

void Answer(const VeltroServer::Callback& done, const WebAnswer& answer) {
    Log::Info("Server response - " + ForLog(answer.body));
    if (done) done(answer.body);
}

WebRequest ToTable(std::string address) {
    WebRequest request(std::move(address));
    request.secrets = {{"apikey", Platform().Setting("makerToken")}};
    request.secretsFor = TableAddress();
    request.largest = largestAnswer;
    request.timeout = timeToRead;
    return request;
}

WebRequest ToTable(std::string address, std::string body) {
    WebRequest request = ToTable(std::move(address));
    request.headers = {{"Content-Type", "application/json"}, {"Prefer", "return=minimal"}};
    request.body = std::move(body);
    request.timeout = timeToWrite;
    return request;
}

Task<> Send_GET_Request(std::string query, VeltroServer::Callback done, std::string range) {
    WebRequest request = ToTable(TableAddress());
    if (!request.address.empty()) request.address += "?" + query;
    if (!range.empty()) request.headers = {{"Range", range}};
    Log::Info("Send request - " + request.address);
    const WebAnswer answer = co_await Web().Send(std::move(request));
    if (!answer.Succeeded()) co_return Fail(done, "Error: " + answer.error);
    Answer(done, answer);
}

Task<> Send_POST_Request(std::string body, VeltroServer::Callback done) {
    Log::Info("Send request - " + TableAddress() + " | " + ForLog(body));
    const WebAnswer answer = co_await Web().Send(ToTable(TableAddress(), std::move(body)));
    if (!answer.Succeeded()) co_return Fail(done, "Error: " + answer.error);
    Answer(done, answer);
}

Task<> Send_RPC_Request(std::string procedure, std::string body, VeltroServer::Callback done) {
    const std::string address = AddressOn("makerServer", "/rest/v1/rpc/" + procedure);
    Log::Info(address);
    const WebAnswer answer = co_await Web().Send(ToTable(address, std::move(body)));
    if (!answer.Succeeded()) co_return Fail(done, address + " Error: " + answer.error);
    Answer(done, answer);
}

Task<> Send_Multiplayer_RP_Request(std::string endPoint, std::string body, VeltroServer::Callback done) {
    WebRequest request(AddressOn("plotServer", "/multiplayer/rp/" + endPoint));
    const std::string address = request.address;
    request.headers = {{"Content-Type", "application/json"}};
    request.secrets = {{"Authorization", "Bearer " + Platform().Setting("plotToken")}};
    request.secretsFor = address;
    request.largest = largestAnswer;
    request.timeout = timeToWrite;
    Log::Info("Send request - " + address + " | " + ForLog(body));
    request.body = std::move(body);
    const WebAnswer answer = co_await Web().Send(std::move(request));
    if (!answer.Succeeded())
        co_return Fail(done, address + " Error: " + answer.error + ", code=" + std::to_string(answer.status) +
                                 ", response=" + answer.body);
    Answer(done, answer);
}

// Answers requests about the player's houses and plots on this machine, if the settings name no server for them.
Task<> AnswerLocally(std::string request, std::string body, VeltroServer::Callback done) {
    auto answer = LandRegistry::AnswerLocally(request, body);  // at once, as the game may be about to end
    co_await NextFrame();
    if (done) done(std::move(answer));
}

void AskForHouses(std::string procedure, std::string body, VeltroServer::Callback done) {
    if (Platform().Setting("makerServer").empty())
        AnswerLocally(std::move(procedure), std::move(body), std::move(done));
    else
        Send_RPC_Request(std::move(procedure), std::move(body), std::move(done));
}

void AskForPlot(std::string endPoint, std::string body, VeltroServer::Callback done) {
    if (VeltroServer::KeepsPlotsHere())
        AnswerLocally(std::move(endPoint), std::move(body), std::move(done));
    else
        Send_Multiplayer_RP_Request(std::move(endPoint), std::move(body), std::move(done));
}

// Makes the body of a request: the player's id, and more members that the procedure takes.
std::string OfThisPlayer(const std::string& more = "") {
    std::string body = "{\"userid\" : " + GeneralJson::Write(VeltroServer::deviceId()) + more + "}";
    VeltroServer::Log(ForLog(body));
    return body;
}

std::string ContentId(int64_t id) { return "{\"content_id\": " + std::to_string(id) + "}"; }

struct RPCDownloadContentPreset {
    int64_t content_id = 0;

    RECORD_FIELDS(content_id)
};
struct PlotDataRequest {
    std::string deviceId;

    RECORD_FIELDS(deviceId)
};
struct PlotDataSetRequest {
    std::string deviceId;
    int plot = 0;
    std::string data;

    RECORD_FIELDS(deviceId, plot, data)
};

}  // namespace

bool ContentInfoPreset::DeserializeData() {
    std::string problem;
    auto save = SaveReader::Read(data, &problem);
    if (!save || save->mapName.empty()) return false;
    loadedData = std::move(*save);
    data.clear();  // the text may be large, and is not needed any more
    return true;
}

// --- Shared saves ---

void VeltroServer::GetAllContent(Callback done) {
    const std::string query =
        std::string("select=*&order=downloads.desc&moderated=eq.") + (*debugBuild ? "false" : "true");
    const int64_t count = CloudManager::OneIterationLoad(), total = CloudManager::AllContentAmount();
    const int64_t start = count * *loads, end = std::clamp<int64_t>(start + count - 1, 0, total);
    const std::string range = std::to_string(start) + "-" + std::to_string(end);
    Log(query + " " + range);
    Send_GET_Request(query, std::move(done), range);
}

void VeltroServer::GetContentAmount(Callback done) { Send_RPC_Request("GetAllContentCount", "{}", std::move(done)); }

void VeltroServer::GetModerationContentCount(Callback done) {
    Send_RPC_Request("GetModerationContentCount", "{}", std::move(done));
}

void VeltroServer::IsContentNameAvailable(std::string name, std::function<void(std::vector<NameCheckStatus>)> done) {
    std::vector<NameCheckStatus> problems;
    int units = 0;  // units of two bytes
    for (size_t at = 0; at < name.size();) units += NextLetter(name, at).value_or(0) > 0xffff ? 2 : 1;
    if (units > CloudManager::maxNameLenght) problems.push_back(NameCheckStatus::TooLong);
    if (!IsLatinSymbolsOnly(name)) problems.push_back(NameCheckStatus::ContainsNotOnlyLatin);
    if (!problems.empty()) {
        if (done) done(problems);
        return;
    }
    const auto check = [name, done = std::move(done)](const std::optional<std::string>& answer) {
        if (!done) return;
        const auto rows = answer ? GeneralJson::Read<ValueList>(*answer) : std::nullopt;
        if (!rows) return done({NameCheckStatus::None});
        const bool taken = name.empty() || std::ranges::any_of(*rows, [&](const Value& row) {
                               const auto* columns = row.If<ValueTable>();
                               return columns && columns->Get<std::string>("name") == name;
                           });
        done({taken ? NameCheckStatus::IsNotAvaliable : NameCheckStatus::Avaliable});
    };
    Send_GET_Request("name=eq." + WebEncode(name), check, "");
}

void VeltroServer::UploadContent(const ContentUploadInfoPreset& info, Callback done) {
    Send_POST_Request(GeneralJson::Write(info), std::move(done));
}

void VeltroServer::DownloadContent(int64_t contentId, Callback done) {
    Send_RPC_Request("DownloadContent", GeneralJson::Write(RPCDownloadContentPreset{contentId}), std::move(done));
}

void VeltroServer::DeleteContentById(Callback done, int64_t contentId) {
    Send_RPC_Request("Kelvary-RemoveContent", ContentId(contentId), std::move(done));
}

void VeltroServer::ApproveContentById(Callback done, int64_t contentId) {
    Send_RPC_Request("Kelvary-ApproveContent", ContentId(contentId), std::move(done));
}

// --- Pictures ---

namespace {

struct UploadImageResponcePreset {
    std::string Id, Key;

    RECORD_FIELDS(Id, Key)
};

WebHeaders StorageSecrets() {
    const std::string token = Platform().Setting("makerToken");
    return {{"Authorization", "Bearer " + token}, {"apikey", token}};
}

Task<> Upload(std::string image, std::string fileName, std::function<void(std::string)> done) {
    WebRequest request(AddressOn("makerServer", "/storage/v1/object/" + std::string(iconFolder) + fileName + ".png"));
    request.headers = {{"Content-Type", "application/octet-stream"}};
    request.secrets = StorageSecrets();
    request.secretsFor = request.address;
    request.body = std::move(image);
    request.largest = 1 << 20;
    request.timeout = timeToWrite;
    for (int attempt = 0; attempt < 3; ++attempt) {
        const WebAnswer answer = co_await Web().Send(request);
        const auto stored = answer.Succeeded() ? PlainJson::Read<UploadImageResponcePreset>(answer.body) : std::nullopt;
        if (stored && !stored->Key.empty()) {
            VeltroServer::Log("Image uploaded successfully: " + ForLog(answer.body));
            if (done) done(StorageAddress() + stored->Key);
            co_return;
        }
        VeltroServer::LogError("Error uploading image: " +
                               ForLog(answer.Succeeded() ? "the answer names no file" : answer.error));
        co_await RealSeconds(1);
    }
    if (done) done("");
}

// Icons on the maker's server keep their names. For others the name is made of their whole address.
Files::Path IconFile(const std::string& link) {
    const std::string own = StorageAddress() + std::string(iconFolder);
    std::string name = VeltroServer::CreateMD5(WebEncode(link)) + ".web.png";
    if (link.starts_with(own) && own.size() > iconFolder.size()) {
        const std::string last = link.substr(own.size());
        if (Files::PlainName(last) == last && !last.ends_with(".web.png")) name = last;
    }
    return Files::Root() / "CloudIcons" / name;
}

SpriteRef SpriteOf(const std::string& bytes) {
    const auto picture =
        Texture::FromBytes({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, largestIcon);
    return picture ? MakeSprite(picture) : nullptr;
}

Task<> Download(std::string link, std::function<void(SpriteRef)> done) {
    WebRequest request(link);
    request.secrets = StorageSecrets();
    request.secretsFor = StorageAddress();
    request.onlyFrom = StorageAddress();  // the player who shared the save could name any address
    request.largest = largestPicture;
    request.timeout = timeToRead;
    const WebAnswer answer = co_await Web().Send(std::move(request));
    const SpriteRef sprite = answer.Succeeded() ? SpriteOf(answer.body) : nullptr;
    if (!sprite) {
        VeltroServer::LogError("Image can't be loaded! -  " +
                               ForLog(answer.Succeeded() ? "this is no picture" : answer.error));
    } else {
        const std::vector<uint8_t> png = sprite->texture->ToPng();
        if (Files::Write(IconFile(link), {reinterpret_cast<const char*>(png.data()), png.size()}))
            VeltroServer::Log("Image loaded successful!");
    }
    if (done) done(sprite);
}

}  // namespace

void VeltroServer::UploadImage(std::string image, std::string fileName, std::function<void(std::string)> done) {
    Upload(std::move(image), std::move(fileName), std::move(done));
}

void VeltroServer::GetImage(std::string link, std::function<void(SpriteRef)> done) {
    const Files::Path kept = IconFile(link);
    if (const auto bytes = Files::Read(kept)) {
        if (const SpriteRef sprite = SpriteOf(*bytes)) {
            if (done) done(sprite);
            return;
        }
        Files::Delete(kept);
    }
    Download(std::move(link), std::move(done));
}

// --- What the player owns ---

void VeltroServer::GetCoinsAmount(Callback done) {
    Send_RPC_Request("Kelvary-GetHardCurrency", OfThisPlayer(), std::move(done));
}

void VeltroServer::UpdateCoinsAmount(Callback done, int value) {
    const std::string body = OfThisPlayer(", \"new_value\": " + std::to_string(value));
    Send_RPC_Request("Kelvary-UpdateHardCurrency", body, std::move(done));
}

void VeltroServer::GetPlayersPropertiesAll(Callback done) {
    AskForHouses("Kelvary-PlayerPropertyGetAll", OfThisPlayer(), std::move(done));
}

void VeltroServer::AddPlayersProperty(Callback done, int propertyId, int propertyPlotId) {
    const std::string body = OfThisPlayer(", \"property_id\": " + std::to_string(propertyId) +
                                          ", \"property_plot_id\": " + std::to_string(propertyPlotId));
    AskForHouses("Kelvary-PlayerPropertyAdd", body, std::move(done));
}

bool VeltroServer::KeepsPlotsHere() { return Platform().Setting("plotServer").empty(); }

void VeltroServer::GetPlotData(Callback done) {
    AskForPlot("getPlotData", GeneralJson::Write(PlotDataRequest{deviceId()}), std::move(done));
}

void VeltroServer::SetPlotData(int plot, std::string data, Callback done) {
    const PlotDataSetRequest request{deviceId(), plot, std::move(data)};
    AskForPlot("setPlotData", GeneralJson::Write(request), std::move(done));
}

// --- Who the player is ---

std::string VeltroServer::deviceId() {
    const std::string other = GetDeviceIdOverride();
    return other.empty() ? Platform().device.id : other;
}

std::string VeltroServer::GetDeviceIdOverride() {
    if (!*_deviceIdOverride) {
        const char* variable = std::getenv("VELTRO_DEVICE_ID");
        std::string id = Platform().Setting("deviceId");
        if (id.empty() && variable) id = variable;
        *_deviceIdOverride = id.find_first_not_of(" \t\r\n\v\f") == id.npos ? "" : id;
    }
    return **_deviceIdOverride;
}

std::string VeltroServer::ShownId() { return CreateMD5(Platform().device.id); }

// --- Texts, pictures, times ---

bool VeltroServer::IsLatinSymbolsOnly(std::string_view text) {
    // Punctuation, symbols and spaces beyond ASCII, which are allowed.
    static constexpr char16_t others[][2] = {
        {0x85, 0x85},     {0xa0, 0xa9},     {0xab, 0xac},     {0xae, 0xb1},     {0xb4, 0xb4},     {0xb6, 0xb8},
        {0xbb, 0xbb},     {0xbf, 0xbf},     {0xd7, 0xd7},     {0xf7, 0xf7},     {0x2c2, 0x2c5},   {0x2d2, 0x2df},
        {0x2000, 0x200a}, {0x2010, 0x2029}, {0x202f, 0x205f}, {0x207a, 0x207e}, {0x208a, 0x208e}, {0x20a0, 0x20c0},
        {0x2100, 0x2101}, {0x2103, 0x2106}, {0x2108, 0x2109}, {0x2114, 0x2114}, {0x2116, 0x2118}, {0x211e, 0x2123},
        {0x2190, 0x2426}, {0x249c, 0x24e9}, {0x2500, 0x2775}, {0x2794, 0x2bff}, {0x2e00, 0x2e2e}, {0x3000, 0x3004},
        {0x3008, 0x3020}};
    for (size_t at = 0; at < text.size();) {
        const auto letter = NextLetter(text, at);
        if (!letter) return false;
        const char32_t c = *letter;
        if (c < 128 ? (c >= 32 && c < 127) || (c >= '\t' && c <= '\r')
                    : std::ranges::any_of(others, [c](auto& range) { return c >= range[0] && c <= range[1]; }))
            continue;
        return false;
    }
    return true;
}

bool VeltroServer::IsValidURL(std::string_view text) {
    const auto isWord = [](char c) { return std::isalnum(uint8_t(c)) || c == '_' || c == '-' || uint8_t(c) >= 128; };
    std::string start(text.substr(0, 8));
    std::ranges::transform(start, start.begin(), [](uint8_t c) { return std::tolower(c); });
    for (const std::string_view scheme : {"http://", "https://"})
        if (start.starts_with(scheme)) {
            text.remove_prefix(scheme.size());
            break;
        }
    // An address is words with points between them, and perhaps a slash or question mark and more text.
    size_t words = 0;
    for (size_t at = 0;; ++at) {
        const size_t begin = at;
        while (at < text.size() && isWord(text[at])) ++at;
        if (at == begin) return false;
        ++words;
        if (at == text.size()) return words > 1;
        if (text[at] != '.') return words > 1 && (text[at] == '/' || text[at] == '?') && text.find('\n') == text.npos;
    }
}

std::string VeltroServer::CreateMD5(std::string_view text) {
    std::string ascii;
    for (size_t at = 0; at < text.size();) {
        const char32_t letter = NextLetter(text, at).value_or('?');
        ascii += letter < 128 ? char(letter) : '?';
    }
    std::string pairs;
    for (const uint8_t byte : Md5(ascii)) {
        char pair[4];
        std::snprintf(pair, sizeof pair, "-%02X", byte);
        pairs += pair;
    }
    return pairs.substr(1);
}

std::string VeltroServer::ColorToHex(Color color) {
    const auto byte = [](float part) { return unsigned(std::nearbyint(std::clamp(part, 0.0f, 1.0f) * 255)); };
    char text[12];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
    return text;
}

std::string VeltroServer::ConvertSpriteToBase64(const SpriteRef& sprite) {
    if (sprite && sprite->texture) return ToBase64(sprite->texture->ToPng());
    engine::Log::Error("Texture is null.");
    return {};
}

SpriteRef VeltroServer::ConvertBase64ToSprite(const std::string& text) {
    const auto bytes = FromBase64(text);
    const TextureRef picture = bytes ? Texture::FromBytes(*bytes, largestIcon) : nullptr;
    if (picture) return MakeSprite(picture);
    engine::Log::Error("Failed to load image bytes into texture.");
    return nullptr;
}

std::string VeltroServer::ResizeImage(const std::string& base64) {
    const auto bytes = FromBase64(base64);
    const TextureRef picture = bytes ? Texture::FromBytes(*bytes) : nullptr;
    return picture ? ToBase64(picture->Resized(256, 256)->ToPng()) : "";
}

int64_t VeltroServer::ToUnixTimeSeconds(DateTime utc) { return int64_t(std::floor(utc.UnixSeconds())); }

void VeltroServer::Log(std::string_view message) {
    engine::Log::Info("<color=" + ColorToHex(Color(0, 1, 0)) + ">[VeltroServer]></color> " + std::string(message));
}
void VeltroServer::LogWarning(std::string_view message) {
    engine::Log::Info("<color=" + ColorToHex(Color(1, 0, 0)) + ">[VeltroServer] ></color> " + std::string(message));
}
void VeltroServer::LogError(std::string_view message) {
    const Color yellow(1, 0.92156863f, 0.015686275f);
    engine::Log::Info("<color=" + ColorToHex(yellow) + ">[VeltroServer] ></color> " + std::string(message));
}

// --- The time ---

namespace {

struct ServerTimeResponse {
    std::string utc_datetime;

    RECORD_FIELDS(utc_datetime)
};

Task<> AskForTime(std::function<void(int64_t)> done) {
    WebRequest request(Platform().Setting("timeService"));
    request.largest = 1 << 20;
    request.timeout = timeToRead;
    const WebAnswer answer = co_await Web().Send(std::move(request));
    auto now = VeltroServer::ToUnixTimeSeconds(engine::Time().UtcDate());
    if (!answer.Succeeded()) {
        VeltroServer::LogWarning("No internet connection or failed to get server time: " + answer.error);
    } else {
        std::string problem = "no date";
        const auto read = PlainJson::Read<ServerTimeResponse>(answer.body, &problem);
        if (const auto time = read ? DateTime::ParseIso(read->utc_datetime) : std::nullopt) {
            now = VeltroServer::ToUnixTimeSeconds(*time);
            engine::Log::Info("Current server time is - " + std::to_string(now));
        } else {
            VeltroServer::LogError("Error parsing server time: " + (problem.empty() ? "no date" : problem));
        }
    }
    if (done) done(now);
}

}  // namespace

void VeltroServer::Time::GetServerTime(std::function<void(int64_t)> done) { AskForTime(std::move(done)); }

}  // namespace game::Veltro::Server::API
