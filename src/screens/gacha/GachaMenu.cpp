/*
 * Runs the screen on which a gacha is offered, with a page for each character it shows off. On the
 * way in it asks the server for the offers one after another, loads their sheets, builds the pages
 * and opens only when their pictures are there too. A step-up gacha first asks for past purchases,
 * since they decide which gachas are on sale. After that the pager drives the texts and figures
 * through three callbacks, and buttons lead to a draw, a movie, a detail or the list of gachas.
 * The page number is the shared index for pickups, sprites and figures.
 */
#include "screens/gacha/GachaMenu.h"

#include "assets/AssetBundleDownloader.h"
#include "assets/AssetBundleManager.h"
#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Texture.h"
#include "engine/Numbers.h"
#include "figures/FigureTexturer.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/gacha/Gacha.h"
#include "screens/gacha/GachaDialogs.h"
#include "screens/gacha/GachaProbability.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/profile/SpecialMovePreview.h"
#include "screens/team/CharacterDetail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Pager.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

#include <algorithm>

namespace Orvane {

using Define::GachaType;
using Network::ErrorType;
using namespace Network::Connector;

namespace {
// The place in the list is the index of the sprite, and the draw priorities follow it too. The
// list for step-up gachas needs the same order, because the code uses the same indices for both.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_gacha_top_stage", "MenuPrefabs/Subs/sub_gacha_top_detail",
                                        "MenuPrefabs/Subs/sub_gacha_top_light", "MenuPrefabs/Subs/sub_gacha_1_purchase_buttons",
                                        "MenuPrefabs/Systems/buttons_gacha_detail"};
constexpr std::string_view LAYOUTS_STEPUP[] = {
    "MenuPrefabs/Subs/sub_gacha_top_stepup_stage", "MenuPrefabs/Subs/sub_gacha_top_stepup_detail",
    "MenuPrefabs/Subs/sub_gacha_top_stepup_light", "MenuPrefabs/Subs/sub_gacha_1_purchase_buttons",
    "MenuPrefabs/Systems/buttons_gacha_detail"};
constexpr std::string_view PAGE = "MenuPrefabs/Subs/sub_gacha_top_figure";
constexpr std::string_view FIGURE_BUTTON = "button_character", VOICE_BUTTON = "button_voice_actor",
                           DETAIL_BUTTON = "button_detail", MOVIE_BUTTON = "button_movie";
constexpr std::pair<std::string_view, TUTORIAL::BUTTON> DETAIL_TAGS[] = {{VOICE_BUTTON, TUTORIAL::BUTTON::GACHA_VOICE_ACTOR},
                                                                        {DETAIL_BUTTON, TUTORIAL::BUTTON::GACHA_CHARACTER_DETAIL},
                                                                        {MOVIE_BUTTON, TUTORIAL::BUTTON::GACHA_SPECIAL_MOVE}};
// The only layer the light made in CreatePages shines on.
constexpr int32_t RENDER_LAYER_FIGURE = 11;
/// Between two pictures.
constexpr std::string_view NOISE = "Textures/Gachas/Commons/gacha_move_noise";
/// Ticks in which the list of gachas opens.
constexpr int32_t GACHA_LIST_TIME = 15;
/// The texts of a page come when it is nearly there.
constexpr float PAGE_NEARLY_THERE = 0.95f;

/// A new player begins with what the first match needs.
bool IsContentMissing() {
  return Work().assetBundle != nullptr &&
         Work().assetBundle->GetMaxOfUpdateFiles({Define::AssetGroup::Prioritize, Define::AssetGroup::Necessary}) > 0;
}

/// The first step of a line; its true one is known after the purchases.
int32_t FirstStepOf(const GachaInfo& info) { return info.parentID * 10 + 1; }
}  // namespace

// For a step-up gacha the first step stands twice until UpdateSteps puts in the real ones; it is
// enough for info() to know the line. Otherwise the open gachas are taken whose ID without its
// last digit is the given one: 1201 and 1202 belong to 1200. A tutorial gacha skips this search.
GachaMenu::GachaMenu(int32_t gachaID, CallbackMethod demoPlayCallbackMethod)
    : f_demoPlayCallbackMethod(std::move(demoPlayCallbackMethod)) {
  const GachaInfo* given = Data::GetGachaInfo(gachaID);
  if (given != nullptr && given->type == GachaType::StepUpDetail) f_gachaIDs = {FirstStepOf(*given), FirstStepOf(*given)};
  else if (given == nullptr || given->type != GachaType::Tutorial)
    for (const GachaInfo* gacha : Data::GetGachaInfoList(true, false, 0))
      if (gacha->ID - gacha->ID % 10 == gachaID && f_gachaIDs.size() < GACHA_NUM) f_gachaIDs.push_back(gacha->ID);
  // Nothing found leaves the given ID itself, so the list is not empty when the constructor ends.
  if (f_gachaIDs.empty()) f_gachaIDs = {gachaID};
}

