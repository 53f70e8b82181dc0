/*
 * Runs the two columns of buttons at the upper left and right of home: what they show, what a
 * press starts, and what the back key does there. The sprites are loaded first, then set up hidden
 * behind an idle animation, and OpenMenu refreshes the marks before it shows them. Buttons react
 * only once OnOpened has run. A press turns off header, bar and side buttons at once, and its end
 * either calls a function of home or restores the menu. The back key asks IsSceneFree first, so
 * that whatever lies over the scene keeps it.
 */
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"
#include "screens/diorama/Diorama.h"
#include "screens/friends/FriendDialogs.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/HomeScreens.h"
#include "online/KeloManager.h"
#include "screens/home/NewsBanner.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "script/tutorial/TutorialPlayer.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/SubScreen.h"

#include <algorithm>

namespace Orvane {

namespace {

// The order has to match the sprite numbers: OnMenuSpriteSet copies the sprites into f_menuSprites
// in this order, and the left and right one are then taken by SPRITE_MENU_L_SIDE and
// SPRITE_MENU_R_SIDE.
constexpr std::array<std::string_view, Home::SPRITE_NUM> LAYOUTS = {"MenuPrefabs/Subs/sub_home_left",
                                                                    "MenuPrefabs/Subs/sub_home_right"};

constexpr int32_t DRAW_PRIORITY = 100;
constexpr std::string_view BUTTON_BATTLE = "button_battle";
/// From one to the next.
constexpr float BUTTON_HEIGHT = 114;

// Sprite and name together identify a button. The function serves twice: it is called on a press,
// and EnableButton asks with it whether there is a screen to open.
struct SideButton {
  int32_t spriteNo;
  std::string_view name;
  Home::Function function;
};
// A button that is missing here starts nothing: OnButtonDecidedEnd only restores the menu for it.
constexpr SideButton SIDE_BUTTONS[] = {
    {Home::SPRITE_MENU_L_SIDE, "button_mission", Home::Function::Mission},
    {Home::SPRITE_MENU_L_SIDE, "button_event_mission", Home::Function::EventCardMission},
    {Home::SPRITE_MENU_L_SIDE, "button_beginner", Home::Function::Beginner},
    {Home::SPRITE_MENU_L_SIDE, BUTTON_BATTLE, Home::Function::FriendBattle},
    {Home::SPRITE_MENU_R_SIDE, "button_submenu", Home::Function::OtherMenu},
    {Home::SPRITE_MENU_R_SIDE, "button_mail", Home::Function::Mail},
    {Home::SPRITE_MENU_R_SIDE, "button_invitation", Home::Function::FriendInvitation},
};

void MarkMissions(MenuSprite& left) {
  MissionChecker& missions = *Work().missionChecker;
  Badge::SetMark(left, "button_mission", missions.GetClearedMissionNum());
  Badge::SetMark(left, "button_beginner", missions.GetClearedBeginnersGuideNum());
  Badge::SetMark(left, "button_event_mission", missions.GetClearedEventCardNum());
  left.SetShown(!missions.GetEventCardMissionSheets().empty(), "group_0");
  // The guide is what is left to do today. With an empty text the cleared picture takes the place
  // of the message, so exactly one of the two is shown.
  const std::string leftToday = Badge::GetDailyMissionGuide();
  left.SetShown(leftToday.empty(), {"guide_clear", "button_mission"});
  left.SetShown(!leftToday.empty(), {"guide", "button_mission"});
  left.SetText(leftToday, {"text_message", "button_mission"});
}

}  // namespace

void Home::LoadSideMenus() { resourceLoader()->LoadRsPrefab(LAYOUTS, this); }

// Needs the layouts from LoadSideMenus.
void Home::OnMenuSpriteSet() {
  std::ranges::copy(SetData(LAYOUTS, GROUP_HOME_MENU, Define::CONTROL_MASK_UI), f_menuSprites.begin());
  for (const auto& sprite : f_menuSprites) {
    sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
    // In front of the scene, which comes later.
    sprite->SetDrawPriority(DRAW_PRIORITY);
    sprite->SetButtonSound(+Define::SE::Decide, ButtonStatus::Decided);
    sprite->PlayAnimation(ANIMATION_NAME_IDLE);
  }
  MenuSprite &left = *f_menuSprites[SPRITE_MENU_L_SIDE], &right = *f_menuSprites[SPRITE_MENU_R_SIDE];
  left.SetAttachMode(AttachMode::LeftTop);
  // Hidden until UpdateBattleNotifyMark finds that the number of messages has risen above zero.
  left.Hide(BUTTON_BATTLE);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::HOME_BEGGINER_GUIDE, left, "button_beginner");
  right.SetAttachMode(AttachMode::RightTop);
}

