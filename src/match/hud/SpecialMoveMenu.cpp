/*
 * Lets a character's special move or the plain action be chosen from a row of cards, in a window
 * for either team. SetSpecialMove fills the cards from the question in the shared MoveChoice,
 * OnOpen hangs them on the footer of the window, and OnOpened makes them react to touch. A decided
 * card comes back through OnButtonDecidedOfChildMenu, which passes its place to the choice and
 * starts the blinking cursor. Places 0 to moveNum - 1 are the moves and place moveNum is the plain
 * action, in the cards as well as in the locks of the choice.
 */
#include "match/hud/SpecialMoveMenu.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/UsableMoves.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Playing.h"
#include "player/strength/CharacterStatus.h"
#include "screens/team/FormationMedal.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

using SpecialMoveType = Define::SpecialMoveType;
using BGColor = SpecialMoveCardBase::BGColor;

// The row is the window, the column the sprite. The order of a row has to match the SPRITE_
// indices, because the sprites made from it are looked up by them.
constexpr std::string_view LAYOUTS[2][5] = {
    {"MenuPrefabs/Subs/sub_game_header_special_player", "MenuPrefabs/Subs/sub_game_footer_special_player",
     "MenuPrefabs/Subs/sub_game_footer_special_decided_player", "MenuPrefabs/Subs/sub_game_footer_special_kizuna",
     "MenuPrefabs/Effects/effect_game_telop_special_guide"},
    {"MenuPrefabs/Subs/sub_game_header_special_enemy", "MenuPrefabs/Subs/sub_game_footer_special_enemy",
     "MenuPrefabs/Subs/sub_game_footer_special_decided_enemy", "MenuPrefabs/Subs/sub_game_footer_special_kizuna",
     "MenuPrefabs/Effects/effect_game_telop_special_guide_enemy"}};
// Read for each card by its index, so there must be at least CARD_NUM names.
constexpr std::string_view BUTTONS[] = {"button_0", "button_1", "button_2", "button_3", "button_4", "button_5", "button_6"};
constexpr std::string_view CARD_HOOK = "null_special_card_team";
constexpr int32_t LAST_SECONDS = 3, FIRST_CARD_PRIORITY = 503;

// The defaults fit a shot, which is why the shooting scenes give no more than a text and a type.
// With type None no power is worked out and the card gets 0.
struct PlainAction {
  std::string_view textKey;
  SpecialMoveType type = SpecialMoveType::None;
  bool totalPowerShowed = false;
  BGColor color = BGColor::NormalShoot;
};

PlainAction PlainActionOf(PlayerScene scene) {
  switch (scene) {
    case PlayerScene::Shoot:
    case PlayerScene::PassCombo: return {"GAME_SPECIAL_MOVE_MENU_SHOOT", SpecialMoveType::Shoot};
    case PlayerScene::ShootChain: return {"GAME_SPECIAL_MOVE_MENU_SHOOT_CHAIN", SpecialMoveType::Shoot};
    case PlayerScene::Dribble:
      return {"GAME_SPECIAL_MOVE_MENU_NORMAL_DRIBBLE", SpecialMoveType::Dribble, true, BGColor::NormalDribble};
    case PlayerScene::Block:
      // The same scene has two plain actions: against a shot in flight the total power stays off
      // the card, against anything else it is shown.
      return SpecialMoveMenu::IsShotInFlight()
                 ? PlainAction{"GAME_SPECIAL_MOVE_MENU_SHOOT_BLOCK", SpecialMoveType::Block, false, BGColor::NormalBlock}
                 : PlainAction{"GAME_SPECIAL_MOVE_MENU_NORMAL_BLOCK", SpecialMoveType::Block, true, BGColor::NormalBlock};
    case PlayerScene::Catch: return {"GAME_SPECIAL_MOVE_MENU_NORMAL_CATCH", SpecialMoveType::Keeper, true, BGColor::NormalKeeper};
    default: return {"GAME_SPECIAL_MOVE_MENU_NOT_USE", SpecialMoveType::None, true};
  }
}

}  // namespace

