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

constexpr std::string_view LAYOUTS[2][5] = {
    {"MenuPrefabs/Subs/sub_game_header_special_player", "MenuPrefabs/Subs/sub_game_footer_special_player",
     "MenuPrefabs/Subs/sub_game_footer_special_decided_player", "MenuPrefabs/Subs/sub_game_footer_special_kizuna",
     "MenuPrefabs/Effects/effect_game_telop_special_guide"},
    {"MenuPrefabs/Subs/sub_game_header_special_enemy", "MenuPrefabs/Subs/sub_game_footer_special_enemy",
     "MenuPrefabs/Subs/sub_game_footer_special_decided_enemy", "MenuPrefabs/Subs/sub_game_footer_special_kizuna",
     "MenuPrefabs/Effects/effect_game_telop_special_guide_enemy"}};
constexpr std::string_view BUTTONS[] = {"button_0", "button_1", "button_2", "button_3", "button_4", "button_5", "button_6"};
constexpr std::string_view CARD_HOOK = "null_special_card_team";
constexpr int32_t LAST_SECONDS = 3, FIRST_CARD_PRIORITY = 503;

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
    case PlayerScene::Dribble: return {"GAME_SPECIAL_MOVE_MENU_NORMAL_DRIBBLE", SpecialMoveType::Dribble, true, BGColor::NormalDribble};
    case PlayerScene::Block:
      return SpecialMoveMenu::IsShotInFlight() ? PlainAction{"GAME_SPECIAL_MOVE_MENU_SHOOT_BLOCK", SpecialMoveType::Block, false, BGColor::NormalBlock}
                              : PlainAction{"GAME_SPECIAL_MOVE_MENU_NORMAL_BLOCK", SpecialMoveType::Block, true, BGColor::NormalBlock};
    case PlayerScene::Catch: return {"GAME_SPECIAL_MOVE_MENU_NORMAL_CATCH", SpecialMoveType::Keeper, true, BGColor::NormalKeeper};
    default: return {"GAME_SPECIAL_MOVE_MENU_NOT_USE", SpecialMoveType::None, true};
  }
}

}  // namespace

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
    f_specialMoveCards[static_cast<size_t>(i)] = CreateChildMenu(card, i, true);
    card->SetDrawPriority(FIRST_CARD_PRIORITY + i);
    card->Hide();
  }
}

void SpecialMoveMenu::OnLoad() {
  for (const std::string_view name : GetResourceNames()) resourceLoader()->LoadRsPrefab(name, this);
  resourceLoader()->LoadRsPrefab({FormationMedal::MEDAL_CHARACTER_SPRITE, CharacterMedalDetail::DETAIL_PREFAB_NAME}, this);
  resourceLoader()->LoadRsPrefab(FormationMedal::PARAM_EFFECTS, this);
}

void SpecialMoveMenu::OnMenuSpriteSet() {
  for (const WindowType window : {WindowType::MyTeam, WindowType::EnemyTeam}) {
    const bool mine = window == WindowType::MyTeam;
    const auto& names = LAYOUTS[+window];
    const MenuSprites sprites = SetData(NameList{names[0], names[1], names[2], names[3], names[4]}, +window, 1);
    std::ranges::copy(sprites, f_sprites[static_cast<size_t>(+window)].begin());
    MenuSprite &header = *sprites[SPRITE_HEADER], &footer = *sprites[SPRITE_FOOTER], &cutin = *sprites[SPRITE_CUTIN];
    header.SetAttachMode(mine ? AttachMode::RightTop : AttachMode::LeftTop);
    footer.SetAttachMode(mine ? AttachMode::Bottom : AttachMode::Top);
    cutin.SetAttachMode(mine ? AttachMode::Bottom : AttachMode::Top, AttachScreenSize::Full);
    for (MenuSprite* sprite : {&header, &footer, &cutin}) sprite->SetRenderLayer(21);
    constexpr std::array<int32_t, SPRITE_NUM> PRIORITIES{590, 501, 501, 500, 500};
    for (size_t i = 0; i < SPRITE_NUM; ++i) sprites[i]->SetDrawPriority(PRIORITIES[i]);
    for (const std::string_view part : {"guide_attribute", "guide_advantage", "guide_disadvantage"}) header.Hide(part);
    footer.Hide("figure");
    footer.SetShown(f_timeShowed, "number_timer");
  }
  CreateMedals();
  f_closeUp.Create(*this);
  DisableButton();
  Hide();
}