const GachaInfo& GachaMenu::info(int32_t index) const {
  // Returned for an index or ID that leads nowhere, so callers can read fields without asking for
  // null. It is static because a reference to it goes out.
  static const GachaInfo NONE;
  const GachaInfo* found =
      static_cast<size_t>(index) < f_gachaIDs.size() ? Data::GetGachaInfo(f_gachaIDs[static_cast<size_t>(index)]) : nullptr;
  return found != nullptr ? *found : NONE;
}
bool GachaMenu::IsStepup() const { return info().type == GachaType::StepUpDetail; }
// Buttons and the footer ask this before they act, so a second touch cannot start something on
// top.
bool GachaMenu::IsBusy() const { return f_coming || f_gachaPlaying || f_specialMovePreview != nullptr; }

// Life

void GachaMenu::OnAwake() {
  SubScreen::OnAwake();
  SetName("GachaMenu");
  SetPlayGuide(Define::URLType::PlayGuide_Gacha);
  SetFooterButtons({Footer::Button::Back});
  DisableBase();
}

void GachaMenu::OnLoad() {
  resourceLoader()->LoadRsPrefab(IsStepup() ? NameList(LAYOUTS_STEPUP) : NameList(LAYOUTS), this);
  resourceLoader()->LoadRsPrefab(PAGE, this);
  resourceLoader()->LoadRsTexture(NOISE, this);
}

void GachaMenu::OnMenuSpriteSet() {
  f_menuSprites = SetData(IsStepup() ? NameList(LAYOUTS_STEPUP) : NameList(LAYOUTS), GROUP_MENU);
  // Stage, detail, light and the two rows of buttons. The pages get 2 in CreatePages, which puts
  // them above the light and below the detail.
  constexpr int32_t PRIORITIES[SPRITE_NUM] = {0, 3, 1, 5, 5};
  for (int32_t i = 0; i < SPRITE_NUM; ++i) sprite(i).SetDrawPriority(PRIORITIES[i]);
  sprite(SPRITE_BUTTON_PLAY).SetPositionByRatio({0, -60});
  sprite(SPRITE_BUTTON_CONTENT).SetAttachMode(AttachMode::Top);
  sprite(SPRITE_DETAIL).SetButtonSound(+Define::SE::None, ButtonStatus::Decided, VOICE_BUTTON);
  sprite(SPRITE_BUTTON_CONTENT).SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
  for (const std::string_view button : PLAY_BUTTONS) {
    // Hidden from the start; OnOpen calls UpdatePrice after this.
    sprite(SPRITE_BUTTON_PLAY).Hide(button);
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::GACHA_PLAY, sprite(SPRITE_BUTTON_PLAY), button);
  }
  for (const auto& [button, tag] : DETAIL_TAGS) TUTORIAL::BUTTON_SET(tag, sprite(SPRITE_DETAIL), button);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::GACHA_CONTENTS, sprite(SPRITE_BUTTON_CONTENT));
  // The steps must be known before the offers can be asked for, so ReadSteps goes on to ReadOffer
  // by itself.
  IsStepup() ? ReadSteps() : ReadOffer();
}

// The pages let go of the figures' textures before the base ends the screen. The light exists only
// if there were pages.
void GachaMenu::Exit() {
  for (const auto& page : f_pageSprites)
    if (page != nullptr) page->SetTexture(std::shared_ptr<engine::Texture>(), "texture_figure");
  if (f_light != nullptr) f_light->Exit();
  SubScreen::Exit();
}

