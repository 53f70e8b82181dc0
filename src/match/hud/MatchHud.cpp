// Around the pitch: bars, banners, times and screens.
#include "match/hud/MatchHud.h"

#include "assets/AssetBundleDownloader.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Teams.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/EnemySpecialMenu.h"
#include "match/hud/GameFooter.h"
#include "match/hud/GameGuide.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/HalfTime.h"
#include "match/hud/NetworkInformation.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/hud/SkillEffectPopup.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/hud/StampMenu.h"
#include "match/play/Game.h"
#include "match/play/GameControl.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/Announcer.h"
#include "match/show/BalloonEffects.h"
#include "match/show/GameCamera.h"
#include "match/show/GroundEffects.h"
#include "match/show/ItemGotEffect.h"
#include "match/show/KizunaSpurt.h"
#include "match/show/ManagerEffect.h"
#include "match/show/MatchTalk.h"
#include "match/show/StampEffect.h"
#include "match/show/Telop.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "script/tutorial/TutorialFinger.h"

#include <algorithm>

namespace Orvane {

namespace {

// Whatever is done to both sides goes through this list; its values also index the arrays by side,
// through +team.
constexpr std::array SIDES{GameTeam::Left, GameTeam::Right};

// Cards and Board follow pointers that Load sets, so nothing that uses them may run before it.
GameFooter& Cards() { return *Playing().gameFooter; }
ScoreBoard& Board() { return *Playing().scoreBoard; }

}  // namespace

// Before the match

void MatchHud::Load(Game& game) {
  // Creates the tasks and hands them to the game. Those that are reached through Playing() are
  // stored there, the others in fields of this class. stampMenu and f_information are created only
  // in some matches, so their users test for null.
  PlayedMatch& playing = Playing();
  const GameInfo& gameInfo = *Work().gameInfo;
  playing.playTimerGauge = game.AddTask(MakeTask<PlayTimerGauge>());
  playing.countDownEffect = game.AddTask(MakeTask<CountDownEffect>());
  playing.gameFooter = game.AddTask(MakeTask<GameFooter>());
  // The first lessons tell themselves what to do.
  if (game.IsTutorial() && gameInfo.formMatchInfo.type == Define::FormMatchType::SoccerBattle &&
      gameInfo.victoryConditionInfo.type == Define::VictoryCondition::None) {
    playing.gameFooter->DisableControlGuide();
  }
  // Whoever plays another person has something to say.
  if (gameInfo.stageInfo()->IsNetworkBattle() && !game.IsCOMOnlyNetworkBattle())
    playing.stampMenu = game.AddTask(MakeTask<StampMenu>());
  playing.specialMoveMenu = game.AddTask(MakeTask<SpecialMoveMenu>());
  playing.gamePowerMenu = game.AddTask(MakeTask<GamePowerMenu>());
  playing.skillEffectPopup = game.AddTask(MakeTask<SkillEffectPopup>());
  playing.buttonGuide = game.AddTask(MakeTask<ButtonGuide>());
  if (playing.networkPlayed) f_information = game.AddTask(MakeTask<NetworkInformation>());
  playing.scoreBoard = game.AddTask(MakeTask<ScoreBoard>());
  playing.gameCamera = game.AddTask(MakeTask<GameCamera>());
  f_telop = game.AddTask(MakeTask<Telop>());
  playing.announcer = game.AddTask(MakeTask<Announcer>());
  for (const GameTeam team : SIDES) {
    const auto side = static_cast<size_t>(+team);
    f_playTimers[side] = game.AddTask(MakeTask<PlayTimer>(team));
    f_sideGauges[side] = game.AddTask(MakeTask<SideGauge>(WorkArea::ToTeamMenuDirection(team)));
    // The maximum comes from the side's points, which therefore have to be set before Load.
    f_sideGauges[side]->SetGaugeValueMax(Match().side(team).points.maxOhajikiPoint);
    if (game.IsProhibition(Define::Prohibition::OhajikiMode)) f_sideGauges[side]->DisableOpen();
    f_formationGuides[side] = game.AddTask(MakeTask<FormationGuide>(team));
  }
  f_kizunaSpurt = game.AddTask(MakeTask<KizunaSpurt>());
  f_hand = game.AddTask(MakeTask<TutorialFinger>());
  playing.autoModeEffect = game.AddTask(MakeTask<AutoModeEffect>());
  playing.materialRuleEffect = game.AddTask(MakeTask<MaterialRuleEffect>());
  LoadView();
}

// Eight of the tasks are asked; camera, telop, side timers and side gauges are not waited for
// here. The pointers are followed untested, so Load has to come first.
bool MatchHud::IsLoading() const {
  const PlayedMatch& playing = Playing();
  return playing.playTimerGauge->IsLoading() || playing.countDownEffect->IsLoading() || playing.scoreBoard->IsLoading() ||
         playing.gameFooter->IsLoading() || playing.specialMoveMenu->IsLoading() || playing.gamePowerMenu->IsLoading() ||
         playing.skillEffectPopup->IsLoading() || playing.announcer->IsLoading();
}

// Ties the sides to the HUD once their players exist. Each Player gets the address of its side's
// timer and gauge, the same ones this class goes on opening and closing.
void MatchHud::OnBuilt(Game& game) {
  for (const GameTeam team : SIDES) {
    const TeamParam& teamParam = *game.GetTeamParam(team);
    Board().SetTeamName(team, teamParam.playerName);
    Board().SetTeamSticker(team, teamParam.stickerID);
    Player& player = *game.GetPlayer(team);
    player.SetPlayTimer(&TimerOf(team));
    player.SetSideGauge(&GaugeOf(team));
  }
}

// Its course

/// As the last match was left.
void MatchHud::OnKickOff() { Cards().SetInfomationEnable(Playing().enabledCharacterInfoView, true); }

void MatchHud::OnTurnPrepared() {
  Board().EnableTimeCountEffect();
  // A page has closed bars to make room for itself, so none is opened here while one is up.
  if (!IsOpened(MatchPage::Rivals) && !IsOpened(MatchPage::Team)) {
    for (const MatchBar bar : {MatchBar::Score, MatchBar::Cards, MatchBar::Gauges}) Open(bar);
  }
  ClosePowers(GameTeam::None);
  Playing().skillEffectPopup->Reset();
  if (Work().assetDownloader) Work().assetDownloader->ShowLoadingIcon();
}

void MatchHud::OnTurnBegan(bool oneMore) {
  oneMore ? Cards().TurnOneMoreEffectPlayAnimation() : Cards().TurnEffectPlayAnimation();
}

// OnCleanUp calls this as well, since a match can end within a turn.
void MatchHud::OnTurnEnded() {
  for (const GameTeam team : SIDES) Board().HideTacticsButton(team);
  Cards().HideTurnEffect();
}

void MatchHud::OnPlayBegan() { f_kizunaSpurt->Show(); }

// Fits the signs, the hand and the timer to the moment. With plays false the signs and the hand
// go; with true the conditions are looked at afresh on each call.
void MatchHud::OnPlaying(bool plays) {
  const PlayedMatch& playing = Playing();
  playing.autoModeEffect->SetShown(plays && playing.autoModeEnabled);
  // Where the pitch is too small to read on, the bar below it tells what the signs mean.
  const bool far = playing.gameCamera->GetHeightOffset() == GameCamera::HEIGHT_OFFSET_MORE_TOP;
  // The signs on the pitch and the rule in the bar take turns: from far away the bar explains,
  // closer up the signs do, if balloons are wanted.
  playing.materialRuleEffect->SetShown(plays && !far && playing.enabledCharacterBalloon);
  plays && far ? Cards().ShowMaterialRule() : Cards().HideMaterialRule();
  if (!plays) {
    // Forgetting the receiver is what keeps the hand from coming back with the next call.
    f_firstReceiver = nullptr;
    f_hand->Hide(true);
    return Board().DisableTimeCountEffect();
  }
  // The hand points at the pitch, never at the button of a question or at the stamps that lie over it, and is there again afterwards.
  if (f_firstReceiver) {
    const bool bare = IsOpened(MatchBar::Cards) && !playing.game->control->IsShowEndConfirm() && !IsSpeechOffered();
    // Acts only when the hand's state differs from what is wanted. Hiding it leaves
    // f_firstReceiver set, so the hand finds its target again.
    if (bare != f_hand->IsPlaying()) bare ? ShowFirstPass(*f_firstReceiver) : f_hand->Hide(true);
  }
  if (IsViewedFromAbove()) TimerOf(Match().turn.activeTeam).Show();
}

void MatchHud::OnPlayEnded() {
  StopTelop();
  f_kizunaSpurt->Hide();
  for (const GameTeam team : SIDES) TimerOf(team).Hide();
  // Opening the team page has already closed both bars. What stands above is due with or without
  // it.
  if (IsOpened(MatchPage::Team)) return;
  Close(MatchBar::Score);
  Close(MatchBar::Gauges);
  // The hint about tactics hangs from the score bar.
  Playing().buttonGuide->Close();
}

void MatchHud::OnGoal() {
  // OnTurnPrepared opens the three again.
  for (const MatchBar bar : {MatchBar::Score, MatchBar::Cards, MatchBar::Gauges}) Close(bar);
  // Until the next turn nothing presses any more.
  Board().DisableTimeCountEffect();
  ClosePowers(GameTeam::None);
  HideCountDown();
}

// Brings the HUD to rest at whatever moment the match stops, so it takes back what a turn, a
// choice or a play may have left behind. The score bar is the one bar not closed here.
void MatchHud::OnCleanUp() {
  SetButtonsEnabled(false);
  OnTurnEnded();
  f_kizunaSpurt->Hide();
  // A match may end while somebody chooses a move, or while its last seconds glow.
  CloseChoice();
  Board().DisableTimeCountEffect();
  ClosePowers(GameTeam::None);
  StopShake();
  Close(MatchBar::Gauges);
  // Nothing on it answers any more.
  Close(MatchBar::Cards);
  Cards().TakeBackPause();
}

// Banners

void MatchHud::PlayTelop(TelopType type) { f_telop->Play(type); }
void MatchHud::StopTelop() { f_telop->Stop(); }
// Unlike StopTelop, it leaves a telop alone that is not open.
void MatchHud::DismissTelop() {
  if (f_telop->IsOpened()) f_telop->Stop();
}
bool MatchHud::IsTelopPlaying() const { return f_telop->IsPlaying(); }
bool MatchHud::IsCardRead() const { return f_telop->GetReceiveParam() == 0; }
void MatchHud::Announce(AnnouncerType type) { Announcer::Tell(type, Announcer::CloseMode::Auto); }
void MatchHud::Say(Define::AnnouncerVoice voice, bool interrupting) { Announcer::Say(voice, interrupting); }

// Scenes of their own

void MatchHud::PrepareTalk(int32_t ownCaptainID, int32_t otherCaptainID) {
  f_matchTalk = Playing().game->AddTask(MakeTask<MatchTalk>(ownCaptainID, otherCaptainID));
}
// False before PrepareTalk as well as after the talk has exited.
bool MatchHud::IsTalkShown() const { return f_matchTalk != nullptr && !f_matchTalk->IsExited(); }

void MatchHud::ShowManager() { f_managerEffect = Playing().game->AddTask(MakeTask<ManagerEffect>()); }
// Without a manager this is true and IsManagerShown is false, so whoever waits for either goes
// straight on.
bool MatchHud::IsManagerHeard() const { return f_managerEffect == nullptr || f_managerEffect->IsHeard(); }
bool MatchHud::IsManagerShown() const { return f_managerEffect != nullptr && !f_managerEffect->IsExited(); }

void MatchHud::ShowHalfTime(int32_t angle) {
  // The angle is cast as it is, so it has to be a value of DemoType.
  Playing().gameCamera->Demo(static_cast<GameCamera::DemoType>(angle));
  Close(MatchBar::Score);
  f_halfTime = Playing().game->AddTask(MakeTask<HalfTime>());
}
bool MatchHud::IsHalfTimeShown() const { return f_halfTime != nullptr; }

// Bars and screens

void MatchHud::Open(MatchBar bar) {
  // Whatever is neither Score nor Cards means the gauges, here as in Close and IsOpened. They open
  // on both sides and lose the blinking that OnFlickTurnBegan has started.
  if (bar == MatchBar::Score) return Board().Open();
  if (bar == MatchBar::Cards) return Cards().Open(GameFooter::MenuType::Face, 0, false);
  for (const GameTeam team : SIDES) {
    GaugeOf(team).Open();
    GaugeOf(team).StopBlink();
  }
}

void MatchHud::Close(MatchBar bar) {
  if (bar == MatchBar::Score) return Board().Close();
  if (bar == MatchBar::Cards) return Cards().Close();
  // Reached only for the gauges: the hand goes with them. f_firstReceiver stays, so OnPlaying may
  // bring the hand back.
  f_hand->Hide(true);
  for (const GameTeam team : SIDES) GaugeOf(team).Close();
}

// Open and Close move the gauges of both sides together, so the own side answers for both.
bool MatchHud::IsOpened(MatchBar bar) const {
  return bar == MatchBar::Cards   ? Cards().IsOpened()
         : bar == MatchBar::Score ? Board().IsOpened()
                                  : GaugeOf(Playing().myTeam).IsOpened();
}

void MatchHud::Open(MatchPage page) {
  // Done even if the page is open already, so the buttons and these two bars are off after each
  // call. Only a page that is not there yet is created.
  SetButtonsEnabled(false);
  Close(MatchBar::Cards);
  Close(MatchBar::Gauges);
  if (IsOpened(page)) return;
  Game& game = *Playing().game;
  if (page == MatchPage::Rivals) {
    Playing().enemySpecialMenu = game.AddTask(MakeTask<EnemySpecialMenu>());
    return;
  }
  // The rivals' page leaves the score bar standing; the team page does not.
  Close(MatchBar::Score);
  const auto& memberIDs = game.GetTeamParam(WorkArea::GetMyTeam())->teamEntity->memberIDs;
  std::array<int32_t, Define::TEAM_MEMBER_NUM> members;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) members[static_cast<size_t>(i)] = memberIDs[i];
  // A change left unfinished last time is handed over once: the exchange empties the field, and
  // Close fills it again.
  Playing().characterChange = game.AddTask(MakeTask<CharacterChange>(members, std::exchange(f_unfinishedTeam, nullptr)));
}