// Gives the names of both windows, ten in all, with the kizuna layout among them twice.
std::vector<std::string_view> SpecialMoveMenu::GetResourceNames() {
  std::vector<std::string_view> names;
  for (const auto& window : LAYOUTS) names.insert(names.end(), std::begin(window), std::end(window));
  return names;
}

void SpecialMoveMenu::OnAwake() {
  Menu::OnAwake();
  SetName("SpecialMoveMenu");
  for (int32_t i = 0; i < CARD_NUM; ++i) {
    auto* card = AddTask(MakeTask<GameSpecialMoveCard>(std::shared_ptr<CharacterEntity>(), SpecialMovePtr()));
    // The number i given here comes back as childMenuNo on a decision and is used as the place in
    // the choice, so cards must be created in order.
    f_specialMoveCards[static_cast<size_t>(i)] = CreateChildMenu(card, i, true);
    card->SetDrawPriority(FIRST_CARD_PRIORITY + i);
    card->Hide();
  }
}

void SpecialMoveMenu::OnLoad() {
  for (const std::string_view name : GetResourceNames()) resourceLoader()->LoadRsPrefab(name, this);
  resourceLoader()->LoadRsPrefab({FormationMedal::MEDAL_CHARACTER_SPRITE, FormationMedal::AURA_EFFECT,
                                   CharacterMedalDetail::DETAIL_PREFAB_NAME},
                                  this);
  resourceLoader()->LoadRsPrefab(FormationMedal::PARAM_EFFECTS, this);
}

void SpecialMoveMenu::OnMenuSpriteSet() {
  for (const WindowType window : {WindowType::MyTeam, WindowType::EnemyTeam}) {
    const bool mine = window == WindowType::MyTeam;
    const auto& names = LAYOUTS[+window];
    // The window also serves as the group number, and OnOpen uses its groupNo to pick the row of
    // f_sprites.
    const MenuSprites sprites = SetData(NameList{names[0], names[1], names[2], names[3], names[4]}, +window, 1);
    std::ranges::copy(sprites, f_sprites[static_cast<size_t>(+window)].begin());
    MenuSprite &header = *sprites[SPRITE_HEADER], &footer = *sprites[SPRITE_FOOTER], &cutin = *sprites[SPRITE_CUTIN];
    header.SetAttachMode(mine ? AttachMode::RightTop : AttachMode::LeftTop);
    footer.SetAttachMode(mine ? AttachMode::Bottom : AttachMode::Top);
    cutin.SetAttachMode(AttachMode::Bottom, AttachScreenSize::Full);
    for (MenuSprite* sprite : {&header, &footer, &cutin}) sprite->SetRenderLayer(21);
    // In the order of the sprite indices: header, footer, cut-in, then the last two.
    constexpr std::array<int32_t, SPRITE_NUM> PRIORITIES{590, 501, 501, 500, 500};
    for (size_t i = 0; i < SPRITE_NUM; ++i) sprites[i]->SetDrawPriority(PRIORITIES[i]);
    for (const std::string_view part : {"guide_attribute", "guide_advantage", "guide_disadvantage"}) header.Hide(part);
    footer.Hide("figure");
    // SetTimeShown may have been called before there were sprites; the value it kept is applied
    // here.
    footer.SetShown(f_timeShowed, "number_timer");
  }
  CreateMedals();
  f_closeUp.Create(*this);
  DisableButton();
  Hide();
}

// The cards

bool SpecialMoveMenu::IsShotInFlight() { return Match().turn.shooted != NO_OBJECT; }

// Question, moves, locks and decision belong to the contests of the game. The menu holds no copy
// of them, so a change made here is seen by whoever else reads the choice.
MoveChoice& SpecialMoveMenu::choice() { return Playing().game->contests->choice; }

