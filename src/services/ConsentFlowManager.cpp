#include "services/ConsentFlowManager.h"

#include "core/LoggerHelper.h"
#include "engine/platform/Platform.h"
#include "services/AF_EventsHandler.h"
#include "services/AdsManager.h"

namespace game {

void ConsentFlowManager::OnEnable() { Platform().ads.OnInitialized.Add(*this, &ConsentFlowManager::OnMaxInitialized); }
void ConsentFlowManager::OnDisable() { Platform().ads.OnInitialized.RemoveAll(*this); }

void ConsentFlowManager::Start() {
    LoggerHelper::Log("[ConsentFlowManager] Start() 1");
    AdsManager::Initialize();
    ResolveConsentAndStart();
}

void ConsentFlowManager::ResolveConsentAndStart() {
    if (!std::exchange(_consentResolved, true)) AF_EventsHandler::Service().Activate();
}

void ConsentFlowManager::OnMaxInitialized() {
    LoggerHelper::Log("[ConsentFlowManager] The ad service is initialized");
    ResolveConsentAndStart();
}

}  // namespace game
