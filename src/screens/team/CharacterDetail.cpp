/*
 * Runs the dialog card of one character out of a list: it fills the card from the entity at the
 * current index and reacts to buttons, swipes and child dialogs. `OnMenuSpriteSet` builds the
 * sprites, the footer and the move cards before the first `UpdateContents`, which a change of
 * character or a raised level cap runs again. Raising the cap goes from a question to a server
 * request to a redraw. Ways out to other screens are noted while the card is open and followed in
 * `OnClosed`.
 */
#include "screens/team/CharacterDetail.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/GameSprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Figures.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "match/hud/SpecialMoveCard.h"
#include "match/play/Playing.h"
#include "player/Ranking.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "screens/character/SpecialMoveDetail.h"
#include "screens/growth/LevelCapReleaseDialog.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/TeamEdit.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Signs.h"

namespace Orvane {

using engine::ToText;
using engine::Vector3;
using Mode = Interpolation::Mode;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_team_character_detail",
                           SKILL_LAYOUT = "MenuPrefabs/Systems/child_scroll_team_skill";
constexpr std::string_view MOVE_LAYOUT = "MenuPrefabs/Systems/child_special_card";
// Move cards take the IDs from 100 upwards, one for each slot, and the handlers turn an ID back
// into a slot by subtracting 100. The next fixed ID is 102, so there is room for two slots; more
// of them would need these numbers moved.
constexpr int32_t GROUP_CARD = 0, GROUP_SKILLS = 1, CHILD_MENU_SPECIAL_MOVE_CARD = 100, CHILD_MENU_LEVELCAP_RELEASE = 102,
                  CHILD_MENU_REWARD_DETAIL = 104, CHILD_MENU_SPECIAL_MOVE_DETAIL = 105, CHILD_MENU_SHORTAGE = 106,
                  CHILD_MENU_FOOTER = 107;
constexpr std::array BUTTONS_EQUIP{"button_equip_1", "button_equip_2"};
// Rows are made once and reused for each character, so this is also the largest number of skills
// that the card can list; `ShowSkills` leaves out the rest.
constexpr size_t SKILL_ROWS = 10;
// `MOVE_TIME` is the length of each half of a change of character. It times the movement as well
// as the timer that swaps the contents between the halves.
constexpr int32_t MOVE_TIME = 5, LIMIT_BREAK_MAX = 9;
constexpr float SWIPE_DISTANCE = 100, STEP_POINT_MAX = 100;
constexpr std::string_view LIST = "scroll_view";

// One of the four is enough. `ReleaseLevelCap` asks this to learn whether the shown values contain
// corrections, so that it can put them back afterwards.
bool IsTeamCorrected(const CharacterStatus& status) {
  return status.IsFieldPositionCorrected() || status.IsCoachCorrected() || status.IsCaptainCorrected() ||
         status.IsEquipmentCorrected();
}

// A `whole` of 0 or less gives an empty bar instead of a division by zero. A part of 60 in 150
// gives 0.4.
float Share(int32_t part, int32_t whole) {
  return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole), 0.0f, 1.0f) : 0;
}

}  // namespace

engine::Own<CharacterDetail> CharacterDetail::OfTeam(std::span<const std::shared_ptr<CharacterEntity>> team,
                                                     int32_t characterID) {
  CharacterEntities members;
  // Free places are dropped because `GetCharacterEntity` dereferences the entry without a test.
  // The index therefore has to count within this shorter list: in a team of A, null, B, choosing B
  // gives 1, not 2.
  std::ranges::copy_if(team, std::back_inserter(members), [](const auto& member) { return member != nullptr; });
  const auto chosen = std::ranges::find_if(members, [characterID](const auto& member) { return member->ID() == characterID; });
  if (chosen == members.end()) return nullptr;
  const auto index = static_cast<size_t>(chosen - members.begin());
  return MakeTask<CharacterDetail>(std::move(members), index);
}

engine::Own<CharacterDetail> CharacterDetail::AtBest(int32_t characterID) {
  // A fresh entity is raised to its maximum, so one that the player already has keeps its values.
  // With a single entry in the list, arrows and swipes stay off.
  const auto best = std::make_shared<CharacterEntity>(characterID);
  best->SetAllInMaxParameter();
  return MakeTask<CharacterDetail>(CharacterEntities{best});
}