// Opening and closing

void Home::OpenMenu() {
  // The marks are refreshed even if the menu stays closed because another scene is in front.
  UpdateNotifyMark();
  // This also makes sure that there is a diorama, which is used below without a check.
  if (!IsOwnScene()) return;
  MenuSprite& left = *f_menuSprites[SPRITE_MENU_L_SIDE];
  const bool guideCleared = Flags().beginnersGuideCleared;
  // Once the guide is cleared its button goes and the group moves up by one button, to y 114;
  // before that it stays at 0.
  left.SetShown(!guideCleared, "button_beginner");
  // The cards of events stand below it, and take its place.
  left.SetPosition({0, guideCleared ? BUTTON_HEIGHT : 0, 0}, "group_0");
  if (NewsBanner* news = Screens().newsBanner) news->Open();
  Screens().diorama->ShowMenu();
  Open(GROUP_HOME_MENU, 0, true);
}

void Home::CloseMenu() {
  // Buttons go first, so that none can be pressed during the closing animation.
  DisableButton(GROUP_HOME_MENU);
  if (NewsBanner* news = Screens().newsBanner) news->Close();
  // Unlike OpenMenu, closing does not ask for home's own scene, so the diorama may be absent here.
  if (Diorama* diorama = Screens().diorama) diorama->HideMenu();
  Close(GROUP_HOME_MENU, 0, true);
}

void Home::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // Other groups of home end their opening here as well, and must not wake the header or the side
  // buttons.
  if (groupNo != GROUP_HOME_MENU) return;
  Work().header->EnableButton(Header::Button::Num);
  EnableButton(groupNo);
  if (Screens().diorama != nullptr) FriendInvitationRequestGetDialog::Receive(*Screens().diorama);
}

void Home::EnableButton(int32_t groupNo) {
  // Until the tutorial is finished this call turns nothing on.
  if (!Flags().tutorialFinished) return;
  // This turns on the whole group, so the loop has to come after it to shut the buttons without a
  // screen again.
  Menu::EnableButton(groupNo);
  for (const SideButton& button : SIDE_BUTTONS) {
    MenuSprite& sprite = *f_menuSprites[static_cast<size_t>(button.spriteNo)];
    const bool closed = !HasScreen(button.function);
    sprite.InvalidateButton(closed, button.name);
    if (closed) sprite.DisableButton(button.name);
  }
}

/// As the player sees it, and not while it is being arranged.
bool Home::IsOwnScene() const {
  const Diorama* diorama = Screens().diorama;
  // The phase is read from the diorama's door without a check, so that scene must keep its line in
  // the table.
  return diorama != nullptr && diorama->GetMode() == Diorama::Mode::DioramaView &&
         GetPhase() == HomeScreens::Find(Scene::Diorama)->phase;
}

void Home::UpdateNotifyMark() {
  MenuSprite *left = f_menuSprites[SPRITE_MENU_L_SIDE], *right = f_menuSprites[SPRITE_MENU_R_SIDE];
  // There is nothing to mark before the sprites are set.
  if (left == nullptr || right == nullptr) return;
  const Badge& badge = *Work().badge;
  // The sum is compared with zero, not the last number alone. With two unread mails and nothing
  // else, the submenu gets the plain mark and the mail button the number 2.
  const bool any = WorkArea::GetAddedItemsOfConfig() + WorkArea::GetPlayableCountOfChanceGame() + badge.GetNumNewStickers() +
                       badge.GetNumNewInformations() + badge.GetNumUnreadMails() + badge.GetNumNotReceivedCharacterBookRewards() +
                       Work().missionChecker->GetClearedMissionNum() > 0;
  Badge::SetMark(*right, "button_submenu", any ? Badge::SOMETHING : 0);
  Badge::SetMark(*right, "button_mail", badge.GetNumUnreadMails());
  right->SetShown(Flags().friendInviteReleased && WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS),
                  "invitation");
  Badge::SetMark(*right, "button_invitation", badge.IsFriendInvitationUpdated() ? Badge::SOMETHING : 0);
  MarkMissions(*left);
}

