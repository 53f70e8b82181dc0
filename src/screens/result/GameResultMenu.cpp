/*
 * Builds and fills the pages that are shown over the pitch after a match: score, rewards, members
 * with their experience, and feats. OnMenuSpriteSet creates the pages hidden and writes into them
 * from f_rewards and the stage; opening and closing a page then shows and hides it and switches
 * its buttons. Icons share their index with f_rewards.getItemList, and cards and old levels share
 * theirs with f_rewards.characterEntities, so these lists must keep their order. Raising a level
 * cap runs from the card's button through a dialog to OnChildMenuExited, and from there to the
 * server, or to the shop if something is short.
 */
#include "screens/result/GameResultMenu.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Teams.h"
#include "match/hud/ScorePanel.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/Strengthening.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "screens/growth/LevelCapReleaseDialog.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "screens/shop/Shop.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using engine::Numbered;

namespace {

constexpr std::string_view REWARD = "MenuPrefabs/Subs/sub_result_2_", LEVELUP = "MenuPrefabs/Subs/sub_result_3",
                           MISSION = "MenuPrefabs/Subs/sub_result_star", CARD = "MenuPrefabs/Systems/card_result_member",
                           ROW = "MenuPrefabs/Systems/child_scroll_result_reward", ICON = "MenuPrefabs/Systems/child_item_0",
                           GUIDE = "MenuPrefabs/Subs/guide_count_automation", LIST = "scroll_view", BUTTON_ITEM = "button_item_",
                           BUTTON_LEVEL_CAP = "button_level_cap";
// The sound time is counted in calls of UpdateCards, not in seconds.
constexpr int32_t LEVELUP_SOUND_TIME = 16, PRIORITY_ON_PAGE = 100;
/// Of the score, from the lower edge of the screen.
constexpr float PLACE_ABOVE_STAMPS = 742;
const Color COMPLETE(225, 204, 0), BOOSTED(255, 102, 102);

/// Places the sprite at a part of the page, in front of it.
void Put(MenuSprite& sprite, const MenuSprite& page, engine::SceneObject* place) {
  sprite.Hook(place);
  // On the layer of its page, so that the draw priority set next decides what lies in front.
  sprite.SetRenderLayer(page.GetRenderLayer());
  sprite.SetDrawPriority(PRIORITY_ON_PAGE);
}

/// What a level begins with.
int32_t TotalExperience(const CharacterEntity& member, int32_t level) {
  // Row n holds the total at which level n + 1 begins, so ShowExperience passes level - 1 for the
  // lower edge and level for the upper one. The column is the rarity. Outside the table the answer
  // is 0.
  const auto& levels = Data::GetExpTableInfoList();
  const auto row = static_cast<size_t>(level);
  return level < 0 || row >= levels.size() ? 0 : levels[row]->totaldExp[static_cast<size_t>(+member.rarity())];
}

/// Coins and points always tell how many.
bool IsShowItemCountText(const ResultReward& reward) {
  constexpr int32_t COUNTED[] = {Define::ITEM_ID_POINT, Define::ITEM_ID_STAMINA, Define::ITEM_ID_FREE_GAME_MONEY,
                                 Define::ITEM_ID_CHAGED_GAME_MONEY};
  // Other items tell their number from two on, or when a bonus adds to them: a single plain item
  // shows none, but 1 with 1 added shows ×2.
  return std::ranges::find(COUNTED, reward.itemID) != std::end(COUNTED) || reward.numItems > 1 || reward.addItems > 0;
}

}  // namespace

void GameResultMenu::OnAwake() {
  SubScreen::OnAwake();
  SetName("ResultMenu");
  // The pitch is seen behind it, and the bar below belongs to the parent.
  DisableBase();
  f_allButtonDisableInTransition = false;
  // -1 means that the card has not been filled yet. Without it the first UpdateCards would take
  // each member's present level for a rise.
  f_oldLevels.fill(-1);
}

