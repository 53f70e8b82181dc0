/*
 * Shows what was just acquired and leads the player through it in fixed steps. CharacterGetBase
 * lays out one sprite or figure per entry, runs a gauge demo for each character that needs one,
 * then lists items in up to two dialogs, and at last opens the way out. Child menus and timers
 * drive the steps, each one starting the next when it ends. f_told marks that all steps are done
 * and f_ending that leaving has begun; taps and buttons are checked against them. CharacterGet
 * handles a single character and puts a CharacterGetDemo in front of these steps.
 */
#include "screens/character/CharacterGet.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "screens/character/CharacterGetDemo.h"
#include "screens/growth/LimitBreakDemo.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/FigureThumbnail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view ITEM = "MenuPrefabs/Systems/child_item_get";
/// From so many on, pictures are small.
constexpr size_t SMALL_FROM = 6;
// FIGURE_TIME lies between a figure's opening and the gauges, DIALOG_TIME between the last gauge
// and the first dialog.
constexpr int32_t FIGURE_TIME = 10, DIALOG_TIME = 30;

/// Two digits, from 01 on.
std::string Number(size_t entry) { return engine::FormatText("{0:D2}", static_cast<int32_t>(entry) + 1); }
// Number counts from zero and adds one, so the size is lowered first: three entries give 3 - 1 =
// 2, and the layout ends in "03".
std::string LayoutOf(size_t entries) { return "MenuPrefabs/Subs/sub_gacha_result_layout_" + Number(entries - 1); }

// Compares the new character with the one in the save to find out what this copy means for the
// player.
AcquiredCharacterInfo InfoOf(const AfterAcquisitionInfo::Character& character) {
  const CharacterInfo& info = *Data::GetCharacterInfo(character.ID);
  const auto entity = Work().serverSaveData->GetCharacterEntity(character.ID);
  // Without an entity in the save, the owned rarity is taken to be the new one, so such a
  // character never counts as a rise. An owned A against a new S gives owned < rarity and sets
  // highRarityGet.
  const auto rarity = Define::Rarity(info.rarity), owned = entity != nullptr ? entity->rarity() : rarity;
  AcquiredCharacterInfo acquired(character.ID, rarity);
  acquired.highRarityGet = owned < rarity;
  acquired.limitBreakExp = character.startLimitBreakExp;
  // Counted from the owned rarity and the experience before this gain, so the gauge can start
  // where the player last saw it.
  acquired.limitBreakCount = CharacterEntity::ToNumLimitBreaks(owned, character.startLimitBreakExp);
  acquired.acquiredLimitBreakExp = character.acquiredLimitBreakExp;
  acquired.firstGet = character.firstGet;
  // One item in the list is not enough to set this; it takes two or more.
  acquired.itemChanged = character.itemList.size() > 1;
  return acquired;
}
}  // namespace

// What all have in common

void CharacterGetBase::OnAwake() {
  FrontSubScreen::OnAwake();
  DisableButtonAtOpened();
  DisableButtonAtClose();
}

void CharacterGetBase::OnLoad() {
  // The layout's name depends on the number of entries and is built again in OnMenuSpriteSet. Both
  // come out the same because the list is const.
  resourceLoader()->LoadRsPrefab({LayoutOf(size()), std::string(ITEM), std::string(FigureThumbnail::FigurePrefab)}, this);
}

void CharacterGetBase::OnMenuSpriteSet() {
  f_baseSprite = SetData(LayoutOf(size()), GROUP_LAYOUT);
  // Both lists grow by an empty slot for every entry, and the create method fills the last slot of
  // just one of them. Index i therefore means the same entry in all three lists.
  for (const AcquiredCharacterInfo& acquired : f_acquiredCharacterInfoList) {
    f_itemMenuSprites.emplace_back();
    f_figureThumbnails.emplace_back();
    acquired.type == AcquiredCharacterInfo::Type::Item ? CreateItem(acquired) : CreateFigure(acquired);
  }
}

// The layout has two places per number, one for each kind: entry 2 is "null_03" for a character
// and "null_03_item" for an item. f_baseSprite must be set before this is called.
engine::SceneObject* CharacterGetBase::GetPlace(size_t entry) const {
  const bool item = f_acquiredCharacterInfoList[entry].type == AcquiredCharacterInfo::Type::Item;
  return f_baseSprite->GetGameObject("null_" + Number(entry) + (item ? "_item" : ""));
}