// The cards

bool SpecialMoveMenu::IsShotInFlight() { return Match().turn.shooted != NO_OBJECT; }

void SpecialMoveMenu::SetSpecialMove(Character* selectedCharacter, Character* enemyCharacter, PlayerScene scene,
                                     SpecialMovePtr enemySpecialMove, bool menuSkip) {
  f_selectedCharacter = selectedCharacter;
  f_enemyCharacter = enemyCharacter;
  f_enemySpecialMove = std::move(enemySpecialMove);
  f_selectedSpecialMove = nullptr;
  f_selected = f_buttonDecided = f_overrode = false;
  f_menuSkip = menuSkip;
  f_kizunaCorrectionRate = 0;
  SearchMoves(scene);

  const auto powerOf = [](SpecialMoveType type) { return &Playing().game->contests->GetSpecialMovePower(type); };
  const SpecialMovePower* enemyPower = nullptr;
  const SpecialMoveType enemyType = f_enemySpecialMove != nullptr && f_enemySpecialMove->info != nullptr ? f_enemySpecialMove->info->type : SpecialMoveType::None;
  if (scene == PlayerScene::Dribble) enemyPower = powerOf(SpecialMoveType::Block);
  else if (scene == PlayerScene::Catch) enemyPower = powerOf(SpecialMoveType::Shoot);
  else if (scene == PlayerScene::Block && (enemyType == SpecialMoveType::Dribble || enemyType == SpecialMoveType::Shoot)) enemyPower = powerOf(enemyType);
  else if (scene != PlayerScene::Block && f_enemySpecialMove != nullptr) enemyPower = powerOf(SpecialMoveType::Keeper);

  MenuSprite* footer = SpriteOf(SPRITE_FOOTER);
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    f_specialMoveCards[i]->HideCursor();
    f_specialMoveCards[i]->HideOverrideEffect();
    f_specialMoveCards[i]->Hide();
    for (const std::string_view guide : {"guide_bonus", "guide_advantage", "guide_override"})
      if (footer != nullptr) footer->Hide(PartAddress(guide, BUTTONS[i]));
  }
  const auto end = std::ranges::find(f_usableSpecialMoveList, nullptr, &Character::UsableSpecialMove::specialMove);
  f_numUsableSpecialMoves = std::min(static_cast<int32_t>(end - f_usableSpecialMoveList.begin()), USABLE_MAX);
  if (menuSkip && Playing().gamePowerMenu != nullptr) Playing().gamePowerMenu->ResetLayout();
  if (menuSkip || footer == nullptr) return;
  for (int32_t i = 0; i < f_numUsableSpecialMoves; ++i) ShowMove(i, enemyPower);
  footer->SetShown(f_overrode, "override");
  footer->Hide("override_decided");
  ShowCancelCard(scene);
  ShowGuide(scene);
  footer->SetPosition({0, GetCorrectionValue(), 0});
  PlacePowerMenu();
  f_closeUp.Begin(selectedCharacter, *footer, *SpriteOf(SPRITE_CUTIN), IsEnemy());
}

