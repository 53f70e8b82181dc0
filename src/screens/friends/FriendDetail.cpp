/*
 * Shows another player's team on the ordinary team card, with a profile above it and buttons to
 * end the friendship or to block. FriendTeamCard gives the card its data from a Network::Player in
 * place of the player's own. FriendDetail adds the screen around it, and sends no request to end
 * or block: a Yes to its question becomes the exit code, Leave closes the card, and OnClosed then
 * exits so that the opener can act on the code.
 */
#include "screens/friends/FriendDetail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/NetworkPlayer.h"
#include "player/strength/TeamParam.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendDialogs.h"
#include "ui/Footer.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view PROFILE_LAYOUT = "MenuPrefabs/Subs/sub_fc_friend_profile",
                           BACK_LAYOUT = "MenuPrefabs/Subs/sub_team_card_extend_friend";
constexpr int32_t DRAW_PRIORITY_BASE = 2018, DRAW_PRIORITY_PROFILE = 2030;
/// From the middle of the screen up to the card.
constexpr float CARD_PLACE = 196, PROFILE_PLACE = 410;
}  // namespace

// The team

FriendTeamCard::FriendTeamCard(std::shared_ptr<Network::Player> player) : TeamCard(0), f_networkPlayer(std::move(player)) {
  TakeTeam();
}

// Replaces both lists entirely, so nothing of an earlier player remains after ChangeTeam. Empty
// places among the characters are left out; the card gets only those that exist.
void FriendTeamCard::TakeTeam() {
  f_teamEntityList = {f_networkPlayer->team};
  f_characterEntityList.clear();
  std::ranges::copy_if(f_networkPlayer->characters, std::back_inserter(f_characterEntityList),
                       [](const auto& character) { return character != nullptr; });
}

// The lists must be taken over before UpdateContent draws them. Its 0 is the one team in the list.
void FriendTeamCard::ChangeTeam(std::shared_ptr<Network::Player> player) {
  f_networkPlayer = std::move(player);
  TakeTeam();
  UpdateContent(0);
}

std::unique_ptr<TeamParam> FriendTeamCard::GetTeamParam() const { return std::make_unique<TeamParam>(*f_networkPlayer, nullptr); }
int32_t FriendTeamCard::GetTotalFan() const { return f_networkPlayer->totalFans; }

void FriendTeamCard::OnAwake() {
  TeamCard::OnAwake();
  SetName("FriendTeamCard");
  EnableOverrideList();
  HideMark();
}

void FriendTeamCard::UpdateExtendContent(int32_t teamNo) {
  TeamCard::UpdateExtendContent(teamNo);
  // The class follows from the number of trophies. Without a matching class, or before the
  // extended card exists, the card stays as the base has drawn it.
  const ClassInfo* classInfo = Data::GetClassInfoByNumTrophy(f_networkPlayer->numTrophies);
  if (f_cardExtendSprite == nullptr || classInfo == nullptr) return;
  f_cardExtendSprite->SetText(classInfo->text, "text_class");
  f_cardExtendSprite->SetImage(classInfo->textureName, "icon_class");
  // These are the levels of the player's own staff.
  for (const char* level : {"level_coach", "level_manager"}) f_cardExtendSprite->Hide(level);
}

// The screen

void FriendDetail::OnAwake() {
  f_targetMenuType = MenuType::FrontSubScreen;
  FriendTeamCard::OnAwake();
  SetName("FriendDetail");
  EnableBase();
  EnableButtonAtOpened();
  DisableTeamChange();
  DisableExtendContent();
  HidePageGuide(true);
  // Locked under this screen's own pointer; OnDestroy has to unlock with the same one.
  if (Work().footer) Work().footer->Lock(this);
}

void FriendDetail::OnLoad() {
  FriendTeamCard::OnLoad();
  resourceLoader()->LoadRsPrefab({PROFILE_LAYOUT, BACK_LAYOUT}, this);
}

void FriendDetail::OnLoaded() {
  FriendTeamCard::OnLoaded();
  SetBack(BACK_LAYOUT);
}

