#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// A control of the match settings that is bound to one of them by its name. What it changes counts at once; it is kept
// when it is saved.
class bl_SingleSettingsControl : public Component {
public:
    std::string SettingKeyName;

    virtual void Load() = 0;  // shows what is set
    void SaveValue();
    void Revert();  // to what was saved last
    void SetActive(bool on) { gameObject.SetActive(on); }

    void Start() override;

protected:
    Value Current() const;
    void ApplySetting(const Value& value);

private:
    Value saved;
};

}  // namespace game::TarnwickOnline
