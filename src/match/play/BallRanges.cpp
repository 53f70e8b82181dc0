/*
 * Handles the circles around the ball that show how far a move reaches. CreateRanges makes one for
 * each side and type; showing one remembers its side, sets its size and may cut gaps where
 * opponents stand. Questions are answered from the remembered side alone, while cutting, hiding,
 * moving and turning go to both sides through ForRanges.
 */
#include "framework/Mathf.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/hud/Balloons.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/show/EffectRange.h"

namespace Orvane {

using engine::Vector3;

void Ball::CreateRanges() {
  for (size_t team = 0; team < f_effectRanges.size(); ++team) {
    for (size_t type = 0; type < f_effectRanges[team].size(); ++type) {
      EffectRange* range = f_effectRanges[team][type] = AddTask(MakeTask<EffectRange>());
      // The second argument is true for the side that plays at this device.
      range->SetRangeType(static_cast<EffectRangeType>(type), static_cast<int32_t>(team) == +Match().myTeam);
    }
  }
}

/// Visits the ranges of both sides; all types for `None`.
template <class F>
void Ball::ForRanges(EffectRangeType type, F f) const {
  for (const auto& ranges : f_effectRanges)
    for (size_t i = 0; i < ranges.size(); ++i)
      if (ranges[i] != nullptr && (type == EffectRangeType::None || static_cast<int32_t>(i) == +type)) f(*ranges[i]);
}

EffectRange* Ball::GetShownRange(EffectRangeType type) const {
  // Nothing is checked here: the type must name one single circle, not None.
  return f_effectRanges[static_cast<size_t>(+f_rangeEffectTeam)][static_cast<size_t>(+type)];
}

void Ball::ShowEffectRange(EffectRangeType type, const Character& character) {
  // From Shoot to Keeper the type's number is reused as a SpecialMoveType, so both enums must keep
  // the same numbers there. Other types open with size 0.
  const bool move = type >= EffectRangeType::Shoot && type <= EffectRangeType::Keeper;
  const float size = move ? Reaches::GetSpecialMoveRange(character.state(), static_cast<Define::SpecialMoveType>(+type)) : 0;
  ShowEffectRange(type, size, character.GetTeam());
  CutEffectRange(type, size);
}
void Ball::ShowEffectRange(EffectRangeType type, float size, GameTeam team) {
  f_rangeEffectTeam = team;
  EffectRange* range = GetShownRange(type);
  if (range == nullptr) return;
  range->Open();
  range->SetSize(size);
}

/// Where an opponent stands, nobody shoots.
void Ball::CutEffectRange(EffectRangeType type, float size) {
  // The circle is reset first, so gaps do not pile up from one showing to the next.
  ForRanges(type, [](EffectRange& range) { range.ResetRangeCircleLacked(true); });
  const Vector3& center = GetBodyPosition();
  const MatchState& match = Match();
  // Gaps come from the side that is not on turn, whichever side the circle belongs to.
  const GameTeam defenders = Turns::NotPlayingTeam(match.turn);
  for (int32_t i = 0; i < SIDE_CHARACTER_NUM; ++i) {
    const CharacterNo no = Turns::ToNo(defenders, i);
    const float distance = Reaches::GetDistance(match, no, center), radius = match.character(no).radius;
    // A body counts as soon as its edge reaches in: with size 5 and radius 1, one at 5.5 cuts the
    // circle and one at 6 does not.
    if (distance >= size + radius) continue;
    // Half the angle that the body covers seen from the ball: radius 1 at distance 2 gives about
    // 26.6 degrees to each side.
    const float angle = CalcAngleTo(match.BodyOf(no)->position), half = Mathf::Atan2(radius, distance) * Mathf::Rad2Deg;
    ForRanges(type, [&](EffectRange& range) { range.LackRangeCircle(angle - half, angle + half, true); });
  }
}

void Ball::HideEffectRange(EffectRangeType type) {
  ForRanges(type, [](EffectRange& range) { range.Close(); });
}
void Ball::HideEffectRangeExceptOverride() {
  // Relies on the order of the enum: types numbered below Override close, Override itself stays.
  for (int32_t type = 0; type < +EffectRangeType::Override; ++type) HideEffectRange(static_cast<EffectRangeType>(type));
}
bool Ball::IsEffectRangeShown(EffectRangeType type) const {
  const EffectRange* range = GetShownRange(type);
  return range != nullptr && range->IsOpened();
}
bool Ball::IsEffectRangeCircleLacked(EffectRangeType type, const Character& character) const {
  const EffectRange* range = GetShownRange(type);
  // Compares the direction alone; how far away the character stands plays no part.
  return range != nullptr && range->IsRangeCircleLacked(CalcAngleTo(character.GetBodyPosition()));
}

void Ball::PlaceRanges(const Vector3& position) {
  ForRanges(EffectRangeType::None, [&](EffectRange& range) { range.SetPositionCenter(position); });
}
void Ball::OnRotateCamera(Define::Direction direction) {
  f_ballBalloon->Rotate(direction != Define::Direction::BottomToTop);
  // The circles turn for TopToBottom alone, whereas the balloon above gets true for every
  // direction but BottomToTop.
  ForRanges(EffectRangeType::None,
            [&](EffectRange& range) { range.SetRotation(direction == Define::Direction::TopToBottom ? 180.0f : 0.0f); });
}

}  // namespace Orvane
