/*
 * Turns a granted reward into either a mail in `serverSaveData->mailList` or a claim that the
 * caller must take to the backend. The `Create...` methods mostly pick a route, a kind of mail and
 * the numbers for its text, then hand over to `Send` or `SendOrClaim`. Those numbers are read back
 * by position in `FindWords`, so their order must match what that function expects for the kind.
 * `IsIndefinitely` decides at sending whether the mail may expire; `MultipleReceive` decides
 * separately what can be taken together with other rewards.
 */
#include "player/Mail.h"

#include "analytics/HadoopLog.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "screens/home/Badge.h"

namespace Orvane {

namespace {

using MailType = Define::MailType;
using Route = RewardRoute;

// The list, the unread count and the log are updated together here, so pushing to the list
// directly would skip the other two.
void Send(int32_t itemID, int32_t numItems, Route route, MailType mailType, const MailTextParams& textParams = {}) {
  const auto mail = std::make_shared<MailEntity>(itemID, numItems, route, mailType, textParams);
  // Only the flag is set now; the date itself follows when the mail is first saved. A date of 0
  // never runs out in `CanReceive`.
  mail->expirationDateEnabled = !Mail::IsIndefinitely(mailType, itemID);
  Work().serverSaveData->mailList.push_back(mail);
  // Without a badge no count is raised here, but the mail is sent all the same.
  if (Work().badge) Work().badge->AddNumUnreadMails(1);
  HadoopLog::Add(HadoopLog::LogType::MailSent, {itemID, numItems, static_cast<int32_t>(route)});
}

// With a key, no mail, count or log entry is made, and the claim leaves out the item and its
// number, so these two have an effect only when the key is empty. A caller that drops the returned
// claim loses the reward. `nullopt` means that the mail is already in the list.
Mail::Claim SendOrClaim(std::string_view key, int32_t itemID, int32_t numItems, Route route, MailType mailType,
                        const MailTextParams& textParams = {}) {
  if (!key.empty()) return AchievementClaim{std::string(key), route, mailType, textParams};
  Send(itemID, numItems, route, mailType, textParams);
  return std::nullopt;
}

// The choice only decides the wording. For `StageFirstClear`, a stage of the Normal category gets
// `StageFirstClearAndDifficultyLevel`, for which `FindWords` adds the level's name as the second
// word.
MailType OfStage(int32_t stageID, MailType withLevel, MailType plain) {
  return Mail::IsNeedStageDifficultyLevel(stageID) ? withLevel : plain;
}

}  // namespace

// The stage goes in slot 0 and the level in slot 1: `FindWords` needs both to find the stage, even
// for the kinds that do not name the level. Slots that are not given are 0.
Mail::Claim Mail::CreateStageFirstClearReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t stageID,
                                              Define::DifficultyLevel level) {
  return SendOrClaim(key, itemID, numItems, Route::StageFirstClear,
                     OfStage(stageID, MailType::StageFirstClearAndDifficultyLevel, MailType::StageFirstClear), {stageID, +level});
}
// The achievement goes in slot 2, behind the pair that finds the stage; the detail text does not
// use it.
void Mail::CreateStageAchievementReward(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level,
                                        int32_t achievementID) {
  Send(itemID, numItems, Route::StageAchivementClear,
       OfStage(stageID, MailType::StageAchievementAndDifficultyLevel, MailType::StageAchievement),
       {stageID, +level, achievementID});
}
Mail::Claim Mail::CreateStageAchievementCompleteReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t stageID,
                                                       Define::DifficultyLevel level) {
  return SendOrClaim(key, itemID, numItems, Route::StageAchivementComplate,
                     OfStage(stageID, MailType::StageAchievementCompleteAndDifficultyLevel, MailType::StageAchievementComplete),
                     {stageID, +level});
}
void Mail::CreateExceededDropItem(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level) {
  Send(itemID, numItems, Route::ExceededDropItem,
       OfStage(stageID, MailType::ExceededDropItemAndDifficultyLevel, MailType::ExceededDropItem), {stageID, +level});
}
void Mail::CreateExceededStageTypeIsItem(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level) {
  Send(itemID, numItems, Route::ExceededStageTypeIsItem,
       OfStage(stageID, MailType::ExceededStageTypeIsItemAndDifficultyLevel, MailType::ExceededStageTypeIsItem),
       {stageID, +level});
}
// The text takes these the other way round: bonus 5 on day 3 is stored as 5, 3 and gives "3" as
// the first word and the bonus's name as the second.
Mail::Claim Mail::CreateLoginBonus(std::string_view key, int32_t itemID, int32_t numItems, int32_t loginBonusID, int32_t day) {
  return SendOrClaim(key, itemID, numItems, Route::LoginBonus, MailType::LoginBonus, {loginBonusID, day});
}
// `FindWords` looks up a status code by `statusPoint`; without such a record the detail text is
// empty.
Mail::Claim Mail::CreateQ7iD(std::string_view key, int32_t itemID, int32_t numItems, int32_t statusPoint) {
  return SendOrClaim(key, itemID, numItems, Route::Q7iD, MailType::Q7iD, {statusPoint});
}
Mail::Claim Mail::CreateChanceGame(std::string_view key, int32_t itemID, int32_t numItems) {
  return SendOrClaim(key, itemID, numItems, Route::ChanceGame, MailType::ChanceGame);
}
void Mail::CreateClubGift(int32_t itemID, int32_t numItems) { Send(itemID, numItems, Route::ClubGift, MailType::ClubGift); }
Mail::Claim Mail::CreateRankingScoreReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t rankingID,
                                           int32_t score) {
  return SendOrClaim(key, itemID, numItems, Route::RankingScoreReward, MailType::RankingScoreReward, {rankingID, score});
}
Mail::Claim Mail::CreateBeginnersGuideReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID) {
  return SendOrClaim(key, itemID, numItems, Route::BeginnersGuide, MailType::BeginnersGuideReward, {missionID});
}
// The number is looked up among the IDs of the guide's sheets, not of its missions, so a sheet's
// ID must be passed. Any other number gives an empty text or the name of the wrong sheet.
Mail::Claim Mail::CreateBeginnersGuideSheetReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID) {
  return SendOrClaim(key, itemID, numItems, Route::BeginnersGuide, MailType::BeginnersGuideSheetReward, {missionID});
}
Mail::Claim Mail::CreateEventCardMissonReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID) {
  return SendOrClaim(key, itemID, numItems, Route::Mission, MailType::EventCardMissionReward, {missionID});
}
// As with the guide, the ID wanted here is that of a sheet.
Mail::Claim Mail::CreateEventCardMissionSheetReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID) {
  return SendOrClaim(key, itemID, numItems, Route::Mission, MailType::EventCardMissionSheetReward, {missionID});
}
void Mail::CreatePowerUpBoard(int32_t itemID, int32_t numItems) {
  Send(itemID, numItems, Route::PowerUpBoard, MailType::PowerUpBoard);
}
// The caller gives the route, so this one kind of mail can be logged under different routes.
void Mail::CreateCharacterLimitBreakMaxConvertedItem(int32_t itemID, int32_t numItems, RewardRoute route) {
  Send(itemID, numItems, route, MailType::CharacterLimitBreakMaxConvertedItem);
}
Mail::Claim Mail::CreatePreregisterReward(std::string_view key, int32_t itemID, int32_t numItems) {
  return SendOrClaim(key, itemID, numItems, Route::PreregisterRewardGet, MailType::PreregisterReward);
}
// `eventID` must be the ID of a ranking: `FindWords` passes it to `GetRankingInfo`.
Mail::Claim Mail::CreateApology(std::string_view key, int32_t itemID, int32_t numItems, int32_t eventID) {
  return SendOrClaim(key, itemID, numItems, Route::Apology, MailType::ApologyOfRanking, {eventID});
}
// The area comes before the stage, because the text of this kind names only the area and takes it
// from slot 0.
void Mail::CreateApologyOfTeamStory(int32_t itemID, int32_t numItems, int32_t areaID, int32_t stageID,
                                    Define::DifficultyLevel level) {
  Send(itemID, numItems, Route::Apology, MailType::ApologyOfTeamStory, {areaID, stageID, +level});
}
// Both IDs are kept with the mail, but this kind falls to the default case of `FindWords`, so its
// text names neither.
void Mail::CreateExceededShopItem(int32_t itemID, int32_t numItems, int32_t shopID, int32_t shopItemID) {
  Send(itemID, numItems, Route::ExceededShopItem, MailType::ExceededShopItem, {shopID, shopItemID});
}
void Mail::CreateDuplicateSecretBookByCharacterRarityUp(int32_t itemID, int32_t numItems, int32_t characterID,
                                                        Define::Rarity rarity) {
  Send(itemID, numItems, Route::CharacterRarityUp, MailType::DuplicateSecretBookByCharacterRarityUp, {characterID, +rarity});
}
void Mail::CreateGachaItem(int32_t itemID, int32_t numItems, int32_t gachaID) {
  Send(itemID, numItems, Route::Gacha, MailType::GachaItem, {gachaID});
}
void Mail::CreateApologyOfStoryMap(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level) {
  Send(itemID, numItems, Route::Apology, MailType::ApologyOfStoryMap, {stageID, +level});
}
Mail::Claim Mail::CreateLeagueSupportReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t leagueID) {
  return SendOrClaim(key, itemID, numItems, Route::LeagueSupportReward, MailType::LeagueSupportReward, {leagueID});
}
// The number is printed as it is, so no record has to be found for it.
Mail::Claim Mail::CreateFriendSupportReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t numInvitedFriends) {
  return SendOrClaim(key, itemID, numItems, Route::FriendSupportReward, MailType::FriendSupportReward, {numInvitedFriends});
}
/// Presents from friends have no kind of mail; it brings its text with it.
void Mail::CreateExceededFriendPresent(int32_t itemID, int32_t numItems) {
  // `Send` appends, so `back()` is this very mail as long as nothing is pushed in between. For
  // `None` the detail text is the message itself; without it the mail would have no detail.
  Send(itemID, numItems, Route::FriendStaminaPresent, MailType::None);
  Work().serverSaveData->mailList.back()->inventoryMessage = Data::GetText("FRIEND_GET_PRESENT", false);
}