void GameResultMenu::OnLoad() {
  // A prefab newly used for a page, row, icon or card belongs in this list too.
  resourceLoader()->LoadRsPrefab({ScorePanel::LAYOUT, ScorePanel::ROW, REWARD, LEVELUP, MISSION, CARD, ROW, ICON, GUIDE}, this);
}

void GameResultMenu::OnMenuSpriteSet() {
  // The order must follow the MENU_ constants: the index is the place in f_pages and also the
  // group number with which the pages are opened and closed.
  constexpr std::string_view LAYOUTS[MENU_NUM] = {ScorePanel::LAYOUT, REWARD, LEVELUP, MISSION};
  for (int32_t page = 0; page < MENU_NUM; ++page) {
    const auto i = static_cast<size_t>(page);
    f_pages[i] = SetData(LAYOUTS[i], page, 1);
    f_pages[i]->Hide();
  }
  // Without a game there is no score to fill in, but the other pages are still built.
  if (Playing().game) {
    // Below the team that cheers, or right above the stamps that are sent from there.
    const bool stampsSent = Playing().stampMenu != nullptr && !NetworkBattle::GetInstance().IsOpponentGone();
    if (stampsSent) {
      f_pages[MENU_SCORE]->SetAttachMode(AttachMode::Bottom);
      f_pages[MENU_SCORE]->SetPositionOffset({0, PLACE_ABOVE_STAMPS, 0});
    } else {
      f_pages[MENU_SCORE]->SetPositionByRatio({0, -21});
    }
    ScorePanel::Fill(*f_pages[MENU_SCORE], *this);
    ScorePanel::ShowVerdict(*f_pages[MENU_SCORE]);
  }
  // These three write into f_pages, so they must come after the loop that creates the pages.
  ShowStage();
  ShowRewards();
  ShowMembers();
  // The guide belongs to no page. It lies on the layer of the footer and stays the same while the
  // pages change.
  f_automationSprite = graphic()->AddMenuSprite(this);
  f_automationSprite->SetData(GUIDE);
  f_automationSprite->SetRenderLayer(Define::RENDER_LAYER_FOOTER);
  f_automationSprite->SetDrawPriority(Define::DRAW_PRIORITY_FOOTER_OPTION);
  f_automationSprite->SetAttachMode(AttachMode::Bottom);
  f_automationSprite->SetText(Data::GetText("GAME_RESULT_AUTO_GUIDE_TEXT", true), "text_guide");
  f_automationSprite->Hide();
}

// Pages

void GameResultMenu::OnOpen(int32_t groupNo) {
  f_pages[static_cast<size_t>(groupNo)]->Show();
  // Looked up at each opening, so that it tells what f_rewards holds by then.
  if (groupNo == MENU_LEVELUP) ShowNewcomer();
}
void GameResultMenu::OnOpened(int32_t groupNo) {
  EnableButton(groupNo);
  // The cards are sprites of a group of their own, so their buttons do not follow those of the
  // page and have to be switched along with it, here and in OnClose.
  if (groupNo == MENU_LEVELUP) EnableButton(GROUP_CARDS);
}
void GameResultMenu::OnClose(int32_t groupNo) {
  // The buttons go when closing begins, the page itself only when it has ended, in OnClosed.
  DisableButton(groupNo);
  if (groupNo == MENU_LEVELUP) DisableButton(GROUP_CARDS);
}
void GameResultMenu::OnClosed(int32_t groupNo) { f_pages[static_cast<size_t>(groupNo)]->Hide(); }

void GameResultMenu::ShowAutomationGuide(int32_t seconds) {
  f_automationSprite->Show();
  f_automationSprite->SetNumberValue(seconds, AlignmentType::Center, true, "number");
}

void GameResultMenu::HideAutomationGuide() { f_automationSprite->Hide(); }

// Stage and feats

