/*
 * Leads one gacha from its menu through a draw to the results and back. The menu reports a draw to
 * OnDemoStart, which adds the clip director; the director's two callbacks first hide the menu and
 * then open the results. After those an ordinary gacha restarts the hidden menu, while a step-up
 * one wipes out, lets the menu exit and builds a new one. The menu has to live through the whole
 * draw, since the clip and the results take the drawn lists from it.
 */
#include "screens/gacha/Gacha.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "screens/gacha/GachaClip.h"
#include "screens/gacha/GachaMenu.h"
#include "screens/gacha/GachaResult.h"
#include "screens/home/Header.h"
#include "script/tutorial/Tutorials.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_gacha_background",
                           BACKGROUND_STEPUP = "MenuPrefabs/Subs/sub_gacha_top_stepup_background";
constexpr int32_t RENDER_LAYER_BACKGROUND = 8;

// OnLoad and OnMenuSpriteSet both ask here, so the prefab that is set is the one that was loaded.
// An unknown gacha gets the plain background.
std::string_view BackgroundOf(int32_t gachaID) {
  const GachaInfo* info = Data::GetGachaInfo(gachaID);
  return info != nullptr && info->type == Define::GachaType::StepUpDetail ? BACKGROUND_STEPUP : BACKGROUND;
}
}  // namespace

void Gacha::OnAwake() {
  SubScreen::OnAwake();
  SetName("Gacha");
  DisableButtonAtOpened();
  DisableBackKey();
}

void Gacha::OnLoad() {
  resourceLoader()->LoadRsPrefab(BackgroundOf(f_initGachaID), this);
  const GachaInfo* info = Data::GetGachaInfo(f_initGachaID);
  // The clip director plays the gacha's own bgmID when a sheet is named, so the sheet is loaded
  // along with the screen.
  if (info != nullptr && !info->bgmSheetName.empty()) resourceLoader()->LoadRsSound("Sounds/" + info->bgmSheetName, this);
}

void Gacha::OnMenuSpriteSet() {
  f_background = SetData(BackgroundOf(f_initGachaID));
  f_background->SetRenderLayer(RENDER_LAYER_BACKGROUND);
  Open();
}

void Gacha::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  // Noted before any draw, because the clip starts music of its own and OnResultEnded comes back
  // to this.
  f_bgmNo = SOUND::BGM().PLAYING_SOUND_NO_GET();
  OpenGachaMenu();
}

void Gacha::OpenGachaMenu() {
  // A menu that still exists is used again. A new one is built at the first opening and after a
  // step-up draw, when f_gachaMenu is null.
  if (f_gachaMenu != nullptr) return f_gachaMenu->Restart();
  f_restartRequest = false;
  f_gachaMenu = CreateChildMenu(
      AddTask(MakeTask<GachaMenu>(f_initGachaID, GachaMenu::CallbackMethod::Weak(this, [this] { OnDemoStart(); }))),
      CHILD_MENU_GACHA_MENU);
}

void Gacha::Show(int32_t groupNo) {
  SubScreen::Show(groupNo);
  if (f_gachaMenu != nullptr) f_gachaMenu->Show(groupNo);
}

void Gacha::Hide(int32_t groupNo) {
  SubScreen::Hide(groupNo);
  if (f_gachaMenu != nullptr) f_gachaMenu->Hide(groupNo);
}

// The screen is busy or open just as its menu is, and neither while there is no menu.
bool Gacha::IsBusy() const { return f_gachaMenu != nullptr && f_gachaMenu->IsBusy(); }
bool Gacha::IsOpened() const { return f_gachaMenu != nullptr && f_gachaMenu->IsOpened(); }

// A draw

void Gacha::OnDemoStart() {
  Resource::UnloadUnusedAssets();
  const auto then = [this](void (Gacha::*hook)()) {
    return BaseClipDirector::CallbackMethod::Weak(this, [this, hook] { (this->*hook)(); });
  };
  f_gachaClipDirector =
      AddTask(MakeTask<GachaClipDirector>(f_gachaMenu->GetPlayGachaID(), f_gachaMenu->GetAcquiredCharacterInfoList(),
                                          then(&Gacha::OnDemoStarted), then(&Gacha::OnDemoEnded)));
}

void Gacha::OnDemoStarted() {
  // Its blur would lie over the film.
  HideBase();
  if (Header* header = Work().header) header->Hide();
  if (Footer* footer = Work().footer) {
    footer->Hide();
    footer->Close();
  }
  f_background->Hide();
  f_gachaMenu->Hide(-1);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_AWAKED);
}

void Gacha::OnDemoEnded() {
  ShowBase();
  if (Footer* footer = Work().footer) footer->Show();
  f_background->Show();
  f_gachaResult = CreateChildMenu(AddTask(MakeTask<GachaResult>(f_gachaMenu->GetPlayGachaID(), f_gachaMenu->GetAcquiredCharacterInfoList(),
                                                                f_gachaMenu->GetAcquiredItemInfoList(),
                                                                GachaResult::EndedCallbackMethod::Weak(this, [this] { OnResultEnded(); }))),
                                  CHILD_MENU_GACHA_RESULT);
}

void Gacha::OnResultEnded() {
  Work().network->EnableConnect();
  SOUND::BGM().PLAY(f_bgmNo, 2);
  if (InformationBar* bar = Work().informationBar) bar->Hide();
  if (!f_gachaMenu->IsStepup()) return OpenGachaMenu();
  // Set before the wipe, since OnWipeOutFinished lets the menu exit only if it finds the flag.
  // OpenGachaMenu clears it when it builds the next menu.
  f_restartRequest = true;
  if (Header* header = Work().header) header->Show();
  WipeOut();
}

void Gacha::OnWipeOutFinished() {
  if (f_restartRequest && f_gachaMenu != nullptr) f_gachaMenu->Exit();
}

void Gacha::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_GACHA_RESULT) f_gachaResult = nullptr;
  if (childMenuNo != CHILD_MENU_GACHA_MENU) return;
  // The menu's wish for a download is passed on as this screen's own exit code, and no new menu
  // follows.
  if (f_gachaMenu->GetExitCode() == EXIT_CODE_DOWNLOAD) {
    SetExitCode(EXIT_CODE_DOWNLOAD);
    return Exit();
  }
  // Cleared first, or OpenGachaMenu would restart the menu that has just exited instead of
  // building a new one.
  f_gachaMenu = nullptr;
  if (f_restartRequest) OpenGachaMenu();
}

void Gacha::OnDestroy() {
  SubScreen::OnDestroy();
  Resource::UnloadUnusedAssets();
}

}  // namespace Orvane
