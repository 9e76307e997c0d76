#include "economy/events/announcement/AnnouncementsDemo.h"

#include "content/Announcements.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/EnumNames.h"

namespace game {

using Veltro::Services::PSA::AnnouncementData;
using Veltro::Services::PSA::Announcements;

void AnnouncementsDemo::Start() {
    Announcements::OnAnnouncementsReady->Add(*this, &AnnouncementsDemo::OnAnnouncementsReady);
    Announcements::Initialize(Announcements::ModeType::Development);
}

void AnnouncementsDemo::OnAnnouncementsReady() {
    Announcements::OnAnnouncementsReady->RemoveAll(*this);
    if (Announcements::Items().empty()) return;
    const auto& item = Announcements::Items().front();
    const AnnouncementData* data = item.GetBundleData();
    if (!data) return;
    _dateLabel->SetText("Date: " + item.DateTime().Format("MM/dd/yyyy HH:mm:ss"));
    _bundleNameLabel->SetText("Name: " + data->Name);
    _bundleCategoryLabel->SetText(Format("Category: {0}", NameOf(data->Category)));
    _bundlePriceLabel->SetText(Format("Price Type: {0}", NameOf(data->Price)));
    _bundleIconRenderer->sprite = data->Icon;
    _bundleIconRenderer->gameObject.SetActive(true);
    if (!data->Prefab) return;
    LoggerHelper::Log(data->Prefab->name);
    Instantiate(*data->Prefab, &transform).GetTransform().SetLocalPose({}, Quaternion::Identity);
}

}  // namespace game
