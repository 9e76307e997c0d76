#pragma once

#include <string>
#include <string_view>

#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/base/Value.h"
#include "engine/math/Color.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Target.h"

namespace game {

// Small services that gameplay code needs in every mode. The most important is the relay, by which offline and online
// play share their code: gameplay names a method instead of calling it.
class CustomGameplayTools {
public:
    // Whether a scene of exactly this name is loaded.
    static bool IsSceneActive(std::string_view sceneName);
    // The open map, or "MainMenu": the first loaded scene that is no gameplay layer.
    static std::string GetActiveSceneName();

    // Runs a method of the component's table (see Methods.h). Offline it runs here and at once; in a room the
    // component's network view sends the call to the devices of the target, its own included if it is one of them.
    // There arguments travel as texts, so methods take numbers, truth values, texts and vectors; enumerations go by
    // the names of their members. Nothing happens without a component.
    template <ListedMethod M>
    static void InvokeActionForAllGameTypes(M method, OwnerOf<M>* component, const Arguments<M>& args = {},
                                            const Target& target = Target::All.Buffered()) {
        InvokeActionForAllGameTypes(CallName(method), component, args, target);
    }
    // For names that are data, and for what is no component. The log names one that the component doesn't list.
    static void InvokeActionForAllGameTypes(std::string_view methodName, Component* component,
                                            const ValueList& args = {}, const Target& target = Target::All.Buffered());

    // The component of the object with this network view; null, with a warning, when either is missing.
    template <class T> static T* FindObjectByViewID(int viewId) {
        NetworkView* view = FindView(viewId);
        if (!view) return nullptr;
        T* component = view->gameObject.GetComponent<T>();
        if (!component) WarnOfMissing(typeid(T), viewId);
        return component;
    }
    static void ChangeOwnerToLocalPlayer(NetworkView& view);
    static void SetPlayerCustomProperties(Player& player, const Value& key, Value value);

    // "red", "green" or "white"; any other colour has no name.
    static std::string ColorToString(Color color);
    static Color StringToColor(std::string_view name);  // black for an unknown one
    // From "(1.50, 0.00, -2.25)", also without brackets. Throw std::invalid_argument for anything else.
    static Vector3 StringToVector3(std::string_view text);
    static Quaternion StringToQuaternion(std::string_view text);
    // The text of an argument on its way to other devices. Numbers look the same in every country.
    static std::string ToText(const Value& argument);
    // For receivers of a relayed call: runs a method of the component with arguments that came as texts, if whoever
    // sent them may. The log says why it did not run.
    static CallResult CallWithTexts(Component& component, const std::string& methodName,
                                    const std::vector<std::string>& texts, const CallInfo& info);

private:
    static NetworkView* FindView(int viewId);
    static void WarnOfMissing(const std::type_info& type, int viewId);
};

}  // namespace game
