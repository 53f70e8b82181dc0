/*
 * Works out what each team's manager gives it during a match. One path is the cheer at half-time,
 * which restores points to characters and sides by amounts drawn between a least and a most. The
 * other sums up additional effects on items, which `ForEffects` filters by form of match, type and
 * half before handing them to the asking function. Both pick their numbers by the manager's limit
 * break count.
 */
#include "match/play/ManagerEvent.h"

#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Staff.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/BalloonEffects.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

using Define::ManagerAdditionalEffect;

namespace {

/// Cheers for nobody.
constexpr int32_t SILENT_MANAGER_ID = 129001000;
// Places in the recovery rates of master data, so these numbers must agree with its layout.
enum Recovery : size_t { GP, TP, TTP = 4, OKP };

/// Between what the manager restores at least and at most, as the match's own chance will have it.
struct Cheer {
  // Null when nobody cheers. `Least` and `Draw` read it unasked, so callers have to test it first.
  const ManagerInfo* info = nullptr;
  int32_t limitBreakCount = 0;

  // A team without parameters or a manager entity, with no manager or with the silent one, ends up
  // with a null `info`. The game itself must exist.
  explicit Cheer(GameTeam team) {
    const TeamParam* teamParam = Playing().game->GetTeamParam(team);
    if (teamParam == nullptr || teamParam->managerEntity == nullptr) return;
    const int32_t ID = teamParam->teamEntity->managerID;
    if (ID != Define::NO_MANAGER_ID && ID != SILENT_MANAGER_ID) info = Data::GetManagerInfo(ID);
    limitBreakCount = teamParam->managerEntity->limitBreakCount();
  }
  int32_t Least(Recovery recovery) const { return info->effects[static_cast<size_t>(limitBreakCount)].recoveryRates[recovery]; }
  // Each call takes a number from the match's random source, so adding, dropping or moving one
  // changes the draws that follow.
  int32_t Draw(Recovery recovery) const {
    const int32_t most = info->effectsMax[static_cast<size_t>(limitBreakCount)].recoveryRates[recovery];
    return Least(recovery) + Match().random.NextInt(most - Least(recovery), 0);
  }
};

// Rounds to a whole number: 7 percent of 90 is 6.3 and gives 6.
int32_t Percent(int32_t rate, int32_t whole) {
  return Mathf::RoundToInt(static_cast<float>(rate) * static_cast<float>(whole) / 100.0f);
}

// A character with affiliation -1 matches no manager, even if the list holds -1 too.
bool IsAffiliationMatch(const ManagerInfo& info, const Character& character) {
  const int32_t affiliation = character.GetCharacterInfo()->affiliationNo;
  return affiliation != -1 && std::ranges::find(info.affiliationMatchIDs, affiliation) != info.affiliationMatchIDs.end();
}

/// GP come as they are, TP as a share of all.
void PlayCharacterEffect(const Cheer& cheer, GameTeam team, int32_t index) {
  // Sides may have fewer characters than the caller counts through; places beyond the last are
  // passed over.
  if (cheer.info == nullptr || index >= Match().side(team).characterNum) return;
  Character* character = ToCharacter(Turns::ToNo(team, index));
  CharacterState& state = character->state();
  const ManagerInfo& info = *cheer.info;
  const bool match = IsAffiliationMatch(info, *character);
  // A fixed amount plus a percentage of the maximum: 50 and 10 percent of 800 make 130. Without a
  // match only the drawn part is left.
  int32_t gp = match ? info.affiliationMatchGP + Percent(info.affiliationMatchRateGP, state.maxGP) : 0;
  int32_t tp = match ? info.affiliationMatchTP + Percent(info.affiliationMatchRateTP, state.maxTP) : 0;
  // Whoever is full already, or has nothing to expect, takes no draw and his gauge is not told to
  // move. This has to be decided before the points change below.
  const bool needsGP = (gp > 0 || cheer.Least(GP) > 0) && state.param.GP() < state.maxGP;
  const bool needsTP = (tp > 0 || cheer.Least(TP) > 0) && state.param.TP() < state.maxTP;
  // The gain stops at the maximum: with 700 of 800, a bonus of 130 and a draw of 40 still give
  // 100. The capped gain is also what `ShowRecovery` gets.
  gp = needsGP ? std::min(gp + cheer.Draw(GP), state.maxGP - state.param.GP()) : 0;
  tp = needsTP ? std::min(tp + Percent(cheer.Draw(TP), state.maxTP), state.maxTP - state.param.TP()) : 0;
  state.param.SetGP(state.param.GP() + gp);
  state.param.SetTP(state.param.TP() + tp);
  if (needsGP) Hud().OnGPChanged(*character, true);
  if (needsTP) Hud().OnTPChanged(*character, true);
  ShowRecovery(*character, gp, tp);
}

// TTP are drawn as plain points, flick points as a percentage of the maximum. Unlike a character,
// a side that is full still takes its draw, and the cap leaves nothing to add. Bars are opened for
// the player's own side only.
void PlayTeamBaseEffect(const Cheer& cheer, GameTeam team) {
  if (cheer.info == nullptr) return;
  Game& game = *Playing().game;
  const TeamPoints& points = Match().side(team).points;
  const bool mine = team == WorkArea::GetMyTeam();
  if (cheer.Least(TTP) > 0) {
    const int32_t ttp = std::min(cheer.Draw(TTP), points.maxTTP - points.TTP());
    if (mine) Hud().Open(MatchBar::Score);
    game.pools->AddTTP(team, ttp, true);
  }
  if (cheer.Least(OKP) > 0) {
    const int32_t point =
        std::min(Percent(cheer.Draw(OKP), points.maxOhajikiPoint), points.maxOhajikiPoint - points.ohajikiPoint());
    if (mine) Hud().Open(MatchBar::Gauges);
    game.pools->AddOhajikiPoint(team, point);
  }
}

// `None` and `All` both mean the whole match. A timing that is not listed here never acts.
bool IsEffectiveTiming(Define::ManagerEffectTiming timing) {
  using Timing = Define::ManagerEffectTiming;
  switch (timing) {
    case Timing::None:
    case Timing::All: return true;
    case Timing::FirstHelf: return Match().turn.half == GameHalf::First;
    case Timing::SecondHalf: return Match().turn.half == GameHalf::Second;
    default: return false;
  }
}

/// Calls `f` with the kind of item and the numbers of each effect of that type that acts now.
template <class F>
void ForEffects(GameTeam team, ManagerAdditionalEffect type, F f) {
  // These two forms of match go without additional effects. The cheer at half-time does not ask
  // for the form.
  const Define::FormMatchType form = Work().gameInfo->formMatchInfo.type;
  if (form == Define::FormMatchType::SoccerBattle || form == Define::FormMatchType::Training) return;
  const TeamParam* teamParam = Playing().game->GetTeamParam(team);
  if (teamParam == nullptr || teamParam->managerEntity == nullptr) return;
  // The silent manager is not left out here: he cheers for nobody, but his additional effects
  // count.
  const ManagerInfo* manager = Data::GetManagerInfo(teamParam->teamEntity->managerID);
  if (manager == nullptr) return;
  const auto limitBreakCount = static_cast<size_t>(teamParam->managerEntity->limitBreakCount());
  for (const int32_t ID : manager->additionalEffectIDs) {
    // -1 marks an empty place in the list and is not looked up.
    const ManagerEffectInfo* info = ID == -1 ? nullptr : Data::GetManagerEffectInfo(ID);
    if (info == nullptr || info->effectType != type || !IsEffectiveTiming(info->timing)) continue;
    f(info->effectTypeParam, info->effects[limitBreakCount].effectParams);
  }
}

}  // namespace