void CharacterGetBase::CreateItem(const AcquiredCharacterInfo& item) {
  MenuSprite* sprite = graphic()->AddMenuSprite(this);
  // Five entries still get the 256 size; from six on it is 128.
  const std::string icon =
      Reward::GetIconTextureFullName(item.itemID, size() < SMALL_FROM ? Define::TextureSize::X256 : Define::TextureSize::X128);
  resourceLoader()->LoadRsTexture(icon, this);
  sprite->SetData(ITEM);
  sprite->SetRenderLayer(f_baseSprite->GetRenderLayer());
  sprite->SetTexture(icon, {"texture_item", "item"});
  sprite->Show("item");
  sprite->SetText("×" + engine::ToText(item.num, "N0"), "text_item_count");
  // A single piece shows no count; from two on it reads like "×2".
  sprite->SetShown(item.num > 1, "text_item_count");
  // The callback keeps a reference into f_acquiredCharacterInfoList. That holds because the list
  // is const and never moves its elements; passing a copy or a temporary to this method would
  // leave it dangling.
  sprite->SetButtonCallback(ButtonCallback::Weak(this, [this, &item](UIButton*) { OnItemButtonDecided(item); }),
                            ButtonStatus::Decided);
  // Stays off until EnableEntries turns it on.
  sprite->DisableButton();
  f_itemMenuSprites.back() = sprite;
  // OnMenuSpriteSet has just added this entry's slot, so size() - 1 is its index among all
  // entries, not only among items.
  sprite->Hook(GetPlace(f_itemMenuSprites.size() - 1));
}

void CharacterGetBase::CreateFigure(const AcquiredCharacterInfo& character) {
  using Parts = FigureThumbnail::Parts;
  // As with items, the callback refers to the element in the const list, so the argument must come
  // from there.
  FigureThumbnail* figure = AddTask(MakeTask<FigureThumbnail>(
      FigureThumbnail::Look{character.characterID, character.rarity()}, FigureThumbnail::Animation::Wait,
      size() < SMALL_FROM ? FigureThumbnail::TextureSize::Large : FigureThumbnail::TextureSize::Small,
      FigureThumbnail::Callbacks{
          .decided = ButtonCallback::Weak(this, [this, &character](UIButton*) { OnFigureButtonDecided(character); })}));
  figure->SetRenderLayer(f_baseSprite->GetRenderLayer());
  for (const Parts parts : {Parts::FieldPosition, Parts::Attribute, Parts::Rarity}) figure->ShowParts(parts);
  // Unlike an item, a figure is neither hooked nor shown here. When it appears is left to the
  // derived screen.
  figure->Hide();
  figure->DisableButton();
  f_figureThumbnails.back() = figure;
}

// What it has brought

void CharacterGetBase::OnLimitBreakDemoStart() {
  for (size_t i = 0; i < size(); ++i) {
    const AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList[i];
    // Items have no gauge, and neither has a first copy that brought no experience. A first copy
    // with acquired experience does get one.
    if (acquired.type == AcquiredCharacterInfo::Type::Item || (acquired.firstGet && acquired.acquiredLimitBreakExp == 0))
      continue;
    const LimitBreakDemo::Gain gain{acquired.rarity(),      acquired.limitBreakCount,
                                    acquired.limitBreakExp, acquired.acquiredLimitBreakExp,
                                    acquired.itemChanged,   acquired.highRarityGet};
    AddTask(
        MakeTask<LimitBreakDemo>(*f_figureThumbnails[i], gain,
                                 LimitBreakDemo::GaugeUpdateEndedCallbackMethod::Weak(this, [this] { OnGaugeUpdateEnded(); })));
    // One is added for each demo started and taken off in OnGaugeUpdateEnded, so zero means that
    // no gauge is still moving.
    ++f_runningDemos;
  }
  // No callback will come when nothing was started, so the last word is called directly and the
  // item dialogs are passed over.
  if (f_runningDemos == 0) OnLimitBreakDemoEnded();
}

void CharacterGetBase::OnGaugeUpdateEnded() {
  // With three demos the first two calls leave 2 and 1, and only the third reaches 0 and goes on
  // to the dialogs.
  if (--f_runningDemos == 0) EntryTimerEvent([this] { ShowItems(CHILD_MENU_ITEM_CHANGE_DIALOG); }, DIALOG_TIME);
}

// The menu number chooses the source: f_acquiredItemInfoList for the change dialog, the entries of
// type Item for the other.
void CharacterGetBase::ShowItems(int32_t childMenuNo) {
  const bool changed = childMenuNo == CHILD_MENU_ITEM_CHANGE_DIALOG;
  std::vector<ItemGetDialog::GotItemInfo> items;
  if (changed) {
    for (const auto& [ID, num] : f_acquiredItemInfoList) items.push_back({ID, num});
  } else {
    for (const AcquiredCharacterInfo& acquired : f_acquiredCharacterInfoList)
      if (acquired.type == AcquiredCharacterInfo::Type::Item) items.push_back({acquired.itemID, acquired.num});
  }
  // An empty dialog is never opened. An empty change list moves on to the second list, and an
  // empty second list to the last word, so the chain cannot stop here.
  if (items.empty()) return changed ? ShowItems(CHILD_MENU_ITEM_GET_DIALOG) : OnLimitBreakDemoEnded();
  const std::string title =
      Data::GetText(changed ? "GACHA_ALL_ITEM_GET_DIALOG_TITLE" : "GACHA_ALL_ITEM_MAIL_DIALOG_TITLE", false);
  // The title says all: they wait in the mail, and are not his yet.
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(items), " ", title, true)), childMenuNo);
}

