/*
 * Puts the kit's fixed phrases before a message and hands it to the engine's log as info, warning
 * or error. Exceptions go to that log directly, without Write.
 */
#include "weapons/kit/KitLog.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace game::Ombrevo::Kestrune {

namespace {

void Write(LogKind kind, std::string_view text) { engine::Log::Write(kind, text == " " ? "Null" : text); }

// An empty message becomes the word Null, so the log line doesn't break off after its opening
// phrase.
std::string With(std::string_view start, std::string_view what) {
    return std::string(start) + (what.empty() ? "Null" : std::string(what));
}

}  // namespace

void Log::wtf() { Write(LogKind::Info, "Wtf"); }
void Log::wtf(std::string_view what) { Write(LogKind::Info, With("Wtf happened: ", what)); }
void Log::warn_me() { Write(LogKind::Warning, "You have been warned"); }
void Log::warn_me(std::string_view what) { Write(LogKind::Warning, With("You have been warned that: ", what)); }
void Log::kill() { Write(LogKind::Error, "I will find you, and I will kill you"); }
// Has the same words as warn_me; only the kind, Error, tells the two apart in the log.
void Log::kill(std::string_view what) { Write(LogKind::Error, With("You have been warned that: ", what)); }

void Log::oopsie(std::exception_ptr exception, std::string_view context) {
    engine::Log::Exception(context, std::move(exception));
}

// A caller that checks its references in Update or Tick logs this again every frame while one is
// missing. typeid on the reference gives the dynamic type, so the message names the derived class
// and not Component.
void Log::ReferenceError(const Component& component) {
    kill("Component " + ShortTypeName(typeid(component)) + " on GameObject " + component.Name() +
         " has missing references, and will not correctly function. Please fix this so the component can work "
         "properly!");
}

}  // namespace game::Ombrevo::Kestrune
