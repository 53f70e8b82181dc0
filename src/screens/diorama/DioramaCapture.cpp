/*
 * Renders home once into a texture with a camera of its own, shows the picture in a sprite and
 * hands it to the phone's gallery. Control runs as a chain: opening sets up the camera, and timers
 * lead on to the capture, the shutter effect and the question of leave. From there it goes
 * straight to saving, or through a dialog whose number tells what follows when it closes. Success
 * and failure meet in ShowResult, which opens the footer as the way out. The texture is a member
 * because the sprite, the save and the failure picture use it at different times.
 */
#include "screens/diorama/DioramaCapture.h"

#include "analytics/HadoopLog.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Texture.h"
#include "framework/CameraRoll.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "ui/Dialog.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view EFFECT = "MenuPrefabs/Effects/effect_home_capture_wipe";
constexpr std::string_view PARTS_NAME_TEXTURE = "texture", PARTS_NAME_TEXTURE_MISTAKE = "texture_mistake";
constexpr int32_t CAPTURE_SIZE_W = 2048, CAPTURE_SIZE_H = 1536, CAPTURE_ANTI_ALIASING = 8;
}  // namespace

void DioramaCapture::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("DioramaCapture");
  DisableBase();
}

void DioramaCapture::OnLoad() { resourceLoader()->LoadRsPrefab(EFFECT, this); }

void DioramaCapture::OnMenuSpriteSet() {
  f_menuSprite = SetData(EFFECT);
  // It stays hidden until OnShutterEffect, as there is no texture to show before the capture.
  f_menuSprite->Hide();
  Open();
}

// The photo

void DioramaCapture::OnOpened(int32_t groupNo) {
  FrontSubScreen::OnOpened(groupNo);
  f_captureCamera = graphic()->Add3DCamera(nullptr, true, this);
  Camera& camera = *f_captureCamera;
  // The layers are emptied first, so that the four added below are the whole content of the photo.
  camera.ClearRenderLayer();
  for (const int32_t layer :
       {Define::RENDER_LAYER_3D, Define::RENDER_LAYER_BG, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER})
    camera.AddRenderLayer(layer);
  camera.SetFieldOfView(13);
  camera.SetRenderingPath(Camera::RenderingPath::Forward);
  camera.SetClearFlag(Camera::ClearFlags::SolidColor);
  camera.SetBackGroundColor({127, 196, 236});
  camera.SetPosition({0, 35, -214});
  camera.SetRotation({5.8f, 0, 0});
  // The camera is about 217 from the origin, so what stands around the origin lies well within the
  // range of 100 to 1000.
  camera.SetNearClipPlane(100);
  camera.SetFarClipPlane(1000);
  camera.Hide();
  EntryTimerEvent([this] { OnDioramaCapture(); }, 10);
}

void DioramaCapture::OnDioramaCapture() {
  // A photo is kept for longer than a picture of the game.
  Work().SetRenderQuality(Define::RenderQuality::High);
  f_captureTexture = f_captureCamera->Capture(CAPTURE_SIZE_W, CAPTURE_SIZE_H, CAPTURE_ANTI_ALIASING);
  // The player's setting is read back from the save, not from a remembered value. A return between
  // the two calls would leave the game at high quality.
  Work().SetRenderQuality(Work().localSaveData->config.renderQuality);
  f_menuSprite->SetTexture(f_captureTexture, PARTS_NAME_TEXTURE);
  f_menuSprite->SetPositionByRatio({0, 10});
  EntryTimerEvent([this] { OnShutterEffect(); }, 10);
}

void DioramaCapture::OnShutterEffect() {
  f_menuSprite->Show();
  f_menuSprite->PlayAnimation(ANIMATION_NAME_OPEN);
  SOUND::SE().PLAY(Define::SE::ScreenCapture);
  EntryTimerEvent([this] { OnCameraRollPermission(); }, 30);
}

// The phone's leave

void DioramaCapture::OnCameraRollPermission() {
  const Permission& permission = *Permission::GetInstance();
  if (permission.HasCameraRollPermission() == Permission::AuthorizationStatus::Authorized) return Save();
  // The first time, the player gets the explanation and then the phone's question. Later the phone
  // decides: if it wants no further explanation, the other dialog points to the settings and no
  // request follows.
  const bool first = !Work().localSaveData->systemSetting.checkedCameraRollPermission;
  if (first || permission.ShouldShowRequestCameraRollPermission())
    Explain("HOME_DIALOG_REASON_FOR_AUTHORITY", CHILD_MENU_OK_DIALOG);
  else Explain("HOME_DIALOG_ACCESS_CONFIG", CHILD_MENU_ACCESS_CONFIG_DIALOG);
}

