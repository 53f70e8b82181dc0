/*
 * Holds one choice from the question to the decision. Ask fills the places and clears what the
 * last choice left, Update starts the clock once the menu is seen, and the first valid Decide
 * fixes the place. DecideByID and FindPlace turn the number of a move into its place.
 */
#include "match/play/MoveChoice.h"

#include "match/play/MatchDisplay.h"

#include <algorithm>

namespace Orvane {

using Define::SpecialMoveType;

void MoveChoice::Ask(Question question) {
  f_question = std::move(question);
  f_asked = true;
  f_shown = started = false;
  f_place = -1;
  f_shownTime = 0;
  timeMicroseconds = 0;

  const PlayerScene scene = f_question.scene;
  const SpecialMoveType type = scene == PlayerScene::Dribble ? SpecialMoveType::Dribble
                               : scene == PlayerScene::Block ? SpecialMoveType::Block
                               : scene == PlayerScene::Catch ? SpecialMoveType::Keeper
                                                             : SpecialMoveType::Shoot;
  Character& character = *f_question.character;
  character.SearchUsableSpecialMoves({{type}}, moves, true);
  if (scene == PlayerScene::Shoot && !character.CanUseSpecialMove(SpecialMoveType::Shoot)) {
    for (auto& entry : moves) entry.buttonEnabled = false;
  }
  const auto end = std::ranges::find(moves, nullptr, &Character::UsableSpecialMove::specialMove);
  // The first null entry ends the list. With three moves, places 0 to 2 are moves and place 3 is
  // the plain action, which starts unlocked.
  moveNum = std::min(static_cast<int32_t>(end - moves.begin()), MOVE_MAX);
  locked.fill(false);
  for (int32_t i = 0; i < moveNum; ++i) locked[static_cast<size_t>(i)] = !moves[static_cast<size_t>(i)].buttonEnabled;
}

void MoveChoice::Update(int64_t microseconds) {
  if (!f_asked) return;
  if (!f_shown && !f_question.skipped && Hud().IsChoiceShown()) {
    f_shown = true;
    // A decision made before the menu appeared keeps the clock from starting.
    started = !IsDecided();
  }
  if (IsDecided()) ++f_shownTime;
  else if (started && autoUpdateEnabled) timeMicroseconds = std::min(timeLimitMicroseconds, timeMicroseconds + microseconds);
}

bool MoveChoice::Decide(int32_t place) {
  // `moveNum` itself passes, as it is the plain action; a locked place is refused even if it was
  // taken before.
  if (place < 0 || place > moveNum || locked[static_cast<size_t>(place)]) return false;
  if (!IsDecided()) {
    f_place = place;
    started = false;
  }
  return f_place == place;
}

int32_t MoveChoice::FindPlace(int32_t specialMoveID) const {
  for (int32_t place = 0; place < moveNum; ++place) {
    const Character::UsableSpecialMove& entry = moves[static_cast<size_t>(place)];
    if (entry.specialMove->ID() == specialMoveID && entry.buttonEnabled) return place;
  }
  return -1;
}

void MoveChoice::DecideByID(int32_t specialMoveID) {
  const int32_t place = FindPlace(specialMoveID);
  // A move that cannot be used leaves an open choice undecided, but a skipped one falls back to
  // the plain action.
  if (place != -1) Decide(place);
  else if (specialMoveID == -1 || f_question.skipped) DecidePlain();
}

MoveChoice::MovePtr MoveChoice::GetMove() const {
  return f_place >= 0 && f_place < moveNum ? moves[static_cast<size_t>(f_place)].specialMove : nullptr;
}

}  // namespace Orvane
