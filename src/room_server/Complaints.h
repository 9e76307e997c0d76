#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <unordered_map>

namespace room_server {

// Logs what clients do wrong. So that nobody can fill the log, it gets only a few lines a minute about each address and
// about all together; the rest is counted. Any thread may call this.
class Complaints {
public:
    explicit Complaints(int linesPerMinute) : most(linesPerMinute) {}

    void Say(uint32_t address, const std::string& text, double now);
    // Called often. Once a minute, logs how many lines were left out.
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