// closingSpared lets a team page that is already in its closing phase finish by itself. It has no
// bearing on the rivals' page.
void MatchHud::Close(MatchPage page, bool closingSpared) {
  if (!IsOpened(page)) return;
  if (page == MatchPage::Rivals) return Playing().enemySpecialMenu->QuickClose();
  if (closingSpared && Playing().characterChange->GetPhase() == CharacterChange::PHASE_CLOSE) return;
  // Read before QuickClose, while the page still has it, so that the next Open can go on from
  // there.
  f_unfinishedTeam = Playing().characterChange->GetUnfinishedTeam();
  Playing().characterChange->QuickClose();
}

// A page counts as open as long as its pointer is set, even while it is closing, which is why
// Close asks for the phase.
bool MatchHud::IsOpened(MatchPage page) const {
  return page == MatchPage::Team ? Playing().characterChange != nullptr : Playing().enemySpecialMenu != nullptr;
}

// The cards remember what the player has asked for. Whoever acts on a wish calls TakeUp, which
// resets that one and leaves the others.
bool MatchHud::IsWished(MatchWish wish) const {
  return wish == MatchWish::GiveUp ? Cards().IsGameEnded()
         : wish == MatchWish::Team ? Cards().IsTeamDecided()
                                   : Cards().IsEnemyInfoDecided();
}
void MatchHud::TakeUp(MatchWish wish) {
  if (wish == MatchWish::GiveUp) Cards().ResetGameEnded();
  else if (wish == MatchWish::Team) Cards().ResetTeamDecided();
  else Cards().ResetEnemyInfoDecided();
}

