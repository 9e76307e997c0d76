#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/World.h"
#include "engine/render/Texture.h"

namespace engine {

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

struct WebRequest {
    // `address` is http or https. If it is empty, as that of a missing setting, the request fails.
    WebRequest(std::string address) : address(std::move(address)) {}

    std::string address;
    std::optional<std::string> body;  // text or bytes, sent with POST; without one it is a GET
    WebHeaders headers;
    // Headers with keys and tokens, and the address that they belong to. Another host never gets them, wherever the
    // request's own address or a redirection leads.
    WebHeaders secrets;
    std::string secretsFor;
    // For addresses that come from outside: the only server that may be asked, also after redirections.
    std::optional<std::string> onlyFrom;
    float timeout = 0;                      // seconds of real time; 0: no limit while data comes
    size_t largest = 64 << 20;              // bytes that the answer may have
    std::function<void(float)> onProgress;  // 0 to 1, every frame until the answer is there
};

struct WebAnswer {
    int status = 0;     // the server's: 200, 404; 0 when none answered
    std::string body;   // text or bytes, also with an error status
    std::string error;  // text of the error, also for an error status; empty: success

    bool Succeeded() const { return error.empty(); }
    TextureRef Picture() const;  // the body as a picture; null if it is none
};

// Requests to web servers. They go on while the game runs and, at quit, for as long as the main loop lets them.
class WebClient : public WorldModule {
public:
    WebClient();
    ~WebClient() override;

    // The answer comes in a later frame. It never throws.
    Task<WebAnswer> Send(WebRequest request);

    // Whether this device has any network connection. Nothing is sent to find out.
    bool IsReachable() const;
    // Simulates a device with or without a connection. Without one, all requests fail.
    void SetReachable(bool on) { reachable = on; }

    void ReceiveMessages() override;
    bool HasOpenWork() const override;

private:
    struct Transfer;
    void Start(Transfer& transfer);
    void End(Transfer& transfer, int result);

    void* transfers;  // of the network library
    std::vector<std::unique_ptr<Transfer>> open;
    std::optional<bool> reachable;
};

// Encodes a text for the query of an address.
std::string WebEncode(std::string_view text);

// The web requests of the current world.
WebClient& Web();

}  // namespace engine