void GameResultMenu::ShowStage() {
  const GameInfo& gameInfo = *Work().gameInfo;
  const StageInfo& stage = *gameInfo.stageInfo();
  MenuSprite &reward = *f_pages[MENU_REWARD], &mission = *f_pages[MENU_MISSION];
  // The strong rivals of an event have a name, their stage has none. Nor has a match between friends.
  std::string name = stage.name;
  // A match between friends takes this name even if its stage has one of its own.
  if (stage.category == StageCategory::Friend) name = Data::GetText("GAME_RESULT_FRIEND", true);
  else if (name.empty() && stage.enemyTeamInfo != nullptr) name = stage.enemyTeamInfo->name;
  reward.SetText(name, "text_stage_name");
  const bool free = gameInfo.victoryConditionInfo.type == Define::VictoryCondition::None;
  reward.SetText(free ? Data::GetText("GAME_NONE", true) : gameInfo.GetVictoryConditionText(), "text_conditions");
  for (const std::string_view part : {"label_conditions", "text_conditions"}) reward.SetShown(!free, part);
  // Only a stage without a victory condition can name a missed character. An ID without data gives
  // null, and the line is left as it is.
  if (const CharacterInfo* missed = free ? Data::GetCharacterInfo(f_rewards.missedCharacterID) : nullptr) {
    reward.SetText(engine::FormatText(Data::GetText("RESULT_CHARACTER_MISSED", true), missed->name), "text_missed");
    reward.Show("text_missed");
  }
  for (int32_t i = 0; i < MatchRewards::ACHIEVEMENT_NUM; ++i) {
    // Rows and stars are named from 1, the arrays count from 0: feat 0 is written to mission_1 and
    // star_on_1.
    const std::string row = Numbered("mission_", i + 1);
    AchievementInfo* info = stage.achievementInfos[0][static_cast<size_t>(i)];
    mission.SetShown(info != nullptr, row);
    if (info != nullptr) mission.SetText(info->GetReplacedText(), {"text_mission", row});
    mission.Hide(Numbered("star_on_", i + 1));
    // Feats the player already had are lit at once. One that is only in newAchieved stays dark
    // until SetLightningOn.
    if (f_rewards.achieved[static_cast<size_t>(i)]) SetAchieve(i);
  }
}

void GameResultMenu::SetAchieve(int32_t index) { MarkAchieved(index, "wait"); }
void GameResultMenu::SetLightningOn(int32_t index) { MarkAchieved(index, "open"); }

// Both ways of lighting a star end here and differ only in the animation: "wait" for a feat that
// was there before, "open" for one that is lit now.
void GameResultMenu::MarkAchieved(int32_t index, std::string_view animation) {
  MenuSprite& mission = *f_pages[MENU_MISSION];
  const std::string star = Numbered("star_on_", index + 1);
  mission.Show(star);
  mission.PlayAnimation(animation, star);
}

void GameResultMenu::SetComplete() {
  // Old and new feats count together: with the first from before and the others new, the page is
  // complete. A single feat in neither list leaves the colour alone.
  for (size_t i = 0; i < f_rewards.achieved.size(); ++i) {
    if (!f_rewards.achieved[i] && !f_rewards.newAchieved[i]) return;
  }
  f_pages[MENU_MISSION]->SetColor(COMPLETE, "parts_complete");
}

// Rewards