void CharacterGetBase::OnChildMenuExited(int32_t childMenuNo) {
  FrontSubScreen::OnChildMenuExited(childMenuNo);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHILD_MENU_EXIT);
  // Closing a dialog is what continues the chain that ShowItems began. The second dialog has to be
  // followed by OnLimitBreakDemoEnded, or f_told would stay false and the screen could not be
  // left.
  if (childMenuNo == CHILD_MENU_ITEM_CHANGE_DIALOG) ShowItems(CHILD_MENU_ITEM_GET_DIALOG);
  if (childMenuNo == CHILD_MENU_ITEM_GET_DIALOG) OnLimitBreakDemoEnded();
  // Undoes the EnableEntries(false) made when the detail view was opened.
  if (childMenuNo == CHILD_MENU_CHARACTER_DETAIL || childMenuNo == CHILD_MENU_REWARD_DETAIL_DIALOG) EnableEntries(true);
}

void CharacterGetBase::OnLimitBreakDemoEnded() {
  // From here on Leave can be reached by a tap or by the footer's button.
  f_told = true;
  InformationBar* bar = Work().informationBar;
  // The bar has room for one piece of news, so with two or more entries it is left alone.
  if (bar != nullptr && size() == 1) {
    const AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList.front();
    const bool item = acquired.type == AcquiredCharacterInfo::Type::Item;
    // The first match wins. A character owned at A that comes at S and also brought items is told
    // as a higher rarity, not as changed into items.
    const std::string_view news = item || acquired.firstGet ? "GACHA_INFORMATION_BAR_MESSAGE_GET"
                                  : acquired.highRarityGet  ? "GACHA_INFORMATION_BAR_MESSAGE_HIGH_RARITY_GET"
                                  : acquired.itemChanged    ? "GACHA_INFORMATION_BAR_MESSAGE_ITEM_CHANGED"
                                                            : "GACHA_INFORMATION_BAR_MESSAGE_LIMIT_BREAK_EXP_GET";
    bar->Reset();
    if (!item) bar->SetType(acquired.firstGet ? InformationBar::Type::Bright : InformationBar::Type::WideBright);
    bar->SetMessage((item ? Reward::GetName(acquired.itemID) : Data::GetCharacterInfo(acquired.characterID)->fullName) +
                    Data::GetText(news, true));
    bar->Open();
    // The cursor asks for a tap, so it is shown only when a tap ends the screen.
    f_endWithOKButton ? bar->HideCursor() : bar->ShowCursor();
  }
  // Without the OK button any tap leaves, so the entries stay off; a tap on one could not mean
  // both.
  EnableEntries(f_endWithOKButton);
  Footer* footer = Work().footer;
  if (!f_endWithOKButton || footer == nullptr) return;
  footer->Show();
  footer->Open();
  footer->SetButtonLabel(Footer::Button::Center, "OK");
  footer->Open(Footer::Button::Center);
  // Lifts the footer to this screen's layer. OnClosed resets it under the same f_endWithOKButton
  // condition.
  footer->SetRenderLayer(f_baseSprite->GetRenderLayer());
  AllowButtonOfFooter(true, Footer::Button::Center);
}

// A closer look

void CharacterGetBase::EnableEntries(bool enable) {
  // Every entry has left a null in one of the two lists, hence the checks.
  for (const auto& figure : f_figureThumbnails)
    if (figure != nullptr) enable ? figure->EnableButton() : figure->DisableButton();
  for (const auto& item : f_itemMenuSprites)
    if (item != nullptr) enable ? item->EnableButton() : item->DisableButton();
}

void CharacterGetBase::OnFigureButtonDecided(const AcquiredCharacterInfo& character) {
  // One detail view at a time, and none once the screen is leaving.
  if (f_ending || GetNumChildMenus() > 0) return;
  // The entries stay off below the detail view until OnChildMenuExited sees it close.
  EnableEntries(false);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHILD_MENU_CREATE);
  CreateChildMenu(AddTask(CharacterDetail::AtBest(character.characterID)), CHILD_MENU_CHARACTER_DETAIL);
}

