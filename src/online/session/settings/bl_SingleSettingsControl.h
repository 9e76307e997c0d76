#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// A control for the match setting with the name SettingKeyName. Changes count at once, and are kept when they are
// saved.
class bl_SingleSettingsControl : public Component {
public:
    std::string SettingKeyName;

    virtual void Load() = 0;  // shows the present value
    void SaveValue();
    void Revert();  // sets the control back to what was saved last
    void SetActive(bool on) { gameObject.SetActive(on); }

    void Start() override;

protected:
    Value Current() const;
    void ApplySetting(const Value& value);

private:
    Value saved;
};

}  // namespace game::TarnwickOnline
