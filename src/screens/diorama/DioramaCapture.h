#pragma once

#include "framework/Permission.h"
#include "ui/SubScreen.h"

#include <memory>

namespace engine {
class Texture2D;
}

namespace Orvane {

class Camera;
class OKDialog;

/// Takes a photo of home for the phone's gallery, and shows it. The phone may have to be asked first.
class DioramaCapture final : public FrontSubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnBackKey() override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_OK_DIALOG = 100, CHILD_MENU_ACCESS_CONFIG_DIALOG = 300 };

  void OnDioramaCapture();
  void OnShutterEffect();
  void OnCameraRollPermission();
  void Explain(std::string_view textName, int32_t childMenuNo);
  void OnRequest(Permission::RequestState state);
  void Save();
  void OnDioramaCaptureSuccess();
  void OnDioramaCaptureFailure();
  /// What has come of it, and the way out, which may have to wait.
  void ShowResult(std::string_view textName, bool free);
  static void FreeWayOut(bool free);
  void RecordCapture();

  engine::Ref<MenuSprite> f_menuSprite;
  engine::Ref<Camera> f_captureCamera;
  std::shared_ptr<engine::Texture2D> f_captureTexture;
};

}  // namespace Orvane
