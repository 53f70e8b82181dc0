/*
 * Lists what a character says and plays a chosen line again. ShowLines gathers the lines into
 * f_lines and sets the length of the list; OnScrolling and the button handler then take the row's
 * index as an index into f_lines. A character set before the layout is there is only stored, and
 * OnMenuSpriteSet fills the list for the first time.
 */
#include "screens/profile/CharacterTalk.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "screens/character/CharacterGetDemo.h"
#include "screens/result/ResultExtras.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_team_character_talk",
                           ROW = "MenuPrefabs/Systems/child_scroll_team_character_talk";
constexpr int32_t SCROLL_ITEM_NUM = 6, CHILD_MENU_REPLAY = 0;

/// When a character says it: in the matches of his event, or after matches that end so.
std::string OccasionOf(const CharacterInfo& character, Define::GameResult result) {
  // The event goes before the result, so with an event found a win and a loss bear the same
  // heading.
  if (const EventInfo* event = Data::GetEventInfo(character.eventID)) return event->eventName;
  using enum Define::GameResult;
  return Data::GetText(result == Win ? "CHARACTER_TALK_WIN" : result == Draw ? "CHARACTER_TALK_DRAW" : "CHARACTER_TALK_LOSE", true);
}
}  // namespace

void CharacterTalk::OnAwake() {
  SubScreen::OnAwake();
  SetName("CharacterTalk");
  DisableBase();
}

void CharacterTalk::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }

void CharacterTalk::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT);
  // The priority is handed on only here, so SetDrawPriority has to be called before the layout is
  // set.
  f_sprite->SetDrawPriority(f_drawPriority);
  ShowLines();
  Open();
}

void CharacterTalk::SetCharacter(std::shared_ptr<CharacterEntity> characterEntity) {
  f_characterEntity = std::move(characterEntity);
  if (f_sprite != nullptr) ShowLines();
}

void CharacterTalk::ShowLines() {
  // Starting from nothing, a guest or a character the player does not have ends with no lines, and
  // text_empty is shown instead.
  f_lines.clear();
  const CharacterInfo& info = *f_characterEntity->info();
  // Guests keep to themselves.
  if (Work().serverSaveData->GetCharacterEntity(info.ID) != nullptr && f_characterEntity->provisionalContractEventID < 1) {
    using enum Define::GameResult;
    if (!info.gachaLine.empty()) f_lines.push_back({{}, info.gachaLine});
    // The order here is the order in the list, after the line without a result. With that line,
    // two texts for a win, an empty one for a draw and one for a loss, the list has four rows.
    for (const auto& [result, texts] : {std::pair(Win, &info.rankingWinTexts), std::pair(Draw, &info.rankingDrawTexts),
                                        std::pair(Lose, &info.rankingLoseTexts)})
      for (const std::string& text : *texts)
        if (!text.empty()) f_lines.push_back({result, text});
  }
  f_sprite->SetShown(f_lines.empty(), "text_empty");
  SetList(*f_sprite, ROW, SCROLL_ITEM_NUM, static_cast<int32_t>(f_lines.size()));
}

void CharacterTalk::OnScrolling(MenuSprite* row, int32_t index) {
  // An index outside the lines leaves the row as it is.
  if (index < 0 || index >= std::ssize(f_lines)) return;
  const Line& line = f_lines[static_cast<size_t>(index)];
  row->SetShown(!line.result, "balloon_0");
  row->SetShown(line.result.has_value(), "balloon_1");
  // A line without a result writes an empty heading, so the row cannot keep the one of a line it
  // showed before.
  row->SetText(line.result ? OccasionOf(*f_characterEntity->info(), *line.result) : std::string(), "text_event_name");
  row->SetText(line.text, "text_voice");
}

void CharacterTalk::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                             int32_t groupNo) {
  if (!IsIdle() || buttonName != "button_play" || itemIndex < 0 || itemIndex >= std::ssize(f_lines)) return;
  // The buttons stay off while the scene plays and come back in OnChildMenuExited.
  DisableAllButton();
  const Line& line = f_lines[static_cast<size_t>(itemIndex)];
  // A line about a match is played with its own text. The one without a result starts the joining
  // scene, which gets the ID and rarity but not the text.
  if (line.result)
    CreateChildMenu(AddTask(MakeTask<ResultRivalTalk>(*f_characterEntity->info(), *line.result, line.text)), CHILD_MENU_REPLAY);
  else
    CreateChildMenu(AddTask(MakeTask<CharacterGetDemo>(f_characterEntity->ID(), f_characterEntity->rarity(), false)),
                    CHILD_MENU_REPLAY);
}

void CharacterTalk::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
}

}  // namespace Orvane