void CharacterDetail::OnAwake() {
  Menu::OnAwake();
  SetName("CharacterDetail");
  ChangeMenuType(MenuType::Dialog);
  DisableWaitUntilAllResourcesLoaded();
  f_allButtonDisableInTransition = true;
  EnableBase();
}

void CharacterDetail::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, SKILL_LAYOUT, MOVE_LAYOUT}, this, LOAD_PRIORITY_HIGH); }

void CharacterDetail::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, GROUP_CARD, 1);
  f_skillSprites = SetData(std::vector(SKILL_ROWS, SKILL_LAYOUT), GROUP_SKILLS);
  f_sprite->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, "button_turn");
  // The card is heard when it goes.
  for (const std::string_view button : {"button_cursor_l", "button_cursor_r"})
    f_sprite->SetButtonSound(+Define::SE::None, ButtonStatus::Decided, button);
  f_sprite->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, "button_close");
  f_sprite->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided, "button_level_cap");
  for (const std::string_view button : BUTTONS_EQUIP) f_sprite->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, button);
  for (const std::string_view button : {"button_turn", "button_close"})
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::CHARACTER_DETAIL_MENU, *f_sprite, button);
  // The close button is registered under a second tutorial name, the one shared by dialogs in
  // general.
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::DIALOG_COMMON_CLOSE, *f_sprite, "button_close");
  // From a match or its preparation there is no way there.
  if (f_growthEnabled && IsMine() && Screens().home != nullptr && Screens().teamEdit != nullptr &&
      Choices().interruptedStageID == -1) {
    // Made before `UpdateContents`, because `ShowGrowth` sets the footer's notice. Where the
    // condition fails `f_footer` stays null, and `ShowGrowth`, `OnClose` and `OnClosed` test for
    // that.
    f_footer = CreateChildMenu(AddTask(MakeTask<TeamFooter>()), CHILD_MENU_FOOTER);
    f_footer->SetEquipmentShown(Screens().teamEdit->IsInFront());
  }
  // With a single character there is nowhere to go, so both arrows are hidden;
  // `OnScreenTouchBegan` applies the same test to swipes.
  f_sprite->SetShown(f_characterEntities.size() > 1, "button_cursor_l");
  f_sprite->SetShown(f_characterEntities.size() > 1, "button_cursor_r");
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot) {
    // The cards start without a character or a move. They are created once, and `ShowSpecialMoves`
    // hands them their contents whenever the character changes.
    auto* card =
        AddTask(MakeTask<SpecialMoveCard>(std::shared_ptr<CharacterEntity>(), std::shared_ptr<CharacterEntity::SpecialMove>()));
    f_specialMoveCards[slot] = CreateChildMenu(card, CHILD_MENU_SPECIAL_MOVE_CARD + static_cast<int32_t>(slot));
    card->SetRenderLayer(f_renderLayer);
    card->SetDrawPriority(1);
    // Slots count from 0 and the places in the layout from 1, so slot 0 hangs on "null_special_1".
    card->Hook(f_sprite->GetGameObject("null_special_" + ToText(slot + 1)));
  }
  // Comes after the sprites, footer and cards, which it needs, and before `Open`, so that the card
  // does not appear empty.
  UpdateContents();
  Open();
}

void CharacterDetail::OnBackKey() {
  // Decides the close button instead of calling `Close`, so that the key takes the same way as a
  // tap, through `OnButtonDecidedEnd`.
  if (CanMenuTouch() && IsOpened()) f_sprite->SetButtonStatus(ButtonStatus::Decided, "button_close");
}

void CharacterDetail::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  // The skill rows are a group of their own. Without this test their opening would be reported to
  // the tutorial as that of another dialog.
  if (groupNo == GROUP_CARD) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::DIALOG_OPEN);
}

void CharacterDetail::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != GROUP_CARD) return;
  // The footer is a menu of its own and has to be closed along with the card.
  if (f_footer != nullptr) f_footer->Close();
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::DIALOG_CLOSE);
}

void CharacterDetail::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  if (groupNo != GROUP_CARD) return;
  // The code below still reads members, so it relies on `Exit` not destroying the card at once.
  Exit();
  // It would open behind the card.
  if (f_shopPage != -1) {
    // Without a home screen the shop cannot be called directly, and the wish goes out as a signal
    // instead.
    if (Home* home = Screens().home) home->CallInterruptShop(Define::SHOP_ID_VELQUINMART, f_shopPage);
    else Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
  }
  if (f_footer != nullptr) Leave(f_footer->GetSelectedButton());
}

