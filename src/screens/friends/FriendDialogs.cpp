/*
 * Holds the small dialogs around friends: profiles with a question or a notice, the raised friend
 * limit, the search input, and the invitation a friend has sent. The invitation has the longest
 * path: Receive fetches the messages, FindInvitation picks one and loads its sender, and
 * ShowInvitation waits until home is free to open the dialog. The answer is confirmed in a child
 * dialog and then sent through home. Dialogs fill their sprites in OnMenuSpriteSet and open only
 * after that.
 */
#include "screens/friends/FriendDialogs.h"

#include "backend/requests/FriendInvitation.h"
#include "backend/requests/OtherPlayers.h"
#include "engine/Numbers.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/friends/Friend.h"
#include "screens/home/Badge.h"
#include "screens/home/Home.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using SE = Define::SE;

namespace {

constinit const DialogLook YES_NO{.name = "FriendYesNoDialog",
                                  .layout = "MenuPrefabs/Dialogs/dialog_friend_profile_yesno",
                                  .drawPriority = 100,
                                  .openSound = SE::Information,
                                  .buttonSounds = {{{Dialog::Button::Yes, SE::Decide}, {Dialog::Button::No, SE::Cancel}}}};
/// Asks further questions, which have to lie above it.
constinit const DialogLook INVITATION{.name = "FriendInvitationRequestGetDialog",
                                      .layout = "MenuPrefabs/Dialogs/dialog_friend_profile_yesno",
                                      .openSound = SE::Information,
                                      .buttonSounds = {{{Dialog::Button::Yes, SE::Decide}, {Dialog::Button::No, SE::Cancel}}}};
// No opening sound is set here, as it differs with the occasion; Friend::ShowNotice sets it for
// each notice.
constinit const DialogLook OK{
    .name = "FriendOkDialog", .layout = "MenuPrefabs/Dialogs/dialog_friend_profile_ok", .drawPriority = 100};
constinit const DialogLook NUM_UP{.name = "FriendNumUpDialog", .objectName = "FriendNumUpDialog", .layout = "MenuPrefabs/Dialogs/dialog_friend_add_ok", .title = {}, .message = {}, .openSound = SE::Information};

constinit const DialogLook SEARCH{.name = "FriendSerchDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_friend_search", .openSound = SE::Dialog,
                                  .buttonSounds = {{{Dialog::Button::OK, SE::Decide}, {Dialog::Button::Close, SE::Cancel}}}};

constexpr int32_t MOVE_TIME_COLOR = 8;
/// In letters.
constexpr int32_t ID_LENGTH = 7, NAME_LENGTH = 8;

}  // namespace

FriendProfileDialog::FriendProfileDialog(const DialogLook& look, std::shared_ptr<const Network::Player> player,
                                         std::string_view text)
    : Dialog(look), f_player(std::move(player)) {
  // Callers pass title and message as one text, which is divided here.
  SplitText(text, f_title, f_message);
}

void FriendProfileDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  Friend::ShowPlayer(dialog, *f_player, this);
  dialog.SetText(engine::ToText(f_player->playerID), "text_user_id");
  Open();
}

FriendYesNoDialog::FriendYesNoDialog(std::shared_ptr<const Network::Player> player, std::string_view text)
    : FriendProfileDialog(YES_NO, std::move(player), text) {}
FriendOkDialog::FriendOkDialog(std::shared_ptr<const Network::Player> player, std::string_view text)
    : FriendProfileDialog(OK, std::move(player), text) {}

// Invitations