void GameResultMenu::ShowRewards() {
  MenuSprite& page = *f_pages[MENU_REWARD];
  const auto num = std::ssize(f_rewards.getItemList);
  // Rounds up to full rows, and never below two. If a row held 5, 11 rewards would need (11 + 4) /
  // 5 = 3 rows, while 3 rewards would still get 2.
  const auto rowNum = std::max<int64_t>((num + ICONS_PER_ROW - 1) / ICONS_PER_ROW, 2);
  const MenuSprites rows = SetList(page, ROW, static_cast<int32_t>(rowNum), static_cast<int32_t>(rowNum), LIST, GROUP_REWARDS);
  page.SetShown(num == 0, "index_none");
  // Empty places would promise something.
  for (int32_t i = 0; num == 0 && i < ICONS_PER_ROW; ++i)
    for (const auto& row : rows) row->Hide(Numbered("place_", i));
  // Hides the buttons behind the last reward. With 5 to a row, 7 rewards in two rows leave 7, 8
  // and 9, which are buttons 2 to 4 of row 1.
  for (int64_t i = num; i < rowNum * ICONS_PER_ROW; ++i)
    rows[static_cast<size_t>(i / ICONS_PER_ROW)]->Hide(Numbered(BUTTON_ITEM, i % ICONS_PER_ROW));
  for (int64_t i = 0; i < num; ++i) {
    const ResultReward& reward = f_rewards.getItemList[static_cast<size_t>(i)];
    // One icon for each reward, in the same order: ShowItem and the tap on a place both use the
    // index for the icon and for the reward.
    MenuSprite& icon = *f_itemIconSprites.emplace_back(graphic()->AddMenuSprite(this));
    icon.SetData(ICON);
    Put(icon, page,
        rows[static_cast<size_t>(i / ICONS_PER_ROW)]->GetGameObject({"null_item", Numbered(BUTTON_ITEM, i % ICONS_PER_ROW)}));
    SetItemIcon(icon, reward.itemID);
    // A forced bonus counts as boosted even if nothing was added. The bonus label still needs a
    // visible number beside it.
    const bool counted = IsShowItemCountText(reward), boosted = reward.forceBonus || reward.addItems > 0;
    // The number includes the bonus: 3 with 2 added reads ×5.
    icon.SetText(engine::FormatText("×{0:N0}", reward.numItems + reward.addItems), "text_item_count");
    icon.SetShown(counted, "text_item_count");
    icon.SetShown(counted && boosted, "text_item_count_bonus");
    icon.SetText(Data::GetText(reward.itemID == Define::ITEM_ID_POINT ? "RESULT_BONUS_SKILL" : "RESULT_BONUS_SPECIAL", true),
                 "text_item_count_bonus");
    if (boosted) icon.SetColor(BOOSTED, "text_item_count");
    icon.SetShown(reward.mailed, "mail");
    // Everything is prepared here, but the icon appears only when ShowItem is called for it.
    icon.Hide();
  }
}

// The index must lie within f_rewards.getItemList; it is not checked here.
void GameResultMenu::ShowItem(int32_t index) {
  MenuSprite& icon = *f_itemIconSprites[static_cast<size_t>(index)];
  icon.Show();
  icon.PlayAnimation(ANIMATION_NAME_OPEN);
  // The page's own note about mail comes with the first mailed reward, not before it.
  if (f_rewards.getItemList[static_cast<size_t>(index)].mailed) f_pages[MENU_REWARD]->Show("mail");
  SOUND::SE().PLAY(Define::SE::MinigameBonusA);
}

void GameResultMenu::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                              int32_t groupNo) {
  SubScreen::OnScrollButtonDecidedEnd(itemIndex, buttonName, spriteIndex, groupNo);
  if (!buttonName.starts_with(BUTTON_ITEM) || IsBusy() || IsClosing(MENU_REWARD)) return;
  // The list gives the row, and the last character of the name the place in it: with 5 to a row,
  // button_item_2 in row 1 is reward 7. This reads one digit, so a row can have at most ten
  // places.
  const auto item = static_cast<size_t>(itemIndex * ICONS_PER_ROW + (buttonName.back() - '0'));
  // A place without a reward, or one whose icon has not appeared yet, opens no detail.
  if (item >= f_itemIconSprites.size() || !f_itemIconSprites[item]->IsShown()) return;
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_rewards.getItemList[item].itemID)), CHILD_MENU_REWARD_DETAIL);
}

// Members