void Home::UpdateBattleNotifyMark() {
  MenuSprite* left = f_menuSprites[SPRITE_MENU_L_SIDE];
  // Leaving before the count is stored matters: a change that comes while a sub menu is open is
  // still seen as a change afterwards.
  if (left == nullptr || f_subMenu != nullptr) return;
  const auto num = static_cast<int32_t>(Work().network->kelo->battleMessageList().size());
  const int32_t before = std::exchange(f_numBattleMessages, num);
  if (num == before) return;
  Badge::SetMark(*left, BUTTON_BATTLE, num);
  left->SetShown(num > 0, BUTTON_BATTLE);
  // Only the step from none to some rings and plays the animation. From 0 to 2 does both, from 2
  // to 3 changes just the number, and from 3 to 0 hides the button.
  if (num == 0 || before > 0) return;
  // The alarm sounds only while the player looks at home with nothing in front of it.
  if (CanBackKeyReaction()) SOUND::SE().PLAY(Define::SE::Alarm);
  left->EnableButton(BUTTON_BATTLE);
  left->PlayAnimation({"open", "wait"}, "battle");
}

// Buttons

void Home::OnButtonDecided(std::string_view, int32_t, int32_t) {
  // All three are shut at the press, since the function is called only when the press has ended
  // and another button could be hit in between.
  Work().header->DisableButton(Header::Button::Num);
  Work().homeFooter->DisableButton();
  DisableButton(GROUP_HOME_MENU);
}

void Home::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t) {
  // Something has opened since the press, so it is not covered with a second screen.
  if (f_otherMenu != nullptr || f_subMenu != nullptr || f_subDialog != nullptr || f_yesNoDialog != nullptr) return;
  // A figure that was tapped just after the button is shown already.
  if (Screens().figureView != nullptr) return;
  const auto button = std::ranges::find_if(
      SIDE_BUTTONS, [&](const SideButton& each) { return each.spriteNo == spriteIndex && each.name == buttonName; });
  // The press has turned the buttons off, so they have to be given back when nothing opens.
  if (button == std::end(SIDE_BUTTONS)) return RestoreMenu();
  // Set before the call; as long as it holds, IsSceneFree refuses the back key.
  if (button->function == Function::OtherMenu) f_fromOtherMenu = true;
  CallFunction(button->function);
}

// The back key

/// The scene has nothing before it but the menus of home's bar.
bool Home::IsSceneFree() const {
  const WorkArea& work = Work();
  const auto& screens = Screens();
  // The lines below use these three without asking again.
  if (work.homeFooter == nullptr || work.footer == nullptr || work.header == nullptr) return false;
  if (f_mainMenu == nullptr || !work.homeFooter->CanMenuTouch() || IsSceneChanging()) return false;
  if (work.homeWipe->IsPlaying() || work.wipe->IsPlaying() || work.tips || work.network->IsConnecting()) return false;
  // Whatever lies over the scene has the key.
  if (f_fromOtherMenu || f_otherMenu != nullptr || f_subMenu != nullptr || f_subDialog != nullptr || f_yesNoDialog != nullptr)
    return false;
  if (screens.homeShop != nullptr || screens.interruptShop != nullptr || screens.realMoneyShop != nullptr) return false;
  if (screens.tutorialPlayer != nullptr && screens.tutorialPlayer->IsPlaying()) return false;
  return !f_mainMenu->IsBusy() && !work.footer->IsOpened() && (screens.newsBanner == nullptr || !screens.newsBanner->IsBusy());
}

bool Home::CanBackKeyReaction() const {
  // The order counts: IsOwnScene has to confirm the diorama before it is asked for its view.
  return CanMenuTouch() && GetCurrentScene() == Scene::Diorama && IsOwnScene() &&
         Screens().diorama->IsDioramaView() && IsSceneFree();
}

/// It closes what is open above home's bar. Without that it leads home, and from home out of the game. A lottery's own way back
/// leads to the list of all: from there it is home, too.
void Home::OnBackKey() {
  HomeFooter* bar = Work().homeFooter;
  if (!IsSceneFree() || !bar->IsOpened()) return;
  if (bar->IsSubMenuOpened() && GetCurrentScene() != Scene::Gacha) {
    SOUND::SE().PLAY(Define::SE::Cancel);
    bar->CloseSub(false);
  } else if (TeamEdit* team = Screens().teamEdit; team != nullptr && team->StepBack()) {
    // StepBack and CloseBack do the step themselves and tell whether there was one. Only when they
    // had nothing to close does the key go on to the next case.
    SOUND::SE().PLAY(Define::SE::Cancel);
  } else if (PlayerTeamCard* card = Screens().playerTeamCard; card != nullptr && card->CloseBack()) {
    return;
  } else if (GetCurrentScene() != Scene::Diorama) {
    // The way home goes through the bar's own button, as if the player had pressed it.
    bar->ChangeMainButtonStatusToDecided(HomeFooter::MainButton::Home);
  } else if (CanBackKeyReaction()) {
    OpenQuitDialog();
  }
}

}  // namespace Orvane