namespace {

using namespace Network::Connector;
using Connected = Menu::CallbackMethodConnectEnded;
constexpr int32_t CHILD_MENU_INVITATION = 1020, REST = 30;

void ShowInvitation(Menu& menu, const std::shared_ptr<const Network::Player>& player,
                    const std::shared_ptr<FriendInvitationMessageEntity>& message) {
  // Each look for what friends have sent brings it again, until it has been answered.
  const auto& waiting = Work().serverSaveData->friendInvitationMessageList;
  // Ends the waiting once home is gone or the message has left the list. Pointers are compared, so
  // an entry replaced by a new object with the same content counts as gone too.
  if (Screens().home == nullptr || std::ranges::find(waiting, message) == waiting.end()) return;
  // If another menu is open or home is busy, the same call is made again after REST. The timer
  // holds its own pointers to the player and the message, so both last until then.
  if (menu.GetNumChildMenus() == 0 && Screens().home->CanBackKeyReaction())
    menu.CreateChildMenu(menu.AddTask(MakeTask<FriendInvitationRequestGetDialog>(player, *message)), CHILD_MENU_INVITATION);
  else menu.EntryTimerEvent([&menu, player, message] { ShowInvitation(menu, player, message); }, REST);
}

void FindInvitation(Menu& menu) {
  // Answers come in after the campaign as well, but nobody can give one any more: the question would stay for ever.
  if (!WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_MISSION_ENABLED)) return;
  const auto& messages = Work().serverSaveData->friendInvitationMessageList;
  // Only the first message of type Send is taken; answers to the player's own invitations are
  // passed over. Further invitations wait for a later call.
  const auto found = std::ranges::find(messages, +Define::FriendInvitationMessageType::Send,
                                       [](const auto& message) { return message->messageType.value(); });
  if (found == messages.end()) return;
  const auto request = Network::MakeRequest<PlayerDataGet>(PlayerDataGet::Type::PartialFriend, Define::PRIMARY_KEY_LATEST,
                                                           std::vector<int32_t>{(*found)->playerID});
  // The callback holds the request, because the answer is read from it, and its own copy of the
  // message pointer, because the list may have changed by then. An unknown sender ends the matter
  // without a dialog.
  menu.ConnectServer(request, Connected::Weak(&menu, [&menu, request, message = *found](bool success, auto&&...) {
    if (success && !request->playerList.empty()) ShowInvitation(menu, request->playerList.front(), message);
  }), -1, Network::IconType::None, false);
}

}  // namespace

// Meant to be called often: it does nothing unless the tutorial is finished, the badge reports a
// message and the event for rewards is open.
void FriendInvitationRequestGetDialog::Receive(Menu& menu) {
  if (!Flags().tutorialFinished || !Work().badge->IsFriendInvitationMessageReceived() ||
      !WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS))
    return;
  // Reset before the request goes out, so that further calls do not ask again while the answer is
  // on its way.
  Work().badge->ResetFriendInvitationMessageReceived();
  menu.ConnectServer(Network::MakeRequest<FriendInvitationMessageGet>(), Connected::Weak(&menu, [&menu](bool success, auto&&...) {
    if (!success) return;
    if (Screens().home != nullptr) Screens().home->UpdateNotifyMark();
    FindInvitation(menu);
  }), -1, Network::IconType::None, false);
}

// The player is copied to the base and not moved, as the name and the ID are still read from the
// same pointer.
FriendInvitationRequestGetDialog::FriendInvitationRequestGetDialog(std::shared_ptr<const Network::Player> player,
                                                                   const FriendInvitationMessageEntity& message)
    : FriendProfileDialog(INVITATION, player,
                          engine::FormatText(Data::GetText("FRIEND_GET_CARD_MISSION_DIALOG", true), player->playerName)),
      f_playerID(player->playerID), f_messageID(message.messageID) {}

void FriendInvitationRequestGetDialog::OnAwake() {
  FriendProfileDialog::OnAwake();
  // Yes and No both lead to another dialog, and this one has to stay beneath it. It therefore
  // closes itself when everything is settled.
  DisableAutoClose();
}

// The base call comes first, since the choice is read with GetSelectedButton afterwards. While the
// event runs, Yes leads to a notice and No to a second question, and nothing is sent until that
// dialog has closed. After the event, No closes at once and Yes only tells the player that it is
// too late.
void FriendInvitationRequestGetDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  FriendProfileDialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() > 0) return;
  // The campaign may have ended while the question stood there: nobody hears an answer any more.
  const bool over = !WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_MISSION_ENABLED);
  if (over && GetSelectedButton() == Button::No) return Close();
  if (over && GetSelectedButton() == Button::Yes)
    f_question = CreateChildMenu(AddTask(MakeTask<TopOKDialog>(Data::GetText("HOME_FRIEND_INVITATION_ERROR_EXPIRED", true))),
                                 CHILD_FRIEND_INVITATION_OVER_DIALOG);
  else if (GetSelectedButton() == Button::Yes)
    f_question = CreateChildMenu(AddTask(MakeTask<TopOKDialog>(Data::GetText("HOME_FRIEND_INVITATION_ACCEPT_DIALOG", true))),
                                 CHILD_FRIEND_INVITATION_ACCEPT_DIALOG);
  else if (GetSelectedButton() == Button::No)
    f_question = CreateChildMenu(AddTask(MakeTask<TopYesNoDialog>(Data::GetText("HOME_FRIEND_INVITATION_DISCARD_DIALOG", true))),
                                 CHILD_FRIEND_INVITATION_DISCARD_DIALOG);
  if (f_question != nullptr) f_question->SetOpenSound(SE::Information);
}

