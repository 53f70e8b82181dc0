/*
 * Runs the card part of the footer: both teams' character cards, the special move cards and the
 * sign that tells whose turn it is. CreateCards makes the cards and requests the turn prefabs, and
 * SetUpCards then hooks them to the menu sprites. A press on an own card is only noted at first;
 * UpdateDecidedCard opens that character's moves when the press animation is over, and
 * OpenCharacterMenu leads back to the row of faces. Cards are found by index, so f_characterCards
 * has to keep the order of Playing().characters.
 */
#include "match/hud/GameFooter.h"
#include "match/play/Playing.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/hud/GameGuide.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/UsableMoves.h"
#include "match/play/Ball.h"
#include "match/play/Game.h"
#include "match/show/GameCamera.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view CARD_HOOK = "null_character_card";
constexpr std::string_view MEMBERS[] = {"member_1", "member_2", "member_3", "member_4", "member_5"};
constexpr std::string_view MOVE_HOOKS[] = {"null_special_card_0", "null_special_card_1"};
/// The own turn and theirs, each with its further plays.
constexpr std::string_view TURN_EFFECTS[] = {
    "MenuPrefabs/Effects/effect_game_turn_footer_player", "MenuPrefabs/Effects/effect_game_turn_footer_player_onemore",
    "MenuPrefabs/Effects/effect_game_turn_footer_enemy", "MenuPrefabs/Effects/effect_game_turn_footer_enemy_onemore"};
constexpr int32_t CARD_PRIORITY = 501, SELECTED_CARD_PRIORITY = 510;
/// How far a hit face is off its place, from the third tick on.
constexpr int32_t SHAKE_START = 3;
// One offset in x per tick, to both sides in turn and shrinking by one every two ticks. The last
// entry has to be 0, as UpdateDamageEffects stops there without putting the face back.
constexpr float SHAKE[] = {6, -6, 5, -5, 4, -4, 3, -3, 2, -2, 0};

constexpr std::string_view TURN_FLAG = "flag";
/// How near to the foot of the flag a figure or the ball lies behind it.
constexpr float FLAG_RANGE_X = 95, FLAG_RANGE_Y = 50;

// Tells whether the ball or a character of either side lies where the flag is drawn. In y there is
// only an upper bound, so anything with a much smaller y counts too. With the flag at (0, 100), a
// figure at (90, 140) is hidden, since 90 < 95 and 40 < 50, but one at (90, 150) is not.
bool HidesPlay(const engine::Vector3& flag) {
  const auto hides = [&flag](const auto& object) {
    const auto place = ToMenuPosition(object->GetPosition());
    return place && std::abs(place->x - flag.x) < FLAG_RANGE_X && place->y - flag.y < FLAG_RANGE_Y;
  };
  return hides(Playing().ball) ||
         std::ranges::any_of(Playing().characters, [&hides](const auto& side) { return std::ranges::any_of(side, hides); });
}

}  // namespace

std::vector<engine::Ref<CharacterCard>>& GameFooter::OwnCards() {
  return f_characterCards[static_cast<size_t>(+Playing().myTeam)];
}

// Cards follow the order of Playing().characters and are numbered upwards from the team's first
// child menu number. OnButtonDecidedOfChildMenu and GetCharacterCard count on this: the third own
// card gets CHILD_MENU_CHARACTER_CARD_MINE_0 + 2 and stands for characters[2]. The cards start
// hidden, as they have no place in a layout yet.
void GameFooter::CreateCards() {
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    const auto side = static_cast<size_t>(+team);
    int32_t childMenuNo = team == Playing().myTeam ? CHILD_MENU_CHARACTER_CARD_MINE_0 : CHILD_MENU_CHARACTER_CARD_ENEMY_0;
    for (const auto& character : Playing().characters[side]) {
      auto* card = CreateChildMenu(AddTask(MakeTask<CharacterCard>(character->GetCharacterEntity(), team)), childMenuNo++, true);
      card->Hide();
      f_characterCards[side].emplace_back(card);
    }
  }
  for (int32_t i = 0; i < SPECIAL_MOVE_CARD_NUM; ++i) {
    auto* card =
        AddTask(MakeTask<SpecialMoveCard>(std::shared_ptr<CharacterEntity>(), std::shared_ptr<CharacterEntity::SpecialMove>()));
    f_specialMoveCards[static_cast<size_t>(i)] = CreateChildMenu(card, CHILD_MENU_SPECIAL_MOVE_CARD_0 + i, true);
    card->Hide();
  }
  for (const std::string_view effect : TURN_EFFECTS) resourceLoader()->LoadRsPrefab(effect, this);
}