// Neither screen is tested for null here: the footer, whose choice this follows, is made only when
// both exist. A way other than the four handled ones ends in `None` and leads nowhere.
void CharacterDetail::Leave(TeamFooter::Button way) {
  using enum TeamFooter::Button;
  if (way == Equipment) return Screens().teamEdit->GoTo(TeamEdit::Transition::Equipment);
  const auto growth = way == Strengthen ? Home::Function::Strengthen : way == Rankup ? Home::Function::Rankup : way == Kizuna ? Home::Function::Kizuna : Home::Function::None;
  if (growth != Home::Function::None) Screens().home->CallGrowth(growth, GetCharacterEntity().ID());
}

// Names that match nothing here are ignored. The equipment buttons are found by their place in
// `BUTTONS_EQUIP`, so "button_equip_2" opens part 1, and their order there has to match that of
// the parts.
void CharacterDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_close") Close();
  else if (buttonName == "button_turn") ChangeSurface(f_surface == Surface::Front ? Surface::Back : Surface::Front);
  else if (buttonName == "button_cursor_l") Move(-1);
  else if (buttonName == "button_cursor_r") Move(1);
  else if (buttonName == "button_favorite") ChangeFavorite();
  else if (buttonName == "button_level_cap") ConfirmLevelCapRelease();
  else if (const auto part = std::ranges::find(BUTTONS_EQUIP, buttonName); part != BUTTONS_EQUIP.end())
    OpenEquipmentDetail(static_cast<int32_t>(part - BUTTONS_EQUIP.begin()));
}

void CharacterDetail::OpenEquipmentDetail(int32_t part) {
  // An empty place has no piece, and the call then does nothing.
  if (const auto& piece = GetCharacterEntity().GetEquipmentEntity(part))
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(piece->ID())), CHILD_MENU_REWARD_DETAIL);
}

// Who has learnt everything can be allowed to learn more

void CharacterDetail::ConfirmLevelCapRelease() {
  const LevelCapInfo* step = GetLevelCapRelease(GetCharacterEntity());
  if (step == nullptr) return;
  // `f_question` holds this question and later the one about a shortage, one after the other; the
  // child menu number tells them apart.
  f_question =
      CreateChildMenu(AddTask(MakeTask<LevelCapReleaseDialog>(GetCharacterEntity().maxLevel(), step->releaseLevel, step->money)),
                      CHILD_MENU_LEVELCAP_RELEASE);
  f_question->ChangeMenuType(MenuType::TopDialog);
}

void CharacterDetail::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  // The number is tested before `f_question` is touched, since other children can exit while it is
  // still null. An answer other than Yes ends the matter.
  if ((childMenuNo != CHILD_MENU_LEVELCAP_RELEASE && childMenuNo != CHILD_MENU_SHORTAGE) ||
      f_question->GetSelectedButton() != Dialog::Button::Yes)
    return;
  if (childMenuNo == CHILD_MENU_LEVELCAP_RELEASE) return ReleaseLevelCap();
  // The page is only noted here. `OnClosed` opens the shop once the card has gone.
  f_shopPage = GetShopPageFor(*GetLevelCapRelease(GetCharacterEntity()));
  Close();
}

void CharacterDetail::ReleaseLevelCap() {
  const LevelCapInfo* step = GetLevelCapRelease(GetCharacterEntity());
  if (step == nullptr) return;
  // An empty text means that nothing is lacking. Otherwise the text itself becomes the second
  // question and no request is sent; a Yes to it returns through `OnChildMenuExited` and leads to
  // the shop.
  if (const std::string shortage = GetLevelCapShortage(*step); !shortage.empty()) {
    f_question = CreateChildMenu(AddTask(MakeTask<TopYesNoDialog>(shortage)), CHILD_MENU_SHORTAGE);
    return;
  }
  // Keeps a tap from starting a second request while the answer is awaited. The callback turns the
  // buttons on again, whether the request succeeded or not.
  DisableButton();
  // Has to be read before `UpdateTeamCorrection`, which resets the very corrections that this
  // looks for. One corrected character is enough.
  const bool inTeam =
      std::ranges::any_of(f_characterEntities, [](const auto& character) { return IsTeamCorrected(character->status()); });
  // Runs after a failure as well, so the signal means that the attempt is over, not that it
  // worked; only the sound depends on success. The corrections are renewed before
  // `UpdateContents`, because that shows the values they change.
  const auto released = CallbackMethodConnectEnded::Weak(this, [this, inTeam](bool success, auto&&...) {
    EnableButton();
    UpdateTeamCorrection(inTeam);
    UpdateContents();
    Work().main->Signal(Define::SIGNAL_DETAIL_LEVELCAP_RELEASE_END);
    if (success) SOUND::SE().PLAY(Define::SE::LevelcapUnlock);
    if (Work().header != nullptr) Work().header->Update();
  });
  ConnectServer(Network::MakeRequest<Network::Connector::LevelCapRelease>(GetCharacterEntity().ID()), released);
}

