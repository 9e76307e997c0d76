#include "boot/Timer.h"

#include "content/VeltroServer.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {
std::string ToText(DateTime time) { return time.Format("MM/dd/yyyy HH:mm:ss"); }
}  // namespace

Routine Timer::AskServer() {
    if (Platform().Setting("timeService").empty()) {
        SetTimeNowFromServer(VeltroServer::ToUnixTimeSeconds(Time().UtcDate()));
        co_return;
    }
    while (!Web().IsReachable()) co_await NextFrame();
    const Ref<Timer> self(this);
    VeltroServer::Time::GetServerTime([self](int64_t unixSeconds) {
        if (self) self->SetTimeNowFromServer(unixSeconds);
    });
}

void Timer::SetTimeNowFromServer(int64_t unixSeconds) {
    serverTimeNow = VeltroServer::FromUnixTimeSeconds(unixSeconds);
    answeredAt = Time().RealNow();
    VeltroServer::Log(ToText(serverTimeNow));
    Update();  // sets TimeNow before `initialized` says that it can be read
    initialized = true;
}

void Timer::Update() {
    TimeNow = serverTimeNow.AddSeconds(Time().RealNow() - answeredAt);
    timeNow = ToText(*TimeNow);
}

}  // namespace game
