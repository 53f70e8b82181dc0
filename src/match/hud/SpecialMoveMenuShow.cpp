// What stands around the cards: who is asked, whom he meets, friends who help, and where all of it finds room.
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "match/show/BalloonEffects.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/team/FormationMedal.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

using SpecialMoveType = Define::SpecialMoveType;

/// How high the guide and the balloon of a chance stand, in hundredths of the way from the middle, by the number of moves.
constexpr float GUIDE_HEIGHTS[] = {18, 32, 40, 52, 62, 72, 200}, CHANCE_GUIDE_HEIGHTS[] = {15, 30, 40, 50, 60, 72, 200},
                CHANCE_HEIGHTS[] = {80, 80, 80, 80, 80, 200, 200};
/// So high the guide stands below a power that is told there, unless many moves need the room.
constexpr float GUIDE_BELOW_PANEL = 33;
// With more moves than this, neither ShowGuide nor PlaceHeader lowers the guide to
// GUIDE_BELOW_PANEL.
constexpr int32_t FEW_MOVES = 4;
/// A card's height.
constexpr float CORRECTION_VALUE = 120;
/// The plate hangs below the medal.
constexpr float DETAIL_HEIGHT = -114;
constexpr int32_t MEDAL_PRIORITY = 591, DETAIL_PRIORITY = 592, KIZUNA_MEDAL_PRIORITY = 512;
// ShowKizuna indexes both arrays by the number of the medal, so they must stay in step and have as
// many names as f_kizunaMedals has medals.
constexpr std::string_view FRIENDS[] = {"player_1", "player_2", "player_3", "player_4"},
                           FRIEND_HOOKS[] = {"null_player_1", "null_player_2", "null_player_3", "null_player_4"};
constexpr size_t VOICE_GENERATOR = 4;

// The colour comes from the character's own team, so the same call serves an opponent and a
// friend.
void Dress(FormationMedal& medal, const Character& character) {
  medal.SetData(character.GetID());
  medal.SetOff();
  medal.SetTeamColor(Playing().game->GetTeamParam(character.GetTeam())->teamColorInfo->color2D);
}

}  // namespace

// The medals and the plate are made once here. The Show methods afterwards only hook and fill
// them, and the Hide methods put them out of sight, so those methods rely on this one having run.
void SpecialMoveMenu::CreateMedals() {
  const auto add = [this](int32_t drawPriority) {
    FormationMedal* medal = AddTask(MakeTask<FormationMedal>(Define::RENDER_LAYER_SUBSCREEN));
    medal->SetDrawPriority(drawPriority);
    return medal;
  };
  f_enemyMedal = add(MEDAL_PRIORITY);
  for (auto& medal : f_kizunaMedals) medal = add(KIZUNA_MEDAL_PRIORITY);
  f_enemyDetail = AddTask(MakeTask<CharacterMedalDetail>());
  f_enemyDetail->CreateSprites();
  f_enemyDetail->SetDrawPriority(DETAIL_PRIORITY);
}

// Who is there

void SpecialMoveMenu::ShowOpponent() {
  // Must come after ShowGuide: PlaceHeader may move the guide for the medal's sake, and ShowGuide
  // would set both its position and its text offset anew. An opponent of the same team, as well as
  // none at all, leads to HideOpponent and leaves the guide where it was.
  MenuSprite& header = *SpriteOf(SPRITE_HEADER);
  if (opponent() == nullptr || opponent()->GetTeam() == character().GetTeam()) return HideOpponent();
  PlaceHeader(header);
  engine::SceneObject* hook = header.GetGameObject("null_medal");
  f_enemyMedal->Hook(hook);
  Dress(*f_enemyMedal, *opponent());
  f_enemyDetail->Hook(hook);
  f_enemyDetail->SetPositionMenu({0, DETAIL_HEIGHT, 0});
  const bool strong =
      Work().gameInfo->stageInfo()->category == StageCategory::StrongEnemy && opponent()->GetTeam() != Playing().myTeam;
  f_enemyDetail->SetCharacter(*opponent()->GetCharacterEntity(), strong);
  f_enemyDetail->SetViewMode(MedalDetailViewMode::All);
  f_enemyDetail->Show();
  // Against a shot its attribute counts most.
  const auto& answered = choice().question().answered;
  const SpecialMoveInfo* info = answered != nullptr ? answered->info : nullptr;
  const bool shot = info != nullptr && info->type == SpecialMoveType::Shoot && info->attribute != Define::Attribute::None;
  // Set for every opponent, so that the attribute of an earlier shot doesn't stay when this one
  // has none.
  header.SetShown(shot, "guide_attribute");
  if (shot) header.SetImage(Data::AttributeImageNames[+info->attribute], {"attribute", "guide_attribute"});
}