// Enabling takes two steps, first the buttons of the character cards, then those of the bar.
void MatchHud::SetButtonsEnabled(bool enabled) {
  if (!enabled) return Cards().DisableButton();
  Cards().EnableCharacterCardButtonAll();
  Cards().EnableButton();
}
void MatchHud::SetGiveUpEnabled(bool enabled) { enabled ? Cards().ActiveGiveupButton() : Cards().DisableGiveupButton(); }
void MatchHud::ResetButtons() { Cards().ResetControlMode(); }

// Characters

void MatchHud::OnGPChanged(const Character& character, bool moving) { Cards().UpdateCharacterGP(&character, moving); }
void MatchHud::OnTPChanged(const Character& character, bool moving) { Cards().UpdateCharacterTP(&character, moving); }
void MatchHud::OnAllPointsChanged(bool moving) { Cards().UpdateCharacterAllStatus(moving); }
void MatchHud::OnDamaged(const Character& character) { Cards().PlayDamageEffect(&character); }
void MatchHud::OnAilmentsSwitched() { Cards().ChangeStatusCondition(); }

/// It flies to his card.
void MatchHud::OnItemTaken(const GimmickInfo& item, const engine::Vector3& place, Character& character, float rate) {
  // The cards are brought up to date when the effect calls back, not at once. The item is held by
  // reference and has to outlive the flight; the taker is held by a Ref and tested, as he may be
  // gone by then.
  Work().effect->Entry(MakeTask<ItemGotEffect>(item.ID, place, &character, [&item, rate, taker = engine::Ref<Character>(&character)] {
    Hud().OnAllPointsChanged(true);
    // A skillParam of 30 at a rate of 1.5 gives 45. It counts as GP or TP by the item's skill,
    // with 0 for the other; a different skill gives 0 for both.
    const int32_t amount = Mathf::RoundToInt(static_cast<float>(item.skillParam) * rate);
    using Define::GimmickSkill;
    if (taker != nullptr)
      ShowRecovery(*taker, item.skill == GimmickSkill::RecoveryGP ? amount : 0,
                   item.skill == GimmickSkill::RecoveryTP ? amount : 0);
  }));
}