// Both dialogs are of one type; childMenuNo alone tells OnChildMenuExited which of them has
// closed.
void DioramaCapture::Explain(std::string_view textName, int32_t childMenuNo) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), childMenuNo);
}

void DioramaCapture::OnChildMenuExited(int32_t childMenuNo) {
  FrontSubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_ACCESS_CONFIG_DIALOG) return OnDioramaCaptureFailure();
  if (childMenuNo != CHILD_MENU_OK_DIALOG) return;
  Permission::GetInstance()->RequestCameraRollPermission(
      Permission::CallbackMethod::Weak(this, [this](Permission::RequestState state) { OnRequest(state); }));
}

void DioramaCapture::OnRequest(Permission::RequestState state) {
  // The exchange yields the old flag, so the save is written on the first answer and not again.
  // Refusal counts as an answer too.
  if (!std::exchange(Work().localSaveData->systemSetting.checkedCameraRollPermission, true)) Work().localSaveData->Save(true);
  if (state == Permission::RequestState::Success) Save();
  if (state == Permission::RequestState::Failed) OnDioramaCaptureFailure();
}

// What comes of it

void DioramaCapture::Save() {
  CameraRoll::GetInstance()->SaveTextureInCameraRoll(
      f_captureTexture, CameraRoll::EventCallBack::Weak(this, [this] { OnDioramaCaptureSuccess(); }),
      CameraRoll::EventCallBack::Weak(this, [this] { OnDioramaCaptureFailure(); }));
}

void DioramaCapture::OnDioramaCaptureSuccess() {
  // This comes before RecordCapture, because the end of that save unlocks the buttons. The other
  // way round, a quick answer could be followed by a lock that nothing lifts.
  ShowResult("INFORMATION_DIORAMA_CAPTURE_SUCCESS", false);
  RecordCapture();
}

void DioramaCapture::OnDioramaCaptureFailure() {
  // Reached from the settings dialog, a refused request or a failed save. The failure part is a
  // separate part of the sprite, so it needs the texture as well. Nothing is recorded here, so the
  // way out is free at once.
  f_menuSprite->SetTexture(f_captureTexture, PARTS_NAME_TEXTURE_MISTAKE);
  f_menuSprite->SetText(Data::GetText("HOME_CAPTURE_FAILURE_PHOTO_TEXT", true), {"text_message", PARTS_NAME_TEXTURE_MISTAKE});
  f_menuSprite->Hide(PARTS_NAME_TEXTURE);
  f_menuSprite->Show(PARTS_NAME_TEXTURE_MISTAKE);
  SOUND::SE().PLAY(Define::SE::Error);
  ShowResult("INFORMATION_DIORAMA_CAPTURE_FAILURE", true);
}

// Static, and it finds the footer through Work(), so the callback of the save can call it without
// the screen.
void DioramaCapture::FreeWayOut(bool free) {
  Footer& footer = *Work().footer;
  footer.InvalidateAllButton(!free);
  free ? footer.EnableAllButton() : footer.DisableAllButton();
}

void DioramaCapture::ShowResult(std::string_view textName, bool free) {
  Footer& footer = *Work().footer;
  footer.Open(Footer::Button::Center, 0, true);
  footer.SetButtonLabel(Footer::Button::Center, "OK");
  // The lock is set after the footer is opened and labelled, so it has the last word on the
  // buttons.
  FreeWayOut(free);
  InformationBar& bar = *Work().informationBar;
  bar.Reset();
  bar.SetMessage(Data::GetText(textName, true));
  bar.Open();
  bar.HideCursor();
}

void DioramaCapture::RecordCapture() {
  const ServerSaveData& player = *Work().serverSaveData;
  // A selected team that is not in the dictionary costs just the log entry; the record and the
  // save go on.
  if (const auto* team = player.teamDictionary.Find(player.GetSelectedHomeTeamNo()))
    HadoopLog::Add(HadoopLogType::ScreenShot,
                   {(*team)->dioramaID.value(), (*team)->bgID.value(), HadoopLog::List((*team)->memberIDs)});
  RecordManager::RecordCaptured();
  // Failures have had their dialogs: nobody stays here for them.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [](bool, Network::ErrorType, int32_t) { FreeWayOut(true); }), -1,
                 Network::IconType::Small);
}

// The way out

void DioramaCapture::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Center) Leave(0);
}

void DioramaCapture::OnBackKey() {
  // The back key does not leave by itself but decides the center button, so both ways end in
  // Leave(0). With the footer not open it does nothing.
  if (Work().footer->IsOpened()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
}

void DioramaCapture::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  Work().informationBar->Close();
  Work().footer->Close();
}

}  // namespace Orvane
