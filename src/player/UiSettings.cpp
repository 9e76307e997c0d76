#include "player/UiSettings.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace game {

std::optional<UiSettings> UiSettings::Load() {
    std::string problem;
    const auto text = Files::Read(Files::Root() / "UiSettings", &problem);
    auto settings = text ? PlainJson::Read<UiSettings>(*text, &problem) : std::nullopt;
    if (!problem.empty()) Log::Error("UiSettings: " + problem);
    return settings;
}

bool UiSettings::Save() const { return Files::Write(Files::Root() / "UiSettings", PlainJson::Write(*this)); }

}  // namespace game