void SpecialMoveMenu::SetSpecialMove(bool buttonControlEnabled) {
  const auto& [character, opponent, scene, answered, skipped] = choice().question();
  f_windowType = character->GetTeam() == Playing().myTeam ? WindowType::MyTeam : WindowType::EnemyTeam;
  f_buttonControlEnabled = buttonControlEnabled;
  f_buttonDecided = f_overrode = false;
  // Starting the alert step at 0 lets the sounds of the last seconds play again for this question.
  f_kizunaCorrectionRate = f_alertStep = 0;

  // Finds the power that the cards are measured against. A dribble meets the block, a catch the
  // shot, and a block the dribble or shot it answers. Other scenes meet the keeper, provided there
  // is a move to answer. In the remaining cases it stays null, and ShowMove then calculates
  // without an enemy power.
  const auto powerOf = [](SpecialMoveType type) { return &Playing().game->contests->GetSpecialMovePower(type); };
  const SpecialMovePower* enemyPower = nullptr;
  const SpecialMoveType enemyType =
      answered != nullptr && answered->info != nullptr ? answered->info->type : SpecialMoveType::None;
  if (scene == PlayerScene::Dribble) enemyPower = powerOf(SpecialMoveType::Block);
  else if (scene == PlayerScene::Catch) enemyPower = powerOf(SpecialMoveType::Shoot);
  else if (scene == PlayerScene::Block && (enemyType == SpecialMoveType::Dribble || enemyType == SpecialMoveType::Shoot))
    enemyPower = powerOf(enemyType);
  else if (scene != PlayerScene::Block && answered != nullptr) enemyPower = powerOf(SpecialMoveType::Keeper);

  MenuSprite* footer = SpriteOf(SPRITE_FOOTER);
  // Clears all cards and guides, not just the first moveNum, because an earlier question may have
  // filled more of them.
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    f_specialMoveCards[i]->HideCursor();
    f_specialMoveCards[i]->HideOverrideEffect();
    f_specialMoveCards[i]->Hide();
    for (const std::string_view guide : {"guide_bonus", "guide_advantage", "guide_override"})
      if (footer != nullptr) footer->Hide(PartAddress(guide, BUTTONS[i]));
  }
  if (skipped && Playing().gamePowerMenu != nullptr) Playing().gamePowerMenu->ResetLayout();
  // A skipped question ends here with its cards hidden. Without a footer there is nothing to lay
  // the guides on.
  if (skipped || footer == nullptr) return;
  for (int32_t i = 0; i < choice().moveNum; ++i) ShowMove(i, enemyPower);
  // ShowMove sets f_overrode, so this has to come after the loop.
  footer->SetShown(f_overrode, "override");
  footer->Hide("override_decided");
  ShowCancelCard(scene);
  ShowGuide(scene);
  footer->SetPosition({0, GetCorrectionValue(), 0});
  PlacePowerMenu();
  f_closeUp.Begin(character, *footer, *SpriteOf(SPRITE_CUTIN), IsEnemy());
}

void SpecialMoveMenu::ShowMove(int32_t index, const SpecialMovePower* enemyPower) {
  const Character::UsableSpecialMove& entry = choice().moves[static_cast<size_t>(index)];
  SpecialMovePower power, enemy;
  // CalcPower gets a pointer through which it could write. The copy keeps the power held by the
  // contests as it is for the next card.
  if (enemyPower != nullptr) enemy = *enemyPower;
  SpecialMovePower::CalcPower({entry.specialMove.get(), &character(), &power},
                              {choice().question().answered.get(), opponent(), enemyPower != nullptr ? &enemy : nullptr},
                              PowerSituation::None);
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(index)];
  card.ChangeSpecialMove(character().GetCharacterEntity(), entry.specialMove, power.CalcPowerOfSpecialMoveCard());
  card.SetButtonSound(Define::SE::DecideSpecialMove, ButtonStatus::Decided);
  card.SetButtonStatus(ButtonStatus::Normal);
  ShowUsability(card, entry);
  card.Show();

  MenuSprite& footer = *SpriteOf(SPRITE_FOOTER);
  const std::string_view button = BUTTONS[index];
  // Set anew by each move, so after the loop it holds the rate of the last one.
  f_kizunaCorrectionRate = power.correctionRates[MovePower::CorrectionType::NearbyKizunaCharacter];
  const int32_t bonus = power.GetTotalAttributeBonus();
  // The sign is in the picture and the number is absolute: a bonus of -2 gives the minus symbol
  // and a 2. A bonus of 0 is filled in too, but its guide stays hidden.
  footer.SetImage(bonus >= 1 ? "number_effect_plus" : "number_effect_minus", {"symbol", button});
  footer.SetNumberVolume(std::abs(bonus), {"number", button});
  const SpecialMoveInfo& info = *entry.specialMove->info;
  if (bonus != 0) {
    if (info.attribute != Define::Attribute::None)
      footer.SetImage(Data::AttributeImageNames[+info.attribute], {"attribute", button});
    footer.Show({"guide_bonus", button});
  }
  // An override move that cannot be pressed keeps the ordinary sound and does not light up the
  // override sign of the footer.
  if (info.category == Define::SpecialMoveCategory::Override && entry.buttonEnabled) {
    card.ShowOverrideEffect();
    card.SetButtonSound(Define::SE::SpecialmoveOverride, ButtonStatus::Decided);
    f_overrode = true;
  }
}

