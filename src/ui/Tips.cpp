/*
 * Runs the loading screens: a base screen that turns through a list of tips, and variants that add
 * a saying, a scene or a picture. OnLoad fills the list and requests prefabs, OnLoaded picks the
 * page, OnMenuSpriteSet places the sprites and opens the screen, and OnOpened starts the timer
 * that turns the pages. The variants extend these steps and call the base version before or after
 * their own work, depending on which side needs the other's result. The tip on show and the time
 * it has been up are kept in Choices(), so that they outlast the screen.
 */
#include "ui/Tips.h"

#include "assets/AssetBundleManager.h"
#include "assets/PublishedPictures.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/CameraEffects.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "graphics/Quality.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "screens/home/HomeFooter.h"
#include "screens/startup/Main.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

// The order must match the SPRITE_ constants, which index the sprites made from it: SPRITE_GAUGE
// is 2 and so means the third name.
constexpr std::string_view SpritePrefabNames[Tips::SPRITE_NUM]{
    "MenuPrefabs/Subs/sub_loading_tips_top", "MenuPrefabs/Subs/sub_loading_tips_bottom",
    "MenuPrefabs/Subs/sub_resource_gauge", "MenuPrefabs/Subs/sub_loading_tips_window",
    "MenuPrefabs/Subs/sub_common_raycast"};
constexpr std::string_view COMIC = "MenuPrefabs/Subs/sub_loading_comic_texture";

// The saying: its card, the window that names who says it, and a face.
constexpr std::string_view CARD = "sub_loading_tips_proverb", WINDOW = "MenuPrefabs/Subs/sub_loading_tips_window",
                           ICON = "MenuPrefabs/Systems/child_item_0_simple";
// Both lie beyond the 100 to 102 of the frames, the message and the gauge, and the icon lies
// beyond the window it is hooked into.
constexpr int32_t DRAW_PRIORITY_MAXIM_WINDOW = 105, DRAW_PRIORITY_MAXIM_ICON = 107;

// Between the raycast sprite at 0 and the frames at 100.
constexpr int32_t DRAW_PRIORITY_PANEL = 4;
/// Cards and panels stand above the middle, clear of the window with the tip.
constexpr engine::Vector2 PICTURE_POSITION{0, 18};

/// One of `count`; -1 of none.
int32_t Draw(size_t count) { return count == 0 ? -1 : Random::NextInt(static_cast<int32_t>(count) - 1, 0); }

}  // namespace

// Life

void Tips::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("Tips");
  f_allButtonDisableInTransition = false;
  DisableBase();
  if (Footer* footer = Work().footer) footer->DisableButton(Footer::Button::Num);
}

void Tips::OnLoad() {
  // GetTipsInfo is virtual, so each kind brings its own list. It is filled here because MaximTips
  // draws from it as soon as this base step returns.
  SetTipsInfoList(GetTipsInfo());
  for (const std::string_view name : SpritePrefabNames) resourceLoader()->LoadRsPrefab(name, this, LOAD_PRIORITY_HIGHEST);
}

void Tips::OnLoaded() {
  // Draw gives -1 for an empty list, which becomes page 0; UpdateTips checks for an empty list
  // before it uses the number.
  f_tipsPageNo = std::max(Draw(f_tipsInfoList.size()), 0);
  // The game may have loaded sooner than anybody reads: then the next time goes on with the same tip.
  const auto begun = std::ranges::find(f_tipsInfoList, Choices().tip);
  // A tip that was up for 90 ticks is taken up again, one that reached 150 is not. If the
  // remembered tip is missing from this list, the drawn page stays.
  if (begun != f_tipsInfoList.end() && Choices().tipTime < TIME_TIPS_UPDATE)
    f_tipsPageNo = static_cast<int32_t>(begun - f_tipsInfoList.begin());
}