// The medal and its plate are tasks of their own, not parts of the header, so each is put away by
// itself.
void SpecialMoveMenu::HideOpponent() {
  SpriteOf(SPRITE_HEADER)->Hide();
  f_enemyMedal->Disable();
  f_enemyDetail->Hide();
}

/// Beside the powers, if those of the other side are seen already.
void SpecialMoveMenu::PlaceHeader(MenuSprite& header) const {
  constexpr float SIDE = 22, CLEAR_OF_PANEL = 82.5f, ABOVE_PANEL = 4.4f;
  const int32_t num = choice().moveNum;
  const GamePowerMenu* powers = Playing().gamePowerMenu;
  // Asks for the opponent's panel, while ShowGuide asks for that of the character himself.
  const bool crowded = powers != nullptr && powers->IsPanelOpened(opponent()->GetTeam());
  if (!IsEnemy()) {
    header.SetAttachMode(AttachMode::RightTop);
    // With three moves and an open panel the height is -32 + 4.4 = -27.6, so the header follows
    // the powers when GetPowerHeight changes.
    header.SetPositionByRatio(crowded ? engine::Vector2{-CLEAR_OF_PANEL, GetPowerHeight() + ABOVE_PANEL}
                                      : engine::Vector2{-SIDE, -16});
    // His element stands beside the medal then, and the guide below the power.
    header.SetPositionOffset(crowded ? engine::Vector3{-150, 104, 0} : engine::Vector3(), "guide_attribute");
    if (crowded && num <= FEW_MOVES) SpriteOf(SPRITE_GUIDE)->SetPositionByRatio({0, GUIDE_BELOW_PANEL});
    return;
  }
  // Only the fullest menu beside an open panel pushes the header farther in, to 4 * 22 = 88.
  const float side = crowded && num == USABLE_MAX ? 4 * SIDE : SIDE;
  header.SetAttachMode(num == USABLE_MAX ? AttachMode::LeftBottom : AttachMode::Left);
  const auto cards = static_cast<float>(num);
  // Each card more moves the header down: two moves give 24 - 32 = -8, or 15 - 40 = -25 beside the
  // powers. The step of 20 is the one in PlacePowerMenu, so the header keeps 33 below the panels
  // there, whatever the number of cards; change both together.
  header.SetPositionByRatio({side, num == USABLE_MAX ? 12 : crowded ? 15 - 20 * cards : 24 - 16 * cards});
  // Below the powers, or many moves, his medal stands on the guide's left end.
  if (crowded || num > 2) SpriteOf(SPRITE_GUIDE)->SetPositionOffset({98, 0, 0}, "text_guide");
}