// Puts the plain action right behind the moves: with three moves at places 0 to 2 it gets place 3.
// There must therefore be fewer moves than cards.
void SpecialMoveMenu::ShowCancelCard(PlayerScene scene) {
  const PlainAction action = PlainActionOf(scene);
  int32_t power = 0;
  if (action.type != SpecialMoveType::None) {
    MovePower plain;
    Powers::CalcNormalPower(Match(), {.character = character().no(), .power = &plain, .type = action.type});
    power = plain.CalcPowerOfSpecialMoveCard();
  }
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(choice().moveNum)];
  card.ChangeNormal(action.color, Data::GetText(action.textKey, false), power, action.totalPowerShowed);
  card.SetButtonSound(Define::SE::Cancel, ButtonStatus::Decided);
  // The cards are reused, and this one may have shown a move before. Its TP colour, lock and gauge
  // are set back so that nothing of that move remains.
  card.SetTPColor(SpecialMoveCardBase::TPColorType::Default);
  card.InvalidateButton(false);
  card.HideLimitBreakExpGauge();
  card.Show();
}

// Opening and closing

void SpecialMoveMenu::OnOpen(int32_t groupNo) {
  Show(groupNo);
  Notes().OnGameSpecialMoveMenuOpen();
  UpdateTime();
  // Nothing can be pressed while the menu is still opening. The flags of the moves stay untouched,
  // as OnOpened needs them to enable the right cards.
  DisableButtonAll(false);
  const auto& sprites = f_sprites[static_cast<size_t>(groupNo)];
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    // Both windows share one set of cards, so they are hung on the footer of the window being
    // opened each time. Setup follows because it takes its drawing order from that bar.
    f_specialMoveCards[i]->Hook(sprites[SPRITE_FOOTER]->GetGameObject(PartAddress(CARD_HOOK, BUTTONS[i])));
    f_specialMoveCards[i]->Setup();
  }
  const CharacterStatus& status = character().GetCharacterEntity()->status();
  sprites[SPRITE_FOOTER]->SetText(std::to_string(status.param().TP()), "tp_numer");
  sprites[SPRITE_FOOTER]->SetText(std::to_string(status.totalParam().TP()), "tp_denom");
  sprites[SPRITE_CUTIN]->Hide();
  f_zoomed = false;
  ShowOpponent();
  ShowKizuna();
}

void SpecialMoveMenu::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // If control was not given in SetSpecialMove, the cards stay disabled here and the decision has
  // to come from elsewhere.
  if (f_buttonControlEnabled) EnableButtonAll();
  Notes().Set(MatchNotes::VariableType::SpecialMoveOpened);
}

void SpecialMoveMenu::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  // Takes back what PlacePowerMenu did to the layout when the cards were filled.
  if (Playing().gamePowerMenu) Playing().gamePowerMenu->ResetLayout();
  HideOpponent();
  HideKizuna();
  // The cards have left already.
  if (f_zoomed)
    for (const Sprite sprite : {SPRITE_FOOTER, SPRITE_CUTIN}) SpriteOf(sprite)->Hide();
  f_closeUp.End();
}

void SpecialMoveMenu::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Hide(groupNo);
}

// Choice

void SpecialMoveMenu::SelectSpecialMoveBySpecialMoveID(int32_t specialMoveID) {
  // An ID of -1 means the plain action. A place of -1 means that the move is not among the
  // choices, and then nothing happens.
  const int32_t place = specialMoveID == -1 ? choice().moveNum : choice().FindPlace(specialMoveID);
  if (place != -1) SelectSpecialMoveBySpecialMoveIndex(place);
}

