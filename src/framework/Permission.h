#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Delegate.h"
#include "framework/Object.h"

namespace Orvane {

/// The player's leave to put pictures into the phone's gallery.
class Permission : public Object {
 public:
  DECLARE_CLASS()
  static constexpr const char* PERMISSION_WRITE_EXTERNAL_STORAGE = "android.permission.WRITE_EXTERNAL_STORAGE";

  enum class AuthorizationStatus : int32_t { NotDetermined, Restricted, Denied, Authorized };
  enum class RequestState : int32_t { None = -1, Requesting, Success, Failed };
  using CallbackMethod = engine::Delegate<void(RequestState state)>;

  struct RuntimePermissionHelper {
    /// Before system level 23 whatever was installed was allowed.
    static bool IsAndroidMOrGreater();
    static bool HasPermission(std::string_view permission);
    static void RequestPermission(const std::vector<std::string>& permissions);
    static bool ShouldShowRequestPermissionRationale(std::string_view permission);
  };

  static Permission* GetInstance() { return &Single<Permission>("Permission"); }
  void OnAwake() override { SetName("Permission"); }
  void OnUpdate() override;
  void OnResume() override { f_permissionRequested = false; }

  AuthorizationStatus HasCameraRollPermission() const;
  /// The answer comes in a later frame: the system's question puts the game to sleep.
  void RequestCameraRollPermission(CallbackMethod onRequestCallbackMethod);
  void RequestCameraRollPermission(const std::string&, const std::string&) { RequestCameraRollPermission(nullptr); }
  bool ShouldShowRequestCameraRollPermission() const;
  RequestState GetRequestState() const;

 private:
  bool f_permissionRequested = false;
  CallbackMethod f_onRequestCallbackMethod;
};

}  // namespace Orvane
