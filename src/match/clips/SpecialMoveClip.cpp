/*
 * Plays the clip of a special move, either as a movie with a timeline or as a cut-in. The
 * director's constructors all end in the one that takes a Staging, which finds the records of move
 * and clip, passes on the actor rows and settles the branch of the clip. On loading, the record's
 * playMovie decides which of two players is made. SpecialMovePlayer holds what both have in
 * common: the names for telop and sounds and the search for voices. In a match the movie player
 * turns off the raycast of the wipe it shares with the director, which turns it on again at the
 * end.
 */
#include "match/clips/SpecialMoveClip.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Sounds.h"
#include "masterdata/SpecialMoves.h"
#include "match/clips/BaseClipSound.h"
#include "match/clips/SpecialMoveCutinPlayer.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

#include <limits>

namespace Orvane {

using Define::ClipBranchDirection;
using Define::ClipBranchType;
using Define::Direction;
using Define::SpecialMoveType;

namespace {

// Grade 0 stands both for a character without an entity and for one that does not own the move.
int32_t GetGradeStage(const Character& character, int32_t specialMoveID) {
  if (character.GetCharacterEntity() == nullptr) return 0;
  for (const auto& move : character.GetCharacterEntity()->specialMoves())
    if (move->ID() == specialMoveID) return move->grade;
  return 0;
}

}  // namespace

// The director

SpecialMoveClipDirector::SpecialMoveClipDirector(int32_t specialMoveID, Character* selectedCharacter, Figures characterFigureList,
                                                 Direction direction, GameHalf gameHalf, CallbackMethod onStartCallbackMethod,
                                                 CallbackMethod onEndCallbackMethod)
    : SpecialMoveClipDirector(
          specialMoveID, selectedCharacter->GetFigure(), std::move(characterFigureList),
          {.direction = direction, .highgradeStage = GetGradeStage(*selectedCharacter, specialMoveID), .half = gameHalf},
          std::move(onStartCallbackMethod), std::move(onEndCallbackMethod)) {}

SpecialMoveClipDirector::SpecialMoveClipDirector(int32_t specialMoveID, CharacterFigure* selectedCharacterFigure,
                                                 Figures characterFigureList, CallbackMethod onStartCallbackMethod,
                                                 CallbackMethod onEndCallbackMethod)
    : SpecialMoveClipDirector(specialMoveID, selectedCharacterFigure, std::move(characterFigureList), Staging(),
                              std::move(onStartCallbackMethod), std::move(onEndCallbackMethod)) {}

// A staging without a team counts as Left, but a figure that belongs to a character of the match
// takes that character's team further down. The series and the branch in the staging win over
// those that would be derived here.
SpecialMoveClipDirector::SpecialMoveClipDirector(int32_t specialMoveID, CharacterFigure* selectedCharacterFigure,
                                                 Figures characterFigureList, const Staging& staging,
                                                 CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod)
    : BaseClipDirector(specialMoveID, staging.team == GameTeam::None ? GameTeam::Left : staging.team,
                       std::move(characterFigureList), staging.direction, std::move(onStartCallbackMethod),
                       std::move(onEndCallbackMethod)),
      f_telopSeries(staging.telopSeries),
      f_clipBranchDirection(staging.clipBranchDirection),
      f_specialMoveHighgradeStage(staging.highgradeStage) {
  f_gameHalf = staging.half;
  f_selectedCharacterFigure = selectedCharacterFigure;
  // Music may be silenced only outside a match; OnClipPlayStart asks for this flag before a
  // cut-in.
  f_bgmVolumeMuteEnabled = Playing().game == nullptr;
  const SpecialMoveInfo* move = Data::GetSpecialMoveInfo(specialMoveID);
  const CharacterFigureInfo* figure =
      selectedCharacterFigure != nullptr ? selectedCharacterFigure->GetCharacterFigureInfo() : nullptr;
  // Without move or figure no clip is looked up, and OnLoad makes no player when there is no clip.
  if (move == nullptr || figure == nullptr) return;
  f_specialMovePartnerConditionInfo = move->specialMovePartnerConditionInfo;
  // The series has to be settled before the next line, which picks the clip by it. The telop later
  // uses the same series, so both fit together.
  if (f_telopSeries == Define::MainSeries::None) f_telopSeries = figure->mainSeries;
  f_specialMoveClipInfo = move->GetSpecialMoveClipInfo(f_telopSeries);
  const Character* user = selectedCharacterFigure->GetCharacter();
  // Stands before the test for the clip, so the team is right even if the move has none for this
  // series.
  if (user != nullptr) f_team = user->GetTeam();
  if (f_specialMoveClipInfo == nullptr) return;
  SetActorInfos(*f_specialMoveClipInfo, f_specialMoveClipInfo->numOfPlayingActors);
  if (f_clipBranchDirection != ClipBranchDirection::None) return;
  std::optional<float> angle;
  // The angle from the shooter to the user exists only if both are characters in a match.
  // Otherwise it stays empty, and GetBranchDirection has an answer for that too.
  if (const Character* shooter = ToCharacter(Match().turn.shooted); user != nullptr && shooter != nullptr)
    angle = Mathf::CalcAngle(shooter->GetPosition().x, shooter->GetPosition().z, user->GetPosition().x, user->GetPosition().z);
  f_clipBranchDirection = GetBranchDirection(f_specialMoveClipInfo->branchType, angle, figure->dominantFoot, f_direction);
}

// Turns the angle from the shooter into the side that the clip is to show. An angle near 90 or 270
// degrees lies in front or behind, the rest to one side or the other. Without an angle the type
// with three branches gives Front and the one with two gives None.
ClipBranchDirection SpecialMoveClipDirector::GetBranchDirection(ClipBranchType branchType, std::optional<float> angle,
                                                                Define::DominantFoot dominantFoot, Direction direction) {
  using enum ClipBranchDirection;
  // Half of the range lies on either side of 90 and of 270. A range of 60, for example, would give
  // 60 to 120 and 240 to 300.
  constexpr float HALF_RANGE = BRANCH_DIRECTION_FRONT_RANGE / 2, AHEAD = 90 - HALF_RANGE, AHEAD_END = 90 + HALF_RANGE,
                  BEHIND = 270 - HALF_RANGE, BEHIND_END = 270 + HALF_RANGE;
  // For TopToBottom the sides are swapped: seen(true) is Right there and Left otherwise.
  const auto seen = [=](bool left) { return left == (direction != Direction::TopToBottom) ? Left : Right; };
  switch (branchType) {
    case ClipBranchType::DominantFoot: return dominantFoot == Define::DominantFoot::Left ? Left : Right;
    case ClipBranchType::ShootedDirectionLeftAndRightAndFront:
      if (!angle) return Front;
      // The two tests joined by "or" cover the side that contains 0 degrees, so 350 and 10 give
      // the same branch.
      if (*angle < AHEAD || *angle > BEHIND_END) return seen(true);
      return *angle > AHEAD_END && *angle < BEHIND ? seen(false) : Front;
    // There is no Front here: whatever is not on the side around 0 degrees, even 90 itself, counts
    // as the other side.
    case ClipBranchType::ShootedDirectionLeftAndRight: return angle ? seen(*angle < AHEAD || *angle > BEHIND_END) : None;
    default: return Front;
  }
}

void SpecialMoveClipDirector::OnAwake() {
  BaseClipDirector::OnAwake();
  SetName("SpecialMoveClipDirector");
}

void SpecialMoveClipDirector::OnLoad() {
  // The cut-in takes the front of the main figures, so an empty list must not get past this line.
  if (f_specialMoveClipInfo == nullptr || f_mainCharacterFigureList.empty()) return;
  SpecialMoveClipInfo& clip = *f_specialMoveClipInfo;
  const SpecialMovePlayer::Telop telop{f_telopSeries, f_specialMoveHighgradeStage};
  if (clip.playMovie) {
    auto* player = AddTask(MakeTask<SpecialMoveClipPlayer>());
    // The player gets the director's own wipe; OnClipPlayEnd relies on this to undo what
    // WipeFadeIn does to it.
    player->SetWipe(f_wipe);
    player->SetData(clip, f_clipBranchDirection, telop, f_mainCharacterFigureList, f_subCharacterFigureList, f_direction);
    f_clipPlayer = player;
  } else {
    auto* player = AddTask(MakeTask<SpecialMoveCutinPlayer>());
    player->SetData(clip, f_team, telop, *f_mainCharacterFigureList.front(), f_direction);
    f_clipPlayer = player;
  }
  f_clipPlayer->Load();
  // A cut-in can never be skipped; a movie can if skipping was allowed before.
  f_skipEnabled = f_skipEnabled && clip.playMovie;
  f_captureWipeEnabled = clip.playMovie;
  if (Playing().game != nullptr && clip.type == SpecialMoveType::Keeper) f_additionalEffectEnabled = true;
}

void SpecialMoveClipDirector::OnClipPlayStart() {
  const SpecialMoveClipInfo& clip = *f_specialMoveClipInfo;
  if (!clip.playMovie && f_bgmVolumeMuteEnabled) MuteMusic(true);
  // A cut-in leaves both goals in view, while a movie shows each one only if its record says so.
  // OnClipPlayEnd brings them back.
  SetGoalShown(f_team, !clip.playMovie || clip.shownGoalOfMainTeam);
  SetGoalShown(Turns::Opponent(f_team), !clip.playMovie || clip.shownGoalOfSubTeam);
}

void SpecialMoveClipDirector::OnClipPlayEnd() {
  ShowGoals();
  // The counterpart of DisableRaycast in WipeFadeIn, under the same condition that a match is on.
  if (Playing().game != nullptr && f_wipe != nullptr) f_wipe->EnableRaycast();
}

// What both players share

void SpecialMovePlayer::SetClip(SpecialMoveClipInfo& specialMoveClipInfo, const Telop& telop, Direction direction) {
  // The record is not copied and is read again while the clip plays, so it has to stay alive as
  // long as the player.
  f_specialMoveClipInfo = &specialMoveClipInfo;
  f_direction = direction;
  f_playMode = PlayMode::Hold;
  f_prefabNameTelopEffect = SpecialMove::GetTelopEffectPrefabName(f_specialMoveClipInfo, telop.series);
  f_textureNameTelopEffect = SpecialMove::GetTelopEffectHighgradeTextureName(f_specialMoveClipInfo, telop.gradeStage);
  f_seSound = {SpecialMove::GetSoundSheetNo(specialMoveClipInfo), SpecialMove::GetSoundSheetName(f_specialMoveClipInfo)};
}

void SpecialMovePlayer::FillTelop(MenuSprite& telop) const {
  if (f_specialMoveClipInfo->usedDummyData) telop.SetText(f_specialMoveClipInfo->name, "text_dummy_special");
  // An empty texture name means that there is no high grade. Just one of the two nodes is shown,
  // and the icon is set only where there is a name for it.
  const bool highgrade = !f_textureNameTelopEffect.empty();
  telop.SetShown(!highgrade, "normal");
  telop.SetShown(highgrade, "highgrade");
  if (highgrade) telop.SetTexture(f_textureNameTelopEffect, "icon");
}

namespace {

const CharacterVoiceInfo* VoicesOf(const CharacterFigure* figure) {
  const CharacterInfo* character = figure != nullptr ? Data::GetCharacterInfo(figure->GetID()) : nullptr;
  return character != nullptr ? character->voiceInfo : nullptr;
}

}  // namespace

// Gathers the voices that the first main figure has for this move. The lists of moves and voices
// run in parallel, and a move may occur more than once: moves 7, 9, 7 with voices 31, 32, 33 give
// 31 and 33 for a baseID of 7.
std::vector<int32_t> SpecialMovePlayer::FindVoices() const {
  std::vector<int32_t> voices;
  const CharacterVoiceInfo* info = f_mainCharacterFigureList.empty() ? nullptr : VoicesOf(f_mainCharacterFigureList.front());
  if (info == nullptr) return voices;
  for (size_t i = 0; i < info->specialMoveIDs.size(); ++i)
    if (info->specialMoveIDs[i] == f_specialMoveClipInfo->baseID) voices.push_back(info->specialMoveVoiceIDs[i]);
  return voices;
}

// Call it only after FindVoices has found something, since that proves that the first figure and
// its voice record exist; neither is tested again here.
void SpecialMovePlayer::SetVoice(int32_t voiceID) {
  f_voiceSound = {voiceID, "Sounds/" + VoicesOf(f_mainCharacterFigureList.front())->sheetName};
}

int32_t SpecialMovePlayer::GetNumOfPlayingActors() const { return f_specialMoveClipInfo->numOfPlayingActors; }
Define::ActorType SpecialMovePlayer::GetActorType(int32_t index) const {
  return f_specialMoveClipInfo->clipActorInfoList[static_cast<size_t>(index)]->type;
}

// The movie

void SpecialMoveClipPlayer::SetData(SpecialMoveClipInfo& specialMoveClipInfo, ClipBranchDirection clipBranchDirection,
                                    const Telop& telop, const Figures& mainCharacterFigureList, const Figures& subCharacters,
                                    Direction direction) {
  SetClip(specialMoveClipInfo, telop, direction);
  f_mainCharacterFigureList = mainCharacterFigureList;
  f_subCharacterFigureList = subCharacters;
  f_prefabNameRootEffect = SpecialMove::GetClipPrefabName(f_specialMoveClipInfo);
  f_timelineName = SpecialMove::GetTimelineName(f_specialMoveClipInfo, clipBranchDirection);
  const std::vector<int32_t> voices = FindVoices();
  if (voices.empty()) return;
  size_t voice = 0;
  // Resumed matches and other phones draw alike.
  if (voices.size() > 1) {
    // In a match the draw comes from the match's own generator, so one draw more or less here
    // would shift all its later results. With 3 voices a draw of 11 takes 11 % 3 = 2, the last
    // one.
    constexpr int32_t MAX = std::numeric_limits<int32_t>::max();
    voice =
        static_cast<size_t>(Playing().game != nullptr ? Match().random.NextInt(MAX, 0) : Random::NextInt(MAX, 0)) % voices.size();
  }
  SetVoice(voices[voice]);
}

// _FadeOut calls both without testing them, so they have to be set before the player gets to that
// phase.
void SpecialMoveClipPlayer::SetCaptureCallback(CallbackMethod onCaptureStart, CallbackMethod onCaptureEnd) {
  f_onCaptureStart = std::move(onCaptureStart);
  f_onCaptureEnd = std::move(onCaptureEnd);
}

void SpecialMoveClipPlayer::CreateRootEffect() {
  BaseClipPlayer::CreateRootEffect();
  const SpecialMoveType type = f_specialMoveClipInfo->type;
  // Relies on the order of the enum: types from Shoot to Keeper are turned, and others keep the
  // rotation that the base class gave them.
  if (f_clipRootEffect == nullptr || type < SpecialMoveType::Shoot || type > SpecialMoveType::Keeper) return;
  // A keeper looks the other way than all who play towards its goal.
  const bool turned = (f_direction == Direction::TopToBottom) != (type == SpecialMoveType::Keeper);
  // For TopToBottom a shot is turned by 180 degrees and a keeper's move is not; for other
  // directions it is the reverse.
  f_clipRootEffect->SetRotation({0, turned ? 180.0f : 0.0f, 0});
}

void SpecialMoveClipPlayer::CreatePlayCamera() {
  BaseClipPlayer::CreatePlayCamera();
  if (f_camera == nullptr) return;
  // Drops the layers set by the base class, so that the movie shows just the four listed below.
  f_camera->ClearRenderLayer();
  for (const int32_t layer :
       {Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER, Define::RENDER_LAYER_BG, Define::RENDER_LAYER_GROUND})
    f_camera->AddRenderLayer(layer);
}

void SpecialMoveClipPlayer::CreateEffectTelop() {
  BaseClipPlayer::CreateEffectTelop();
  if (f_effectTelop != nullptr) FillTelop(*f_effectTelop);
}

void SpecialMoveClipPlayer::OnPlayTimeline() {
  f_baseClipSound->PlaySE(f_seSound.ID);
  f_baseClipSound->PlayVoice(f_voiceSound.ID);
}

void SpecialMoveClipPlayer::WipeFadeIn() {
  if (f_wipe == nullptr) return;
  // Holds until the director's OnClipPlayEnd enables it again.
  if (Playing().game != nullptr) f_wipe->DisableRaycast();
  f_wipe->FadeIn(Wipe::PlayTime::EvenFast, Color::white(), Wipe::Type::ScreenCapture);
}

// Runs again and again while its phase lasts. The first call stops the sounds, reports the start
// of the capture and starts the wipe; later calls wait for the wipe, and the last one reports the
// end and goes on to cleaning up.
void SpecialMoveClipPlayer::_FadeOut() {
  if (GetPhaseTime() == 0) {
    StopSkippedSounds();
    f_onCaptureStart();
    // Leaves at once, so the wipe is first asked whether it still plays in the next call.
    return BlankWipe();
  }
  if (IsWipePlaying()) return;
  f_onCaptureEnd();
  SetPhase(PHASE_CLEAN_UP);
}

}  // namespace Orvane
