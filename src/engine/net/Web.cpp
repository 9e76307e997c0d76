#include "engine/net/Web.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <strings.h>

#include <algorithm>

namespace engine {

namespace {

// Scheme, host and port of an address; nothing when it is no web address.
std::string OriginOf(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return "";
    std::string origin;
    for (CURLUPart part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}) {
        char* text = nullptr;
        if (curl_url_get(url.get(), part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return "";
        origin.append(text).append(" ");
        curl_free(text);
    }
    std::transform(origin.begin(), origin.end(), origin.begin(), [](uint8_t letter) { return std::tolower(letter); });
    return origin.starts_with("http ") || origin.starts_with("https ") ? origin : "";
}

}  // namespace

TextureRef WebAnswer::Picture() const {
    return Texture::FromBytes({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
}

// One request with all that it needs until its answer is handed over.
struct WebClient::Transfer {
    WebRequest request;
    WebAnswer answer;
    TaskSource<WebAnswer> source;
    double startedAt = Time().RealNow();
    int redirections = 0;
    CURL* handle = nullptr;  // while it is under way
    curl_slist* headers = nullptr;

    explicit Transfer(WebRequest request) : request(std::move(request)) {}
    ~Transfer() { Close(); }
    void Close() {
        curl_easy_cleanup(std::exchange(handle, nullptr));
        curl_slist_free_all(std::exchange(headers, nullptr));
    }

    void AddHeaders(const WebHeaders& more) {
        for (auto& [name, value] : more) {
            const std::string line = name + ": " + value;
            if (line.find_first_of("\r\n") != line.npos)
                answer.error = "a header holds a line break";
            else
                headers = curl_slist_append(headers, line.c_str());
        }
    }

    static size_t Take(char* bytes, size_t, size_t count, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        if (transfer.answer.body.size() + count > transfer.request.largest) {
            transfer.answer.error = "the answer is too large";
            return 0;
        }
        transfer.answer.body.append(bytes, count);
        return count;
    }

    float Progress() const {
        curl_off_t length = 0, received = 0;
        curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        curl_easy_getinfo(handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
        return length > 0 ? float(double(received) / double(length)) : 0;
    }
};

WebClient& Web() { return World::Current().Module<WebClient>(); }

std::string WebEncode(std::string_view text) {
    char* encoded = curl_easy_escape(nullptr, text.data(), int(text.size()));
    std::string result = encoded && !text.empty() ? encoded : "";
    curl_free(encoded);
    return result;
}

WebClient::WebClient() {
    [[maybe_unused]] static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
    transfers = curl_multi_init();
}

WebClient::~WebClient() {
    for (auto& transfer : open) curl_multi_remove_handle(transfers, transfer->handle);
    open.clear();
    curl_multi_cleanup(transfers);
}

Task<WebAnswer> WebClient::Send(WebRequest request) {
    Transfer& transfer = *open.emplace_back(std::make_unique<Transfer>(std::move(request)));
    Start(transfer);
    return transfer.source.GetTask();
}

bool WebClient::HasOpenWork() const { return !open.empty(); }

bool WebClient::IsReachable() const {
    if (reachable) return *reachable;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool found = false;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        const bool isAddress =
            each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        found |= isAddress && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return found;
}

void WebClient::Start(Transfer& transfer) {
    const WebRequest& request = transfer.request;
    const std::string origin = OriginOf(request.address);
    if (request.address.empty())
        transfer.answer.error = "no address is set";
    else if (origin.empty())
        transfer.answer.error = "this is no web address: " + request.address;
    else if (request.onlyFrom && origin != OriginOf(*request.onlyFrom))
        transfer.answer.error = "it is on another server: " + request.address;
    else if (reachable == false)
        transfer.answer.error = "no internet connection";
    transfer.AddHeaders(request.headers);
    if (origin == OriginOf(request.secretsFor)) transfer.AddHeaders(request.secrets);
    if (!transfer.answer.Succeeded()) return;

    CURL* handle = transfer.handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");  // all compressions that the library knows
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::Take);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, 20L);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, 30L);
    if (request.body) {
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body->size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body->data());
        transfer.headers = curl_slist_append(transfer.headers, "Expect:");  // don't ask before sending a large body
    }
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    curl_multi_add_handle(transfers, handle);
}

void WebClient::End(Transfer& transfer, int result) {
    long status = 0;
    const char* location = nullptr;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(transfer.handle, CURLINFO_REDIRECT_URL, &location);
    const std::string redirection = location ? location : "";
    curl_multi_remove_handle(transfers, transfer.handle);
    transfer.Close();

    WebAnswer& answer = transfer.answer;
    answer.status = int(status);
    if (result != CURLE_OK) {
        if (answer.Succeeded()) answer.error = curl_easy_strerror(CURLcode(result));
    } else if (!redirection.empty() && transfer.redirections++ < 10) {
        // Followed here rather than by the library, so that Start decides anew who gets which headers.
        WebRequest& request = transfer.request;
        if (OriginOf(redirection) != OriginOf(request.address))
            std::erase_if(request.headers, [](auto& header) {
                return strcasecmp(header.first.c_str(), "Authorization") == 0 ||
                       strcasecmp(header.first.c_str(), "Cookie") == 0;
            });
        if (status < 304) request.body.reset();  // the older codes turn a POST into a GET
        request.address = redirection;
        answer = {};
        Start(transfer);
    } else if (status < 200 || status >= 300) {
        answer.error = "the server answered with status " + std::to_string(status);
    }
}

void WebClient::ReceiveMessages() {
    if (open.empty()) return;
    if (World::Current().IsRepeatable())  // a world that repeats exactly may run faster than the network
        curl_multi_poll(transfers, nullptr, 0, int(Time().RealDelta() * 1000), nullptr);
    int count = 0;
    curl_multi_perform(transfers, &count);
    while (const CURLMsg* message = curl_multi_info_read(transfers, &count)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        End(*transfer, message->data.result);
    }

    // By index, as `onProgress` may send further requests.
    for (size_t i = 0; i < open.size(); ++i) {
        Transfer& transfer = *open[i];
        const float timeout = transfer.request.timeout;
        if (transfer.handle && timeout > 0 && Time().RealNow() - transfer.startedAt >= timeout) {
            transfer.answer.error = "no answer in time";
            End(transfer, CURLE_OPERATION_TIMEDOUT);
        }
        if (!transfer.handle || !transfer.request.onProgress) continue;
        try {
            transfer.request.onProgress(transfer.Progress());
        } catch (...) {
            Log::Exception("the progress of a web request", std::current_exception());
        }
    }
    std::vector<std::unique_ptr<Transfer>> finished;
    for (auto& transfer : open)
        if (!transfer->handle) finished.push_back(std::move(transfer));
    std::erase(open, nullptr);
    for (auto& transfer : finished) transfer->source.Finish(std::move(transfer->answer));
}

}  // namespace engine
