#include "scene/RoviroModel.h"

#include "modes/party/Roviro.h"

namespace game {

void RoviroModel::Wake() { Roviro = GetComponentInParent<Code::Logic::DedevuzMod::Roviro>(true); }

}  // namespace game
