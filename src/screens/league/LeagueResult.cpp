/*
 * Shows what a league match has brought: a row for each kind of bonus, the points added, the new
 * total and the change of place. The rows come from f_score, while total, rank and whether the
 * event had closed come from the server's answer in f_gameEnd. All of it is filled in once the
 * layout is there, and then the menu opens.
 */
#include "screens/league/LeagueResult.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GameEnd.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/CharacterEntity.h"
#include "player/Ranking.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

#include <numeric>

namespace Orvane {

using engine::FormatText;
using engine::ToText;

namespace {
constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_result_ranking_ver2";

/// Who has brought how much.
std::string DetailOfMembers(const LeagueScore& score) {
  std::string text;
  // Without a game there are no names; the empty text makes the row fall back to its general
  // description.
  if (!Playing().game) return text;
  const auto& members = Playing().game->GetTeamParam(WorkArea::GetMyTeam())->characterEntities;
  // Both lists go by the same index. Points of 120, 0 and 80 for A, B and C give "A 120, C 80".
  for (size_t i = 0; i < score.members.size(); ++i)
    if (score.members[i] > 0 && members[i] != nullptr)
      text += (text.empty() ? "" : ", ") + members[i]->info()->name + " " + ToText(score.members[i]);
  return text;
}
}  // namespace

void LeagueResult::OnAwake() {
  Menu::OnAwake();
  SetName("LeagueResult");
  ChangeMenuType(MenuType::SubScreen);
  // The pitch is seen behind it.
  DisableBase();
}

void LeagueResult::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
  // Requested under the same condition under which OnMenuSpriteSet uses it.
  if (f_score.pickedUp > 0) resourceLoader()->LoadRsTexture(ItemGimmick::GetIconTextureFileName(f_score.pickedUpItemID), this);
}

void LeagueResult::OnMenuSpriteSet() {
  MenuSprite& sprite = *SetData(LAYOUT, 0, 1);
  // The position in this list is the number of the button in the layout. The item bonus has to
  // stay fifth, as the icon below is put on "button_bonus_4".
  const struct {
    const char* title;
    int32_t points;
    std::string detail;  ///< unless its title's own text tells it
  } rows[] = {
      {"RANKING_BATTLE_RESULT_BASE_POINT", f_score.base},
      {"RANKING_BATTLE_RESULT_SCORE_BONUS", f_score.goals},
      {"RANKING_BATTLE_RESULT_TOTAL_POWER_BONUS", f_score.specialMoves},
      {"RANKING_BATTLE_RESULT_MEMBER_BONUS", std::accumulate(f_score.members.begin(), f_score.members.end(), 0), DetailOfMembers(f_score)},
      {"RANKING_BATTLE_RESULT_ITEM_BONUS", f_score.items + f_score.pickedUp},
      {"RANKING_BATTLE_RESULT_TIME_BONUS", f_score.time},
  };
  for (size_t i = 0; i < std::size(rows); ++i) {
    const std::string row = "button_bonus_" + ToText(i);
    sprite.SetText(Data::GetText(rows[i].title, true), {"text_bonus", row});
    // A row without a detail of its own takes the text whose key is its title with "_DETAIL"
    // added.
    sprite.SetText(rows[i].detail.empty() ? Data::GetText(std::string(rows[i].title) + "_DETAIL", true) : rows[i].detail,
                   {"text_detail", row});
    sprite.SetText(FormatText("{0:#,0}pt", rows[i].points), {"text_value", row});
  }
  const PartAddress item("texture_item", "button_bonus_4");
  sprite.SetShown(f_score.pickedUp > 0, item);
  if (f_score.pickedUp > 0) sprite.SetTexture(ItemGimmick::GetIconTextureFileName(f_score.pickedUpItemID), item);
  const bool closed = f_gameEnd.rankingClosed;
  sprite.SetShown(closed, "guide");
  sprite.SetText(Data::GetText("RANKING_BATTLE_CLOSED_POINT_MESSAGE", true), {"text_message", "guide"});
  // When the event had closed, the rows still show what was achieved, but nothing is added.
  // Otherwise a sum of 12500 reads "+12,500".
  sprite.SetText(closed ? "+0" : FormatText("+{0:#,0}", f_score.total()), "number_point_puls");
  sprite.SetText(FormatText("{0:#,0}", f_gameEnd.rankingTotalScore), "number_point");
  ShowPlace(sprite, f_gameEnd);
  Open();
}

void LeagueResult::ShowPlace(MenuSprite& sprite, const Network::Connector::GameEnd& gameEnd) {
  // Relies on the ranking still holding the rank from before the match. One that isn't found
  // counts as rank 0, which is shown as "-".
  const auto ranking = Ranking::Find(Work().gameInfo->rankingID);
  const int32_t old = ranking == nullptr ? 0 : ranking->rank, now = gameEnd.rankingRank;
  sprite.SetText(now < 1 ? "-" : ToText(now), "number_ranking");
  sprite.SetText(old < 1 ? "-" : ToText(old), "number_ranking_change");
  // A smaller number is a better place, and below 1 means none. From none to 40 or from 40 to 35
  // is better, from 35 to 40 is worse. An unchanged place, or no points in total, is neither and
  // gets the third sound.
  const bool better = now > 0 && gameEnd.rankingTotalScore > 0 && (old < 1 || now < old);
  sprite.SetShown(better, "rank_up");
  const bool worse = old > 0 && now > old && gameEnd.rankingTotalScore > 0;
  SOUND::SE().PLAY(better ? Define::SE::SpecialmoveSuccess : worse ? Define::SE::EmotionSad : Define::SE::EmotionUpset);
}

}  // namespace Orvane