void SpecialMoveMenu::SearchMoves(PlayerScene scene) {
  const SpecialMoveType type = scene == PlayerScene::Dribble ? SpecialMoveType::Dribble
                               : scene == PlayerScene::Block ? SpecialMoveType::Block
                               : scene == PlayerScene::Catch ? SpecialMoveType::Keeper
                                                             : SpecialMoveType::Shoot;
  f_selectedCharacter->SearchUsableSpecialMoves({{type}}, f_usableSpecialMoveList, true);
  if (scene != PlayerScene::Shoot || f_selectedCharacter->CanUseSpecialMove(SpecialMoveType::Shoot)) return;
  for (auto& entry : f_usableSpecialMoveList) entry.buttonEnabled = false;
}

void SpecialMoveMenu::ShowMove(int32_t index, const SpecialMovePower* enemyPower) {
  const Character::UsableSpecialMove& entry = f_usableSpecialMoveList[static_cast<size_t>(index)];
  SpecialMovePower power, enemy;
  if (enemyPower != nullptr) enemy = *enemyPower;
  SpecialMovePower::CalcPower({entry.specialMove.get(), f_selectedCharacter, &power},
                              {f_enemySpecialMove.get(), f_enemyCharacter, enemyPower != nullptr ? &enemy : nullptr}, false,
                              PowerSituation::None, false, false);
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(index)];
  card.ChangeSpecialMove(f_selectedCharacter->GetCharacterEntity(), entry.specialMove, power.CalcPowerOfSpecialMoveCard());
  card.SetButtonSound(Define::SE::DecideSpecialMove, ButtonStatus::Decided);
  card.SetButtonStatus(ButtonStatus::Normal);
  ShowUsability(card, entry);
  card.Show();

  MenuSprite& footer = *SpriteOf(SPRITE_FOOTER);
  const std::string_view button = BUTTONS[index];
  f_kizunaCorrectionRate = power.correctionRates[MovePower::CorrectionType::NearbyKizunaCharacter];
  const int32_t bonus = power.GetTotalAttributeBonus();
  footer.SetImage(bonus >= 1 ? "number_effect_plus" : "number_effect_minus", {"symbol", button});
  footer.SetNumberVolume(std::abs(bonus), {"number", button});
  const SpecialMoveInfo& info = *entry.specialMove->info;
  if (bonus != 0) {
    if (info.attribute != Define::Attribute::None) footer.SetImage(Data::AttributeImageNames[+info.attribute], {"attribute", button});
    footer.Show({"guide_bonus", button});
  }
  if (info.category == Define::SpecialMoveCategory::Override && entry.buttonEnabled) {
    card.ShowOverrideEffect();
    card.SetButtonSound(Define::SE::SpecialmoveOverride, ButtonStatus::Decided);
    f_overrode = true;
  }
}

void SpecialMoveMenu::ShowCancelCard(PlayerScene scene) {
  const PlainAction action = PlainActionOf(scene);
  int32_t power = 0;
  if (action.type != SpecialMoveType::None) {
    MovePower plain;
    Powers::CalcNormalPower(Match(), {.character = static_cast<CharacterNo>(ToNo(f_selectedCharacter)), .power = &plain, .type = action.type});
    power = plain.CalcPowerOfSpecialMoveCard();
  }
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(f_numUsableSpecialMoves)];
  card.ChangeNormal(action.color, Data::GetText(action.textKey, false), power, action.totalPowerShowed);
  card.SetButtonSound(Define::SE::Cancel, ButtonStatus::Decided);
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
  DisableButtonAll(false);
  const auto& sprites = f_sprites[static_cast<size_t>(groupNo)];
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    f_specialMoveCards[i]->Hook(sprites[SPRITE_FOOTER]->GetGameObject(PartAddress(CARD_HOOK, BUTTONS[i])));
    f_specialMoveCards[i]->Setup();
  }
  const CharacterStatus& status = f_selectedCharacter->GetCharacterEntity()->status();
  sprites[SPRITE_FOOTER]->SetText(std::to_string(status.param().TP()), "tp_numer");
  sprites[SPRITE_FOOTER]->SetText(std::to_string(status.totalParam().TP()), "tp_denom");
  sprites[SPRITE_CUTIN]->Hide();
  f_zoomed = false;
  ShowOpponent();
  ShowKizuna();
}