void GameResultMenu::ShowMembers() {
  MenuSprite& page = *f_pages[MENU_LEVELUP];
  // Empty places in the team get a card too, which is then hidden. So card i remains member i, and
  // a tapped card leads to the right member.
  f_cardSprites = SetData(std::vector<std::string_view>(f_rewards.characterEntities.size(), CARD), GROUP_CARDS);
  for (size_t i = 0; i < f_cardSprites.size(); ++i) {
    const auto& member = f_rewards.characterEntities[i];
    MenuSprite& card = *f_cardSprites[i];
    if (member == nullptr) {
      card.Hide();
      continue;
    }
    Put(card, page, page.GetGameObject(Numbered("card_", static_cast<int64_t>(i))));
    SetPicture(card, IconOf(member->ID()), "character");
    card.SetText(member->info() == nullptr ? std::string_view() : std::string_view(member->info()->name), "text_name");
    const int32_t gained = f_rewards.getExperiences[i];
    card.SetText(gained > 0 ? "+" + std::to_string(gained) : std::string(), "text_get_exp");
    card.Hide("telop_levelup");
  }
  UpdateCards();
}

/// Whoever has joined stands outside the team until somebody puts him in.
void GameResultMenu::ShowNewcomer() {
  const auto& joined = f_rewards.afterAcquisitionInfo.characterList;
  // Only the first of the list is looked at, and only if the player did not have this character
  // before. Otherwise the newcomer part is hidden.
  const bool isNew = !joined.empty() && joined.front().firstGet;
  const CharacterInfo* newcomer = isNew ? Data::GetCharacterInfo(joined.front().ID) : nullptr;
  MenuSprite& page = *f_pages[MENU_LEVELUP];
  page.SetShown(newcomer != nullptr, "newcomer");
  if (newcomer == nullptr) return;
  page.SetText(engine::FormatText(Data::GetText("RESULT_CHARACTER_JOINED", true), newcomer->name), "text_newcomer");
}

void GameResultMenu::UpdateCards() {
  // Falls by one with each call. After a sound in call 1, calls 2 to 16 are silent, and call 17
  // may sound again.
  if (f_levelupCount > 0) --f_levelupCount;
  for (size_t i = 0; i < f_cardSprites.size(); ++i) {
    if (f_rewards.characterEntities[i] == nullptr) continue;
    const CharacterEntity& member = *f_rewards.characterEntities[i];
    MenuSprite& card = *f_cardSprites[i];
    ShowExperience(card, member);
    // Stores the present level and compares it with the one before, so a rise from 12 to 13 is
    // announced once. The next call finds 13 on both sides.
    const int32_t old = std::exchange(f_oldLevels[i], member.level());
    if (old == -1 || old == member.level()) continue;
    card.Show("telop_levelup");
    // The sign is already shown at this point; only the sound is held back. Several members who
    // rise in the same call thus make one sound.
    if (f_levelupCount > 0) continue;
    SOUND::SE().PLAY(Define::SE::Levelup);
    f_levelupCount = LEVELUP_SOUND_TIME;
  }
}

void GameResultMenu::ShowExperience(MenuSprite& card, const CharacterEntity& member) const {
  card.SetText(std::to_string(member.level()), "text_level_numer");
  card.SetText(std::to_string(member.maxLevel()), "text_level_denom");
  // When the cap can be raised, the button takes the place of the gained experience. In the
  // tutorial it is not offered.
  const bool full = GetLevelCapRelease(member) != nullptr && Work().gameInfo->stageInfo()->category != StageCategory::Tutorial;
  card.SetShown(full, BUTTON_LEVEL_CAP);
  card.SetShown(!full, "text_get_exp");
  if (member.exp() >= member.maxExp()) {
    // A dash means that the level cap can still go up, MAX that it has reached its highest value.
    card.SetText(member.levelCap() < Define::CHARACTER_LEVEL_CAP_MAX ? "-" : "MAX", "text_exp");
    return card.SetSliderValue(0, "slider_exp");
  }
  // If the level begins at 400 and the next at 600, a member with 450 has lower 400, span 200 and
  // reached 50: the card shows 50/200 and a quarter of the bar.
  const int32_t lower = TotalExperience(member, member.level() - 1), span = TotalExperience(member, member.level()) - lower;
  const int32_t reached = member.exp() - lower;
  card.SetText(std::to_string(reached) + "/" + std::to_string(span), "text_exp");
  // Past the end of the table the upper total is 0 and the span not positive. The bar then stays
  // empty instead of dividing by it.
  card.SetSliderValue(span < 1 ? 0 : static_cast<float>(reached) / static_cast<float>(span), "slider_exp");
}