void Tips::OnMenuSpriteSet() {
  // From here on the SPRITE_ constants are valid indices; the calls below and the variants' later
  // steps rely on it.
  f_menuSprites = SetData(SpritePrefabNames, 0, 1);
  const auto place = [this](int32_t sprite, AttachMode attachMode, int32_t drawPriority) {
    f_menuSprites[sprite]->SetAttachMode(attachMode, AttachScreenSize::Adjust);
    f_menuSprites[sprite]->SetDrawPriority(drawPriority);
  };
  place(SPRITE_FRAME_T, AttachMode::Top, DRAW_PRIORITY_FRAME);
  place(SPRITE_FRAME_B, AttachMode::Bottom, DRAW_PRIORITY_FRAME);
  place(SPRITE_MESSAGE, AttachMode::Bottom, DRAW_PRIORITY_MESSAGE);
  place(SPRITE_GAUGE, AttachMode::Bottom, DRAW_PRIORITY_GAUGE);
  f_menuSprites[SPRITE_RAYCAST]->SetDrawPriority(DRAW_PRIORITY_RAYCAST);
  f_menuSprites[SPRITE_RAYCAST]->SetAlpha(0);
  PlayFrames("tip");
  HideGauge();
  UpdateTips();
  // With too little free storage the screen is not opened here, and the warning dialog comes in
  // its place.
  if (Work().GetFreeSpaceOfStorage() > Main::STORAGE_MIN) Open();
  else if (auto* main = dynamic_cast<Main*>(Work().main.get())) main->OpenFreeSpaceWarningDialog();
}

void Tips::OnOpen(int32_t groupNo) {
  FrontSubScreen::OnOpen(groupNo);
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->ResetRenderLayer();
  Wipe* wipe = Work().wipe;
  // The wipe belongs to the first group alone; OnClose has the same condition, so that each fade
  // in has its fade out.
  if (groupNo == 0 && !f_debugMenu && wipe != nullptr) wipe->FadeIn(Wipe::PlayTime::LittleFast);
}

void Tips::OnOpened(int32_t groupNo) {
  FrontSubScreen::OnOpened(groupNo);
  if (groupNo == 0) RestartTimer();
}

void Tips::OnUpdate() {
  FrontSubScreen::OnUpdate();
  if (f_tip != nullptr && IsOpened()) {
    // The exchange stores the tip on show and hands back the one before. A different tip starts
    // again at 0, while one that was resumed goes on with its old count.
    if (std::exchange(Choices().tip, f_tip) != f_tip) Choices().tipTime = 0;
    ++Choices().tipTime;
  }
  // The numbers drawn below are thrown away; what counts is that the generators move on. Once
  // stopped, they keep their state for whoever draws next.
  if (f_randomStirStopped) return;
  for (XorShift& generator : randoms()) generator.NextInt(2147483647, 0);
}

void Tips::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  // Otherwise the timer could still turn a page while the screen closes.
  CancelTimerEventAll();
  Wipe* wipe = Work().wipe;
  if (groupNo == 0 && !f_debugMenu && wipe != nullptr) wipe->FadeOut(Wipe::PlayTime::LittleFast);
}

void Tips::OnDestroy() {
  // With its own camera everything was drawn in the highest quality.
  if (f_cameraMade) Work().SetRenderQuality(Work().localSaveData->config.renderQuality);
  Resource::UnloadUnusedAssets();
}

// Pages

RecordList<TipsInfo> Tips::GetTipsInfo() const { return Data::GetTipsInfoList(); }

void Tips::SetTipsInfoList(RecordList<TipsInfo> tipsInfoList) {
  f_tipsInfoList = std::move(tipsInfoList);
  // The old number could lie past the end of the new list. The window keeps its text until the
  // next UpdateTips.
  f_tipsPageNo = 0;
}

void Tips::ChangeTipsInfoType(TipsInfo::TipsType tipsType) { SetTipsInfoList(Data::GetTipsInfoList(tipsType, 0)); }

void Tips::RestartTimer() {
  // Cancelling first leaves one timer at a time. A page turned by a tap at tick 140 therefore
  // stays for the full 150 and not for the 10 that were left.
  CancelTimerEvent(f_timerEventID);
  f_timerEventID = EntryTimerEvent([this] { OnTipsUpdate(); }, TIME_TIPS_UPDATE);
}

void Tips::OnTipsUpdate() {
  NextPage();
  RestartTimer();
}

void Tips::OnScreenTapped(const engine::Vector3& touchPosition) {
  SOUND::SE().PLAY(Define::SE::Select);
  // The same way as when the timer runs out, so a tap also starts the waiting time afresh.
  OnTipsUpdate();
}

void Tips::NextPage() {
  // Three tips go 0, 1, 2, 0. With an empty list PageMax is 0 and the page stays 0.
  f_tipsPageNo = f_tipsPageNo + 1 < PageMax() ? f_tipsPageNo + 1 : 0;
  UpdateTips();
}

void Tips::SetTipsPageNo(int32_t pageNo) {
  // With three tips, 3 leads to 0 and -1 leads to 2, so AddTipsPageNo can step either way.
  f_tipsPageNo = pageNo >= PageMax() ? 0 : pageNo < 0 ? PageMax() - 1 : pageNo;
  CancelTimerEvent(f_timerEventID);
  UpdateTips();
}