/// Those near enough to make him stronger.
void SpecialMoveMenu::ShowKizuna() {
  MenuSprite& bond = *SpriteOf(SPRITE_KIZUNA);
  std::vector<const Character*> friends;
  // Goes by ascending number and stops collecting once each medal has a friend, so further friends
  // nearby get no medal. The percentage isn't affected by that.
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no)
    if (character().state().nearKizunaCharacters.Has(no) && friends.size() < f_kizunaMedals.size())
      friends.push_back(ToCharacter(no));
  // Without a bonus, or with the menu full, the list is emptied, and the code below then hides the
  // bond and its medals by the ordinary way.
  if (f_kizunaCorrectionRate <= 0 || choice().moveNum == USABLE_MAX) friends.clear();
  bond.SetShown(!friends.empty());
  // Runs over all medals and not just the friends found, so that those of an earlier choice
  // vanish. With two friends, medals 0 and 1 are hooked, 2 and 3 disabled.
  for (size_t i = 0; i < f_kizunaMedals.size(); ++i) {
    const bool shown = i < friends.size();
    bond.SetShown(shown, FRIENDS[i]);
    if (!shown) {
      f_kizunaMedals[i]->Disable();
      continue;
    }
    f_kizunaMedals[i]->Hook(bond.GetGameObject(PartAddress(FRIEND_HOOKS[i], FRIENDS[i])));
    Dress(*f_kizunaMedals[i], *friends[i]);
  }
  if (friends.empty()) return;
  bond.Hook(SpriteOf(SPRITE_FOOTER)->GetGameObject("null_kizuna"));
  bond.SetText("+" + std::to_string(f_kizunaCorrectionRate) + "%", {"text_count", "kizuna_count"});
  // The list isn't empty here and is no longer than the medals, so the name runs from layout_1 to
  // layout_4.
  bond.PlayAnimation("layout_" + std::to_string(friends.size()), "layout");
}

void SpecialMoveMenu::HideKizuna() {
  SpriteOf(SPRITE_KIZUNA)->Hide();
  for (const auto& medal : f_kizunaMedals) medal->Disable();
}

// What is to be chosen, and how much room there is

void SpecialMoveMenu::ShowGuide(PlayerScene scene) {
  using Chance = ChanceBalloonEffect::Type;
  // Index into the height tables, which have seven entries: the number of moves must stay within 0
  // to 6.
  const auto num = static_cast<size_t>(choice().moveNum);
  // A block counts as a chance only while a shot is in flight; otherwise it has the ordinary guide
  // and no balloon.
  const Chance chance = scene == PlayerScene::ShootChain                    ? Chance::ShootChain
                        : scene == PlayerScene::PassCombo                    ? Chance::PassCombo
                        : scene == PlayerScene::Block && IsShotInFlight() ? Chance::ShootBlock
                                                                             : Chance::None;
  float height = chance != Chance::None ? CHANCE_GUIDE_HEIGHTS[num] : GUIDE_HEIGHTS[num];
  // Whoever joins a shot reads the power that it has so far.
  const GamePowerMenu* powers = Playing().gamePowerMenu;
  // The smaller height wins: with three moves 52 comes down to 33, while with one move 32 stays.
  if (!IsEnemy() && powers != nullptr && powers->IsPanelOpened(character().GetTeam()) && choice().moveNum <= FEW_MOVES)
    height = std::min(height, GUIDE_BELOW_PANEL);
  if (chance != Chance::None && !IsEnemy() && Work().effect)
    Work().effect->Entry(MakeTask<ChanceBalloonEffect>(chance, CHANCE_HEIGHTS[num]));
  // The enemy's side is asked first, so it has its own text even without a move. A scene not
  // listed gives an empty key, which hides the guide below.
  const auto key = [&]() -> std::string_view {
    if (IsEnemy()) return "GAME_SPECIAL_MOVE_MENU_GUIDE_ENEMY";
    if (num == 0) return "GAME_SPECIAL_MOVE_MENU_GUIDE_NONE";
    switch (scene) {
      case PlayerScene::Shoot:
      case PlayerScene::PassCombo:
      case PlayerScene::ShootChain: return "GAME_SPECIAL_MOVE_MENU_GUIDE_SHOOT";
      case PlayerScene::Dribble: {
        // Only the first moveNum entries are looked at, since the test follows each entry's move
        // to its info.
        const auto moves = std::span(choice().moves).first(num);
        const bool block =
            std::ranges::any_of(moves, [](const auto& entry) { return entry.specialMove->info->type == SpecialMoveType::Block; });
        return block ? "GAME_SPECIAL_MOVE_MENU_GUIDE_DRIBBLE_OR_BLOCK" : "GAME_SPECIAL_MOVE_MENU_GUIDE_DRIBBLE";
      }
      case PlayerScene::Block: return "GAME_SPECIAL_MOVE_MENU_GUIDE_BLOCK";
      case PlayerScene::Catch: return "GAME_SPECIAL_MOVE_MENU_GUIDE_KEEPER";
      default: return {};
    }
  }();
  MenuSprite& guide = *SpriteOf(SPRITE_GUIDE);
  // The enemy's guide is mirrored about the middle: 52 becomes -52.
  guide.SetPositionByRatio({0, IsEnemy() ? -height : height});
  // Takes back the shift that PlaceHeader may have given the text for an earlier opponent.
  guide.SetPositionOffset({}, "text_guide");
  guide.SetShown(!key.empty());
  if (!key.empty()) guide.SetText(Data::GetText(key, false), "text_guide");
}

