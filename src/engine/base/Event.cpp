#include "engine/base/Event.h"

#include "engine/base/Component.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace engine::detail {

void ReportEventFailure(const Object* subscriber) {
    Log::Exception(subscriber ? ShortTypeName(typeid(*subscriber)) + ", handling an event" : "the handler of an event",
                   std::current_exception());
}

}  // namespace engine::detail
