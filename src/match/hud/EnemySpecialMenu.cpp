/*
 * Shows the characters of the enemy team and their special moves on a sub screen. The move cards
 * are made up front as hidden children and wait for the layout; the character cards are borrowed
 * from the footer and hooked into the layout once it is set. Both ways out, the animated close and
 * the quick one, hand the borrowed cards back through ReturnCards. Player control of the match is
 * given back on destruction.
 */
#include "match/hud/EnemySpecialMenu.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/GameSprite.h"
#include "match/hud/GameFooter.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameControl.h"
#include "match/play/Playing.h"
#include "ui/FadeBase.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_game_enemy_team_detail";
constexpr std::string_view BLOCKS[] = {"enemy_0", "enemy_1", "enemy_2", "enemy_3", "enemy_4"};
constexpr std::string_view CARD_HOOK = "null_character_card", MOVE_HOOKS[] = {"null_special_card_0", "null_special_card_1"};
// A card may glow: between itself and the ground.
constexpr int32_t FADE_PRIORITY = 700, BASE_PRIORITY = 701, CARD_PRIORITY = 703;

// The span owns nothing and is good only while the team's list stays as it is. Cutting it keeps
// indices inside the fixed card arrays: seven characters give five, three give three.
std::span<const engine::Ref<Character>> Rivals() {
  const auto& characters = Playing().charactersOf(Work().GetEnemyTeam());
  return std::span(characters).first(std::min<size_t>(characters.size(), EnemySpecialMenu::CHARACTER_MAX));
}

}  // namespace

void EnemySpecialMenu::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("EnemySpecialMenu");
  DisableBase();
  const auto rivals = Rivals();
  for (size_t i = 0; i < rivals.size(); ++i) {
    for (int32_t slot = 0; slot < SPECIAL_MOVE_MAX; ++slot) {
      const auto& move = rivals[i]->GetCharacterEntity()->specialMoves()[static_cast<size_t>(slot)];
      // A skipped slot stays null in f_specialMoveCards, which SetEnemyInformation tests before it
      // hooks anything.
      if (move == nullptr || move->info == nullptr) continue;
      // The child number is unique for rival and slot: the second move of the third rival gets 2 *
      // 2 + 1 = 5.
      auto* card = CreateChildMenu(AddTask(MakeTask<SpecialMoveCard>(rivals[i]->GetCharacterEntity(), slot)),
                                   SPECIAL_MOVE_MAX * static_cast<int32_t>(i) + slot, true);
      card->SetRenderLayer(Define::RENDER_LAYER_FRONT_SUBSCREEN);
      card->SetDrawPriority(CARD_PRIORITY);
      card->HideLimitBreakExpGauge();
      card->Hide();
      f_specialMoveCards[i][static_cast<size_t>(slot)] = card;
    }
  }
  f_fadeBase = AddTask(MakeTask<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, FADE_PRIORITY, true));
  // Loading starts last, because OnMenuSpriteSet uses the fade and the move cards made above.
  Load();
}

void EnemySpecialMenu::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void EnemySpecialMenu::OnMenuSpriteSet() {
  MenuSprite* sprite = SetData(LAYOUT, MENU_BASE, 1);
  sprite->SetDrawPriority(BASE_PRIORITY);
  GameSprite::SetFixedAnimationSpeed(sprite);
  Work().footer->Open(Footer::Button::Back, 0, true, false);
  SetEnemyInformation(*sprite);
  f_fadeBase->Show(FadeBase::TIME_RUN, FadeBase::Depth::Normal);
  Open();
}

void EnemySpecialMenu::SetEnemyInformation(MenuSprite& sprite) {
  const auto rivals = Rivals();
  for (size_t i = 0; i < std::size(BLOCKS); ++i) {
    // With three rivals, enemy_3 and enemy_4 are hidden and their card entries stay null.
    sprite.SetShown(i < rivals.size(), BLOCKS[i]);
    if (i >= rivals.size()) continue;
    if (CharacterCard* card = f_characterCards[i] = Playing().gameFooter->GetCharacterCard(rivals[i])) {
      card->Hook(sprite.GetGameObject(PartAddress(CARD_HOOK, BLOCKS[i])));
      card->SetRenderLayer(Define::RENDER_LAYER_FRONT_SUBSCREEN);
      card->SetDrawPriority(CARD_PRIORITY);
      card->DisableButton(CharacterCard::Button::Member);
      card->Show();
    }
    for (size_t slot = 0; slot < std::size(MOVE_HOOKS); ++slot) {
      SpecialMoveCard* card = f_specialMoveCards[i][slot];
      if (card == nullptr) continue;
      card->Hook(sprite.GetGameObject(PartAddress(MOVE_HOOKS[slot], BLOCKS[i])));
      card->Show();
    }
  }
}

void EnemySpecialMenu::OnOpened(int32_t groupNo) {
  FrontSubScreen::OnOpened(groupNo);
  Work().footer->EnableAllButton();
}

void EnemySpecialMenu::OnButtonDecidedEndOfFooter(Footer::Button, int32_t) {
  DisableButton();
  Work().footer->Close();
  Close(true);
}

void EnemySpecialMenu::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  f_fadeBase->Hide(FadeBase::TIME_RUN);
}

void EnemySpecialMenu::OnClosed(int32_t groupNo) {
  ReturnCards();
  FrontSubScreen::OnClosed(groupNo);
}

void EnemySpecialMenu::QuickClose() {
  // Exit is called without Close, so the cards go back here instead of waiting for OnClosed.
  ReturnCards();
  DisableButton();
  Work().footer->Close(Footer::Button::Back, 0, true);
  Work().footer->Close();
  Exit();
}

void EnemySpecialMenu::ReturnCards() {
  for (engine::Ref<CharacterCard>& card : f_characterCards) {
    if (card == nullptr) continue;
    card->Hook(nullptr);
    card->SetRenderLayer(Define::RENDER_LAYER_UI);
    card->EnableButton(CharacterCard::Button::Member);
    card->Hide();
    // Forgetting the card makes a second call do nothing, so a quick close may follow an ordinary
    // one.
    card = nullptr;
  }
}

void EnemySpecialMenu::OnDestroy() {
  // The game may be gone by the time this screen is destroyed, hence the test.
  if (Playing().game) Playing().game->control->EnablePlayerControl();
  FrontSubScreen::OnDestroy();
}

}  // namespace Orvane
