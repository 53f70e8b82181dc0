/*
 * Brings both teams' figures on stage before a match and, where balloons are wanted, lets the two
 * captains speak. OnLoad picks the talk files and hands the figures to a MatchTalkFigure task,
 * OnLoaded reads one line for each side, and OnMenuSpriteSet prepares the balloons hidden.
 * OnUpdate waits until balloons and figures are both ready, starts the scene and ends the screen
 * when the scene has finished. Without balloons the same path runs with the text steps skipped.
 */
#include "match/show/MatchTalk.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "figures/CharacterFigure.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/SheetEx.h"
#include "masterdata/Texts.h"
#include "match/play/Character.h"
#include "match/play/Playing.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;

namespace {

/// Plain and shouted.
constexpr std::string_view BALLOONS[] = {"MenuPrefabs/Effects/effect_game_balloon_talk_normal",
                                         "MenuPrefabs/Effects/effect_game_balloon_talk_spike"};
/// A balloon has a tail on either side: that of the other speaker goes.
constexpr std::string_view NAMES[] = {"text_name_left", "text_name_right"}, TEXTS[] = {"text_talk_left", "text_talk_right"},
                           OTHERS[] = {"right", "left"};
constexpr int32_t COMMON_TALK_NUM = 3, DRAW_PRIORITY = 600;

}  // namespace

void MatchTalk::OnAwake() {
  SubScreen::OnAwake();
  SetName("MatchTalkPlayer");
  DisableBase();
}

bool MatchTalk::CheckShowBalloon() const {
  const GameInfo& gameInfo = *Work().gameInfo;
  const StageCategory category = gameInfo.stageInfo()->category;
  return gameInfo.formMatchInfo.type == Define::FormMatchType::Match && category != StageCategory::Tutorial &&
         category != StageCategory::DayOfWeek;
}

void MatchTalk::OnLoad() {
  // Decided once and kept, because each later step has to take the same branch. The figures are
  // loaded in either case.
  f_showBalloonWindow = CheckShowBalloon();
  CreateFigure();
  if (!f_showBalloonWindow) return;
  const std::vector<int32_t> talkIDs = GetTalkIDs();
  // The number of IDs tells the kinds apart: one for a dialogue shared by both captains, two for
  // separate talks.
  f_special = talkIDs.size() == 1;
  const std::string_view folder = f_special ? Define::DIRECTORY_MATCH_TALK_SPECIAL : Define::DIRECTORY_MATCH_TALK_COMMON;
  // With {7, 4} the enemy reads "talk_7" and the player "talk_4"; with a single {9} both sides
  // read "talk_9".
  for (const Team team : {Team::Player, Team::Enemy})
    f_binaryNames[team] = std::string(folder) + "talk_" + ToText(talkIDs[f_special || team == Team::Enemy ? 0 : 1]);
  for (const std::string& name : f_binaryNames) resourceLoader()->LoadRsBinary(name, this);
  resourceLoader()->LoadRsPrefab({BALLOONS[0], BALLOONS[1]}, this);
}

/// Captains who have nothing of their own to say share one talk.
std::vector<int32_t> MatchTalk::GetTalkIDs() const {
  for (const SpecialMatchTalkInfo* info : Data::GetSpecialMatchTalkInfoList()) {
    // The match depends on the side: B must be the player's captain and A the enemy's. The same
    // pair the other way round needs its own record.
    if (info->characterBid == f_captainIDs[Team::Player] && info->characterAid == f_captainIDs[Team::Enemy]) return {info->ID};
  }
  // Slot 0 is the enemy's and slot 1 the player's. A captain without a record keeps ID 0, the
  // shared talk.
  std::vector<int32_t> talkIDs{0, 0};
  for (const CommonMatchTalkInfo* info : Data::GetCommonMatchTalkInfoList()) {
    // Two separate tests, not an else, since both teams can have the same captain and then both
    // slots need the ID.
    if (info->characterId == f_captainIDs[Team::Enemy]) talkIDs[0] = info->ID;
    if (info->characterId == f_captainIDs[Team::Player]) talkIDs[1] = info->ID;
  }
  return talkIDs;
}

void MatchTalk::CreateFigure() {
  std::array<MatchTalkFigure::Figures, MatchTalkFigure::Num> figures;
  for (const Team team : {Team::Player, Team::Enemy}) {
    const GameTeam side = team == Team::Player ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
    // The captain goes to the front and the others keep their order: A, B, C with B as captain
    // becomes B, A, C. The position decides the place on the stage.
    for (const engine::Ref<Character>& character : Playing().charactersOf(side))
      figures[team].insert(character->IsCaptain() ? figures[team].begin() : figures[team].end(),
                           engine::Ref<CharacterFigure>(character->GetFigure()));
  }
  // Not copied: the characters' own figures are lent to the stage and have to be given back
  // afterwards.
  LoadFigures(std::move(figures), false);
}