void FriendInvitationRequestGetDialog::OnChildMenuExited(int32_t childMenuNo) {
  FriendProfileDialog::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_FRIEND_INVITATION_OVER_DIALOG) return Close();
  const bool accepted = childMenuNo == CHILD_FRIEND_INVITATION_ACCEPT_DIALOG;
  // Here the second question was not answered with Yes, so the invitation is not discarded. The
  // buttons work again and the player can choose anew.
  if (!accepted && f_question->GetSelectedButton() != Button::Yes) return EnableButton();
  using MessageType = FriendInvitationMessageSend::MessageType;
  // Home lives on when the dialog has gone.
  if (Home* home = Screens().home)
    home->ConnectServer(Network::MakeRequest<FriendInvitationMessageSend>(accepted ? MessageType::Accept : MessageType::Refuse,
                                                                          std::vector{f_playerID}, f_messageID),
                        Connected::Weak(home, [home](bool, auto&&...) { home->UpdateNotifyMark(); }));
  // Does not wait for the server: the answer only updates the mark on home.
  Close();
}

// A level above FRIEND_LIMIT_LEVEL_MIN is shown as given. Any other value means the level now in
// the save data, which suits a caller that has just raised it.
FriendNumUpDialog::FriendNumUpDialog(int32_t level)
    : Dialog(NUM_UP),
      f_limit(level > Define::FRIEND_LIMIT_LEVEL_MIN ? level : Work().serverSaveData->friend_->limitLevel.value()) {}

void FriendNumUpDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  // Writes the room for friends at a level, or nothing if the master data has no such level. With
  // f_limit 3 the dialog shows the numbers of levels 2 and 3.
  const auto show = [&](int32_t level, std::string_view part) {
    const FriendLimitInfo* limit = Data::GetFriendLimitInfo(level);
    dialog.SetText(limit != nullptr ? engine::ToText(limit->num) : std::string(), part);
  };
  show(f_limit - 1, "text_number_before");
  show(f_limit, "text_number_after");
  // Sets the colour the swing starts from; the movement below runs to the second colour and back
  // without end.
  dialog.SetColor(Color(255, 68, 68), "text_number_after");
  dialog.MoveColor(Color(232, 232, 96), {MOVE_TIME_COLOR, Interpolation::Mode::InOutSine, Interpolation::LoopType::PingPong},
                   "text_number_after");
  Open();
}

// Looking for somebody

FriendSearchDialog::FriendSearchDialog(std::string_view message, std::string_view title) : Dialog(SEARCH) {
  f_message = message;
  f_title = title;
}

void FriendSearchDialog::SetFriednSearchData(FriendSearchKind searchKind, std::string_view initialValue) {
  f_searchKind = searchKind;
  SetSearchValue(initialValue);
}

// Can be called before the sprites exist; the value is then only kept, and OnMenuSpriteSet shows
// it. For an empty value the prompt appears on the screen alone, while f_value stays empty and the
// prompt is never taken for input.
void FriendSearchDialog::SetSearchValue(std::string_view value) {
  f_value = value;
  if (!f_menuSprites.empty())
    f_menuSprites[SPRITE_DIALOG]->SetText(f_value.empty() ? Data::GetText("FRIEND_TOUCH_INPUT", true) : f_value,
                                          "text_user_input");
}

void FriendSearchDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  // A copy is passed, because SetSearchValue would otherwise assign f_value from a view of itself.
  SetSearchValue(std::string(f_value));
  Open();
}

void FriendSearchDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (!f_typing) return;
  // The text is still read in the update that finds the keyboard closed. Leaving at that point
  // would lose whatever was typed last.
  f_typing = input()->swKeyboard->IsOpen();
  SetSearchValue(WorkArea::StringPermission(input()->swKeyboard->GetText()));
}

void FriendSearchDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The input button is kept from the base, which handles the buttons that answer the dialog.
  if (buttonName != "button_input") return Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // A second press while typing does not open the keyboard again. An ID may have 7 letters, a name
  // 8.
  if (!std::exchange(f_typing, true))
    input()->swKeyboard->Open(f_value, f_searchKind == FriendSearchKind::ID ? ID_LENGTH : NAME_LENGTH);
}

}  // namespace Orvane