bool Mail::IsNeedStageDifficultyLevel(int32_t stageID) {
  const StageCategory category = StageInfo::GetCategory(stageID);
  return category == StageCategory::Normal || category == StageCategory::Pickup;
}

// Either the kind of mail or the type of reward is enough: a character sent as a login bonus
// stays, and so does any item from a gacha. `Send` turns the answer round for
// `expirationDateEnabled`.
bool Mail::IsIndefinitely(Define::MailType mailType, int32_t itemID) {
  if (mailType == MailType::Q7iD || mailType == MailType::PreregisterReward || mailType == MailType::GachaItem) return true;
  switch (Reward::GetType(itemID)) {
    case RewardType::Character:
    case RewardType::Coach:
    case RewardType::Formation:
    case RewardType::Manager:
    case RewardType::Sticker:
    case RewardType::Tactics:
    case RewardType::Diorama: return true;
    default: return false;
  }
}

// The two mailbox settings count only for mails; among missions, stamina and ranking items pass
// whatever the settings say. Characters and boost items stay behind in both places.
bool MultipleReceive::CanReceived(Type type, int32_t itemID) {
  if (Reward::GetType(itemID) == RewardType::Character) return false;
  const auto& settings = Work().localSaveData->mailBox;
  switch (Reward::GetItemType(itemID)) {
    case RewardItemType::BoostItem: return false;
    case RewardItemType::Stamina: return type != Type::Mail || settings.staminaReceiveEnabled;
    // With the setting off, only items with the effect `RankingStamina` stay in the mailbox; other
    // ranking items are still taken. The item's record is read last, only when the answer depends
    // on it.
    case RewardItemType::Ranking:
      return type != Type::Mail || settings.rankingTicketReceiveEnabled ||
             Data::GetItemInfo(itemID)->itemEffectType != Define::ItemEffectType::RankingStamina;
    default: return true;
  }
}

}  // namespace Orvane