// The sprites of the base, face and special move groups must exist before this is called, and the
// prefabs requested in CreateCards must have arrived, as the turn sprites are built from them
// here.
void GameFooter::SetUpCards() {
  HookCharacterCards();
  MenuSprite &base = *SpriteOf(MENU_GROUP_BASE), &faces = *SpriteOf(MENU_GROUP_FACE_ICON),
             &detail = *SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1);
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    SpecialMoveCard& card = *f_specialMoveCards[i];
    card.Hook(detail.GetGameObject(MOVE_HOOKS[i]));
    card.Menu::DisableButton();
    card.DisableRaycastTarget();
  }
  // Hides the places a smaller team leaves empty: with three own cards, member_4 and member_5 go.
  for (size_t i = OwnCards().size(); i < std::size(MEMBERS); ++i) faces.Hide(MEMBERS[i]);
  for (size_t i = 0; i < f_turnSprites.size(); ++i) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(TURN_EFFECTS[i]);
    sprite->Hook(base.GetGameObject("null_turn"));
    sprite->PlayAnimation("idle");
    sprite->Hide();
    f_turnSprites[i] = sprite;
  }
}

// Cards

void GameFooter::HookCharacterCards() {
  // Puts the own cards back in the row of faces with their normal priority and touch, which also
  // undoes what SetSpecialMoveCards did to the card picked last. Without a face sprite, the
  // rivals' cards stay as they are too.
  MenuSprite* faces = SpriteOf(MENU_GROUP_FACE_ICON);
  if (faces == nullptr) return;
  const auto& cards = OwnCards();
  for (size_t i = 0; i < std::min(cards.size(), std::size(MEMBERS)); ++i) {
    cards[i]->Hook(faces->GetGameObject(PartAddress(CARD_HOOK, MEMBERS[i])));
    cards[i]->SetDrawPriority(CARD_PRIORITY);
    cards[i]->Show();
    cards[i]->EnableRaycastTarget();
    faces->Show({"view", MEMBERS[i]});
  }
  // The rivals' menu has theirs.
  if (Playing().enemySpecialMenu != nullptr) return;
  for (const auto& card : f_characterCards[static_cast<size_t>(+Work().GetEnemyTeam())]) {
    card->Hook(nullptr);
    card->Hide();
  }
}

// Returns the card at the character's own index on his side. The result is null for a character of
// neither side or one without a card at that index, so callers have to check it.
CharacterCard* GameFooter::GetCharacterCard(const Character* character) const {
  for (size_t side = 0; side < f_characterCards.size(); ++side) {
    const auto& characters = Playing().characters[side];
    const auto found = std::ranges::find_if(characters, [character](const auto& each) { return each.get() == character; });
    const auto index = static_cast<size_t>(found - characters.begin());
    if (found != characters.end() && index < f_characterCards[side].size()) return f_characterCards[side][index];
  }
  return nullptr;
}

// The card stays where it is and only its character changes. As GetCharacterCard matches by index,
// the new character must stand at the same index in Playing().characters. An index out of range
// throws, through at().
void GameFooter::ChangeCharacterCard(GameTeam team, int32_t index, std::shared_ptr<CharacterEntity> characterEntity) {
  f_characterCards[static_cast<size_t>(+team)].at(static_cast<size_t>(index))->ChangeCharacter(std::move(characterEntity));
}

// The calls for a single card do not ask AreCardsLocked, so one card can be enabled while the lock
// still holds back EnableCharacterCardButtonAll.
void GameFooter::EnableCharacterCardButton(int32_t index) { OwnCards().at(static_cast<size_t>(index))->EnableButtons(); }
void GameFooter::DisableCharacterCardButton(int32_t index) { OwnCards().at(static_cast<size_t>(index))->DisableButtons(); }
void GameFooter::EnableCharacterCardButtonAll() {
  // Each play begins with this, and a lesson may have locked them for longer.
  if (AreCardsLocked()) return;
  for (const auto& card : OwnCards()) card->EnableButtons();
}
void GameFooter::DisableCharacterCardButtonAll() {
  for (const auto& card : OwnCards()) card->DisableButtons();
}

