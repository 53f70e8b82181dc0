/*
 * Leads through the pages of a match's result as a chain of phases, with OnUpdate running the
 * present one. From the rewards it goes to the fans for a stadium, or to a new character if there
 * is one, then to the members' experience, the fade and the exit. A page moves on when the
 * footer's center button is decided, and AutoSended decides that button itself, so both ways run
 * through the same code. f_rewards and f_resultMenu are not filled here; a derived class has to do
 * it before a page's phase runs.
 */
#include "screens/result/ResultPages.h"

#include "assets/SoundPlayers.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "screens/character/CharacterGet.h"
#include "screens/home/Header.h"
#include "screens/result/FanGetEffect.h"
#include "screens/result/GameResultMenu.h"
#include "ui/Wipe.h"

#include <utility>

namespace Orvane {

using Category = StageCategory;
using Button = Footer::Button;

// Defined here and not in the header, which only declares MatchRewards: a unique_ptr needs the
// complete type to destroy it.
ResultPages::ResultPages() = default;
ResultPages::~ResultPages() = default;

void ResultPages::OnAwake() {
  SubScreen::OnAwake();
  DisableBase();
  // It opens no panel of its own, which would wake the touches again.
  f_allButtonDisableInTransition = false;
}

void ResultPages::OnUpdate() {
  SubScreen::OnUpdate();
  // What lies over the pages holds them up, but each phase begins at once.
  if (GetPhaseTime() > 0 && f_resultMenu != nullptr && f_resultMenu->IsBusy()) return;
  RunPhase();
}

void ResultPages::RunPhase() {
  switch (GetPhase()) {
    case PHASE_ITEM_GET: return ItemGet();
    case PHASE_FAN_GET: return FanGet();
    case PHASE_CHARACTER_GET: return GetCharacter();
    case PHASE_LEVELUP: return LevelUp();
    case PHASE_FADE_OUT: return FadeOut();
    // PHASE_EXIT ends here, and so does any phase this switch doesn't name. A derived class has to
    // handle its own before it calls the base.
    default: return End(0);
  }
}

bool ResultPages::IsCenterDecidedEnd() const { return Work().footer->IsButtonDecidedEnd(Button::Center); }

void ResultPages::ItemGet() {
  constexpr int32_t SHOWN = 5;
  const auto num = static_cast<int32_t>(f_rewards->getItemList.size());
  // The time goes back to 0 after each reward, so the count is asked too; otherwise SetComplete
  // would run again for each one.
  if (GetPhaseTime() == 0 && f_itemAppearCount == 0) f_resultMenu->SetComplete();
  const bool pressed = IsCenterDecidedEnd();
  if (f_itemAppearCount < num) {
    if (GetPhaseTime() < SHOWN && !pressed) return;
    Work().header->Update();
    // A press shows all that is left.
    do f_resultMenu->ShowItem(f_itemAppearCount++);
    while (pressed && f_itemAppearCount < num);
    // The press that showed the rest is used up by this return, so it can't also close the page. A
    // new one counts only after more than 5 ticks.
    return SetPhaseTime(0);
  }
  if (GetPhaseTime() <= SHOWN) return;
  if (Work().gameInfo->stageInfo()->category == Category::Stadium) return SetPhase(PHASE_FAN_GET);
  // Runs after the button was read, so its press is not acted on before the next tick.
  AutoSended();
  if (!pressed) return;
  f_autoSendingCounter = 0;
  f_resultMenu->CloseMenu(GameResultMenu::MENU_REWARD);
  f_resultMenu->CloseMenu(GameResultMenu::MENU_MISSION);
  const bool training = Work().gameInfo->formMatchInfo.type == Define::FormMatchType::Training;
  if (!training && !f_rewards->afterAcquisitionInfo.characterList.empty()) return SetPhase(PHASE_CHARACTER_GET);
  OnRewardsShown();
}

void ResultPages::OnRewardsShown() { HasOwnTeam() ? SetPhase(PHASE_LEVELUP) : Leave(); }

bool ResultPages::HasOwnTeam() const {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  return stage.category != Category::Tutorial && stage.category != Category::Friend && stage.teamInfo == nullptr &&
         Work().gameInfo->formMatchInfo.type != Define::FormMatchType::Training;
}

/// The stadium's fans, over what the match has brought.
void ResultPages::FanGet() {
  if (GetPhaseTime() == 0) {
    f_fanGetEffect =
        MakeTask<FanGetEffect>(f_rewards->oldFanNum, f_rewards->newFanNum, f_rewards->presentGet, f_rewards->rareGift);
    AddTask(f_fanGetEffect);
    return;
  }
  if (f_fanGetEffect->IsExited()) {
    f_fanGetEffect = nullptr;
    f_resultMenu->HideAutomationGuide();
    return SetPhase(PHASE_LEVELUP);
  }
  // Only the automatic press waits for CanClose(); the player's own closes the effect at once.
  if (f_fanGetEffect->CanClose()) AutoSended();
  if (!IsCenterDecidedEnd()) return;
  f_autoSendingCounter = 0;
  f_fanGetEffect->Close();
  f_resultMenu->CloseMenu(GameResultMenu::MENU_REWARD);
}

/// The stage has given a character, who introduces itself.
void ResultPages::GetCharacter() {
  constexpr int32_t TIME_START = 5;
  Footer& footer = *Work().footer;
  if (GetPhaseTime() == 0) {
    footer.Close();
    f_resultMenu->HideAutomationGuide();
  } else if (GetPhaseTime() >= TIME_START && f_characterGet == nullptr) {
    // Takes the first character without a test, as ItemGet comes here only with a list that isn't
    // empty.
    f_characterGet =
        MakeTask<CharacterGet>(f_rewards->afterAcquisitionInfo.characterList.front(), CharacterGet::EndedCallbackMethod(), false);
    AddTask(f_characterGet);
  }
  if (f_characterGet == nullptr || !f_characterGet->IsExited()) return;
  f_characterGet = nullptr;
  if (!HasOwnTeam()) return Leave();
  footer.Open();
  footer.Open(Button::Center, 0, true);
  OnRewardsShown();
}

bool ResultPages::ShowExperience() {
  if (GetPhaseTime() == 0) {
    f_resultMenu->HideAutomationGuide();
    f_resultMenu->OpenMenu(GameResultMenu::MENU_LEVELUP);
    Work().footer->SetButtonLabel(Button::Center, "OK");
  }
  if (!f_rewards->CountUpExperience()) {
    if (f_gaugeUpSeChannel == -1) f_gaugeUpSeChannel = SOUND::SE().PLAY(Define::SE::ResultGaugeup, -1);
    f_resultMenu->UpdateCards();
    return false;
  }
  // The exchange sets the channel back to -1, so the sound is stopped once though this runs in
  // each later tick.
  if (f_gaugeUpSeChannel != -1) SOUND::SE().STOP(std::exchange(f_gaugeUpSeChannel, -1), 0);
  return true;
}

void ResultPages::LevelUp() {
  // A press isn't looked at until the counting is over.
  if (ShowExperience() && IsCenterDecidedEnd()) Leave();
}

void ResultPages::Leave() {
  f_resultMenu->HideAutomationGuide();
  SetPhase(PHASE_FADE_OUT);
}

void ResultPages::FadeOut() {
  if (GetPhaseTime() == 0) {
    Work().footer->DisableAllButton();
    Work().wipe->FadeOut(Wipe::PlayTime::LittleFast, Wipe::Type::Normal);
  } else if (!Work().wipe->IsPlaying()) {
    SetPhase(PHASE_EXIT);
  }
}

void ResultPages::End(int32_t exitCode) { Exit(exitCode); }

void ResultPages::AutoSended() {
  // For a moment before the end nothing is left to wait for.
  constexpr int32_t TICKS_PER_SECOND = 30, ROUNDED = 20;
  if (!Work().localSaveData->config.gameResultAutoTransition && Work().gameInfo->autoRestartCount == 0) return;
  const int32_t time = Data::GetDefineParam(Define::ParamType::ResultAutoSendingTime);
  f_autoSendingCounter = input()->touchPanel()->IsTouching() ? 0 : f_autoSendingCounter + 1;
  // The 20 makes the shown seconds reach 0 a little early. With a time of 150, a count of 140
  // gives 30 / 30 = 1 and 141 gives 29 / 30 = 0, so 0 stands there for the last ticks. A touch
  // starts the wait anew.
  f_resultMenu->ShowAutomationGuide((time - f_autoSendingCounter + ROUNDED) / TICKS_PER_SECOND);
  if (f_autoSendingCounter < time) return;
  f_autoSendingCounter = 0;
  f_resultMenu->HideAutomationGuide();
  Work().footer->ChangeButtonStatusToDecided(Button::Center);
}

}  // namespace Orvane
