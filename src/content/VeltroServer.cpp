#include "content/VeltroServer.h"

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

struct TimeAnswer {
    std::string utc_datetime;

    RECORD_FIELDS(utc_datetime)
};

Task<> AskForTime(std::function<void(int64_t)> done) {
    const WebRequest request(Platform().Setting("timeService"));
    const WebAnswer answer = co_await Web().Send(request);
    if (!answer.Succeeded()) {
        Log::Warning("No internet connection or failed to get server time: " + answer.error);
        co_return;
    }
    std::string problem;
    const auto read = GeneralJson::Read<TimeAnswer>(answer.body, &problem);
    const auto time = read ? DateTime::ParseIso(read->utc_datetime) : std::nullopt;
    if (!time) {
        Log::Error("Error parsing server time: " + (problem.empty() ? "no date" : problem));
        co_return;
    }
    const auto seconds = int64_t(time->UnixSeconds());
    Log::Info("Current server time is - " + std::to_string(seconds));
    done(seconds);
}

}  // namespace

void VeltroServer::Log(std::string_view message) {
    engine::Log::Info("<color=green>[VeltroServer]></color> " + std::string(message));
}

void VeltroServer::Time::GetServerTime(std::function<void(int64_t)> done) { AskForTime(std::move(done)); }

}  // namespace game