// The position in charactersOf is the place of the card, so the cards follow the order of that
// list. Both sides get new cards; what comes after the loop concerns the own side alone.
void MatchHud::OnMembersChanged(GameTeam team) {
  int32_t place = 0;
  for (const engine::Ref<Character>& character : Playing().charactersOf(team))
    Cards().ChangeCharacterCard(team, place++, character->GetCharacterEntity());
  if (team != WorkArea::GetMyTeam()) return;
  // Whoever has left may stand in it.
  f_unfinishedTeam = nullptr;
  Open(MatchBar::Cards);
}

void MatchHud::OnFormationChanged(GameTeam team) { f_formationGuides[static_cast<size_t>(+team)]->Open(); }

// Sides

void MatchHud::OnTTPChanged(GameTeam team, int32_t before, int32_t after, bool moving) {
  Board().UpdateTTP(team, before, after, moving, false);
}
void MatchHud::OnMaxTTPChanged(GameTeam team) {
  // The new maximum goes in before the points are drawn again, from 0 to their present value and
  // without moving.
  Board().ResetMaxTTP(team);
  Board().UpdateTTP(team, 0, Match().side(team).points.TTP(), false, true);
}

void MatchHud::OnFlickPointsChanged(GameTeam team, int32_t change, bool told) { GaugeOf(team).AddGaugeValue(change, true, told); }
void MatchHud::OnFlickTurnBegan(GameTeam team) {
  GaugeOf(team).StartBlink();
  GaugeOf(team).HideGuide();
  Board().HideTacticsButton(team);
}