void Tips::UpdateTips() {
  // Null stands for an empty list: both texts are then blank, and OnUpdate leaves the remembered
  // tip alone.
  f_tip = f_tipsInfoList.empty() ? nullptr : f_tipsInfoList[static_cast<size_t>(f_tipsPageNo)];
  MenuSprite& window = *f_menuSprites[SPRITE_MESSAGE];
  window.SetText(f_tip != nullptr ? f_tip->detail : "", "text_message");
  window.SetText(f_tip != nullptr ? f_tip->title : "", "text_title");
}

// What stands on the screen

void Tips::PlayFrames(std::string_view animationName) {
  for (const int32_t sprite : {SPRITE_FRAME_T, SPRITE_FRAME_B, SPRITE_MESSAGE})
    f_menuSprites[sprite]->PlayAnimation(animationName);
}

void Tips::SetMessage(std::string_view message) { f_menuSprites[SPRITE_GAUGE]->SetText(message, "text_message"); }
void Tips::ShowGauge() { f_menuSprites[SPRITE_GAUGE]->Show(); }
void Tips::HideGauge() { f_menuSprites[SPRITE_GAUGE]->Hide(); }
void Tips::ShowMessage() { f_menuSprites[SPRITE_MESSAGE]->Show(); }
void Tips::HideMessage() { f_menuSprites[SPRITE_MESSAGE]->Hide(); }

void Tips::SetGauge(float now, float max) {
  // The slider takes the quotient and the text takes `now` itself, so they agree when `max` is
  // 100: 37.5 of 100 fills 0.375 and reads 37.50. A `max` of 0 empties the slider instead of
  // dividing by it.
  f_menuSprites[SPRITE_GAUGE]->SetSliderValue(max > 0 ? now / max : 0);
  f_menuSprites[SPRITE_GAUGE]->SetText(engine::FormatText("{0:F2}<b>%</b>", now), "text_resource_percent");
}

void Tips::SetCounter(int32_t now, int32_t max) {
  f_menuSprites[SPRITE_GAUGE]->SetText(engine::FormatText("{0}/{1}", now, max), "text_fraction");
}

// Scenes

void Tips::InitCamera(engine::SceneObject* cameraObject, bool antialiasinEnabled) {
  // The camera is made once. A later call sets up the existing one again, even if it passes no
  // object.
  if (f_camera == nullptr && cameraObject != nullptr) {
    f_camera = graphic()->Add3DCamera(cameraObject, false, this);
    f_camera->SetName("camera");
    // OnDestroy looks at this to know that the render quality has to be put back.
    f_cameraMade = true;
  }
  if (f_camera == nullptr) return;
  // Cleared first, so that the camera keeps just the figure view layer, on which TrainingTips also
  // puts its ground and light.
  f_camera->ClearRenderLayer();
  f_camera->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  f_camera->SetDepth(Define::CAMERA_DEPTH_FIGURE_VIEW);
  f_camera->Show();
  const Define::RenderQuality chosen = Work().localSaveData->config.renderQuality;
  // The quality from the player's settings holds where the device has to be spared; otherwise this
  // camera gets the highest.
  Work().SetRenderQuality(Quality::IsSparing() ? chosen : Define::RenderQuality::High, f_camera);
  if (!antialiasinEnabled) return;
  auto* effect = f_camera->AddEffect<AntialiasingCameraEffect>();
  effect->edgeThresholdMin = 0.05f;
  effect->edgeThreshold = 0.25f;
  effect->edgeSharpness = 0.4f;
}

void Tips::InitLight(engine::SceneObject* lightObject) {
  if (f_light == nullptr && lightObject != nullptr) {
    f_light = graphic()->AddLight(this, lightObject);
    f_light->SetName("light");
  }
  if (f_light == nullptr) return;
  // The same layer as the camera of InitCamera; the two have to be changed together.
  f_light->ClearRenderLayer();
  f_light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
}

void TrainingTips::OnLoad() {
  Tips::OnLoad();
  resourceLoader()->LoadRsPrefab(MODEL_NAME, this, LOAD_PRIORITY_HIGHEST);
}

void TrainingTips::OnLoaded() {
  Tips::OnLoaded();
  Model* ground = graphic()->AddModel(this);
  // The model's data must be set before its parts are asked for: the objects for camera and light
  // come out of it below.
  ground->SetData(MODEL_NAME);
  ground->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  // It belongs to no area that a player could have opened.
  ground->PlayAnimation("unopened");
  InitCamera(ground->GetGameObject("camera"), true);
  InitLight(ground->GetGameObject("light"));
}