void SpecialMoveMenu::SelectSpecialMoveBySpecialMoveIndex(int32_t specialMoveIndex) {
  // Puts the card in the state of a pressed one, so that a selection by code goes the same way as
  // a touch. An index outside the cards, including a negative one, makes at() throw.
  f_specialMoveCards.at(static_cast<size_t>(specialMoveIndex))->SetButtonStatus(ButtonStatus::Decided);
}

void SpecialMoveMenu::SelectSpecialMoveByRandom() {
  int32_t index = 0;
  // Draws again while the place is a move whose button is disabled. The place moveNum, the plain
  // action, would be taken without looking at its flag. Each try takes another number from the
  // random source of the match.
  do index = Match().random.NextInt(choice().moveNum, 0);
  while (index < choice().moveNum && !choice().moves[static_cast<size_t>(index)].buttonEnabled);
  SelectSpecialMoveBySpecialMoveIndex(index);
}

void SpecialMoveMenu::OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                                 int32_t childMenuNo) {
  // The flag is tested first, so Decide is not asked again after a decision has been accepted. If
  // Decide refuses, the menu stays as it is and another card can be pressed.
  if (f_buttonDecided || !choice().Decide(childMenuNo)) return;
  f_buttonDecided = true;
  f_specialMoveCards[static_cast<size_t>(childMenuNo)]->ShowCursor();
  DisableButtonAll(false);
  SetPhase(PHASE_ANIMATION);
}

// The cursor is on when the phase begins, goes off at ANIMATION_COUNT, on again at twice that, off
// at three times, and so on until ANIMATION_END.
void SpecialMoveMenu::BlinkCursor() {
  const int32_t time = GetPhaseTime();
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(choice().GetPlace())];
  if (time == ANIMATION_END) {
    SetPhase(PHASE_IDLE);
  } else if (time > 0 && time % ANIMATION_COUNT == 0) {
    time % (2 * ANIMATION_COUNT) == 0 ? card.ShowCursor() : card.HideCursor();
  }
}

// A decision made outside the cards waits until the menu is open and is then turned into a press.
// Once that press is accepted, f_buttonDecided keeps it from being repeated in the next frames.
void SpecialMoveMenu::OnUpdate() {
  Menu::OnUpdate();
  // The computer and the other phone press no card.
  if (IsOpened() && !f_buttonDecided && choice().IsDecided()) SelectSpecialMoveBySpecialMoveIndex(choice().GetPlace());
  if (GetPhase() == PHASE_ANIMATION) BlinkCursor();
  else if (GetPhase() == PHASE_FIGURE_ZOOM) ZoomInFigure();
}

void SpecialMoveMenu::OnLateUpdate() {
  Menu::OnLateUpdate();
  UpdateTime();
  f_closeUp.Update();
}

// Time

