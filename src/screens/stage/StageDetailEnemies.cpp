// Who waits at a stage, whom the player meets there more often, and how the two teams compare.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/stage/Opponents.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using enum StageCategory;
using MemberCategory = TeamParam::MemberCategory;

// Fills in the rivals of a stage and rates the player's chance against them. SetEnemyInfos builds
// f_enemyTeamParam, hands it to Opponents for display and then calls SetWinRateText, which does
// nothing while that pointer is null. SetProbailityIncreaseCharacter works apart from this and
// asks ExistInTeam which of the wanted characters are already in f_teamEntity.
void StageDetailDialog::SetEnemyInfos() {
  const TeamInfo* team = f_stageInfo->enemyTeamInfo;
  if (team == nullptr) return;
  f_enemyTeamParam = std::make_unique<TeamParam>(TeamParam::Owner::Enemy, f_stageInfo);
  Opponents::ShowMembers(*this, *f_base, *team, *f_enemyTeamParam, f_category == StrongEnemy);
  Opponents::ShowTeam(*this, *f_base, *team, *f_enemyTeamParam);
  SetWinRateText();
}

// The chances

void StageDetailDialog::SetWinRateText() {
  if (f_enemyTeamParam == nullptr) return;
  struct Chance {
    Define::ParamType difference;
    Color color;
  };
  static const Color GOOD{0, 204, 255}, EVEN{255, 152, 0}, BAD{255, 52, 70};
  static const Chance CHANCES[]{{Define::ParamType::WinRatePowerDifference1, GOOD}, {Define::ParamType::WinRatePowerDifference2, GOOD},
                                {Define::ParamType::WinRatePowerDifference3, EVEN}, {Define::ParamType::WinRatePowerDifference4, EVEN},
                                {Define::ParamType::WinRatePowerDifference5, EVEN}, {Define::ParamType::WinRatePowerDifference6, BAD}};

  const bool benchLeftOut =
      Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle || f_category == StrongEnemy;
  // Both teams are measured with the same choice of members, or the difference would mean nothing.
  const MemberCategory members = benchLeftOut ? MemberCategory::Main : MemberCategory::All;
  // In a pause the power comes from the team of the running match; otherwise it is worked out anew
  // for this stage.
  const int32_t own = IsPause() ? Playing().game->GetTeamParam(Work().GetMyTeam())->CalcTeamPower(members, true)
                                : TeamParam(TeamParam::Owner::Myself, f_stageInfo).CalcTeamPower(members, true);
  const int32_t difference = own - f_enemyTeamParam->CalcTeamPower(members, true);
  // The first threshold reached wins, so they must fall from the first to the last. If the first
  // asks 500 and the second 200, a lead of 300 takes the second.
  const Chance* chance =
      std::ranges::find_if(CHANCES, [=](const Chance& c) { return difference >= Data::GetDefineParam(c.difference); });
  f_base->Show("plate_win_count");
  // Texts count from 1. When no threshold is reached, chance is the end of the table, which gives
  // text 7 and the BAD color.
  f_base->SetText(Data::GetText("MAP_WIN_RATE_" + std::to_string(chance - CHANCES + 1), true), "text_win_count");
  f_base->SetColor(chance == std::end(CHANCES) ? BAD : chance->color, "text_win_count");
}

// Who comes more often when they are in the team

bool StageDetailDialog::ExistInTeam(int32_t characterID) const {
  return f_teamEntity != nullptr && std::ranges::any_of(f_teamEntity->memberIDs, [=](int32_t ID) { return ID == characterID; });
}

void StageDetailDialog::SetProbailityIncreaseCharacter() {
  // Nobody joins after these.
  if (f_category == TrainingGround || f_category == Tutorial) return;
  for (size_t i = 0; i < f_stageInfo->probabilityIncreaseCharacterIDs.size(); ++i) {
    const int32_t ID = f_stageInfo->probabilityIncreaseCharacterIDs[i];
    // Empty entries are passed on too, as null, so that ShowWanted hears of each button.
    Opponents::ShowWanted(*this, *f_base, "button_character_" + std::to_string(i), ID < 1 ? nullptr : Data::GetCharacterInfo(ID),
                          ExistInTeam(ID));
  }
}

}  // namespace Orvane