engine::Vector3 GameFooter::GetCharacterCardPosition(int32_t index) const {
  return f_characterCards[static_cast<size_t>(+Playing().myTeam)].at(static_cast<size_t>(index))->GetTransformPosition();
}
engine::Vector3 GameFooter::GetSpcialMoveCardPosition(int32_t index) const {
  return f_specialMoveCards.at(static_cast<size_t>(index))->GetTransformPosition();
}

void GameFooter::OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                            int32_t childMenuNo) {
  if (childMenuNo >= CHILD_MENU_SPECIAL_MOVE_CARD_0) return;
  if (buttonName == "button_detail") return SetMode(f_mode == Mode::Gauge ? Mode::Number : Mode::Gauge);
  if (buttonName != "button_member") return;
  // The rivals' cards open nothing.
  const auto& cards = OwnCards();
  // Undoes the numbering of CreateCards: with five own cards, an offset of 4 is the last one and 5
  // or more is ignored.
  const int32_t index = childMenuNo - CHILD_MENU_CHARACTER_CARD_MINE_0;
  if (index >= std::ssize(cards)) return;
  // Only noted, since the press still has to play. Another press before UpdateDecidedCard acts
  // replaces this one.
  f_decidedCharacterCardIndex = index;
  f_decidedCharacterCard = cards[static_cast<size_t>(index)];
}

// A card shows its character's moves once its press has been seen.
void GameFooter::UpdateDecidedCard() {
  if (f_decidedCharacterCard == nullptr || f_decidedCharacterCard->IsDecidedAnimating(CharacterCard::Button::Member)) return;
  const auto& characters = Playing().charactersOf(Playing().myTeam);
  // The menu may have changed while the press was playing, so it is checked again along with the
  // index. The note is cleared below in either case, or an old press would open the moves once the
  // faces came back.
  if (f_openMenuType == MenuType::Face && f_decidedCharacterCardIndex < std::ssize(characters)) {
    OpenSpecialMoveMenu(characters[static_cast<size_t>(f_decidedCharacterCardIndex)]);
  }
  f_decidedCharacterCard = nullptr;
  f_decidedCharacterCardIndex = -1;
}

// The moves of one character

void GameFooter::OpenSpecialMoveMenu(Character* character) {
  if (!f_specialMoveMenuOpenEnabled || SpriteOf(MENU_GROUP_BASE) == nullptr) return;
  // Runs even when the move menu is already open, so another character's moves replace the present
  // ones without opening the menu again.
  SetSpecialMoveCards(character);
  if (f_openMenuType == MenuType::SpecialMove) return;
  Idle(MENU_GROUP_SPECIAL_MOVE);
  Menu::Open(MENU_GROUP_SPECIAL_MOVE);
  Show(MENU_GROUP_SPECIAL_MOVE);
  f_openMenuType = MenuType::SpecialMove;
}

void GameFooter::OpenCharacterMenu() {
  if (f_openMenuType == MenuType::Face) return;
  // With no character kept, SetSpecialMoveCards resets f_useSpecialMoveID next time, even if the
  // same character is picked again.
  f_selectedCharacter = nullptr;
  Menu::Close(MENU_GROUP_SPECIAL_MOVE);
  Idle(MENU_GROUP_FACE_ICON);
  Menu::Open(MENU_GROUP_FACE_ICON);
  Show(MENU_GROUP_FACE_ICON);
  f_openMenuType = MenuType::Face;
}

void GameFooter::SetSpecialMoveCards(Character* character) {
  if (f_selectedCharacter != character) f_useSpecialMoveID = -1;
  f_selectedCharacter = character;
  using enum Define::SpecialMoveType;
  // Only this player looks: the luck of the match stays what it is on the other device.
  const XorShift luck = Match().random;
  character->SearchUsableSpecialMoves(std::array{Shoot, Dribble, Block, Keeper}, f_usableSpecialMoveList, false);
  Match().random = luck;
  UpdateSpecialMove();
  // The row has to be restored first: this returns the card picked before to its face, and only
  // then does the new one move to the detail sprite. The other way round, the new card would go
  // straight back to the row.
  HookCharacterCards();
  MenuSprite& detail = *SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1);
  if (CharacterCard* card = GetCharacterCard(character)) {
    card->Hook(detail.GetGameObject(CARD_HOOK));
    card->SetDrawPriority(SELECTED_CARD_PRIORITY);
    card->Show();
    card->DisableRaycastTarget();
  }
  HideControlGuide();
  detail.SetText(character->GetCharacterInfo()->formalName(), "text_message");
  ShowOnlyCardOf(character);
}