/// Missions look at all teams, and what the last of them gives stays on its members.
void CharacterDetail::UpdateTeamCorrection(bool inTeam) {
  const ServerSaveData& player = *Work().serverSaveData;
  // Each listed character is reset first. If `inTeam` is false or no team has the selected number,
  // they stay without corrections; otherwise the team works them out from this clean start.
  for (const auto& character : f_characterEntities) character->ResetTeamCorrection();
  const auto* team = inTeam ? player.teamDictionary.Find(player.GetSelectedTeamNo()) : nullptr;
  if (team != nullptr) (*team)->CalcTeamCorrection();
}

void CharacterDetail::OnChildMenuSpriteSet(int32_t childMenuNo) {
  // An ID below 100 gives a negative difference, which becomes a huge unsigned number, so the one
  // comparison rejects IDs on both sides. ID 101 gives slot 1.
  const auto slot = static_cast<size_t>(childMenuNo - CHILD_MENU_SPECIAL_MOVE_CARD);
  if (slot < f_specialMoveCards.size()) f_specialMoveCards[slot]->ResetButtonEnable();
}

void CharacterDetail::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                                    int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_FOOTER) {
    // The card only starts to close here. `OnClosed` asks the footer for its choice again and
    // follows it.
    f_footer->SetButtonPushed(f_footer->GetSelectedButton());
    return Close();
  }
  const auto slot = static_cast<size_t>(childMenuNo - CHILD_MENU_SPECIAL_MOVE_CARD);
  if (slot >= f_specialMoveCards.size()) return;
  const SpecialMoveCard& card = *f_specialMoveCards[slot];
  CreateChildMenu(AddTask(MakeTask<SpecialMoveDetailDialog>(card.GetSpecialMove(), card.GetCharacterEntity())),
                  CHILD_MENU_SPECIAL_MOVE_DETAIL);
}

void CharacterDetail::ChangeSurface(Surface surface) {
  // The side is noted at once, not when the animation ends, so the next tap turns the card the
  // other way. `Move` leaves it alone, and the next character appears on the same side.
  f_surface = surface;
  f_sprite->PlayAnimation(surface == Surface::Front ? "turn_to_front" : "turn_to_back");
}

// From one to the next

void CharacterDetail::OnScreenTouchBegan(const Vector3& touchPosition) {
  static constexpr std::array<std::string_view, 1> MOVES{"button_special"};
  f_swipe.Begin(touchPosition, f_characterEntities.size() > 1 && IsOpened() && CanMenuTouch(), MOVES);
}

void CharacterDetail::OnScreenTouching(const Vector3& touchPosition) {
  if (const int32_t step = f_swipe.Drag(touchPosition, SWIPE_DISTANCE); step != 0) Move(step);
}

void CharacterDetail::Move(int32_t step) {
  // A second step during a movement would start another timer and shift the index twice, so it is
  // dropped.
  if (f_sprite->IsPositionMoving()) return;
  SOUND::SE().PLAY(Define::SE::PageTurn);
  // The sign of the step picks the side. With 1 the card leaves towards negative x and the next
  // character enters from positive x; with -1 it is the other way round.
  const Vector3 side(Display::GetInstance()->GetRangeArea().x * static_cast<float>(step), 0, 0);
  GameSprite::MovePositionFixedSpeed(f_sprite, -side, {MOVE_TIME, Mode::InOutQuad});
  // Fires when the outward movement is due to end, so the contents change while the card is out of
  // view.
  EntryTimerEvent([this, step, side] {
    const size_t count = f_characterEntities.size();
    // Adding `count` keeps the sum from falling below zero at the start of the list. With 5
    // characters, index 0 and step -1 give 4, the last one, and index 4 and step 1 give 10 % 5 =
    // 0.
    f_index = (f_index + count + static_cast<size_t>(step)) % count;
    UpdateContents();
    // The outward movement is ended before the card is put on the other side, so that it cannot
    // act on the new position.
    f_sprite->CancelMovePosition();
    f_sprite->SetPosition(side);
    GameSprite::MovePositionFixedSpeed(f_sprite, {}, {MOVE_TIME, Mode::InQuad});
  }, MOVE_TIME);
}