// A saying

RecordList<TipsInfo> MaximTips::GetTipsInfo() const { return Data::GetTipsInfoList(TipsInfo::TipsType::Proverb, 0); }

void MaximTips::OnLoad() {
  Tips::OnLoad();
  // Drawn from the list that the base step has just filled. An empty list gives -1, and f_maximTip
  // stays null, which the later steps test for.
  if (const int32_t no = Draw(f_tipsInfoList.size()); no >= 0) f_maximTip = f_tipsInfoList[static_cast<size_t>(no)];
  const bool ownCard = f_maximTip != nullptr && !f_maximTip->prefabName.empty();
  // Kept in a member because OnMenuSpriteSet needs the same name again to make the sprite. A tip
  // that names no prefab gets the common card.
  f_cardName = "MenuPrefabs/Subs/";
  f_cardName += ownCard ? f_maximTip->prefabName : CARD;
  for (const std::string_view name : {std::string_view(f_cardName), WINDOW, ICON})
    resourceLoader()->LoadRsPrefab(name, this, LOAD_PRIORITY_HIGH);
}

void MaximTips::OnMenuSpriteSet() {
  // In the order of SPRITE_DEMO, SPRITE_WINDOW and SPRITE_ICON, which index the result.
  f_demoSprites = SetData(std::array{std::string_view(f_cardName), WINDOW, ICON}, 1, 1);
  MenuSprite &card = *f_demoSprites[SPRITE_DEMO], &window = *f_demoSprites[SPRITE_WINDOW], &icon = *f_demoSprites[SPRITE_ICON];
  card.SetPositionByRatio(PICTURE_POSITION);
  card.SetDrawPriority(0);
  window.SetAttachMode(AttachMode::Bottom, AttachScreenSize::Adjust);
  window.SetDrawPriority(DRAW_PRIORITY_MAXIM_WINDOW);
  // The window comes from the same prefab as the one with the ordinary tips, so the part for
  // sayings is switched on and the other off.
  window.Show("proverb");
  window.Hide("tips");
  window.PlayAnimation("proverb");
  icon.Hook(window.GetGameObject("null_child_item"));
  icon.SetDrawPriority(DRAW_PRIORITY_MAXIM_ICON);
  if (f_maximTip != nullptr) FillWindow(*f_maximTip);
  // The base step opens the screen, and OnOpen writes into the card, so the card is ready before
  // this call. The lines after it need the sprites that it makes.
  Tips::OnMenuSpriteSet();
  f_menuSprites[SPRITE_FRAME_T]->SetText(Data::GetText("HOME_TIPS_LEAVING", true), "text_loading");
  HideMessage();
}

void MaximTips::FillWindow(const TipsInfo& tip) {
  MenuSprite &window = *f_demoSprites[SPRITE_WINDOW], &icon = *f_demoSprites[SPRITE_ICON];
  std::string name = Data::GetText("HOME_TIPS_CHARACTER", true), series = Data::GetText("HOME_TIPS_SERIES", true);
  // The general texts fetched above remain if the tip's character is not found.
  if (const CharacterInfo* character = Data::GetCharacterInfo(tip.characterID)) {
    name = character->fullName;
    series = Data::GetListText(Data::ListType::Series, +character->series);
    icon.Show("player");
    icon.Show("face");
    // The portrait is requested only for a character that has a figure.
    if (CharacterFigureInfo* figure = character->figureInfo) {
      SetPicture(icon, figure->GetSealTextureName(Define::TextureSize::X256), "texture_player", LOAD_PRIORITY_HIGHEST);
    }
  }
  window.SetText(tip.title, "text_title");
  window.SetText(name + "\n" + series, "text_message");
}

void MaximTips::OnOpen(int32_t groupNo) {
  Tips::OnOpen(groupNo);
  HideGauge();
  HideMessage();
  f_demoSprites[SPRITE_DEMO]->SetText(f_maximTip != nullptr ? f_maximTip->detail : "", "text_proverb");
  // IsRead compares this time with TIME_TO_READ, so the 60 count from the opening and not from the
  // loading.
  if (groupNo == 0) SetPhaseTime(0);
}

// A story

