#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

// The weapon kit's own log. Its components report missing references here every frame, and go on without them.
struct Log {
    static void wtf();
    static void wtf(std::string_view what);
    static void warn_me();
    static void warn_me(std::string_view what);
    static void kill();
    static void kill(std::string_view what);
    static void oopsie(std::exception_ptr exception, std::string_view context);
    static void ReferenceError(const Component& component);
};

}  // namespace game::Ombrevo::Kestrune