// Two cards are the neutral number: three give 120, one gives -120, and the sign turns for the
// enemy's side.
float SpecialMoveMenu::GetCorrectionValue() const {
  const float value = CORRECTION_VALUE * static_cast<float>(choice().moveNum - 2);
  return IsEnemy() ? -value : value;
}

/// Where the powers stand while the player chooses, from the upper edge.
float SpecialMoveMenu::GetPowerHeight() const { return choice().moveNum <= 4 ? -32.0f : choice().moveNum == 5 ? -24.0f : -16.0f; }

// Our powers hang from the upper edge. The enemy's stand at the sides and sink by 20 with each
// card, from 28 with one to -52 with five; for six they move to the lower edge and lose their
// enlargement. ZoomInFigure gives the layout back.
void SpecialMoveMenu::PlacePowerMenu() {
  GamePowerMenu* powers = Playing().gamePowerMenu;
  if (powers == nullptr) return;
  const int32_t num = choice().moveNum;
  const float scale = num <= 5 ? 1.25f : 1;
  if (!IsEnemy()) return powers->SetLayout(AttachMode::LeftTop, AttachMode::RightTop, GetPowerHeight(), scale);
  if (num == 6) return powers->SetLayout(AttachMode::LeftBottom, AttachMode::RightBottom, 16, scale);
  powers->SetLayout(AttachMode::Left, AttachMode::Right, 48 - 20 * static_cast<float>(num), scale);
}

// The one who has decided

void SpecialMoveMenu::PlayAnimationZoomInFigure() {
  // A skipped question or a closed menu gets neither voice nor zoom, and the phase stays as it is.
  if (choice().question().skipped || !IsOpened()) return;
  const int32_t voice = randoms()[VOICE_GENERATOR].NextInt(2, 0);
  // The drawn number is added to the first activation voice, so the voices it can reach must
  // follow that one directly in the enum.
  SOUND::VOICE().PLAY(character().GetVoiceChannel(),
                      static_cast<Define::CharacterVoice>(+Define::CharacterVoice::GameSpecialMoveActivate01 + voice));
  SpriteOf(SPRITE_GUIDE)->Hide();
  // Only the phase changes here; the cut-in itself is the work of ZoomInFigure.
  SetPhase(PHASE_FIGURE_ZOOM);
}

void SpecialMoveMenu::ZoomInFigure() {
  MenuSprite &footer = *SpriteOf(SPRITE_FOOTER), &cutin = *SpriteOf(SPRITE_CUTIN);
  // Nothing has been touched yet and the phase is kept, so the call can be repeated until the
  // footer has come to rest.
  if (footer.IsPositionMoving()) return;
  cutin.Show();
  for (MenuSprite* sprite : {&footer, &cutin}) sprite->PlayAnimation("animation_0");
  if (Playing().gamePowerMenu) Playing().gamePowerMenu->ResetLayout();
  HideOpponent();
  HideKizuna();
  if (f_overrode) {
    // The choice can be without a move, hence the test for null before its category is read.
    const MoveChoice::MovePtr chosen = choice().GetMove();
    for (const auto& card : f_specialMoveCards) card->HideOverrideEffect();
    footer.SetShown(chosen != nullptr && chosen->info->category == Define::SpecialMoveCategory::Override, "override_decided");
  }
  f_closeUp.ZoomIn();
  f_zoomed = true;
  // Going back to idle ends the zoom phase, so that the steps above aren't run a second time.
  SetPhase(PHASE_IDLE);
}

}  // namespace Orvane
