#pragma once

#include <deque>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Value.h"

namespace engine {

struct AnalyticsReport {
    std::string event;
    std::string json;       // set by ReportJson
    ValueTable parameters;  // set by Report
};

// Takes the game's reports to one analytics or attribution service. Nothing leaves the device: the last 1000 reports
// are kept, for tests to read.
class AnalyticsSink {
public:
    Event<> OnActivated;  // raised in the frame after Activate

    void Activate();
    bool IsActive() const { return active; }

    void Report(std::string event, ValueTable parameters = {});
    void ReportJson(std::string event, std::string json);

    const std::deque<AnalyticsReport>& Reports() const { return reports; }
    int Count(std::string_view event) const;

private:
    void Keep(AnalyticsReport report);

    bool active = false;
    std::deque<AnalyticsReport> reports;
};

}  // namespace engine
