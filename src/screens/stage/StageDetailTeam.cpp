// The team that the player takes along, as the shared team card shows it below the stage.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/TeamParam.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void StageDetailDialog::PrepareTeamCard() {}

void StageDetailDialog::OpenTeamCard() {}

void StageDetailDialog::SetTeam() {
  if (const TeamInfo* lent = f_stageInfo->teamInfo) {
    f_teamEntity = std::make_shared<TeamEntity>(0);
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) f_teamEntity->memberIDs[i] = lent->memberIDs[static_cast<size_t>(i)];
    return;
  }
  const auto* team = Work().serverSaveData->teamDictionary.Find(f_selectedTeamNo);
  f_teamEntity = team == nullptr ? nullptr : *team;
}

/// The card shows another one.
void StageDetailDialog::ChangeTeam() {
  if (f_base == nullptr) return;
  WorkArea::SelectTeam(f_selectedTeamNo);
  SetTeam();
  SetWinRateText();
  CheckQualifiedProhibition();
  SetProbailityIncreaseCharacter();
  UpdatePlayButton();
}

void StageDetailDialog::MoveInEnded() {
  ChangeTeam();
  EnableMenuTouch();
}

void StageDetailDialog::EnableTeamCard() {}

void StageDetailDialog::DisableTeamCard() {}

void StageDetailDialog::CloseTeamCard() {}

void StageDetailDialog::DisableSwipe() {}

void StageDetailDialog::CheckQualifiedProhibition() {
  if (f_copy == nullptr) return;
  f_inProhibition = f_teamEntity == nullptr ? BrokenProhibitions{} : FindBrokenProhibitions(*f_stageInfo, *f_teamEntity);
  const bool any = std::ranges::any_of(f_stageInfo->prohibitionIDs, [](int32_t ID) { return Data::GetProhibitionInfo(ID) != nullptr; });
  f_copy->SetShown(any && !IsInProhibition(), "rule_0");
  f_copy->SetShown(IsInProhibition(), "rule_1");
}

bool StageDetailDialog::IsInProhibition() const { return std::ranges::find(f_inProhibition, true) != f_inProhibition.end(); }

}  // namespace Orvane
