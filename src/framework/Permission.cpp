/*
 * Asks for the storage permission and delivers the answer by polling. A request stores the
 * callback and, if leave is missing, raises a flag; OnResume lowers the flag, and the next
 * OnUpdate passes the state to the callback.
 */
#include "framework/Permission.h"

#include "engine/Device.h"

namespace Orvane {

DEFINE_CLASS(Permission, Object, "Permission")

bool Permission::RuntimePermissionHelper::IsAndroidMOrGreater() { return engine::Device::Current().systemLevel > 22; }

// Up to level 22 this is true without asking the device.
bool Permission::RuntimePermissionHelper::HasPermission(std::string_view permission) {
  return !IsAndroidMOrGreater() || engine::Device::Current().HasPermission(permission);
}

void Permission::RuntimePermissionHelper::RequestPermission(const std::vector<std::string>& permissions) {
  if (IsAndroidMOrGreater()) engine::Device::Current().AskPermissions(permissions);
}

bool Permission::RuntimePermissionHelper::ShouldShowRequestPermissionRationale(std::string_view permission) {
  return IsAndroidMOrGreater() && engine::Device::Current().ShouldExplainPermission(permission);
}

Permission::AuthorizationStatus Permission::HasCameraRollPermission() const {
  return RuntimePermissionHelper::HasPermission(PERMISSION_WRITE_EXTERNAL_STORAGE) ? AuthorizationStatus::Authorized
                                                                                  : AuthorizationStatus::Denied;
}

// When leave is already given the flag stays as it is, and with no question open the next OnUpdate
// reports Success. A second call replaces a callback that still waits.
void Permission::RequestCameraRollPermission(CallbackMethod onRequestCallbackMethod) {
  f_onRequestCallbackMethod = std::move(onRequestCallbackMethod);
  if (HasCameraRollPermission() == AuthorizationStatus::Authorized) return;
  f_permissionRequested = true;
  RuntimePermissionHelper::RequestPermission({PERMISSION_WRITE_EXTERNAL_STORAGE});
}

bool Permission::ShouldShowRequestCameraRollPermission() const {
  return RuntimePermissionHelper::ShouldShowRequestPermissionRationale(PERMISSION_WRITE_EXTERNAL_STORAGE);
}

// Failed also covers the case that nothing was ever requested.
Permission::RequestState Permission::GetRequestState() const {
  if (f_permissionRequested) return RequestState::Requesting;
  return HasCameraRollPermission() == AuthorizationStatus::Authorized ? RequestState::Success : RequestState::Failed;
}

void Permission::OnUpdate() {
  if (!f_onRequestCallbackMethod || f_permissionRequested) return;
  // Emptying the member before the call lets the callback start a new request without losing its
  // own callback.
  const CallbackMethod answer = std::exchange(f_onRequestCallbackMethod, nullptr);
  answer(GetRequestState());
}

}  // namespace Orvane