void GameFooter::ShowOnlyCardOf(const Character* character) {
  // Covers both teams. For a character without a card this is null, and every card is hidden.
  const CharacterCard* own = GetCharacterCard(character);
  for (const auto& cards : f_characterCards)
    for (const auto& card : cards) card.get() == own ? card->Show() : card->Hide();
}

void GameFooter::UpdateSpecialMove() {
  const auto& entity = f_selectedCharacter->GetCharacterEntity();
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    SpecialMoveCard& card = *f_specialMoveCards[i];
    card.HideCursor();
    // A card with no entry, or an entry with no move, is emptied and hidden. With one usable move
    // in the list, card 0 is shown and card 1 takes this path.
    if (i >= f_usableSpecialMoveList.size() || f_usableSpecialMoveList[i].specialMove == nullptr) {
      card.ChangeSpecialMove(entity, nullptr, -1);
      card.Hide();
      continue;
    }
    const Character::UsableSpecialMove& entry = f_usableSpecialMoveList[i];
    card.ChangeSpecialMove(entity, entry.specialMove, -1);
    ShowUsability(card, entry);
    card.Show();
  }
}

void GameFooter::SetColorModeOfSpecialMove(ColorMode colorMode, int32_t index) {
  f_specialMoveCards.at(static_cast<size_t>(index))->InvalidateButton(colorMode == ColorMode::Invalid);
}

void GameFooter::SetColorMode(ColorMode colorMode) {
  Menu::SetColorMode(colorMode);
  for (const auto& card : OwnCards()) card->SetColorMode(colorMode);
  for (const auto& card : f_specialMoveCards) card->SetColorMode(colorMode);
}

void GameFooter::SetColorModeOfCharacter(ColorMode colorMode, int32_t index) {
  if (index < std::ssize(OwnCards())) OwnCards()[static_cast<size_t>(index)]->SetColorMode(colorMode);
}

void GameFooter::OpenButtonGuideOfSpecialMoveUseError(const engine::Vector3& position, SpecialMoveUseErrorType type) {
  const std::string_view key = type == SpecialMoveUseErrorType::OutOfRange        ? "GAME_SPECIAL_MOVE_SHOOT_OUT_OF_RANGE"
                               : type == SpecialMoveUseErrorType::ShortageGP      ? "GAME_SPECIAL_MOVE_SHORTAGE_GP"
                               : type == SpecialMoveUseErrorType::ShortageTP      ? "GAME_SPECIAL_MOVE_SHORTAGE_TP"
                               : type == SpecialMoveUseErrorType::ShortageGPAndTP ? "GAME_SPECIAL_MOVE_SHORTAGE_GP_AND_TP"
                                                                                  : "";
  OpenButtonGuide(position, key.empty() ? std::string() : Data::GetText(key, false));
}

void GameFooter::OpenButtonGuide(const engine::Vector3& position, std::string_view text) {
  if (Playing().buttonGuide != nullptr) Playing().buttonGuide->Open(position + engine::Vector3(0, 24, 0), text, true);
}

std::string GameFooter::GetTextureFileName(int32_t itemID) { return ItemGimmick::GetIconTextureFileName(itemID); }

// Status

void GameFooter::UpdateCharacterGP(const Character* character, bool sliderMoved) {
  if (CharacterCard* card = GetCharacterCard(character)) card->UpdateGP(sliderMoved);
}

void GameFooter::UpdateCharacterTP(const Character* character, bool sliderMoved) {
  if (CharacterCard* card = GetCharacterCard(character)) card->UpdateTP(sliderMoved);
}

void GameFooter::UpdateCharacterStatus(bool sliderMoved) {
  for (const auto& card : OwnCards()) {
    card->UpdateGP(sliderMoved);
    card->UpdateTP(sliderMoved);
  }
}

void GameFooter::UpdateCharacterAllStatus(bool sliderMoved) {
  for (const auto& card : OwnCards())
    for (const auto type : {CharacterCard::StatusType::GP, CharacterCard::StatusType::TP}) card->UpdateMaxValue(type);
  UpdateCharacterStatus(sliderMoved);
}

void GameFooter::ChangeStatusCondition() {
  for (const auto& cards : f_characterCards)
    for (const auto& card : cards) card->ChangeStatusCondition();
}