void FriendDetail::OnMenuSpriteSet() {
  SetPositionOffset({0, CARD_PLACE, 0});
  SetDrawPriority(DRAW_PRIORITY_BASE);
  FriendTeamCard::OnMenuSpriteSet();
  f_cardNormalSprite->Hide("button_swich_to_back");
  // Comes after the base call because it works on f_cardExtendSprite as well, which has to exist
  // by then.
  ShowProfile();
  Open();
}

void FriendDetail::ShowProfile() {
  f_profileSprite = SetData(PROFILE_LAYOUT, GROUP_DETAIL);
  f_profileSprite->SetDrawPriority(DRAW_PRIORITY_PROFILE);
  f_profileSprite->SetPosition({0, PROFILE_PLACE, 0});
  Friend::ShowPlayer(*f_profileSprite, *f_networkPlayer, this);
  f_profileSprite->SetText(engine::ToText(f_networkPlayer->playerID), "text_user_id");
  const ButtonDispKind kind = f_buttonDispKind;
  f_profileSprite->SetShown(kind == ButtonDispKind::FriendDetail || kind == ButtonDispKind::BlockShow, "button_block");
  f_cardExtendSprite->SetShown(kind != ButtonDispKind::AllHide, "button_release");
  // A grey button can still be pressed; OnButtonDecidedEnd asks for this mark and ignores it.
  f_cardExtendSprite->InvalidateButton(kind != ButtonDispKind::FriendDetail, "button_release");
}

void FriendDetail::UpdateNormalContent(int32_t teamNo) {
  FriendTeamCard::UpdateNormalContent(teamNo);
  // Others see but one team.
  HideTeamNo();
}

void FriendDetail::OnDestroy() {
  FriendTeamCard::OnDestroy();
  if (Work().footer) Work().footer->Unlock(this);
}

// The parts of the card close group by group, and only the normal card's group ends the screen.
void FriendDetail::OnClosed(int32_t groupNo) {
  FriendTeamCard::OnClosed(groupNo);
  if (groupNo == GROUP_CARD_NORMAL) Exit();
}

// Only the first call counts. If the player has confirmed a block and presses back while the card
// closes, EXIT_CODE_BLOCK__ stays.
void FriendDetail::Leave(int32_t exitCode) {
  if (std::exchange(f_left, true)) return;
  SetExitCode(exitCode);
  DisableButton();
  Close();
}

void FriendDetail::OnBackKey() {
  if (CanMenuTouch() && IsOpened() && GetNumChildMenus() == 0) Leave(EXIT_CODE_NONE__);
}

void FriendDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  FriendTeamCard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() > 0) return;
  if (buttonName == "button_close") return Leave(EXIT_CODE_NONE__);
  if (buttonName == "button_block") return Ask(EXIT_CODE_BLOCK__, "FRIEND_BLOCK_ADD_QUESTION");
  // Closing and blocking were handled above for any group; what follows belongs to the extended
  // card alone and must not be greyed out.
  if (groupNo != GROUP_CARD_EXTEND || f_cardExtendSprite->IsButtonInvalidated(buttonName)) return;
  const TeamEntity& team = *GetTeamEntity();
  if (buttonName == "button_release") Ask(EXIT_CODE_RELEASE, "FRIEND_RELEASE_QUESTION");
  if (buttonName == "button_coach") OpenRewardDetailDialog(team.coachID);
  if (buttonName == "button_manager") OpenRewardDetailDialog(team.managerID);
  if (buttonName == "button_tactics") OpenRewardDetailDialog(team.tacticsID);
}

void FriendDetail::Ask(int32_t exitCode, std::string_view textID) {
  // The question itself returns only Yes or No, so the code it stands for is kept here until it
  // has closed.
  f_askedExitCode = exitCode;
  f_question = CreateChildMenu(AddTask(MakeTask<FriendYesNoDialog>(f_networkPlayer, engine::FormatText(Data::GetText(textID, false), f_networkPlayer->playerName))), CHILD_MENU_QUESTION);
}

void FriendDetail::OnChildMenuExited(int32_t childMenuNo) {
  FriendTeamCard::OnChildMenuExited(childMenuNo);
  // After any answer but Yes the screen stays open, and the next question overwrites
  // f_askedExitCode.
  if (childMenuNo == CHILD_MENU_QUESTION && f_question->GetSelectedButton() == Dialog::Button::Yes) Leave(f_askedExitCode);
}

}  // namespace Orvane