void SpecialMoveMenu::UpdateTime() {
  // While the play timer stands still, neither the number nor the alert sounds go on.
  if (Playing().playTimerStopped) return;
  // With the last moment the choice has been made already.
  if (choice().autoUpdateEnabled && (choice().started || choice().IsTimeLimit())) UpdateAlert();
  MenuSprite* footer = SpriteOf(SPRITE_FOOTER);
  // The number counts hundredths of a second: 3,250,000 microseconds left are shown as 325.
  if (footer != nullptr && footer->IsShown()) footer->SetNumberVolume(GetRemainingTimeToMicroseconds() / 10'000, "number_timer");
}

int32_t SpecialMoveMenu::GetRemainingTime() const {
  constexpr int64_t SECOND = 1'000'000;
  // Both times are cut to whole seconds before the subtraction, which rounds the rest up when the
  // limit is a whole number of seconds. With a limit of 10 s and 7.5 s gone this is 10 - 7 = 3,
  // and 0 comes only when the limit is reached.
  return static_cast<int32_t>(choice().timeLimitMicroseconds / SECOND - choice().timeMicroseconds / SECOND);
}

void SpecialMoveMenu::UpdateAlert() {
  const int32_t remaining = GetRemainingTime();
  // Steps 0 to 3 fall due at 3, 2, 1 and 0 seconds left, and each sounds once per question. If the
  // time jumps from 3 to 1, steps 1 and 2 both play in the same call. Below one second the sound
  // is the one for expiration.
  for (; f_alertStep <= LAST_SECONDS && remaining <= LAST_SECONDS - f_alertStep; ++f_alertStep) {
    SOUND::SE().PLAY(remaining < 1 ? Define::SE::Expiration : Define::SE::EmotionInspiration);
  }
}

void SpecialMoveMenu::SetTimeShown(bool shown) {
  // Kept for sprites that do not exist yet; OnMenuSpriteSet reads it. Where there are footers,
  // those of both windows change at once.
  f_timeShowed = shown;
  for (const auto& window : f_sprites)
    if (MenuSprite* footer = window[SPRITE_FOOTER]) footer->SetShown(shown, "number_timer");
}

// Buttons

void SpecialMoveMenu::EnableButtonAll() {
  // Cards past moveNum are left alone, and a move whose flag is off stays disabled.
  for (int32_t i = 0; i < choice().moveNum; ++i)
    if (choice().moves[static_cast<size_t>(i)].buttonEnabled) f_specialMoveCards[static_cast<size_t>(i)]->EnableButton();
  if (f_cancelButtonEnabled) f_specialMoveCards[static_cast<size_t>(choice().moveNum)]->EnableButton();
}

// Unforced, this is a pause that EnableButtonAll can end. Forced, it also clears the flags, so
// that EnableButtonAll enables nothing until they are set again one by one.
void SpecialMoveMenu::DisableButtonAll(bool forced) {
  for (const auto& card : f_specialMoveCards) card->DisableButton();
  if (!forced) return;
  for (int32_t i = 0; i < choice().moveNum; ++i) choice().moves[static_cast<size_t>(i)].buttonEnabled = false;
  f_cancelButtonEnabled = false;
}

void SpecialMoveMenu::SetButtonEnabledBySpecialMoveIndex(int32_t index, bool enabled) {
  if (index < 0 || index >= choice().moveNum) return;
  // The flag is stored even while the menu is not open. The card itself is then left to OnOpened,
  // which reads the flag.
  choice().moves[static_cast<size_t>(index)].buttonEnabled = enabled;
  if (!IsOpened()) return;
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(index)];
  enabled ? card.EnableButton() : card.DisableButton();
}

void SpecialMoveMenu::SetButtonCancelEnabled(bool enabled) {
  // The plain action has no entry among the moves, so its flag is kept in the menu itself.
  f_cancelButtonEnabled = enabled;
  if (!IsOpened()) return;
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(choice().moveNum)];
  enabled ? card.EnableButton() : card.DisableButton();
}

// Locks every card, used or not, along with all places of the choice. The enabled flags are
// separate and do not change.
void SpecialMoveMenu::InvalidateButtonAll(bool invalidated) {
  choice().locked.fill(invalidated);
  for (const auto& card : f_specialMoveCards) card->InvalidateButton(invalidated);
}

void SpecialMoveMenu::InvalidateButtonBySpecialMoveIndex(int32_t index, bool invalidated) {
  if (index >= 0 && index < choice().moveNum) LockCard(index, invalidated);
}

void SpecialMoveMenu::InvalidateButtonCancel(bool invalidated) { LockCard(choice().moveNum, invalidated); }

// The choice and the card each hold the lock, so both are changed together here. The index may be
// moveNum, for the plain action.
void SpecialMoveMenu::LockCard(int32_t index, bool locked) {
  choice().locked[static_cast<size_t>(index)] = locked;
  f_specialMoveCards[static_cast<size_t>(index)]->InvalidateButton(locked);
}

engine::Vector3 SpecialMoveMenu::GetSpcialMoveCardPosition(int32_t index) const {
  // Throws for an index outside the cards. A place behind the plain action is accepted, although
  // its card is hidden.
  return f_specialMoveCards.at(static_cast<size_t>(index))->GetTransformPosition();
}

engine::Vector3 SpecialMoveMenu::GetTutorialGuidePosition() const {
  return SpriteOf(SPRITE_FOOTER)->GetPositionByAbsolute("null_tutorial");
}

}  // namespace Orvane
