#include "engine/platform/PackDelivery.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Clock.h"
#include "engine/data/Files.h"
#include "engine/platform/Platform.h"

namespace engine {

void PackRequest::Fail(std::string reason) {
    if (IsDone()) return;
    status = PackStatus::Failed;
    error = std::move(reason);
}

const PackDelivery::Behaviour& PackDelivery::BehaviourOf(const std::string& pack) const {
    auto found = special.find(pack);
    return found == special.end() ? usual : found->second;
}

std::string PackDelivery::FolderOf(const std::string& pack) const {
    if (Files::PlainName(pack) != pack) return "";
    const std::string path = folder + "/" + pack;
    return std::filesystem::is_directory(path) ? path : "";
}

std::shared_ptr<PackRequest> PackDelivery::Retrieve(const std::string& pack) {
    auto request = std::make_shared<PackRequest>();
    request->name = pack;
    request->startedAt = Time().RealNow();
    requests.push_back(request);
    return request;
}

void PackDelivery::Update() {
    std::erase_if(requests, [&](auto& request) {
        if (request->IsDone()) return true;
        const Behaviour& behaviour = BehaviourOf(request->name);
        const double passed = Time().RealNow() - request->startedAt;
        const float part = behaviour.seconds > 0 ? float(std::min(1.0, passed / behaviour.seconds)) : 1;
        request->status = PackStatus::Retrieving;
        request->progress = std::min(part, behaviour.stopsAt);
        if (request->progress < 1) return false;
        request->path = FolderOf(request->name);
        if (!behaviour.error.empty() || request->path.empty()) {
            request->path.clear();
            request->Fail(behaviour.error.empty() ? "PackUnavailable" : behaviour.error);
        } else {
            request->status = PackStatus::Loaded;
        }
        return true;
    });
}

std::shared_ptr<PackSizeQuery> PackDelivery::QuerySize(const std::string& pack) {
    auto query = std::make_shared<PackSizeQuery>();
    Platform().After(BehaviourOf(pack).sizeSeconds, [this, pack, query] {
        query->isDone = true;
        if (FolderOf(pack).empty())
            query->error = "PackUnavailable";
        else
            query->bytes = BehaviourOf(pack).bytes;
    });
    return query;
}

}  // namespace engine