void SpecialMoveMenu::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (!f_buttonDecided) StartTime();
  if (f_buttonControlEnabled) EnableButtonAll();
  Notes().Set(MatchNotes::VariableType::SpecialMoveOpened);
}

void SpecialMoveMenu::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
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
  if (specialMoveID == -1) return SelectSpecialMoveBySpecialMoveIndex(f_numUsableSpecialMoves);
  for (int32_t i = 0; i < f_numUsableSpecialMoves; ++i) {
    const auto& entry = f_usableSpecialMoveList[static_cast<size_t>(i)];
    if (entry.specialMove->ID() == specialMoveID && entry.buttonEnabled) return SelectSpecialMoveBySpecialMoveIndex(i);
  }
}

void SpecialMoveMenu::SelectSpecialMoveBySpecialMoveIndex(int32_t specialMoveIndex) {
  f_specialMoveCards.at(static_cast<size_t>(specialMoveIndex))->SetButtonStatus(ButtonStatus::Decided);
}

void SpecialMoveMenu::SelectSpecialMoveByRandom() {
  int32_t index = 0;
  do index = Match().random.NextInt(f_numUsableSpecialMoves, 0);
  while (index < f_numUsableSpecialMoves && !f_usableSpecialMoveList[static_cast<size_t>(index)].buttonEnabled);
  SelectSpecialMoveBySpecialMoveIndex(index);
}

void SpecialMoveMenu::DecideSpecialMoveBySpecialMoveID(int32_t specialMoveID) {
  if (specialMoveID == -1) f_selectedSpecialMove = nullptr;
  for (int32_t i = 0; i < f_numUsableSpecialMoves; ++i) {
    const auto& entry = f_usableSpecialMoveList[static_cast<size_t>(i)];
    if (entry.specialMove->ID() != specialMoveID || !entry.buttonEnabled) continue;
    f_selectedSpecialMove = entry.specialMove;
    break;
  }
  f_selected = true;
  SetPhase(PHASE_IDLE);
}

void SpecialMoveMenu::OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t childMenuNo) {
  GameSpecialMoveCard& card = *f_specialMoveCards.at(static_cast<size_t>(childMenuNo));
  if (card.IsButtonInvalidated() || f_buttonDecided) return;
  f_selectedSpecialMove = childMenuNo < f_numUsableSpecialMoves ? f_usableSpecialMoveList[static_cast<size_t>(childMenuNo)].specialMove : nullptr;
  f_selectedSpecialMoveCardIndex = childMenuNo;
  f_buttonDecided = true;
  card.ShowCursor();
  StopTime();
  DisableButtonAll(false);
  SetPhase(PHASE_ANIMATION);
}

void SpecialMoveMenu::BlinkCursor() {
  const int32_t time = GetPhaseTime();
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(f_selectedSpecialMoveCardIndex)];
  if (time == ANIMATION_END) {
    f_selected = true;
    SetPhase(PHASE_IDLE);
  } else if (time > 0 && time % ANIMATION_COUNT == 0) {
    time % (2 * ANIMATION_COUNT) == 0 ? card.ShowCursor() : card.HideCursor();
  }
}

// Time

void SpecialMoveMenu::OnUpdate() {
  Menu::OnUpdate();
  if (GetPhase() == PHASE_ANIMATION) BlinkCursor();
  else if (GetPhase() == PHASE_FIGURE_ZOOM) ZoomInFigure();
  UpdateTime();
}

void SpecialMoveMenu::OnLateUpdate() {
  Menu::OnLateUpdate();
  f_closeUp.Update();
}