void GachaMenu::OnUpdate() {
  SubScreen::OnUpdate();
  // Below zero means that the list is not open. The wait of 15 ticks keeps a list that is still
  // opening from being taken for a closed one.
  if (f_gachaListTime >= 0 && ++f_gachaListTime > GACHA_LIST_TIME && !Work().homeFooter->IsSubMenuOpened()) OnGachaListClosed();
  RenewTickets();
  if (!f_waitingForSheets || resourceLoader()->IsLoading(this)) return;
  // This runs in two rounds. The first finds the sheets loaded, makes the lineups and the pages,
  // and leaves because the pages ask for more textures. The second finds the lineups there and
  // opens the screen.
  if (f_gachaLineups.empty()) {
    // Made here and not when an offer arrives, because the constructor reads the sheet that
    // OnOffer has only requested.
    for (const auto& offer : f_gachaGets) f_gachaLineups.emplace_back(offer->response);
    // They have pictures of their own to wait for.
    return CreatePages();
  }
  f_waitingForSheets = f_coming = false;
  Open();
}

// What is sold

void GachaMenu::ReadSteps() {
  const int32_t line = info().parentID;
  // Asks for both counts at once, the line and the one after it.
  ConnectServer(Network::MakeRequest<GachaPurchasedCountGet>(std::vector{line, line + 1}),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  if (!success) return ShowFailure(errorType);
                  // Has to come before ReadOffer, which asks for the IDs that this puts together.
                  UpdateSteps();
                  ReadOffer();
                }));
}

/// Where the player stands in the line, and which gachas are sold there: one for paid coins and one for free ones.
void GachaMenu::UpdateSteps() {
  // Show calls this for every kind of gacha, and others keep their IDs.
  if (!IsStepup()) return;
  const int32_t line = info().parentID, paid = line - line % 10;
  const RecordList<GachaInfo> open = Data::GetGachaInfoList(true, false, 0);
  f_stepCountMax =
      static_cast<int32_t>(std::ranges::count_if(open, [line](const GachaInfo* gacha) { return gacha->ID / 10 == line; }));
  // Purchases with either kind of coin move the player along the same line.
  const int32_t purchases =
      GachaPurchasedCountGet::GetGachaPurchasedCount(paid) + GachaPurchasedCountGet::GetGachaPurchasedCount(paid + 1);
  const RecordList<GachaStepUpInfo>& lines = Data::GetGachaStepUpInfoList();
  const auto found = std::ranges::find(lines, line, &GachaStepUpInfo::ID);
  if (found != lines.end() && (*found)->stepUpType == Define::GachaStepUpType::Repeat) {
    f_stepCount = std::min(purchases, f_stepCountMax);
    f_stepCountEnd = (*found)->stepUpParams[1] - 1;
  } else {
    // Starts over after the last step: seven purchases in a line of five give 2, so the third step
    // is on sale. The test keeps an empty line from dividing by zero.
    f_stepCount = f_stepCountMax > 0 ? purchases % f_stepCountMax : purchases;
    f_stepCountEnd = f_stepCountMax;
  }
  // Collects the open gachas of both kinds whose step is one past the count, up to the number the
  // screen can hold.
  std::vector<int32_t> IDs;
  for (const GachaInfo* gacha : open)
    if ((gacha->parentID == line || gacha->parentID == line + 1) && gacha->stepNum == f_stepCount + 1 && IDs.size() < GACHA_NUM)
      IDs.push_back(gacha->ID);
  // Replaced at the end, because the line was read through the old list. If no step fits, the list
  // becomes empty and ReadOffer gives up.
  f_gachaIDs = std::move(IDs);
}

void GachaMenu::ReadOffer() {
  // Without anything on sale the player is sent back to the diorama by ShowFailure.
  if (f_gachaIDs.empty()) return ShowFailure(ErrorType::Return);
  // The number of requests so far is the index of the next gacha, so the requests and f_gachaIDs
  // stay in step.
  f_gachaGets.push_back(Network::MakeRequest<GachaGet>(f_gachaIDs[f_gachaGets.size()], GachaGet::Type::GachaGet));
  ConnectServer(f_gachaGets.back(), CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  OnOffer(success, errorType);
                }));
}

