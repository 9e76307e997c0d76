#include "player/UiSettings.h"

#include "core/RecordFile.h"

namespace game {

static Files::Path SavePath() { return Files::Root() / "UiSettings"; }

std::optional<UiSettings> UiSettings::Load() { return RecordFile::Load<UiSettings>(SavePath()); }
bool UiSettings::Save() const { return RecordFile::Save(SavePath(), *this); }

}  // namespace game