void CharacterGetBase::OnItemButtonDecided(const AcquiredCharacterInfo& item) {
  // The same gate as for figures; OnChildMenuExited turns the entries on again for this menu
  // number too.
  if (f_ending || GetNumChildMenus() > 0) return;
  EnableEntries(false);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHILD_MENU_CREATE);
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(item.itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

// The way out

void CharacterGetBase::Leave() {
  // The flag is set and tested in one step, so a second call while the screen is closing does
  // nothing.
  if (std::exchange(f_ending, true)) return;
  EnableEntries(false);
  if (InformationBar* bar = Work().informationBar) bar->Close();
  // Only the OK variant has opened the footer, so only that one closes it.
  if (Footer* footer = Work().footer; footer != nullptr && f_endWithOKButton) footer->Close();
  Close(true);
}

void CharacterGetBase::OnScreenTapped(const engine::Vector3& touchPosition) {
  // Taps count only in the variant without the button, and only after everything was told.
  if (f_endWithOKButton || !f_told || f_ending) return;
  SOUND::SE().PLAY(Define::SE::Decide);
  Leave();
}

void CharacterGetBase::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // An open child menu keeps the button from closing the screen beneath it.
  if (button == Footer::Button::Center && f_told && GetNumChildMenus() == 0) Leave();
}

void CharacterGetBase::OnBackKey() {
  Footer* footer = Work().footer;
  // The back key presses the footer's centre button instead of leaving by itself, so it passes the
  // same checks as OK. With the footer closed nothing happens.
  if (CanMenuTouch() && footer != nullptr && footer->IsOpened()) footer->ChangeButtonStatusToDecided(Footer::Button::Center);
}

void CharacterGetBase::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  for (const auto& figure : f_figureThumbnails)
    if (figure != nullptr) figure->HideParts(FigureThumbnail::Parts::Num);
}

void CharacterGetBase::OnClosed(int32_t groupNo) {
  if (groupNo != GROUP_LAYOUT) return;
  // The callback is taken out of the member before it runs, so it cannot be run again from here
  // even if it leads back to this screen.
  std::exchange(f_endedCallbackMethod, {})();
  // Otherwise the bar is still that of the screen below.
  if (Footer* footer = Work().footer; footer != nullptr && f_endWithOKButton) footer->ResetRenderLayer();
  FrontSubScreen::OnClosed(groupNo);
}

// One character

CharacterGet::CharacterGet(const AfterAcquisitionInfo::Character& character, EndedCallbackMethod endedCallbackMethod,
                           bool endWithOKButton)
    : CharacterGetBase({InfoOf(character)}, character.itemList, std::move(endedCallbackMethod), endWithOKButton) {}

void CharacterGet::OnAwake() {
  CharacterGetBase::OnAwake();
  SetName("CharacterGet");
}

void CharacterGet::OnMenuSpriteSet() {
  CharacterGetBase::OnMenuSpriteSet();
  // Already in its place but still hidden; OnFigureAppear shows it after the demo.
  f_figureThumbnails.front()->Hook(GetPlace(0), true);
  Open();
}

void CharacterGet::OnOpen(int32_t groupNo) {
  CharacterGetBase::OnOpen(groupNo);
  if (groupNo != GROUP_LAYOUT) return;
  const AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList.front();
  // The last argument is true in the cases where OnLimitBreakDemoStart will run a gauge: the
  // character was there before, or experience was gained. A first copy without experience passes
  // false.
  f_characterGetDemo = CreateChildMenu(
      AddTask(MakeTask<CharacterGetDemo>(acquired.characterID, acquired.rarity(), acquired.firstGet,
                                         CharacterGetDemo::CallbackMethod::Weak(this, [this] { OnFigureAppear(); }),
                                         !acquired.firstGet || acquired.acquiredLimitBreakExp > 0)),
      CHILD_MENU_CHARACTER_GET_DEMO);
}

// Called by the demo when it has closed. The timer gives the opening animation a moment before the
// gauges start.
void CharacterGet::OnFigureAppear() {
  FigureThumbnail& figure = *f_figureThumbnails.front();
  figure.Show();
  if (f_acquiredCharacterInfoList.front().firstGet) figure.ShowParts(FigureThumbnail::Parts::Mark);
  figure.PlayAnimation(FigureThumbnail::Animation::Open);
  EntryTimerEvent([this] { OnLimitBreakDemoStart(); }, FIGURE_TIME);
}

void CharacterGet::OnChildMenuExited(int32_t childMenuNo) {
  // The base has no next step for the demo's number; what follows comes from the demo's callback
  // instead.
  CharacterGetBase::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_CHARACTER_GET_DEMO) f_characterGetDemo = nullptr;
}

}  // namespace Orvane