void GachaMenu::OnOffer(bool success, ErrorType errorType) {
  if (!success) return ShowFailure(errorType);
  // The newest request is the one just answered, hence the last index. Its sheet is loaded while
  // the next offer is fetched.
  resourceLoader()->LoadRsBinary(GachaLineup::GetSheetName(f_gachaIDs[f_gachaGets.size() - 1]), this);
  if (f_gachaGets.size() < f_gachaIDs.size()) return ReadOffer();
  // A tutorial gacha cannot go on while needed content is missing. Other gachas wait for their
  // sheets in any case.
  f_waitingForSheets = info().type != GachaType::Tutorial || !IsContentMissing();
  if (f_waitingForSheets) return;
  // Leaves for the download instead of opening: the flag and the exit code tell why, and the
  // running downloader is cancelled first.
  Flags().tutorialGachaDownloadRequired = true;
  Work().assetDownloader->Cancel();
  SetExitCode(Gacha::EXIT_CODE_DOWNLOAD);
  Exit();
}

/// Dialogs have told the player already.
void GachaMenu::ShowFailure(ErrorType errorType) {
  // Nobody has filled its frames yet.
  if (std::exchange(f_coming, false)) sprite(SPRITE_DETAIL).Hide();
  Home* home = Screens().home;
  if (home == nullptr) return;
  // These two errors lead back to the diorama, and the next one to the shop for coins. After any
  // other the player stays where he is.
  if (errorType == ErrorType::Update || errorType == ErrorType::Return) home->OpenScene(Home::Scene::Diorama);
  if (errorType == ErrorType::TransitionRealMoneyShop) home->CallFunction(Home::Function::RealMoneyShop);
}

// Null if no offer was requested for this index, so callers can ask for a second gacha without
// counting first.
const GachaGet::Draw* GachaMenu::FindDraw(int32_t gachaIndex, DrawType type) const {
  return static_cast<size_t>(gachaIndex) < f_gachaGets.size()
             ? f_gachaGets[static_cast<size_t>(gachaIndex)]->response.FindDraw(type)
             : nullptr;
}

// The window

void GachaMenu::CreatePages() {
  const GachaInfo& gacha = info();
  // Pickups unknown to the master data are dropped here. That is why pickup() and the loop below
  // can use the character without a test for null.
  for (const GachaInfo::PickupInfo& pickup : gacha.pickupInfos)
    if (Data::GetCharacterInfo(pickup.characterID) != nullptr) f_pickupInfos.push_back(pickup);
  // Without pickups there is neither a pager nor a light, so the other methods test both for null.
  if (f_pickupInfos.empty()) return;
  f_pageSprites = SetData(std::vector<std::string_view>(f_pickupInfos.size(), PAGE), GROUP_PAGE_ITEMS);
  std::vector<MenuSprite*> pages;
  for (size_t i = 0; i < f_pageSprites.size(); ++i) {
    MenuSprite* page = f_pageSprites[i];
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::GACHA_FIGURE, *page, FIGURE_BUTTON);
    pages.push_back(page);
    page->SetDrawPriority(2);
    const GachaInfo::PickupInfo& pickup = f_pickupInfos[i];
    const CharacterInfo& character = *Data::GetCharacterInfo(pickup.characterID);
    // Loaded ahead, so UpdatePage can put up the picture as soon as the page arrives. OnUpdate
    // waits for it before opening.
    if (const std::string movie = MovieOf(pickup); !movie.empty()) resourceLoader()->LoadRsTexture(movie, this);
    // The texturer draws the figure into a texture that the page then shows. An area of zero or
    // less means the default size.
    FigureTexturer* figure = AddTask(MakeTask<FigureTexturer>(
        character.ID, Define::Rarity(character.rarity),
        pickup.drawingAreaSize > 0 ? pickup.drawingAreaSize : FigureTexturer::DRAWING_AREA_SIZE_DEFAULT));
    figure->PlayRotation();
    figure->ShowPedestal();
    figure->SetRotationSpeed(2);
    figure->SetCameraRotation({12, 0, 0});
    page->SetTexture(figure->GetTexture(), "texture_figure");
    f_figureTexturers.emplace_back(figure);
  }
  const engine::Vector2 size = f_pageSprites.front()->GetSize();
  f_figurePager = AddTask(MakeTask<Pager>(pages, size.x * 2, 0.0f, engine::Vector2{0, IsStepup() ? 108.0f : 0.0f},
                                          Pager::Mode::Loop, Pager::MoveStartCallback::Weak(this, [this] { OnPageMoveStart(); }),
                                          Pager::MoveStopCallback::Weak(this, [this] { OnPageMoved(); }),
                                          Pager::MoveUpdateCallback::Weak(this, [this](float rate) { OnPageMoving(rate); })));
  // Pager buttons and scrolling stay off until EnableAllButton allows them.
  f_figurePager->DisableButton();
  f_figurePager->DisableScroll();
  // The full width, but only the middle two thirds of the height: a page 900 high takes touches
  // from -300 to 300.
  f_figurePager->SetTouchArea(-size.x / 2, -size.y / 3, size.x / 2, size.y / 3);
  f_figurePager->SetCursorDrawPriority(1);
  f_light = graphic()->AddLight<Light>(this);
  f_light->SetLightType(Light::LightType::Directional);
  // Cleared first, so the light falls on the figures' layer and on nothing else.
  f_light->ClearRenderLayer();
  f_light->AddRenderLayer(RENDER_LAYER_FIGURE);
  f_light->SetRotation({50, 30, 150});
}