MatchTalkFigure& MatchTalk::LoadFigures(std::array<MatchTalkFigure::Figures, MatchTalkFigure::Num> figures, bool copied) {
  f_matchTalkFigure = AddTask(MakeTask<MatchTalkFigure>());
  f_matchTalkFigure->Load(std::move(figures), {copied, copied});
  return *f_matchTalkFigure;
}

// The speaker indexes the character list of the file, the entry its texts and balloon kinds. The
// two differ in common talks, where speaker 0 goes with any entry.
MatchTalk::Line MatchTalk::ReadLine(Team team, int32_t speaker, int32_t entry) const {
  const SheetEx sheet(f_binaryNames[team]);
  const CharacterInfo* info = Data::GetCharacterInfo(sheet.GetInteger(0, "CHARACTER_ID", speaker));
  // The shared talk names nobody.
  if (info == nullptr) info = Data::GetCharacterInfo(f_captainIDs[team]);
  std::string text = sheet.GetString(0, "TEXT", entry);
  // An unknown speaker or an empty text gives an empty line in a plain balloon.
  if (info == nullptr || text.empty()) return {};
  return {info->name, std::move(text), sheet.GetInteger(0, "BALLOON", entry) == 1};
}

void MatchTalk::OnLoaded() {
  if (!f_showBalloonWindow) return;
  for (const Team team : {Team::Player, Team::Enemy}) {
    // In a dialogue entry 0 is the enemy's and entry 1 the player's, like A and B in its record.
    // In a common talk a label index set beforehand wins over the random choice.
    const int32_t entry = f_special                       ? (team == Team::Player ? 1 : 0)
                          : f_talkLabelIndexes[team] != -1 ? f_talkLabelIndexes[team]
                                                           : Random::NextInt(COMMON_TALK_NUM - 1, 0);
    f_lines[team] = ReadLine(team, f_special ? entry : 0, entry);
  }
  // The lines are copies by now, so the files can go. A dialogue has its one file loaded twice and
  // released twice.
  for (const std::string& name : f_binaryNames) resourceLoader()->UnloadRsBinary(name, this);
}

void MatchTalk::OnMenuSpriteSet() {
  if (f_showBalloonWindow) {
    // The flag serves as the index: false takes the plain balloon, true the shouted one.
    const auto sprites = SetData(NameList{BALLOONS[f_lines[Team::Player].shouted], BALLOONS[f_lines[Team::Enemy].shouted]});
    for (const Team team : {Team::Player, Team::Enemy}) {
      MenuSprite* sprite = f_sprites[team] = sprites[team];
      sprite->SetDrawPriority(DRAW_PRIORITY);
      sprite->SetText(f_lines[team].speaker, NAMES[team]);
      sprite->SetText(f_lines[team].text, TEXTS[team]);
      sprite->Hide(OTHERS[team]);
      // Hidden as a whole until OnOpen, as the hook objects belong to panels that may not exist
      // yet.
      sprite->Hide();
    }
  }
  f_ready = true;
}

void MatchTalk::OnUpdate() {
  SubScreen::OnUpdate();
  if (!f_begun) {
    // The balloons and the figure scene finish loading independently; starting with one of them
    // missing would hook to panels that are not there.
    f_begun = f_ready && f_matchTalkFigure->IsReady();
    if (!f_begun) return;
    // Opening leads to OnOpen, which starts the figures itself; without balloons they are started
    // directly.
    if (f_showBalloonWindow) Open();
    else f_matchTalkFigure->Play();
  } else if (!f_ended && f_matchTalkFigure->IsFinished()) {
    // Set first so that Leave and the closing run once, although the scene goes on reporting that
    // it is finished.
    f_ended = true;
    f_matchTalkFigure->Leave();
    f_showBalloonWindow ? Close(true) : Exit();
  }
}

void MatchTalk::OnOpen(int32_t groupNo) {
  for (const Team team : {Team::Player, Team::Enemy}) {
    f_sprites[team]->Show();
    f_sprites[team]->Hook(f_matchTalkFigure->GetBalloonHookObject(team));
  }
  f_matchTalkFigure->Play();
  SubScreen::OnOpen(groupNo);
}

}  // namespace Orvane