void SpecialMoveMenu::UpdateTime() {
  if (Playing().playTimerStopped) return;
  if (f_autoUpdateTimeEnabled && f_started) {
    f_timeMicroseconds = std::min(f_timeLimitMicroseconds, f_timeMicroseconds + Playing().game->GetReferenceTimeDiffMicroseconds());
    UpdateAlert();
  }
  MenuSprite* footer = SpriteOf(SPRITE_FOOTER);
  if (footer != nullptr && footer->IsShown()) footer->SetNumberVolume(GetRemainingTimeToMicroseconds() / 10'000, "number_timer");
}

void SpecialMoveMenu::UpdateAlert() {
  const int32_t remaining = GetRemainingTime();
  for (; f_alertStep <= LAST_SECONDS && remaining <= LAST_SECONDS - f_alertStep; ++f_alertStep) {
    SOUND::SE().PLAY(remaining < 1 ? Define::SE::Expiration : Define::SE::EmotionInspiration);
  }
}

void SpecialMoveMenu::SetTimeMicroseconds(int64_t time) {
  f_timeMicroseconds = time;
  UpdateTime();
}

void SpecialMoveMenu::ResetTime() {
  f_timeMicroseconds = 0;
  f_alertStep = 0;
}

void SpecialMoveMenu::SetTimeShown(bool shown) {
  f_timeShowed = shown;
  if (MenuSprite* footer = SpriteOf(SPRITE_FOOTER)) footer->SetShown(shown, "number_timer");
}

// Buttons

void SpecialMoveMenu::EnableButtonAll() {
  for (int32_t i = 0; i < f_numUsableSpecialMoves; ++i)
    if (f_usableSpecialMoveList[static_cast<size_t>(i)].buttonEnabled) f_specialMoveCards[static_cast<size_t>(i)]->EnableButton();
  if (f_cancelButtonEnabled) f_specialMoveCards[static_cast<size_t>(f_numUsableSpecialMoves)]->EnableButton();
}

void SpecialMoveMenu::DisableButtonAll(bool forced) {
  for (const auto& card : f_specialMoveCards) card->DisableButton();
  if (!forced) return;
  for (int32_t i = 0; i < f_numUsableSpecialMoves; ++i) f_usableSpecialMoveList[static_cast<size_t>(i)].buttonEnabled = false;
  f_cancelButtonEnabled = false;
}

void SpecialMoveMenu::SetButtonEnabledBySpecialMoveIndex(int32_t index, bool enabled) {
  if (index < 0 || index >= f_numUsableSpecialMoves) return;
  f_usableSpecialMoveList[static_cast<size_t>(index)].buttonEnabled = enabled;
  if (!IsOpened()) return;
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(index)];
  enabled ? card.EnableButton() : card.DisableButton();
}

void SpecialMoveMenu::SetButtonCancelEnabled(bool enabled) {
  f_cancelButtonEnabled = enabled;
  if (!IsOpened()) return;
  GameSpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(f_numUsableSpecialMoves)];
  enabled ? card.EnableButton() : card.DisableButton();
}

void SpecialMoveMenu::InvalidateButtonAll(bool invalidated) {
  for (const auto& card : f_specialMoveCards) card->InvalidateButton(invalidated);
}

void SpecialMoveMenu::InvalidateButtonBySpecialMoveIndex(int32_t index, bool invalidated) {
  if (index >= 0 && index < f_numUsableSpecialMoves) f_specialMoveCards[static_cast<size_t>(index)]->InvalidateButton(invalidated);
}

void SpecialMoveMenu::InvalidateButtonCancel(bool invalidated) {
  f_specialMoveCards[static_cast<size_t>(f_numUsableSpecialMoves)]->InvalidateButton(invalidated);
}

engine::Vector3 SpecialMoveMenu::GetSpcialMoveCardPosition(int32_t index) const {
  return f_specialMoveCards.at(static_cast<size_t>(index))->GetTransformPosition();
}

engine::Vector3 SpecialMoveMenu::GetTutorialGuidePosition() const { return SpriteOf(SPRITE_FOOTER)->GetPositionByAbsolute("null_tutorial"); }

}  // namespace Orvane