std::string GachaMenu::MovieOf(const GachaInfo::PickupInfo& pickup) const {
  const std::string* texture = &pickup.moveTexture;
  // Runs backward so that the lowest slot valid now is assigned last and wins: of slots 0 and 2,
  // slot 0 is shown. With none valid the general picture stays.
  for (int32_t i = GachaInfo::PICK_UP_DATE_NUM - 1; i >= 0; --i)
    if (pickup.CanUse(i, Work().GetUnixTime())) texture = &pickup.moveTextures[static_cast<size_t>(i)];
  // Empty stays empty instead of becoming a path to a folder, since callers take it as having no
  // picture.
  return texture->empty() ? std::string() : "Textures/" + info().textureFolderID + "/" + *texture;
}

void GachaMenu::UpdatePage() {
  MenuSprite& detail = sprite(SPRITE_DETAIL);
  const std::string movie = f_pickupInfos.empty() ? std::string() : MovieOf(f_pickupInfos[static_cast<size_t>(f_pageNo)]);
  // The frame of the movie is hidden if the pickup has no picture.
  sprite(SPRITE_STAGE).SetShown(!movie.empty(), "movie");
  if (!movie.empty()) sprite(SPRITE_STAGE).SetTexture(movie, "texture_movie");
  // Nobody to show means no detail at all, and pickup() below must not be called with an empty
  // list.
  if (f_pickupInfos.empty()) return detail.Hide();
  const CharacterInfo& character = pickup();
  detail.SetText(character.fullName, "text_name");
  detail.SetText(f_pickupInfos[static_cast<size_t>(f_pageNo)].text, "text_catch_copy");
  f_voices.SetCharacter(character, this);
  detail.SetShown(!f_voices.IsEmpty(), VOICE_BUTTON);
  // The button appears only if a movie is found for the first special move, the same one that
  // PlaySkillMovie plays.
  detail.SetShown(SpecialMovePreview::FindMovie(*GetPickupEntity(), character.specialMoveIDs[0]) != nullptr, MOVIE_BUTTON);
  detail.SetImage(Data::RarityImageNames[character.rarity], "rarity");
  // A negative position has no entry in the table of names, so the image is left as it is. The
  // attribute below is treated alike.
  if (const int32_t position = +character.fieldPosition; position >= 0)
    detail.SetImage(Data::FieldPositionImageNames[position], "position");
  if (const int32_t attribute = +character.attribute; attribute >= 0)
    detail.SetImage(Data::AttributeImageNames[attribute], "attribute");
  UpdateStepUpInfo();
}

// Whoever the window shows off

const CharacterInfo& GachaMenu::pickup() const {
  // Needs at least one pickup; CreatePages has made sure that the character exists.
  return *Data::GetCharacterInfo(f_pickupInfos[static_cast<size_t>(f_pageNo)].characterID);
}

// The player's own character if he has it, otherwise a new one made from the ID, so the movie can
// be previewed before it is won.
std::shared_ptr<CharacterEntity> GachaMenu::GetPickupEntity() const {
  const auto own = Work().serverSaveData->GetCharacterEntity(pickup().ID);
  return own != nullptr ? own : std::make_shared<CharacterEntity>(pickup().ID);
}

void GachaMenu::PlaySkillMovie() {
  using Callback = SpecialMovePreview::Callback;
  // Buttons stay off until OnSkillMovie(false) enables them again, and the loading sign opened
  // below is closed there or at the start of the movie.
  DisableAllButton();
  if (Work().loading) Work().loading->Open(Loading::Type::Resource, Loading::Size::Large);
  f_specialMovePreview = AddTask(MakeTask<SpecialMovePreview>(GetPickupEntity(), pickup().specialMoveIDs[0],
                                                              Callback::Weak(this, [this] { OnSkillMovie(true); }),
                                                              Callback::Weak(this, [this] { OnSkillMovie(false); })));
}

