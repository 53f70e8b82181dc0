// The team that the player takes along, as the shared team card shows it below the stage.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

using enum StageCategory;

namespace {
constexpr int32_t DRAW_PRIORITY_TEAM_CARD = 1000;
/// As a share of the screen, from its middle.
constexpr float TEAM_CARD_HEIGHT = -0.3f;
}  // namespace

/// None where the stage lends the player a team.
PlayerTeamCard* StageDetailDialog::teamCard() const {
  // Callers have to test the result for null: with a lent team every card method in this code
  // turns into a no-op.
  return f_stageInfo->teamInfo != nullptr ? nullptr : Screens().playerTeamCard.get();
}

// Creates the card for f_selectedTeamNo and wires its four events to this dialog's own methods. It
// only opens the card itself on a return to the dialog; otherwise OpenTeamCard has to be called
// separately.
void StageDetailDialog::PrepareTeamCard() {
  if (f_stageInfo->teamInfo != nullptr) return;
  PlayerTeamCard* card = CreatePlayerTeamCard(f_selectedTeamNo, MenuType::SubScreen);
  const auto hear = [this](void (StageDetailDialog::*hook)()) {
    return TeamCard::Callback::Weak(this, [this, hook] { (this->*hook)(); });
  };
  card->SetCallbacks({.extendOpen = hear(&StageDetailDialog::ExtendOpen),
                      .extendClose = hear(&StageDetailDialog::ExtendClose),
                      .moveOutStart = hear(&StageDetailDialog::MoveOutStart),
                      .moveInEnded = hear(&StageDetailDialog::MoveInEnded)});
  card->ShowMark();
  card->EnableExtendContent();
  card->DisableNameChange();
  // During a pause the card is given the team entity of the running game, the same one SetTeam
  // uses, and swiping to another team is turned off.
  if (IsPause()) {
    card->ChangeTeam(Playing().game->GetTeamParam(WorkArea::GetMyTeam())->teamEntity);
    card->DisableTeamChange();
    card->HidePageGuide(true);
    card->SetPauseMask(Define::PAUSE_MASK_DIALOG, true);
  }
  card->SetDrawPriority(DRAW_PRIORITY_TEAM_CARD);
  card->SetRenderLayer(f_category == DayOfWeek ? Define::RENDER_LAYER_HEADER : Define::RENDER_LAYER_FOOTER);
  if (IsReturned()) OpenTeamCard();
}

void StageDetailDialog::OpenTeamCard() {
  PlayerTeamCard* card = teamCard();
  if (card == nullptr) return;
  card->SetAttachMode(AttachMode::Center);
  // The share is negative: if GetRangeArea().y were 1000, the card would sit at y = -300.
  card->SetPosition({0, TEAM_CARD_HEIGHT * display()->GetRangeArea().y, 0});
  card->Open();
}

// Picks the team by priority: the lent one, then the one in the running game, then the saved one
// under f_selectedTeamNo. An unknown number leaves f_teamEntity null, which
// CheckQualifiedProhibition copes with.
void StageDetailDialog::SetTeam() {
  if (const TeamInfo* lent = f_stageInfo->teamInfo) {
    f_teamEntity = std::make_shared<TeamEntity>(0);
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) f_teamEntity->memberIDs[i] = lent->memberIDs[static_cast<size_t>(i)];
    return;
  }
  // Since the kick-off somebody may have been substituted.
  if (IsPause()) {
    f_teamEntity = Playing().game->GetTeamParam(WorkArea::GetMyTeam())->teamEntity;
    return;
  }
  const auto* team = Work().serverSaveData->teamDictionary.Find(f_selectedTeamNo);
  f_teamEntity = team == nullptr ? nullptr : *team;
}

/// The card shows another one.
void StageDetailDialog::ChangeTeam() {
  // The number is taken from the card first, then SetTeam loads the entity, and only then do the
  // steps that depend on the team run. CheckQualifiedProhibition reads f_teamEntity, so moving it
  // before SetTeam would judge the previous team.
  const PlayerTeamCard* card = teamCard();
  if (card == nullptr || f_base == nullptr) return;
  f_selectedTeamNo = card->GetCurrentTeamNo();
  WorkArea::SelectTeam(f_selectedTeamNo);
  SetTeam();
  SetWinRateText();
  CheckQualifiedProhibition();
  SetProbailityIncreaseCharacter();
  UpdatePlayButton();
}

// The selection is brought up to date before touch comes back, so that a press cannot act on the
// team shown before.
void StageDetailDialog::MoveInEnded() {
  ChangeTeam();
  EnableMenuTouch();
}

void StageDetailDialog::EnableTeamCard() {
  PlayerTeamCard* card = teamCard();
  if (card == nullptr) return;
  // In a pause the team change stays off, as PrepareTeamCard left it; the card's buttons still
  // come on.
  if (!IsPause()) {
    card->EnableTeamChange();
    card->ShowCursor(true);
  }
  card->EnableButton();
}

void StageDetailDialog::DisableTeamCard() {
  PlayerTeamCard* card = teamCard();
  if (card == nullptr) return;
  card->DisableTeamChange();
  card->HideCursor(true);
  card->DisableButton();
}

void StageDetailDialog::CloseTeamCard() {
  DisableTeamCard();
  if (PlayerTeamCard* card = teamCard()) card->Close();
}

void StageDetailDialog::DisableSwipe() {
  if (PlayerTeamCard* card = teamCard()) card->DisableTeamChange();
}

void StageDetailDialog::CheckQualifiedProhibition() {
  if (f_copy == nullptr) return;
  // Without a team a default result stands in, as there is no entity to hand to
  // FindBrokenProhibitions.
  f_inProhibition = f_teamEntity == nullptr ? BrokenProhibitions{} : FindBrokenProhibitions(*f_stageInfo, *f_teamEntity);
  // IDs without master data do not count as rules. A stage with a known rule shows rule_0 while
  // the team keeps to it and rule_1 once it breaks one; with no known rule and nothing broken both
  // stay hidden.
  const bool any =
      std::ranges::any_of(f_stageInfo->prohibitionIDs, [](int32_t ID) { return Data::GetProhibitionInfo(ID) != nullptr; });
  f_copy->SetShown(any && !IsInProhibition(), "rule_0");
  f_copy->SetShown(IsInProhibition(), "rule_1");
}

bool StageDetailDialog::IsInProhibition() const { return std::ranges::find(f_inProhibition, true) != f_inProhibition.end(); }

}  // namespace Orvane