// Both cheers are ready before anyone gains points. The sides take turns character by character,
// then come the sides' own points; this order also fixes who gets which random number. Indexing by
// `+team` relies on `Left` being 0 and `Right` 1.
void ManagerEvent::OnHalfTimeManagerEffect() {
  const Cheer cheers[] = {Cheer(GameTeam::Left), Cheer(GameTeam::Right)};
  for (int32_t i = 0; i < SIDE_CHARACTER_NUM; ++i) {
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) PlayCharacterEffect(cheers[+team], team, i);
  }
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) PlayTeamBaseEffect(cheers[+team], team);
}

// Several effects add up at both ends: 5 to 10 and 3 to 4 make 8 to 14. Without any, both ends
// stay 0.
ManagerEvent::Range ManagerEvent::GetItemPowerRate(GameTeam team) {
  Range range;
  ForEffects(team, ManagerAdditionalEffect::ItemEffectRate, [&](int32_t, const auto& params) {
    range.min += params[0];
    range.max += params[1];
  });
  return range;
}

int32_t ManagerEvent::GetItemEntryRate(GameTeam team) {
  int32_t rate = 0;
  ForEffects(team, ManagerAdditionalEffect::ItemEntryRate, [&](int32_t, const auto& params) { rate += params[0]; });
  return rate;
}

void ManagerEvent::GetItemLotteryRate(GameTeam team, BySkill& itemEntryRate) {
  ForEffects(team, ManagerAdditionalEffect::ItemLotteryRate, [&](int32_t skill, const auto& params) {
    // A skill that has no place in the array is passed over.
    if (int32_t* rate = itemEntryRate.At(Define::GimmickSkill(skill))) *rate += params[0];
  });
}

// An effect for skill -1 goes into the answer and not into the array, so the caller has to add it
// to each kind. With 2 for -1 and 1 for some skill, the answer is 2 and only that skill's count
// grows by 1.
int32_t ManagerEvent::GetItemEntryCountUp(GameTeam team, BySkill& itemCounts) {
  int32_t all = 0;
  ForEffects(team, ManagerAdditionalEffect::ItemEntryCountUp, [&](int32_t skill, const auto& params) {
    if (skill == -1) all += params[0];
    else if (int32_t* count = itemCounts.At(Define::GimmickSkill(skill))) *count += params[0];
  });
  return all;
}

}  // namespace Orvane
