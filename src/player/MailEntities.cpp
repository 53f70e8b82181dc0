/*
 * Holds a reward that waits to be taken, and words its title and detail from the master data. The
 * instance getters keep their text and call the static versions, which work without a mail. For
 * the detail, the template of the kind is looked up and `FindWords` turns the first two numbers
 * into at most two words for it. An empty text is not kept, so the next call tries again.
 */
#include "player/MailEntities.h"

#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Gachas.h"
#include "masterdata/Growth.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/Reward.h"

#include <algorithm>

namespace Orvane {

// Delegates with -1, the ID of an unsaved mail. The enums are stored as plain numbers;
// `GetDetailText` casts the kind back.
MailEntity::MailEntity(int32_t itemID, int32_t numItems, RewardRoute route, Define::MailType mailType,
                       const MailTextParams& textParams)
    : MailEntity(-1) {
  this->itemID = itemID;
  this->numItems = numItems;
  this->route = +route;
  this->mailType = +mailType;
  for (size_t i = 0; i < textParams.size(); ++i) this->textParams[i] = textParams[i];
}

// The second of expiry still counts: with a date of 1000 the mail is open at 1000 and closed at
// 1001.
bool MailEntity::CanReceive() const {
  return receivedDate == 0 && (expirationDate == 0 || expirationDate >= Work().GetUnixTime());
}

// Once made, the text is kept, so a later change of the item or its number does not show in it.
const std::string& MailEntity::GetTitleText() {
  if (f_title.empty()) f_title = GetTitleText(itemID, numItems);
  return f_title;
}

const std::string& MailEntity::GetDetailText() {
  if (f_detail.empty()) {
    // The static version takes a plain array, so the tracked values are copied out first.
    MailTextParams params;
    std::ranges::copy(textParams, params.begin());
    f_detail = GetDetailText(static_cast<Define::MailType>(mailType.value()), params, inventoryMessage.value());
  }
  return f_detail;
}

// Characters have their own template with four places: name, subtitle, rarity and number. Other
// rewards fill two, name and number.
std::string MailEntity::GetTitleText(int32_t itemID, int32_t numItems) {
  const std::string count = engine::ToText(numItems, "N0");
  if (Reward::GetType(itemID) != RewardType::Character) {
    const std::string name = Reward::GetName(itemID);
    if (name.empty()) return {};
    return Data::ReplaceText(Data::ReplaceText(Data::GetText("MAIL_TITLE_DEFAULT", false), 0, name), 1, count);
  }
  const CharacterInfo* character = Data::GetCharacterInfo(itemID);
  if (character == nullptr) return {};
  // A negative rarity becomes a huge `size_t`, so the single bound check below covers both ends of
  // `RARITY_NAMES`.
  const auto rarity = static_cast<size_t>(character->rarity);
  std::string text = Data::ReplaceText(Data::GetText("MAIL_TITLE_CHARACTER", false), 0, character->fullName);
  // Few have one.
  text = Data::ReplaceText(text, 1, character->subtitle.empty() ? "" : " " + character->subtitle);
  text = Data::ReplaceText(text, 2, rarity < std::size(RARITY_NAMES) ? RARITY_NAMES[rarity] : "");
  return Data::ReplaceText(text, 3, count);
}

namespace {

/// What fills a mail's text. Nothing when a record is missing: half a text would mislead.
struct MailWords {
  // Handed to the template in this order, whatever the order of the numbers behind them.
  std::string first, second;
};

// What the two numbers mean depends on the kind: IDs, a level, a day, a score or a plain count.
std::optional<MailWords> FindWords(Define::MailType mailType, int32_t param0, int32_t param1) {
  // `name` is a pointer to a member, so one helper serves records of different types and checks
  // each for null.
  const auto nameOf = [](const auto* info, auto name, std::string second = {}) -> std::optional<MailWords> {
    if (info == nullptr) return std::nullopt;
    return MailWords{info->*name, std::move(second)};
  };
  // The result may be a reference, as `front()` gives it, so the null for a failed search is
  // static: a local would be gone on return.
  const auto firstWith = [](const auto& list, int32_t ID) -> decltype(list.front()) {
    const auto found = std::ranges::find_if(list, [ID](const auto* info) { return info->ID == ID; });
    static std::remove_cvref_t<decltype(list.front())> none = nullptr;
    return found == list.end() ? none : *found;
  };
  // A lambda, so that the lookup runs only for kinds whose numbers are a stage and a level.
  const auto stage = [&] { return Data::GetStageInfo(param0, static_cast<Define::DifficultyLevel>(param1)); };
  using enum Define::MailType;
  switch (mailType) {
    case StageFirstClear:
    case StageAchievementComplete:
    case StageAchievement:
    case ExceededDropItem:
    case ExceededStageTypeIsItem: return nameOf(stage(), &StageInfo::name);
    case StageFirstClearAndDifficultyLevel:
    case StageAchievementCompleteAndDifficultyLevel:
    case StageAchievementAndDifficultyLevel:
    case ExceededDropItemAndDifficultyLevel:
    case ExceededStageTypeIsItemAndDifficultyLevel:
    case ApologyOfStoryMap:
      return nameOf(stage(), &StageInfo::name, Data::GetListText(Data::ListType::DifficultyLevel, param1));
    case LoginBonus: {
      const LoginBonusInfo* bonus = Data::GetLoginBonusInfo(param0);
      return bonus == nullptr ? std::nullopt : std::optional(MailWords{engine::ToText(param1), bonus->name});
    }
    case Q7iD: return nameOf(Data::GetQ7iDInfo(param0), &Q7iDInfo::statusCode);
    case RankingScoreReward: return nameOf(Data::GetRankingInfo(param0), &RankingInfo::name, engine::FormatText("{0:N0}", param1));
    case ApologyOfRanking: return nameOf(Data::GetRankingInfo(param0), &RankingInfo::name);
    case BeginnersGuideReward:
    case EventCardMissionReward: {
      MissionInfo* mission = Data::GetMissionInfo(param0);
      if (mission == nullptr) return std::nullopt;
      // A missing sheet only leaves the second word empty; a missing mission gives up the whole
      // text.
      MailWords words{mission->GetReplacedTitle(), {}};
      if (mailType == EventCardMissionReward)
        if (const auto* sheet = firstWith(Data::GetEventCardMissionSheetInfoList(), mission->beginnersGuideSheetID))
          words.second = sheet->sheetName;
      return words;
    }
    case BeginnersGuideSheetReward:
      return nameOf(firstWith(Data::GetBeginnersGuideSheetInfoList(), param0), &BeginnersGuideSheetInfo::name);
    case EventCardMissionSheetReward:
      return nameOf(firstWith(Data::GetEventCardMissionSheetInfoList(), param0), &EventCardMissionSheetInfo::sheetName);
    case ApologyOfTeamStory: return nameOf(Data::GetAreaInfo(param0), &AreaInfo::name);
    case LeagueSupportReward: return nameOf(Data::GetLeagueMatchInfo(param0), &LeagueMatchInfo::name);
    case GachaItem: return nameOf(Data::GetGachaInfo(param0), &GachaInfo::name);
    case FriendSupportReward: return MailWords{engine::ToText(param0), {}};
    // Kinds that need no words, such as `ChanceGame`, end here. Empty words, unlike `nullopt`,
    // still let their template be shown.
    default: return MailWords{};
  }
}

}  // namespace

std::string MailEntity::GetDetailText(Define::MailType mailType, const MailTextParams& textParams,
                                      std::string_view inventoryMessage) {
  if (mailType == Define::MailType::None) return std::string(inventoryMessage);
  const MailInfo* mail = mailType == Define::MailType::Debug ? nullptr : Data::GetMailInfo(mailType);
  // Words are sought only when the mail's own record exists, so set `words` also prove that `mail`
  // is not null below.
  const auto words = mail == nullptr ? std::nullopt : FindWords(mailType, textParams[0], textParams[1]);
  return words ? engine::FormatText(mail->detail, words->first, words->second) : std::string();
}

}  // namespace Orvane
