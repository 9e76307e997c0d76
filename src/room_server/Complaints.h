#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <unordered_map>

namespace room_server {

// What there is to say about clients, in a log that none of them can fill: a few lines a minute about each address and
// about all together, the rest as a count. Any thread may call.
class Complaints {
public:
    explicit Complaints(int linesPerMinute) : most(linesPerMinute) {}

    void Say(uint32_t address, const std::string& text, double now);
    // Tells the count once a minute is over; called often.
    void Turn(double now);

private:
    void EndMinute(double now);

    std::mutex mutex;
    const int most;
    double since = 0;
    int lines = 0, untold = 0;
    std::unordered_map<uint32_t, int> linesAbout;
};

// "10.0.0.1", of an address as the network layer has it.
std::string AddressText(uint32_t address);

}  // namespace room_server