// What it shows

void CharacterDetail::UpdateContents() {
  const CharacterInfo* info = GetCharacterEntity().info();
  // Without master data the card keeps what it showed before.
  if (info == nullptr) return;
  ShowName(*info);
  ShowGrowth();
  ShowParameters();
  ShowCorrections();
  ShowEquipment();
  ShowSpecialMoves();
  ShowFavorite();
  ShowOrigin(*info);
  ShowSkills(*info);
  ShowEventSkill(*info);
}

void CharacterDetail::ShowName(const CharacterInfo& info) {
  // `SetSign` reports whether the value has a picture, and the part is hidden when it has none.
  const auto show = [this](const auto& images, auto value, std::string_view part) {
    f_sprite->SetShown(SetSign(*f_sprite, images, value, part), part);
  };
  show(Data::RarityImageNames, GetCharacterEntity().rarity(), "rarity");
  show(Data::FieldPositionImageNames, info.fieldPosition, "position");
  show(Data::AttributeImageNames, info.attribute, "attribute");
  show(Data::SexImageNames, info.sex, "icon_sex");
  f_sprite->SetText(info.fullName, "text_name");
  f_sprite->SetText(info.subtitle, "text_name_type");
  f_sprite->SetText(info.bookCode, "text_number");
  f_sprite->SetShown(info.aura != Define::Aura::None, "null_effect_kavir");
  f_sprite->SetShown(IsMine() && GetCharacterEntity().provisionalContractEventID > 0, "guide_provisional_contract");
  // Has to follow the `show` for the rarity, which would make the sign visible again.
  if (f_book) f_sprite->Hide("rarity");
  // Outside the book everybody counts as met, so the player's possessions matter only there.
  const bool met = !f_book || Work().serverSaveData->characterDictionary.Contains(GetCharacterEntity().ID());
  for (const std::string_view part : {"texture_character", "texture_character_saturation"}) {
    SetPicture(*f_sprite, info.figureInfo->GetSealTextureName(Define::TextureSize::X256), part);
    // Exactly one of the two pictures is shown. For somebody met the comparison is true for
    // "texture_character" and false for the other; for somebody not met it is the reverse.
    f_sprite->SetShown(met == (part == "texture_character"), part);
  }
}

void CharacterDetail::ShowGrowth() {
  const CharacterEntity& character = GetCharacterEntity();
  if (f_footer != nullptr) f_footer->SetNotice(character.CanEvolution());
  const auto rarity = static_cast<size_t>(character.rarity());
  const auto level = static_cast<size_t>(character.level());
  f_sprite->SetText(ToText(level), "text_level_numer");
  f_sprite->SetText(ToText(character.maxLevel()), "text_level_denom");

  const auto& levels = Data::GetExpTableInfoList();
  // Either the experience has reached the character's maximum or the table has no further row. The
  // second test also keeps `levels[level]` below within the table.
  const bool highest = character.exp() >= character.maxExp() || level >= levels.size();
  // Row `level - 1` holds the total for the current level and row `level` that for the next. With
  // totals of 300 and 450 and an experience of 360, the text reads "60/150" and the bar stands at
  // 0.4.
  const int32_t reached = level > 0 && level <= levels.size() ? levels[level - 1]->totaldExp[rarity] : 0;
  const int32_t missing = highest ? 0 : levels[level]->totaldExp[rarity] - reached;
  f_sprite->SetText(highest ? "MAX" : ToText(character.exp() - reached) + "/" + ToText(missing), "text_exp");
  f_sprite->SetSliderValue(highest ? 1 : Share(character.exp() - reached, missing), "slider_exp");
  // Nobody grows during a match.
  const bool releasable = f_growthEnabled && IsMine() && Playing().game == nullptr && CanReleaseLevelCap(character);
  // The button takes the place of the experience text, so one of the two is visible at a time.
  f_sprite->SetShown(releasable, "button_level_cap");
  f_sprite->SetShown(!releasable, "text_exp");

  const int32_t count = character.limitBreakCount();
  // Null means that there is no further limit break; text and slider then show "MAX" and a full
  // bar.
  const LimitBreakExpTableInfo* next = count < LIMIT_BREAK_MAX ? Data::GetLimitBreakExpTableInfo(count) : nullptr;
  // The pictures count from 1: no limit break shows "number_limit_1", and nine or more show
  // "number_limit_10".
  f_sprite->SetImage("number_limit_" + ToText(std::min(count, LIMIT_BREAK_MAX) + 1), "icon_limitbreak");
  // The experience is a running total, so what the earlier steps took is subtracted. A total of
  // 70, with 50 in the row and 40 required, reads "20/40".
  const int32_t broken = next != nullptr ? character.limitBreakExp() - next->totalExp[character.rarity()] : 0;
  f_sprite->SetText(next == nullptr ? "MAX" : ToText(broken) + "/" + ToText(next->requiredExp[character.rarity()]),
                    "text_limitbreak_exp");
  f_sprite->SetSliderValue(next == nullptr ? 1 : Share(broken, next->requiredExp[character.rarity()]), "slider_limitbreak");

  using enum TeamParam::CharacterPowerCalcType;
  // Opponents are as strong as their level of difficulty makes them.
  const bool fixed = character.info()->type == CharacterInfoType::Fixation;
  // The maximum is worked out on a copy, because raising the entity itself would change the
  // character on display.
  const std::shared_ptr<CharacterEntity> best = character.CreateCopy();
  best->SetAllInMaxParameter();
  f_sprite->SetText(ToText(TeamParam::CalcCharacterPower(&character, true, fixed ? Default : ExcludeAdujstMent)),
                    "text_power_numer");
  f_sprite->SetText(ToText(TeamParam::CalcCharacterPower(best.get(), true, ExcludeAdujstMent)), "text_power_denom");
}

