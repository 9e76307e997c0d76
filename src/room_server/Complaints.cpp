#include "room_server/Complaints.h"

#include <enet/enet.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

namespace room_server {

namespace {

constexpr double minute = 60;

}  // namespace

void Complaints::Say(uint32_t address, const std::string& text, double now) {
    std::lock_guard lock(mutex);
    EndMinute(now);
    int& about = linesAbout[address];
    if (lines >= most || about >= std::max(1, most / 10)) {
        ++untold;
        return;
    }
    ++lines;
    ++about;
    engine::Log::Warning("room server: " + engine::OneLine(text) + " (" + AddressText(address) + ")");
}

void Complaints::Turn(double now) {
    std::lock_guard lock(mutex);
    EndMinute(now);
}

void Complaints::EndMinute(double now) {
    if (now < since + minute) return;
    since = now;
    if (untold > 0) engine::Log::Warning("room server: " + std::to_string(untold) + " more such lines were left out");
    lines = untold = 0;
    linesAbout.clear();
}

std::string AddressText(uint32_t address) {
    const ENetAddress whole{address, 0};
    char text[64] = "";
    enet_address_get_host_ip(&whole, text, sizeof text);
    return text;
}

}  // namespace room_server