/// The light of the hall would fall on the pitch.
void GachaMenu::OnSkillMovie(bool playing) {
  if (Work().loading) Work().loading->Close();
  if (f_light != nullptr) playing ? f_light->Hide() : f_light->Show();
  if (!playing) EnableAllButton();
}

// From one to the next

void GachaMenu::OnPageMoveStart() {
  for (size_t i = 0; i < f_figureTexturers.size(); ++i) {
    // f_pageNo still names the page that is being left, so that figure keeps turning while the
    // others stop in a fixed pose.
    if (static_cast<int32_t>(i) == f_pageNo) continue;
    f_figureTexturers[i]->StopRotation();
    f_figureTexturers[i]->SetFigureRotation({0, -30, 0});
  }
  for (const int32_t part : {SPRITE_DETAIL, SPRITE_SPOT_LIGHT}) sprite(part).PlayAnimation(ANIMATION_NAME_CLOSE);
  // Covers the old picture until UpdatePage puts up the new one.
  sprite(SPRITE_STAGE).SetTexture(NOISE, "texture_movie");
  EnablePlayButton(false);
  f_figurePager->HideCursor();
  // Taken over only after the loop above, which needed the old number.
  f_pageNo = f_figurePager->GetCurrentPage();
  // Allows OnPageMoving to renew the texts once more for this move.
  f_figureCatchCopyViewed = false;
}

void GachaMenu::OnPageMoving(float rate) {
  // At a rate of 0.9 this returns before it touches the flag. At 0.96 it sets the flag and renews
  // the page, and at 0.98 the flag sends it back, so the texts change once per move.
  if (rate < PAGE_NEARLY_THERE || std::exchange(f_figureCatchCopyViewed, true)) return;
  UpdatePage();
  sprite(SPRITE_DETAIL).PlayAnimation(ANIMATION_NAME_OPEN);
}

void GachaMenu::OnPageMoved() {
  // Sets every figure turning again, since OnPageMoveStart stopped those that were not in view.
  for (const auto& figure : f_figureTexturers) figure->PlayRotation();
  sprite(SPRITE_SPOT_LIGHT).PlayAnimation(ANIMATION_NAME_OPEN);
  EnablePlayButton(true);
  f_figurePager->ShowCursor();
}

// Opening, hiding, touch

void GachaMenu::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  // The pages are a group of their own, and their opening must not fill the window a second time.
  if (groupNo != GROUP_MENU) return;
  UpdatePage();
  OpenBars();
  UpdatePrice();
  UpdateContentButton();
  // With tips open there is no wipe here: they are told to close, and OnTipsExited fades the
  // screen in.
  if (!Work().tips) WipeIn();
  else Work().tips->Close(true);
}

void GachaMenu::OpenBars() {
  TakeBars(Data::GetText("GACHA_HEADER_SUB_TITLE", true));
  OpenFooterButtons();
  // After the footer has opened, for otherwise opening it could allow Back again.
  KeepBeginner();
}

/// He cannot leave without his three characters.
void GachaMenu::KeepBeginner() {
  if (info().type == GachaType::Tutorial) AllowButtonOfFooter(false, Footer::Button::Back);
}

void GachaMenu::OnTipsExited() {
  Work().tips = nullptr;
  if (Work().wipe != nullptr) Work().wipe->FadeIn(Wipe::PlayTime::LittleFast);
}

void GachaMenu::OnWipeInFinished() { TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::GACHA_OPENED); }

void GachaMenu::Show(int32_t groupNo) {
  SubScreen::Show(groupNo);
  // Pager and light belong to the whole screen, so they change only when no single group is meant.
  if (groupNo != -1) return;
  if (f_figurePager != nullptr) {
    f_figurePager->Show();
    f_figurePager->ShowCursor();
  }
  if (f_light != nullptr) f_light->Show();
  // Purchases may have moved the player on while the screen was hidden, so step and price are
  // worked out again.
  UpdateSteps();
  UpdatePrice();
}