void CharacterDetail::ShowParameters() {
  const CharacterStatus& status = GetCharacterEntity().status();
  CharacterParam worn;
  status.CopyToCharacterParamOfFixedCorrection(worn, CharacterStatus::CorrectionType::Equipment);
  // The base bar shows `value` and the bonus bar `value + extra`. With 90 points, an extra of 20
  // and a top of 100, the bars stand at 0.9 and 1 and the number reads 100. Without an extra the
  // number is not capped, though the bar still is.
  const auto show = [this](std::string_view part, int32_t value, int32_t bonus, float most, int32_t extra = 0) {
    const auto share = [most](int32_t points) { return std::clamp(static_cast<float>(points) / most, 0.0f, 1.0f); };
    f_sprite->SetText(ToText(extra == 0 ? value : std::min(value + extra, static_cast<int32_t>(most))), {"text_count", part});
    f_sprite->SetSliderValue(share(value), {"slider_base", part});
    f_sprite->SetShown(extra != 0, {"slider_bonus", part});
    f_sprite->SetSliderValue(share(value + extra), {"slider_bonus", part});
    f_sprite->SetShown(bonus != 0, {"text_equip_bonus", part});
    f_sprite->SetText((bonus > 0 ? "+" : "") + ToText(bonus), {"text_equip_bonus", part});
    f_sprite->SetColor(bonus > 0 ? Color(14, 163, 90) : Color(214, 48, 56), {"text_equip_bonus", part});
  };
  const CharacterParam& total = status.totalParam();
  // GP and TP are measured against themselves, so their bars are full from 1 upwards. The lower
  // limit of 1 avoids a division by zero and leaves the bar empty at 0.
  show("gp", total.GP(), worn.GP(), static_cast<float>(std::max(total.GP(), 1)));
  show("tp", total.TP(), worn.TP(), static_cast<float>(std::max(total.TP(), 1)));
  const auto& extra = f_bonusOfStepPoint;
  show("kick", total.stepPointKick(), worn.stepPointKick(), STEP_POINT_MAX, extra[StepPoint::Kick]);
  show("dribble", total.stepPointDribble(), worn.stepPointDribble(), STEP_POINT_MAX, extra[StepPoint::Dribble]);
  show("block", total.stepPointBlock(), worn.stepPointBlock(), STEP_POINT_MAX, extra[StepPoint::Block]);
  show("catch", total.stepPointCatch(), worn.stepPointCatch(), STEP_POINT_MAX, extra[StepPoint::Catch]);
}

void CharacterDetail::SetBonusOfStepPoint(StepPoint stepPoint, int32_t bonus) {
  // Out-of-range points are cut, not refused: 45 becomes 30 and -5 becomes 0.
  f_bonusOfStepPoint[stepPoint] = std::clamp(bonus, 0, 30);
  // May be called before the layout is there; the value is kept, and the first `UpdateContents`
  // shows it.
  if (f_sprite != nullptr) ShowParameters();
}