// Higher levels

void GameResultMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  SubScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName != BUTTON_LEVEL_CAP || IsBusy()) return;
  // Kept because the answer comes later, in OnChildMenuExited, and the steps after it need the
  // same member.
  f_levelCapReleaseIndex = static_cast<size_t>(spriteIndex);
  ConfirmLevelCapRelease();
}

void GameResultMenu::ConfirmLevelCapRelease() {
  const CharacterEntity& member = *f_rewards.characterEntities[f_levelCapReleaseIndex];
  const LevelCapInfo* step = GetLevelCapRelease(member);
  if (step != nullptr)
    f_question = CreateChildMenu(AddTask(MakeTask<LevelCapReleaseDialog>(member.maxLevel(), step->releaseLevel, step->money)),
                                 CHILD_MENU_LEVELCAP_RELEASE);
}

void GameResultMenu::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // Both questions share f_question, and the number of the closed menu tells which one was
  // answered. The answer is read first, because ReleaseLevelCap may put the question about a
  // shortage in its place.
  const bool agreed = f_question != nullptr && f_question->GetSelectedButton() == Dialog::Button::Yes;
  if (childMenuNo == CHILD_MENU_LEVELCAP_RELEASE && agreed) ReleaseLevelCap();
  // This relies on a release being there: the shortage is asked about only after ReleaseLevelCap
  // has found one for the same member.
  if (childMenuNo == CHILD_MENU_SHORTAGE && agreed) CallShop(GetShopPageFor(*GetLevelCapRelease(*f_rewards.characterEntities[f_levelCapReleaseIndex])));
  if (childMenuNo != CHILD_MENU_SHOP) return;
  Screens().interruptShop = nullptr;
  // The callback is taken out before it runs, so one that opens the shop again can leave a new
  // callback without losing it.
  std::exchange(f_shopEnded, {})();
}

void GameResultMenu::ReleaseLevelCap() {
  CharacterEntity& member = *f_rewards.characterEntities[f_levelCapReleaseIndex];
  const LevelCapInfo* step = GetLevelCapRelease(member);
  if (step == nullptr) return;
  // An empty text means that nothing is short. Otherwise the text is the question, and a yes leads
  // to the shop; the cap is not raised by itself afterwards.
  if (const std::string shortage = GetLevelCapShortage(*step); !shortage.empty()) {
    f_question = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(shortage)), CHILD_MENU_SHORTAGE);
    return;
  }
  // Set until the server has answered, and cleared on failure as well as success.
  f_saving = true;
  // The member is captured by reference and must live in f_rewards until the answer comes. Its cap
  // is raised only after the server has agreed, so a failure leaves the card as it was.
  ConnectServer(Network::MakeRequest<Network::Connector::LevelCapRelease>(member.ID()), CallbackMethodConnectEnded::Weak(this, [this, &member](bool success, auto&&...) {
    f_saving = false;
    if (!success) return;
    SOUND::SE().PLAY(Define::SE::LevelcapUnlock);
    // The page shows copies.
    member.SetLevelCap(member.levelCap() + 1);
    // Brings the new highest level and the state of the button onto the card. The level itself has
    // not changed, so no rise is announced.
    UpdateCards();
    if (Header* header = Work().header) header->Update();
  }));
}

void GameResultMenu::CallShop(int32_t pageNo, CallbackMethodClosed ended) {
  // Kept until the shop closes; OnChildMenuExited then clears interruptShop first and calls it.
  f_shopEnded = std::move(ended);
  Screens().interruptShop =
      CreateChildMenu(AddTask(MakeTask<Shop>(Define::SHOP_ID_VELQUINMART, pageNo)), CHILD_MENU_SHOP);
}

}  // namespace Orvane