void GachaMenu::Hide(int32_t groupNo) {
  SubScreen::Hide(groupNo);
  if (groupNo != -1) return;
  if (f_figurePager != nullptr) {
    f_figurePager->Hide();
    // The cursor is hidden by a call of its own, and Show brings it back the same way.
    f_figurePager->HideCursor();
  }
  if (f_light != nullptr) f_light->Hide();
  DisableAllButton();
}

void GachaMenu::EnableAllButton() {
  SubScreen::EnableAllButton();
  EnablePlayButton(true);
  if (f_figurePager != nullptr) {
    f_figurePager->EnableButton();
    f_figurePager->EnableScroll();
  }
  EnableMenuTouch();
  // Last, because enabling the buttons would otherwise give a beginner the way back.
  KeepBeginner();
}

void GachaMenu::DisableAllButton(bool invalidated) {
  if (f_figurePager != nullptr) {
    f_figurePager->DisableScroll();
    f_figurePager->DisableButton();
  }
  SubScreen::DisableAllButton(invalidated);
}

void GachaMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Touches are dropped while something is coming in, playing or previewed, while a child menu or
  // the list is open, and while a page moves, since f_pageNo and the texts may not agree then.
  if (!CanMenuTouch() || IsBusy() || GetNumChildMenus() > 0 || f_gachaListTime >= 0 ||
      (f_figurePager != nullptr && f_figurePager->IsPageMoving()))
    return;
  // Buttons and draw types lie in the same order, so the place of the button gives the type of
  // draw.
  if (const auto* button = std::ranges::find(PLAY_BUTTONS, buttonName); button != PLAY_BUTTONS.end()) {
    f_drawType = f_gachaDrawTypes[static_cast<size_t>(button - PLAY_BUTTONS.begin())];
    // Tickets and coins are confirmed in a dialog first. Only the tutorial draw starts at once,
    // with a count of one.
    if (f_drawType == GachaDrawType::MultipleWithTicket) return ConfirmTicket();
    if (f_drawType != GachaDrawType::Tutorial) return ConfirmMoney();
    f_drawCount = 1;
    return PlayGacha();
  }
  if (buttonName == FIGURE_BUTTON) {
    FigureTexturer& figure = *f_figureTexturers[static_cast<size_t>(f_pageNo)];
    // The same button stops a turning figure and starts a still one.
    return figure.IsRotating() ? figure.StopRotation() : figure.PlayRotation();
  }
  if (buttonName == VOICE_BUTTON) return f_voices.PlayNext();
  if (buttonName == MOVIE_BUTTON) return PlaySkillMovie();
  // Sent for any button that gets this far, before the child menu is made.
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHILD_MENU_CREATE);
  if (buttonName == DETAIL_BUTTON) CreateChildMenu(AddTask(CharacterDetail::AtBest(pickup().ID)), CHILD_MENU_CHARACTER_DETAIL);
  // The ending "_2" picks the second lineup if there is one, and anything else the first.
  if (buttonName.starts_with("button_gacha_detail_"))
    CreateChildMenu(
        AddTask(MakeTask<GachaProbability>(f_gachaLineups[buttonName.ends_with("_2") && f_gachaLineups.size() > 1 ? 1 : 0])),
        CHILD_MENU_GACHA_PROBABILITY);
}

void GachaMenu::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Back does not leave the screen but opens the list of gachas, under the same conditions as the
  // other buttons.
  if (button != Footer::Button::Back || IsBusy() || GetNumChildMenus() > 0 || !CanMenuTouch()) return;
  if (Work().homeFooter != nullptr && f_gachaListTime < 0 && (f_figurePager == nullptr || !f_figurePager->IsPageMoving()))
    OpenGachaList();
}

void GachaMenu::OpenGachaList() {
  // Starts the count in OnUpdate and, being no longer negative, also blocks the buttons of this
  // screen.
  f_gachaListTime = 0;
  if (f_figurePager != nullptr) f_figurePager->DisableScroll();
  ShareBars();
  Work().homeFooter->OpenShopMenu();
  Work().homeFooter->OpenGachaList();
}

void GachaMenu::OnGachaListClosed() {
  // Reset before the test below, so OnUpdate does not call this again while the home screen
  // changes its scene.
  f_gachaListTime = -1;
  // If another scene is on its way, the bars are left to it. Otherwise the player closed the list
  // and stays, so bars and buttons come back.
  if (Screens().home == nullptr || Screens().home->IsSceneChanging()) return;
  OpenBars();
  EnableAllButton();
}

}  // namespace Orvane