void CharacterDetail::ShowCorrections() {
  const CharacterEntity& character = GetCharacterEntity();
  const CharacterStatus& status = character.status();
  std::string given;
  for (const auto& [corrected, name] : {std::pair(status.IsFieldPositionCorrected(), "CHARACTER_DETAIL_POSITION"),
                                        std::pair(status.IsCoachCorrected(), "CHARACTER_DETAIL_COACH"),
                                        std::pair(status.IsCaptainCorrected(), "CHARACTER_DETAIL_CAPTAIN"),
                                        std::pair(status.IsEquipmentCorrected(), "CHARACTER_DETAIL_EQUIPMENT")})
    if (corrected) given += (given.empty() ? "" : ", ") + Data::GetText(name, true);
  // The first case that fits wins, so a character raised to its maximum gets the guide message
  // even if corrections apply.
  const std::string_view text = character.IsMaxParameterSet() ? "CHARACTER_DETAIL_GUIDE_MESSAGE"
                                : !given.empty()              ? "CHARACTER_DETAIL_CORRECTED"
                                : IsMine()                    ? "CHARACTER_DETAIL_NOT_CORRECTED"
                                                              : "";
  f_sprite->SetText(engine::FormatText(Data::GetText(text, true), given), "text_message_2");
}

void CharacterDetail::ShowEquipment() {
  for (int32_t part = 0; part < 2; ++part) {
    const auto& piece = GetCharacterEntity().GetEquipmentEntity(part);
    const ItemInfo* item = piece != nullptr ? Data::GetItemInfo(piece->ID()) : nullptr;
    const std::string place = "texture_equip_" + ToText(part + 1);
    f_sprite->SetShown(item != nullptr, place);
    f_sprite->SetShown(item != nullptr, BUTTONS_EQUIP[static_cast<size_t>(part)]);
    // The cross marks a piece that is worn although `CanEquip` denies it to this character.
    f_sprite->SetShown(item != nullptr && !GetCharacterEntity().CanEquip(item->ID),
                       {"cross", BUTTONS_EQUIP[static_cast<size_t>(part)]});
    // The picture's file name comes from the item, so an empty place stops here, after its parts
    // have been hidden.
    if (item == nullptr) continue;
    SetPicture(*f_sprite, "Textures/Items/" + item->iconFileName, place);
  }
}

void CharacterDetail::ShowSpecialMoves() {
  // The cards take the shared pointer, which `GetCharacterEntity` does not give.
  const std::shared_ptr<CharacterEntity>& character = f_characterEntities[f_index];
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot) {
    f_specialMoveCards[slot]->ChangeSpecialMove(character, character->specialMoves()[slot], -1);
    f_specialMoveCards[slot]->ResetButtonEnable();
  }
}

void CharacterDetail::ShowOrigin(const CharacterInfo& info) {
  // The club may be unknown; then its name is empty and the sticker hidden, while the rest is
  // shown as usual.
  const AffiliationInfo* club = Data::GetAffiliationInfo(info.affiliationNo);
  f_sprite->SetText(club != nullptr ? club->name : std::string(), "text_team");
  f_sprite->SetText(Data::GetListText(DataListType::SchoolYear, +info.schoolYear), "text_school_year");
  f_sprite->SetText(ToText(GetCharacterEntity().numFans.value(), "#,##0"), "text_fan");
  f_sprite->SetText(info.detail, "text_detail");
  const auto show = [this](const std::string& texture, std::string_view part) {
    f_sprite->SetShown(!texture.empty(), part);
    if (texture.empty()) return;
    SetPicture(*f_sprite, texture, part);
  };
  show(Data::GetSeriesTextureName(info.series), "texture_series");
  show(club != nullptr ? IconOf(club->stickerID) : std::string(), "texture_sticker");
}

