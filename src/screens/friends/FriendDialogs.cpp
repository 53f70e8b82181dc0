#include "screens/friends/FriendDialogs.h"

#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "screens/friends/Friend.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using SE = Define::SE;

namespace {

constinit const DialogLook YES_NO{.name = "FriendYesNoDialog",
                                  .layout = "MenuPrefabs/Dialogs/dialog_friend_profile_yesno",
                                  .drawPriority = 100,
                                  .openSound = SE::Information,
                                  .buttonSounds = {{{Dialog::Button::Yes, SE::Decide}, {Dialog::Button::No, SE::Cancel}}}};
constinit const DialogLook OK{.name = "FriendOkDialog", .layout = "MenuPrefabs/Dialogs/dialog_friend_profile_ok", .drawPriority = 100};
constinit const DialogLook NUM_UP{.name = "FriendNumUpDialog", .layout = "MenuPrefabs/Dialogs/dialog_friend_add_ok", .title = {}, .message = {}, .openSound = SE::Information};

constexpr int32_t MOVE_TIME_COLOR = 8;

}  // namespace

FriendProfileDialog::FriendProfileDialog(const DialogLook& look, std::shared_ptr<const Network::Player> player, std::string_view text)
    : Dialog(look), f_player(std::move(player)) {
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

FriendNumUpDialog::FriendNumUpDialog(int32_t level)
    : Dialog(NUM_UP), f_limit(level > Define::FRIEND_LIMIT_LEVEL_MIN ? level : Work().serverSaveData->friend_->limitLevel.value()) {}

void FriendNumUpDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  const auto show = [&](int32_t level, std::string_view part) {
    const FriendLimitInfo* limit = Data::GetFriendLimitInfo(level);
    dialog.SetText(limit != nullptr ? engine::ToText(limit->num) : std::string(), part);
  };
  show(f_limit - 1, "text_number_before");
  show(f_limit, "text_number_after");
  dialog.SetColor(Color(255, 68, 68), "text_number_after");
  dialog.MoveColor(Color(232, 232, 96), {MOVE_TIME_COLOR, Interpolation::Mode::InOutSine, Interpolation::LoopType::PingPong}, "text_number_after");
  Open();
}

}  // namespace Orvane
