#pragma once

#include <string>

namespace game {

// A button that opens a map, which may first have to be downloaded.
class IMapButton {
public:
    virtual ~IMapButton() = default;
    virtual std::string MapId() const = 0;
    virtual bool NeedToDownload() const = 0;
    virtual void SetNeedToDownload(bool value) = 0;
};

}  // namespace game
