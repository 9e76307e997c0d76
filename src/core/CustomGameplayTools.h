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

// Small services that gameplay code needs in every mode. The most important one lets offline and online play share
// their code: InvokeActionForAllGameTypes calls a method here, or on all devices of the room.
class CustomGameplayTools {
public:
    // Whether a scene of exactly this name is loaded.
    static bool IsSceneActive(std::string_view sceneName);
    // The name of the open map, or "MainMenu": the first loaded scene that is not the play layer.
    static std::string GetActiveSceneName();

    // Runs a method that the component lists in its table (see Methods.h). Offline it runs at once on this device. In a
    // room the component's network view sends the call to the devices of the target, which may include this one.
    // Arguments may travel as texts, so methods take numbers, truth values, texts and vectors; enumerations go by the
    // names of their members. Does nothing if the component is null.
    template <ListedMethod M>
    static void InvokeActionForAllGameTypes(M method, OwnerOf<M>* component, const Arguments<M>& args = {},
                                            const Target& target = Target::All.Buffered()) {
        InvokeActionForAllGameTypes(CallName(method), component, args, target);
    }
    // The same for a method name that is data. The log names a method that the component doesn't list.
    static void InvokeActionForAllGameTypes(std::string_view methodName, Component* component,
                                            const ValueList& args = {}, const Target& target = Target::All.Buffered());

    // Finds the component on the object with this network view. Returns null, with a warning, if the view or the
    // component is missing.
    template <class T> static T* FindObjectByViewID(int viewId) {
        NetworkView* view = FindView(viewId);
        if (!view) return nullptr;
        T* component = view->gameObject.GetComponent<T>();
        if (!component) WarnOfMissing(typeid(T), viewId);
        return component;
    }
    static void ChangeOwnerToLocalPlayer(NetworkView& view);
    static void SetPlayerCustomProperties(Player& player, const Value& key, Value value);

    // Returns "red", "green" or "white", and an empty text for any other colour.
    static std::string ColorToString(Color color);
    static Color StringToColor(std::string_view name);  // black for an unknown one
    // Read texts such as "(1.50, 0.00, -2.25)", also without brackets. Throw std::invalid_argument for anything else.
    static Vector3 StringToVector3(std::string_view text);
    static Quaternion StringToQuaternion(std::string_view text);
    // Writes an argument as the text that other devices receive. Numbers look the same in every country.
    static std::string ToText(const Value& argument);
    // For receivers of a relayed call: runs a method of the component with arguments that arrived as texts, if its
    // sender is allowed to call it. If the method does not run, the log says why.
    static CallResult CallWithTexts(Component& component, const std::string& methodName,
                                    const std::vector<std::string>& texts, const CallInfo& info);

private:
    static NetworkView* FindView(int viewId);
    static void WarnOfMissing(const std::type_info& type, int viewId);
};

}  // namespace game
