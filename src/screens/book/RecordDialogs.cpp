/*
 * Shows two dialogs over one base: a ranking with place, points and boss count, and an event with
 * up to twelve stories. The base loads the banner in OnLoad and sets it in OnMenuSpriteSet; the
 * derived dialogs call it first, then fill in their own data and open. A touch on a story button
 * ends in Replay, which starts a StoryPlayer and holds the buttons until it has ended; other
 * buttons go on to Dialog.
 */
#include "screens/book/RecordDialogs.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "script/story/StoryPlayer.h"
#include "ui/DialogLooks.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view BUTTON_OPENING = "button_1", BUTTON_FINISH = "button_2";
// A button's place here is its story's place in scriptIDs, so the order matters.
constexpr std::array<std::string_view, EventRecordData::STORY_NUM_MAX> STORY_BUTTONS{
    "button_1", "button_2", "button_3", "button_4",  "button_5",  "button_6",
    "button_7", "button_8", "button_9", "button_10", "button_11", "button_12"};
constexpr Dialog::ButtonInfo BUTTONS[] = {{Dialog::Button::Close, "button_close"}};
constinit const DialogLook RANKING_LOOK{.name = "RecordRankingBattleDialog", .objectName = "RecordRankingBattleDialog", .layout = "MenuPrefabs/Dialogs/dialog_record_ranking",
                                        .title = {}, .message = {}, .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}, .buttons = BUTTONS};
constinit const DialogLook EVENT_LOOK{.name = "RecordEventDialog", .objectName = "RecordEventDialog", .layout = "MenuPrefabs/Dialogs/dialog_record_event",
                                      .title = {}, .message = {}, .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}, .buttons = BUTTONS};

}  // namespace

void StoryReplayDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsTexture(f_bannerName, this);
}

void StoryReplayDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetTexture(f_bannerName, "texture_banner");
}

void StoryReplayDialog::Replay(int32_t scriptID) {
  // The pointer doubles as the mark of a running story, so a second touch starts nothing.
  if (Screens().storyPlayer != nullptr) return;
  DisableButton();
  if (Work().footer) Work().footer->DisableAllButton();
  Screens().storyPlayer = AddTask(MakeTask<StoryPlayer>(std::deque{scriptID}, StoryPlayer::CallbackMethodPlayEnded::Once(this, [this] {
    // Exit comes before the pointer is cleared, since the pointer is the way to the player. Once
    // it is null, the next Replay is let through.
    Screens().storyPlayer->Exit();
    Screens().storyPlayer = nullptr;
    EnableButton();
    if (Work().footer) Work().footer->EnableAllButton();
  })));
}

// A league

RecordRankingBattleDialog::RecordRankingBattleDialog(const RankingBattleRecordData& data)
    : StoryReplayDialog(RANKING_LOOK, data.bannerName), f_data(data) {}

void RecordRankingBattleDialog::OnMenuSpriteSet() {
  StoryReplayDialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // -1 gives the text for nothing yet. Other values go through the format, so level 3 with "{0}"
  // reads 3, and 0 is shown as a number too.
  const auto show = [&](int32_t value, std::string_view format, std::string_view none, std::string_view part) {
    sprite.SetText(value == -1 ? Data::GetText(none, true) : engine::FormatText(format, value), part);
  };
  show(f_data.rank, Data::GetText("RECORD_RANK", true), "RECORD_RANKING_BATTLE_RANK_YET", "text_data_ranking");
  show(f_data.point, Data::GetText("RECORD_POINT", true), "RECORD_RANKING_BATTLE_SCORE_YET", "text_data_point");
  show(f_data.level, "{0}", "RECORD_RANKING_BATTLE_BOSS_YET", "text_data_boss");
  // Of the season before this one only place and points are remembered.
  for (const char* part : {"name_boss", "text_data_boss"}) sprite.SetShown(f_data.rank == -1 || f_data.level != -1, part);
  // -1 means no such story, so a button that is shown has an ID for Replay.
  sprite.SetShown(f_data.storyName1 != -1, BUTTON_OPENING);
  sprite.SetShown(f_data.storyName2 != -1, BUTTON_FINISH);
  Open();
}

void RecordRankingBattleDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == BUTTON_OPENING) return Replay(f_data.storyName1);
  if (buttonName == BUTTON_FINISH) return Replay(f_data.storyName2);
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

// An event

RecordEventDialog::RecordEventDialog(const EventRecordData& data)
    : StoryReplayDialog(EVENT_LOOK, data.bannerName), f_data(data) {}

void RecordEventDialog::OnMenuSpriteSet() {
  StoryReplayDialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // With 3 stories the first three buttons are shown and the other nine hidden.
  for (size_t i = 0; i < STORY_BUTTONS.size(); ++i) sprite.SetShown(i < f_data.scriptIDs.size(), STORY_BUTTONS[i]);
  if (f_data.series == Define::Series::Collabo) sprite.SetText(Data::GetText("RECORD_COLLABO_STORY", true), "text_headline");
  Open();
}

void RecordEventDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A name that is no story button gives 12, the size of the table. AddStories lets the list grow
  // to 12 at most, so the test below fails and Dialog gets the button.
  const auto story = static_cast<size_t>(std::ranges::find(STORY_BUTTONS, buttonName) - STORY_BUTTONS.begin());
  if (story < f_data.scriptIDs.size()) return Replay(f_data.scriptIDs[story]);
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane
