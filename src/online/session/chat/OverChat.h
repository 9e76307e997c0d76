#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Keeps its object in front of the chat that the player opens on the same screen. Offers whose time runs out have it.
class OverChat : public Component {};

}  // namespace game::TarnwickOnline