void MatchHud::ShowTactics(GameTeam team, int32_t tacticsID, bool usable) {
  using MenuType = ScoreBoard::TacticsMenuType;
  const TacticsInfo* info = Data::GetTacticsInfo(tacticsID);
  // Tactics that are not found count as having no condition, so they end up as NotYet unless they
  // are usable.
  const auto condition = info == nullptr ? Define::InvocationCondition::None : info->invocationCondition;
  // The first match wins, so usable beats any condition. Unusable tactics with ExistsBallInOwnCoat
  // give AvailableForOwnTeam: the button tells what is still needed.
  Board().ShowTacticsButton(team, usable                                                        ? MenuType::Available
                                  : condition == Define::InvocationCondition::ExistsBallInOwnCoat ? MenuType::AvailableForOwnTeam
                                  : condition == Define::InvocationCondition::ExistsBallInEnemyCoat
                                      ? MenuType::AvailableForEnemyTeam
                                      : MenuType::NotYet);
}
void MatchHud::ExplainTactics(GameTeam team, int32_t tacticsID, TacticsActivation reason) {
  Board().OpenButtonGuideOfTacticsUseError(team, tacticsID, reason);
}

// The time for a play

void MatchHud::ShowPlayTime(GameTeam team) {
  TimerOf(team).Open();
  TimerOf(team).EnableAlert();
}
void MatchHud::HidePlayTime(GameTeam team) { TimerOf(team).Close(); }

