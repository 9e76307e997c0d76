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

// The retrieval of one pack.
class PackRequest {
public:
    bool IsDone() const { return status == PackStatus::Loaded || status == PackStatus::Failed; }
    float Progress() const { return progress; }  // 0 to 1
    PackStatus Status() const { return status; }
    const std::string& Error() const { return error; }  // "NetworkError"; empty when there is none
    // The pack's folder, for PackStore::Open, once it was delivered without an error.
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

// Brings parts of the game that are not installed with it. The stand-in hands over folders of this machine, as slowly
// and with such errors as its settings say.
class PackDelivery {
public:
    struct Behaviour {
        float seconds = 0;  // real time until it is there
        float stopsAt = 1;  // progress at which it stalls
        std::string error;  // it ends with this error instead
        int64_t bytes = 20 << 20;
        float sizeSeconds = 0;  // until the answer to a size query
    };

    std::string folder;  // with a folder for each pack
    Behaviour usual;
    std::map<std::string, Behaviour> special;  // by pack

    std::shared_ptr<PackRequest> Retrieve(const std::string& pack);
    std::shared_ptr<PackSizeQuery> QuerySize(const std::string& pack);

private:
    friend class PlatformServices;
    const Behaviour& BehaviourOf(const std::string& pack) const;
    std::string FolderOf(const std::string& pack) const;  // empty when there is no such pack
    void Update();

    std::vector<std::shared_ptr<PackRequest>> requests;  // under way
};

}  // namespace engine
