#include "engine/base/Methods.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Component.h"
#include "engine/base/TypeName.h"

namespace engine {

bool CallInfo::IsFrom(Caller caller) const {
    switch (caller) {
        case Caller::NoPeer: return false;
        case Caller::Owner: return fromOwner;
        case Caller::Host: return fromHost;
        case Caller::OwnerOrHost: return fromOwner || fromHost;
        case Caller::Anybody: return true;
        case Caller::Creator: return fromCreator;
    }
    return false;
}

MethodTable MethodTable::With(std::initializer_list<Method> more) const {
    MethodTable table = *this;
    table.methods.insert(table.methods.end(), more);
    return table;
}

const Method* MethodTable::Find(std::string_view name, const ValueList& args, bool& nameKnown) const {
    nameKnown = false;
    for (size_t i = methods.size(); i-- > 0;) {
        if (methods[i].name != name) continue;
        nameKnown = true;
        if (methods[i].fits(args)) return &methods[i];
    }
    return nullptr;
}

bool MethodTable::Has(std::string_view name) const {
    for (const Method& method : methods)
        if (method.name == name) return true;
    return false;
}

const std::string& MethodTable::NameOf(const MethodPointer& method, const std::type_info& owner) const {
    const auto found = std::ranges::find(methods, method, &Method::pointer);
    if (found == methods.end())
        throw std::logic_error(ShortTypeName(owner) + "::Methods() lacks a method that is called by name");
    return found->name;
}

CallResult MethodTable::Call(Component& on, std::string_view name, const ValueList& args, const CallInfo& info) const {
    bool nameKnown;
    const Method* method = Find(name, args, nameKnown);
    if (!method) return nameKnown ? CallResult::WrongArguments : CallResult::NoSuchMethod;
    method->call(on, args, info);
    return CallResult::Called;
}

CallResult MethodTable::CallFromPeer(Component& on, std::string_view name, const ValueList& args,
                                     const CallInfo& info) const {
    bool nameKnown;
    const Method* method = Find(name, args, nameKnown);
    if (!method) return nameKnown ? CallResult::WrongArguments : CallResult::NoSuchMethod;
    if (!info.IsFrom(method->caller)) return CallResult::NotAllowed;
    method->call(on, args, info);
    return CallResult::Called;
}

void detail::StartReturnedRoutine(Component& on, Routine&& routine) { on.StartRoutine(std::move(routine)); }

}  // namespace engine
