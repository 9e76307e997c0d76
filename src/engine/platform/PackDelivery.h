#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace engine {

enum class PackStatus {
    Pending,
    Retrieving,
    Available,
    Loading,
    Loaded,
    Failed,
    WaitingForWifi,
    RequiresUserConfirmation
};

// The delivery of one pack, in progress or done.
class PackRequest {
public:
    bool IsDone() const { return status == PackStatus::Loaded || status == PackStatus::Failed; }
    float Progress() const { return progress; }  // 0 to 1
    PackStatus Status() const { return status; }
    const std::string& Error() const { return error; }  // such as "NetworkError"; empty if there is none
    // The folder of the delivered pack, for PackStore::Open. Empty until then.
    const std::string& Path() const { return path; }
    void Cancel() { Fail("Canceled"); }

private:
    friend class PackDelivery;
    void Fail(std::string reason);

    std::string name, path, error;
    PackStatus status = PackStatus::Pending;
    float progress = 0;
    double startedAt = 0;
};

struct PackSizeQuery {
    bool isDone = false;
    std::string error;
    int64_t bytes = 0;
};

// Delivers parts of the game that are not installed with it. This replacement uses folders on this machine; the delay
// and the errors are those of the settings.
class PackDelivery {
public:
    struct Behaviour {
        float seconds = 0;  // real time that a delivery takes
        float stopsAt = 1;  // progress at which it stalls
        std::string error;  // if set, the delivery fails with this error
        int64_t bytes = 20 << 20;
        float sizeSeconds = 0;  // real time until the answer to QuerySize
    };

    std::string folder;  // contains a folder for each pack
    Behaviour usual;
    std::map<std::string, Behaviour> special;  // by pack; replaces `usual`

    std::shared_ptr<PackRequest> Retrieve(const std::string& pack);
    std::shared_ptr<PackSizeQuery> QuerySize(const std::string& pack);

private:
    friend class PlatformServices;
    const Behaviour& BehaviourOf(const std::string& pack) const;
    std::string FolderOf(const std::string& pack) const;  // empty if there is no such pack
    void Update();

    std::vector<std::shared_ptr<PackRequest>> requests;  // deliveries in progress
};

}  // namespace engine
