#pragma once

#include <deque>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Value.h"

namespace engine {

struct AnalyticsReport {
    std::string event;
    std::string json;       // what came as text
    ValueTable parameters;  // what came as values
};

// Takes what the game reports to one analytics or attribution service. Nothing leaves the device: the last 1000 reports
// are kept for whoever looks.
class AnalyticsSink {
public:
    Event<> OnActivated;  // in the frame after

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