void CharacterDetail::ShowSkills(const CharacterInfo& info) {
  const CharacterEntity& character = GetCharacterEntity();
  // The list is emptied first, since the same row sprites are added again for each character.
  f_sprite->ClearScrollItems(LIST);
  size_t row = 0;
  if (info.skillInfo != nullptr)
    for (const CharacterSkillInfo::Skill& entry : info.skillInfo->skillList) {
      const SkillInfo* skill = Data::GetSkillInfo(entry.effectID);
      if (skill == nullptr || entry.rarity > Define::Rarity::S || row == f_skillSprites.size()) continue;
      MenuSprite& sprite = *f_skillSprites[row++];
      // A skill that asks for a higher rarity shows that rarity as a sign. Otherwise a mark
      // appears if the skill is enabled.
      const bool locked = character.rarity() < entry.rarity;
      sprite.SetText(skill->name, "text_skill");
      sprite.SetText(skill->detail, "text_message");
      sprite.SetShown(locked, "icon_rank");
      sprite.SetShown(!locked && character.IsSkllEnabled(entry.flagIndex), "icon_skill");
      if (locked) sprite.SetImage(Data::RarityImageNames[static_cast<size_t>(entry.rarity)], "icon_rank");
      f_sprite->AddScrollItem(&sprite, LIST);
    }
  // Rows that were not filled this time may still hold an earlier character's texts, so they are
  // hidden.
  for (size_t i = 0; i < f_skillSprites.size(); ++i) f_skillSprites[i]->SetShown(i < row);
  f_sprite->SetScrollItemMax(static_cast<int32_t>(row), LIST);
  f_sprite->SetShown(row == 0, "text_empty");
}

/// What is special about the character in one of the events that run now, and until when.
void CharacterDetail::ShowEventSkill(const CharacterInfo& info) {
  constexpr std::string_view PARTS[] = {"first_part", "", "concluding_part"};
  std::string until, detail = Data::GetText("CHARACTER_DETAIL_NO_EVENT_SKILL", true);
  f_sprite->Hide("icon_event");
  // `eventIDs` and `details` run in parallel and share the index. The first event that fits is
  // shown; if none does, the text set above stays and the date is empty.
  for (size_t i = 0; info.specialSkillInfo != nullptr && i < info.specialSkillInfo->eventIDs.size(); ++i) {
    const int32_t eventID = info.specialSkillInfo->eventIDs[i];
    const EventInfo* event = Data::GetEventInfo(eventID);
    if (event == nullptr || !GetCharacterEntity().status().CanUseSpecialSkill(eventID, true)) continue;
    const std::shared_ptr<Ranking> ranking = Ranking::Find(eventID);
    // Where the event has a ranking, the ranking's closing date takes precedence over the event's
    // own.
    until = engine::FormatText(
        Data::GetText("HOME_UNTIL", true),
        Date::UnixTimeToString(ranking != nullptr ? ranking->closeDate : event->closeUnixTime(), "yyyy/MM/dd"));
    detail = info.specialSkillInfo->details[i];
    // Some rankings come in parts.
    const auto part = static_cast<size_t>(event->turn);
    // Turn 0 gives "first_part" and turn 2 "concluding_part". Turn 1 has an empty entry, and a
    // number outside the table, a negative one included, gives an empty name too; the sign is then
    // hidden.
    const std::string_view partImage = part < std::size(PARTS) ? PARTS[part] : std::string_view();
    f_sprite->Show("icon_event");
    f_sprite->SetImage(WorkArea::GetEventTypeSortImageName(event->eventType), {"guide_event", "icon_event"});
    f_sprite->SetShown(!partImage.empty(), {"guide_part", "icon_event"});
    if (!partImage.empty()) f_sprite->SetImage(partImage, {"guide_part", "icon_event"});
    break;
  }
  f_sprite->SetText(until, "text_etc_0");
  f_sprite->SetText(detail, "text_etc_1");
}

// A favourite, one to hide from lists, or neither

void CharacterDetail::ShowFavorite() {
  const CharacterEntity& character = GetCharacterEntity();
  const bool hidden = character.IsFlagEnabled(CharacterEntity::FlagType::FilterHide);
  f_sprite->SetShown(IsMine(), "button_favorite");
  f_sprite->SetImage(character.favorite ? "icon_favorite_on" : hidden ? "icon_invisible" : "icon_favorite_off", {"image", "button_favorite"});
}

void CharacterDetail::ChangeFavorite() {
  using enum CharacterEntity::FlagType;
  // Each tap goes one step round: neither, favourite, hidden, neither again. Favourite is cleared
  // as the flag is set, so this method does not leave both on. The entity is shared, so other
  // holders see the change.
  CharacterEntity& character = *f_characterEntities[f_index];
  if (character.favorite) {
    character.favorite = false;
    character.EnableFlag(FilterHide);
  } else if (character.IsFlagEnabled(FilterHide)) {
    character.DisableFlag(FilterHide);
  } else {
    character.favorite = true;
  }
  ShowFavorite();
}

}  // namespace Orvane