const std::array<WorldViewTips::SeriesInfo, 4> WorldViewTips::SeriesInfos{{
    {Define::MainSeries::Common, "MenuPrefabs/Subs/sub_loading_resourcedownload_texture_k4"},
    {Define::MainSeries::EpisodeVaro, "MenuPrefabs/Subs/sub_loading_resourcedownload_texture_vq1"},
    {Define::MainSeries::EpisodeTovik, "MenuPrefabs/Subs/sub_loading_resourcedownload_texture_vq4"},
    {Define::MainSeries::EpisodeRenwal, "MenuPrefabs/Subs/sub_loading_resourcedownload_texture_vq7"},
}};

namespace {
/// Pictures of the later stories may still have to be downloaded.
bool HasPanel(const WorldViewTips::SeriesInfo& series) {
  // The content folder is asked first; without a bundle manager it alone decides.
  const AssetBundleManager* assetBundle = Work().assetBundle;
  return engine::ExistsContentFile(std::string(series.prefabName) + ".json") ||
         (assetBundle != nullptr && assetBundle->IsFileDownloaded(series.prefabName));
}
}  // namespace

RecordList<TipsInfo> WorldViewTips::GetTipsInfo() const {
  // The list depends on the chosen story, so whoever changes f_seriesInfoNo has to fetch it again,
  // as ChangeTipSseriesInfoNo does.
  return Data::GetTipsInfoList(TipsInfo::TipsType::WorldView, +Series().mainSeries);
}

void WorldViewTips::ChangeTipSseriesInfoNo(int32_t seriesInfoNo) {
  // The four entries have the numbers 0 to 3; 4 or -1 leads to the first.
  f_seriesInfoNo = seriesInfoNo >= 0 && seriesInfoNo < std::ssize(SeriesInfos) ? seriesInfoNo : 0;
  SetTipsInfoList(GetTipsInfo());
}

void WorldViewTips::OnAwake() {
  Tips::OnAwake();
  // Chosen before OnLoad, which already reads Series() for the tips and the panel. Until the
  // tutorial is finished it is the first entry.
  f_seriesInfoNo = Flags().tutorialFinished ? Draw(SeriesInfos.size()) : 0;
  f_panelSprite = graphic()->AddMenuSprite(this);
}

void WorldViewTips::OnLoad() {
  Tips::OnLoad();
  // Entry 0 is the fallback and is requested without a check of its own.
  if (!HasPanel(Series())) f_seriesInfoNo = 0;
  resourceLoader()->LoadRsPrefab(Series().prefabName, this, LOAD_PRIORITY_HIGHEST);
}

void WorldViewTips::OnLoaded() {
  Tips::OnLoaded();
  // Replaces the page that the base step drew or resumed: this kind starts with its first tip.
  f_tipsPageNo = 0;
}

void WorldViewTips::OnMenuSpriteSet() {
  Tips::OnMenuSpriteSet();
  f_panelSprite->SetData(Series().prefabName);
  f_panelSprite->SetRenderLayer(GetDefaultRenderLayerByCurrentTask());
  f_panelSprite->SetDrawPriority(DRAW_PRIORITY_PANEL);
  f_panelSprite->SetPositionByRatio(PICTURE_POSITION);
  // After the base step, which has set the same three sprites to "tip".
  PlayFrames("resourcedownload");
}

// Pictures of the server

PictureTips::PictureTips(const PublishedPictures* pictures) : f_pictures(pictures) {}
// The downloader is taken once, at construction; OnMenuSpriteSet allows for its being null.
FlyerTips::FlyerTips() : PictureTips(Work().flyerDownloader) {}
MangaTips::MangaTips() : PictureTips(Work().mangaDownloader) {}

void PictureTips::OnLoad() {
  Tips::OnLoad();
  resourceLoader()->LoadRsPrefab(COMIC, this, LOAD_PRIORITY_HIGHEST);
}

void PictureTips::OnMenuSpriteSet() {
  f_mangaSprites = SetData({COMIC}, 1, 1);
  MenuSprite& sprite = *f_mangaSprites[MANGA_SPRITE_BASE];
  sprite.SetDrawPriority(DRAW_PRIORITY_MANGA);
  if (f_pictures != nullptr) {
    const auto& downloaded = f_pictures->GetDownloadedTexture();
    // The last saved picture stands in as long as nothing has been downloaded.
    sprite.SetTexture(downloaded != nullptr ? downloaded : f_pictures->GetLastSavedTexture(), "texture");
  }
  Tips::OnMenuSpriteSet();
  // These two undo parts of the base step, which plays "tip" and leaves the tip window in view;
  // they have to follow it.
  PlayFrames("resourcedownload");
  HideMessage();
}

}  // namespace Orvane