void GameFooter::PlayDamageEffect(const Character* character) {
  // Only this player's team is searched, so a hit on a rival shakes nothing here.
  const auto& characters = Playing().charactersOf(Playing().myTeam);
  const auto found = std::ranges::find_if(characters, [character](const auto& each) { return each.get() == character; });
  if (found != characters.end()) PlayDamageEffect(static_cast<int32_t>(found - characters.begin()));
}

void GameFooter::PlayDamageEffect(int32_t index) { f_damageTimes.at(static_cast<size_t>(index)) = 0; }

void GameFooter::UpdateDamageEffects() {
  for (size_t i = 0; i < f_damageTimes.size(); ++i) {
    int32_t& time = f_damageTimes[i];
    // A negative time means no shake. Started at 0, the count passes 1 and 2 without moving the
    // face; the third tick gives step 0 and offset 6, and time 13 gives step 10, offset 0 and a
    // return to -1. Counting on would read past the end of SHAKE.
    if (time < 0 || ++time < SHAKE_START) continue;
    const auto step = static_cast<size_t>(time - SHAKE_START);
    SpriteOf(MENU_GROUP_FACE_ICON)->SetPositionOffset({SHAKE[step], 0, 0}, MEMBERS[i]);
    if (step + 1 == std::size(SHAKE)) time = -1;
  }
}

// Whose turn it is

void GameFooter::PlayTurnEffect(bool oneMore) {
  if (f_turnSprites[0] == nullptr) return;
  for (const auto& sprite : f_turnSprites) {
    sprite->PlayAnimation("idle");
    sprite->Hide();
  }
  // Must follow the order of TURN_EFFECTS: 0 and 1 for the own turn, 2 and 3 for the rivals',
  // whose further play is 2 + 1 = 3.
  f_turnSpriteNo = (Playing().game->GetPlayingTeam() == Playing().myTeam ? 0 : 2) + (oneMore ? 1 : 0);
  f_turnEffectShowed = true;
  f_turnEffectAway = false;
  f_turnSprites[f_turnSpriteNo]->Show();
  f_turnSprites[f_turnSpriteNo]->PlayAnimation({"open", "wait"});
}

void GameFooter::ShowTurnEffect() {
  MenuSprite* sprite = f_turnSprites[f_turnSpriteNo];
  if (sprite == nullptr || !f_turnEffectShowed || f_turnEffectAway) return;
  sprite->PlayAnimation("wait");
  sprite->Show();
}

void GameFooter::HideTurnEffect() {
  // Ends the sign for this turn. HideTurnSign alone only takes it off the screen, and
  // UpdateTurnSign may then bring it back.
  f_turnEffectShowed = false;
  HideTurnSign();
}

void GameFooter::HideTurnSign() {
  MenuSprite* sprite = f_turnSprites[f_turnSpriteNo];
  if (sprite == nullptr) return;
  sprite->PlayAnimation("close");
  sprite->Hide();
}

/// Makes room for the play: for whatever it would hide while somebody aims, and once the camera has come back down.
void GameFooter::UpdateTurnSign() {
  const GameCamera* camera = Playing().gameCamera;
  const MenuSprite* sprite = f_turnSprites[f_turnSpriteNo];
  if (camera == nullptr || sprite == nullptr || camera->IsBirdsEye()) return;
  const bool far = camera->GetHeightOffset() == GameCamera::HEIGHT_OFFSET_MORE_TOP;
  // Acts only when the height changes: going up clears the mark and coming down sets it.
  // PlayTurnEffect clears it as well, so a sign begun while the camera is low is not put away by
  // this until the next descent.
  if (std::exchange(f_seenFromFar, far) != far) f_turnEffectAway = !far;
  // The second reason is worked out anew each time and not stored, so the sign can return as soon
  // as it would hide nothing.
  const bool away = f_turnEffectAway || (camera->IsTop() && HidesPlay(sprite->GetPositionByAbsolute(TURN_FLAG)));
  // Shown though away, or hidden though not away, is a mismatch to put right. When both agree
  // nothing is called, which keeps the animations from starting over on each update.
  if (f_turnEffectShowed && sprite->IsShown() == away) away ? HideTurnSign() : ShowTurnEffect();
}

void GameFooter::SetMaterialRuleShown(bool shown) {
  if (std::exchange(f_materialRuleShowned, shown) != shown) SpriteOf(MENU_GROUP_BASE)->SetShown(shown, "material_rule");
}

}  // namespace Orvane