// Switches the number back on after OnExtraTimeBegan has stopped it, before the time is reset. The
// timer is not opened here; ShowPlayTime does that.
void MatchHud::OnPlayTimeReset(GameTeam team, bool scarce) {
  TimerOf(team).SetColorType(scarce ? PlayTimer::ColorType::Danger : PlayTimer::ColorType::Normal);
  TimerOf(team).EnableNumberUpdate();
  TimerOf(team).ResetTime();
}
void MatchHud::OnExtraTimeBegan(GameTeam team) {
  TimerOf(team).DisableNumberUpdate();
  TimerOf(team).Close();
  HideCountDown();
}

void MatchHud::OnAiming(GameTeam team) { Playing().playTimerGauge->Follow(team); }
void MatchHud::OnAimed(bool tooLate) { tooLate ? Playing().playTimerGauge->Close() : Playing().playTimerGauge->Hide(); }
void MatchHud::HideCountDown() { Playing().countDownEffect->Hide(); }

// Who aims by hand

bool MatchHud::IsTouched(MatchBar bar, const engine::Vector2& point) const {
  if (bar == MatchBar::Cards) return Cards().IsTouching(point);
  if (bar == MatchBar::Score) return Board().IsTouching(point);
  // One of the two gauges is enough, whichever side it belongs to.
  return std::ranges::any_of(SIDES, [&](GameTeam team) { return GaugeOf(team).IsTouching(point); });
}

// Gets menus out of the way of an aiming finger. Each of the three has a flag that says whether
// this method closed it, so only those come back once finger is null.
void MatchHud::MakeRoom(GameTeam team, const engine::Vector2* finger) {
  const auto update = [finger](auto& menu, bool& closed, auto open) {
    // With a finger on the score board and its flag false, the board closes and the flag turns
    // true. Further calls stop at the first test, even if the finger moves off again. The call
    // with null then opens the board; had the flag been false, it would do nothing.
    if (closed == (finger != nullptr) || (finger != nullptr && !menu.IsTouching(*finger))) return;
    closed = finger != nullptr;
    closed ? menu.Close() : open(menu);
  };
  // The footer comes back with the menu it had, not with the faces as in Open.
  update(Cards(), f_gameMenuClosed, [](GameFooter& footer) { footer.Open(footer.GetMenuType(), 0, true); });
  update(Board(), f_scoreBoardClosed, [](ScoreBoard& scoreBoard) { scoreBoard.Open(); });
  // One flag serves the gauges of both sides, so the call that ends the aiming has to name the
  // same team as the one that closed the gauge.
  update(GaugeOf(team), f_sideGaugeClosed, [](SideGauge& sideGauge) { sideGauge.Open(); });
}

void MatchHud::ShowMovesOf(Character& character) { Cards().OpenSpecialMoveMenu(&character); }
void MatchHud::ShowTeam() { Cards().OpenCharacterMenu(); }
void MatchHud::ShowControlGuide(bool bendable) {
  Cards().ShowControlGuide(bendable ? GameFooter::ControlGuideType::CancelAndCurve : GameFooter::ControlGuideType::Cancel);
}
void MatchHud::HideControlGuide() { Cards().HideControlGuide(); }
void MatchHud::ShowFirstPass(const Character& receiver) {
  // While the hand plays, a call is ignored, even one with another receiver.
  if (f_hand->IsPlaying()) return;
  // Kept for OnPlaying, which hides the hand and brings it back by this receiver.
  f_firstReceiver = &receiver;
  f_hand->SetCharacter(&receiver);
  f_hand->SetText(Data::GetText("GAME_GUIDE_FIRST_PASS", false));
  f_hand->PlayTap(true, false, false);
}

// Another person

void MatchHud::TellShot(int32_t time) {
  // Without a stampMenu nothing is told here, and the two questions below answer false.
  if (Playing().stampMenu) Playing().stampMenu->TellShot(time);
}
bool MatchHud::IsSpeaking(GameTeam team) const {
  const StampEffect* stamp = Playing().stampMenu == nullptr ? nullptr : StampEffect::Find(team);
  // A stamp that has come to its waiting clip no longer counts as speaking.
  return stamp != nullptr && !stamp->IsAnimatingWait();
}
bool MatchHud::IsSpeechOffered() const { return Playing().stampMenu != nullptr && Playing().stampMenu->IsShown(); }
void MatchHud::TellConnection(std::string_view textID) {
  // Created in Load only if networkPlayed was set; otherwise the text is dropped.
  if (f_information) f_information->Tell(textID);
}

}  // namespace Orvane
