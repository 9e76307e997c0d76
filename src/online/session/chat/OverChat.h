#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Stays above the chat that the player opens, on the same screen: an offer whose time runs out.
class OverChat : public Component {};

}  // namespace game::TarnwickOnline
