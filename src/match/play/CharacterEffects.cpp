// What is drawn around a character: marks, rings, and the bonds to its partners.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "masterdata/Characters.h"
#include "match/core/Reaches.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/show/AuraEffect.h"
#include "match/show/BalloonEffects.h"
#include "match/show/EffectRange.h"
#include "match/show/KizunaSpurt.h"
#include "match/show/MedalChoiceEffect.h"
#include "match/show/StatusEffect.h"
#include "player/LocalSaveData.h"
#include "player/records/RecordManager.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;
using Condition = Define::StatusCondition;
using EffectType = CharacterEffectType;

namespace {

// A shadow of size 30 gives the aura a scale of 1, one of 45 a scale of 1.5. MEDAL_MARK_HEIGHT
// lifts marks in the medal view, and HEAD_HEIGHT stands in where no head position is known.
constexpr float SHADOW_SIZE_BASE = 30, MEDAL_MARK_HEIGHT = 3, HEAD_HEIGHT = 5;
/// Ticks for which each of several special-move rings is shown.
constexpr int32_t RANGE_SWITCH_TIME = 30;

// A reference can outlast its effect, so a non-null one that has exited counts as gone.
template <class T>
bool IsAlive(const engine::Ref<T>& effect) { return effect != nullptr && !effect->IsExited(); }
// The reference is dropped whether or not the effect was still running, so ending twice does no
// harm.
template <class T>
void End(engine::Ref<T>& effect) {
  if (IsAlive(effect)) effect->Exit();
  effect = nullptr;
}

// Relies on the conditions standing together in the enum, from Stun to Kavir.
constexpr bool IsCondition(EffectType type) { return type >= EffectType::Stun && type <= EffectType::Kavir; }
// Carries the distance from Stun over to the other enum, so both must keep the same order from
// there on. Meant for types that pass IsCondition.
constexpr StatusEffectType ToStatusEffect(EffectType type) {
  return static_cast<StatusEffectType>(+type - +EffectType::Stun + +StatusEffectType::Stun);
}
// Stun and Kavir are mapped by hand. The others are found by their distance from Paralysis, so a
// new condition needs its mark at the matching place.
constexpr StatusEffectType ToStatusEffect(Condition type) {
  if (type == Condition::Stun) return StatusEffectType::Stun;
  if (type == Condition::Kavir) return StatusEffectType::Kavir;
  return static_cast<StatusEffectType>(+StatusEffectType::Paralysis + +type);
}
// One of these is chosen when sweat starts. Stopping and asking go through all three, since the
// points may have changed since then.
constexpr std::array SWEATS{StatusEffectType::SweatGPAndTP, StatusEffectType::SweatGP, StatusEffectType::SweatTP};
/// In the order in which the display goes through them.
constexpr std::array CONDITIONS{Condition::Paralysis, Condition::Burn, Condition::Freeze, Condition::Slow,
                                Condition::Fear, Condition::Confusion, Condition::Darkness, Condition::Stun,
                                Condition::Kavir};

bool IsSpecialMoveEffectRange(EffectRangeType type) {
  return type >= EffectRangeType::Shoot && type <= EffectRangeType::KeeperEmpty;
}

}  // namespace

// Marks

StatusEffect* Character::AddStatusEffect(StatusEffectType type) {
  // The mark takes the slot of its type and replaces the reference there without ending the old
  // mark. PlayEffect therefore asks IsEffectPlaying before it calls.
  StatusEffect* effect = AddTask(MakeTask<StatusEffect>(type, GetPosition() + GetPositionOffset(), f_viewMode));
  f_statusEffects[static_cast<size_t>(+type)] = effect;
  return effect;
}

void Character::PlayEffect(EffectType effectType) {
  // The player's setting hides circles, head marks and lines. The spurt itself and its loop are
  // drawn regardless.
  const bool bondsShown = Work().localSaveData->config.gameKizunaCircleShowned;
  const CharacterParam& param = state().param;
  switch (effectType) {
    case EffectType::KizunaSpurt:
      // Handed to the common effect player instead of the character's own tasks, so no reference
      // is kept and StopEffect cannot end it.
      if (Work().effect != nullptr) Work().effect->Entry(MakeTask<KizunaSpurtEffect>(*this, true));
      break;
    case EffectType::KizunaSpurtLoop:
      f_kizunaSpurtLoopEffect = AddTask(MakeTask<KizunaSpurtEffect>(*this, false));
      break;
    case EffectType::KizunaSpurtCircle:
      if (bondsShown && !IsAlive(f_kizunaCircleEffect)) f_kizunaCircleEffect = AddTask(MakeTask<KizunaSpurtCircleEffect>(*this));
      break;
    case EffectType::KizunaSpurtHead:
      if (bondsShown && !IsAlive(f_kizunaHeadEffect)) f_kizunaHeadEffect = AddTask(MakeTask<KizunaSpurtHeadEffect>(*this));
      break;
    case EffectType::KizunaSpurtLine:
      if (bondsShown) AddKizunaLines();
      break;
    case EffectType::Sweat:
      // Sweat needs at least one pool at 0, and a mark that is already running is left as it is.
      if (IsEffectPlaying(EffectType::Sweat) || (param.GP() != 0 && param.TP() != 0)) break;
      // Named after the pool that is empty: GP 0 with TP 12 gives SweatGP, and both at 0 give
      // SweatGPAndTP.
      AddStatusEffect(param.GP() != 0   ? StatusEffectType::SweatTP
                      : param.TP() != 0 ? StatusEffectType::SweatGP
                                        : StatusEffectType::SweatGPAndTP);
      break;
    case EffectType::Nice:
    case EffectType::Miss:
    case EffectType::Lucky:
    case EffectType::PassCut:
      if (Work().effect != nullptr) {
        // The four kinds must follow each other in the same order in both enums.
        const auto type = static_cast<CharacterActionEffect::Type>(+effectType - +EffectType::Nice);
        Work().effect->Entry(MakeTask<CharacterActionEffect>(type, GetPosition() + Vector3(0, HEAD_HEIGHT, 0)));
      }
      break;
    case EffectType::Aura:
      // Books teach the avatar state also to who has no aura of his own. All kinds look alike.
      f_auraEffect = AddTask(MakeTask<AuraEffect>(
          f_characterInfo->aura == Define::Aura::None ? Define::Aura::Incarnation : f_characterInfo->aura));
      // The new effect is brought in line with the character's present pause mask, size and view,
      // which may have been set long before it.
      f_auraEffect->SetPauseMask(GetPauseMask());
      f_auraEffect->SetScale(Vector3(1, 1, 1) * (GetShadowSize() / SHADOW_SIZE_BASE));
      f_auraEffect->SetViewMode(f_viewMode);
      // Nobody moves it to whoever stands still.
      OnUpdatePosition();
      break;
    default:
      // A second request while the mark runs changes nothing, so there is one mark for a condition
      // at a time.
      if (!IsCondition(effectType) || IsEffectPlaying(effectType)) break;
      // Stun is drawn just while there is rest left to sit out.
      if (effectType == EffectType::Stun && state().restCount < 1) break;
      StatusEffect* effect = AddStatusEffect(ToStatusEffect(effectType));
      // This scale holds for the medal view alone.
      effect->SetScale(Vector3(1, 1, 1) * (GetMedalScale() * Match().rules.medalScale), ViewMode::Medal);
      // Stun is visible at once. The others start hidden and wait for ChangeStatusCondition to
      // give them their turn.
      if (effectType == EffectType::Stun) break;
      effect->DisableAutoRotation();
      effect->Hide();
  }
}

void Character::StopEffect(EffectType effectType) {
  switch (effectType) {
    case EffectType::KizunaSpurtLoop:
      // The loop is closed instead of exited like the others, and the reference is let go right
      // away.
      if (IsAlive(f_kizunaSpurtLoopEffect)) f_kizunaSpurtLoopEffect->Close();
      f_kizunaSpurtLoopEffect = nullptr;
      break;
    case EffectType::KizunaSpurtCircle: End(f_kizunaCircleEffect); break;
    case EffectType::KizunaSpurtHead: End(f_kizunaHeadEffect); break;
    case EffectType::KizunaSpurtLine:
      for (auto& line : f_kizunaLineEffects) End(line);
      f_kizunaLineEffects.clear();
      break;
    case EffectType::Sweat:
      // Whichever of the three was started is found this way.
      for (const StatusEffectType type : SWEATS) End(f_statusEffects[static_cast<size_t>(+type)]);
      break;
    case EffectType::Aura: End(f_auraEffect); break;
    case EffectType::Num:
      // Num stands for all effects. The loop stops short of Num itself, so the call does not go
      // round for ever.
      for (int32_t type = 0; type < +EffectType::Num; ++type) StopEffect(static_cast<EffectType>(type));
      break;
    default:
      // Types without a reference of their own, such as Nice or KizunaSpurt, fall through here and
      // nothing happens.
      if (IsCondition(effectType)) End(f_statusEffects[static_cast<size_t>(+ToStatusEffect(effectType))]);
  }
}

bool Character::IsEffectPlaying(EffectType effectType) const {
  const auto marked = [this](StatusEffectType type) { return IsAlive(f_statusEffects[static_cast<size_t>(+type)]); };
  switch (effectType) {
    // The common player is asked by class alone, so a spurt of another character answers true as
    // well.
    case EffectType::KizunaSpurt: return Work().effect != nullptr && Work().effect->IsPlaying<KizunaSpurtEffect>();
    case EffectType::KizunaSpurtLoop: return IsAlive(f_kizunaSpurtLoopEffect);
    case EffectType::KizunaSpurtCircle: return IsAlive(f_kizunaCircleEffect);
    case EffectType::KizunaSpurtHead: return IsAlive(f_kizunaHeadEffect);
    case EffectType::KizunaSpurtLine:
      return std::ranges::any_of(f_kizunaLineEffects, [](const auto& line) { return IsAlive(line); });
    case EffectType::Sweat: return std::ranges::any_of(SWEATS, marked);
    case EffectType::Aura: return IsAlive(f_auraEffect);
    case EffectType::Nice:
    case EffectType::Miss:
    case EffectType::Lucky:
    // Again by class: while a Miss is shown, Nice counts as playing too.
    case EffectType::PassCut: return Work().effect != nullptr && Work().effect->IsPlaying<CharacterActionEffect>();
    default: return IsCondition(effectType) && marked(ToStatusEffect(effectType));
  }
}

// The figure's hook follows its pose; without one a fixed height above the character's position is
// used.
Vector3 Character::GetHeadTopPosition() const {
  return f_hookHeadTopObject != nullptr ? f_hookHeadTopObject->position()
                                        : GetPosition() + GetPositionOffset() + Vector3(0, HEAD_HEIGHT, 0);
}

void Character::UpdateStatusEffectPosition(const Vector3& position) {
  for (size_t i = 0; i < f_statusEffects.size(); ++i) {
    StatusEffect* effect = f_statusEffects[i];
    if (effect == nullptr) continue;
    // Seen as a medal, stun lies at the position itself and the other marks float 3 above it.
    // Otherwise the main sprite goes to the head and the sub sprite to the given position.
    if (f_viewMode == ViewMode::Medal) {
      effect->SetPosition(i == static_cast<size_t>(+StatusEffectType::Stun) ? position
                                                                            : position + Vector3(0, MEDAL_MARK_HEIGHT, 0));
    } else {
      effect->SetPosition(StatusEffect::SpriteType::Main, GetHeadTopPosition());
      effect->SetPosition(StatusEffect::SpriteType::Sub, position);
    }
  }
}

// Several conditions take turns: one shows at a time.

void Character::ChangeStatusCondition(bool visibled) {
  // Conditions may have ended since the last call, so the index is brought back into range first.
  // With none left it is 0.
  if (f_showStatusConditionIndex >= Conditions::GetCount(state())) f_showStatusConditionIndex = 0;
  Condition shownType = Condition::None;
  int32_t index = 0;
  for (const Condition type : CONDITIONS) {
    if (Conditions::GetTurn(state(), type) < 1) continue;
    // The counter moves just for active conditions and while marks may be shown. With Burn, Slow
    // and Stun active and the index at 1, Slow is shown and the other two are hidden.
    const bool shown = visibled && f_statusConditionEffectShowed && index++ == f_showStatusConditionIndex;
    if (shown) shownType = type;
    // The mark may be missing although the condition is active; the medal detail below still gets
    // its type.
    if (StatusEffect* effect = f_statusEffects[static_cast<size_t>(+ToStatusEffect(type))])
      shown ? effect->Show() : effect->Hide();
  }
  // Moves on even when nothing was shown. After the last of three it stands at 3, and the next
  // call starts again at 0.
  ++f_showStatusConditionIndex;
  // None is passed on too while the detail still shows a condition, or the old one would stay
  // there.
  if (shownType != Condition::None || f_characterMedalDetail->IsStatusConditionVisibled())
    f_characterMedalDetail->SetStatusCondition(shownType, Conditions::GetTurn(state(), shownType));
}
// Shows nothing by itself: the marks come back with the next ChangeStatusCondition.
void Character::EnableStatusConditionEffect() { f_statusConditionEffectShowed = true; }
/// Sweat and stun stay.
void Character::DisableStatusConditionEffect() {
  // Without this flag the next ChangeStatusCondition would bring a mark back.
  f_statusConditionEffectShowed = false;
  // Starting at Paralysis spares whatever stands before it in the enum, so the order of the types
  // matters here.
  for (size_t i = static_cast<size_t>(+StatusEffectType::Paralysis); i < f_statusEffects.size(); ++i)
    if (f_statusEffects[i] != nullptr) f_statusEffects[i]->Hide();
}

// Bonds

namespace {
/// Missions ask for those of the player's own side.
void RecordKizunaLink(GameTeam team) {
  if (Work().recordManager != nullptr && team == WorkArea::GetMyTeam())
    RecordManager::RecordOneTime(Define::MissionType::KizunaLinkOccurred);
}
}  // namespace

// Entered on this side alone; the partner's own list is not touched.
void Character::AddKizunaCharacter(const Character& character) {
  state().kizunaCharacters.Add(character.no());
}

void Character::AddKizunaLines() {
  // Ended lines go first. Otherwise a partner whose line has run out would count as connected and
  // get no new one.
  std::erase_if(f_kizunaLineEffects, [](const auto& line) { return !IsAlive(line); });
  for (CharacterNo partner = 0; partner < CHARACTER_NUM; ++partner) {
    Character* character = ToCharacter(partner);
    // A line needs a partner who is noted as near, is within range now and has no line yet, so
    // repeated calls add just the missing ones.
    if (character == nullptr || !state().nearKizunaCharacters.Has(partner) ||
        !Reaches::IsInRangeOfKizunaSpurt(Match(), no(), partner) ||
        std::ranges::any_of(f_kizunaLineEffects, [=](const auto& line) { return line->GetTargetCharacter() == character; })) {
      continue;
    }
    f_kizunaLineEffects.emplace_back(AddTask(MakeTask<KizunaSpurtLineEffect>(*this, *character)));
  }
}

void Character::UpdateKizunaSpurt(bool effectPlayed) {
  // The bonds are updated in any case; effectPlayed decides about the effect and the mission
  // record.
  if (!Reaches::UpdateKizuna(Match(), no()) || !effectPlayed) return;
  PlayEffect(EffectType::KizunaSpurt);
  RecordKizunaLink(GetTeam());
}

void Character::UpdateSpecialMoveKizunaSpurt(Character* dribbledCharacter) {
  // All partners' loops are stopped before the new state is known, so none is left over from an
  // earlier choice.
  for (CharacterNo partner = 0; partner < CHARACTER_NUM; ++partner) {
    Character* character = ToCharacter(partner);
    if (character != nullptr && state().kizunaCharacters.Has(partner))
      character->StopEffect(EffectType::KizunaSpurtLoop);
  }
  if (!Reaches::UpdateSpecialMoveKizuna(Match(), no(), ToNo(dribbledCharacter))) return;
  // A loop that already runs is kept, because PlayEffect would start another and lose the
  // reference to the first.
  if (!IsEffectPlaying(EffectType::KizunaSpurtLoop)) PlayEffect(EffectType::KizunaSpurtLoop);
  RecordKizunaLink(GetTeam());
}

// Rings on the ground

void Character::CreateRanges() {
  // The place in the array is the ring's type, and the other ring methods use these references
  // without a null check. This must therefore run before them.
  for (size_t i = 0; i < f_effectRanges.size(); ++i) {
    f_effectRanges[i] = AddTask(MakeTask<EffectRange>());
    f_effectRanges[i]->SetRangeType(static_cast<EffectRangeType>(i), GetTeam() == Playing().myTeam);
  }
  // It gets its type when it is shown, since keeping and slowing the ball share it.
  f_ballKeepEffectRange = AddTask(MakeTask<EffectRange>());
}

// The ring is placed where the character stands at this moment and sized before it opens.
void Character::OpenRange(EffectRange& range, float size) const {
  range.SetPositionCenter(GetPosition() + GetPositionOffset());
  range.SetSize(size);
  range.Open();
}

void Character::ShowEffectRange(EffectRangeType type) {
  // Ring types numbered above Keeper are held at Keeper, so they use the range of the keeper's
  // move.
  const auto moveType = static_cast<SpecialMoveType>(std::min(+type, +SpecialMoveType::Keeper));
  // Rings that belong to no special move open with size 0.
  OpenRange(*f_effectRanges[static_cast<size_t>(+type)], IsSpecialMoveEffectRange(type) ? GetSpecialMoveRange(moveType) : 0);
  if (IsSpecialMoveEffectRange(type)) SearchSwitchSpecialMoveRange();
}

/// Several rings of special moves take turns.
void Character::SearchSwitchSpecialMoveRange() {
  // Covers the types up to and including KeeperEmpty; rings after it take no part in the turns.
  const auto ranges = std::span(f_effectRanges).first(static_cast<size_t>(+EffectRangeType::KeeperEmpty) + 1);
  const auto opened = static_cast<int32_t>(std::ranges::count_if(ranges, [](const auto& range) { return range->IsOpened(); }));
  if (opened < 2) return;
  // Blinking is switched off on all rings before they are given their turns.
  for (const auto& range : f_effectRanges) range->Blink(false);
  // Three open rings share a cycle of 90 ticks and start at 0, 30 and 60, so each gets 30.
  int32_t turn = 0;
  for (const auto& range : ranges)
    if (range->IsOpened()) range->Switch(true, opened * RANGE_SWITCH_TIME, turn++ * RANGE_SWITCH_TIME);
}

// The ring for keeping the ball is not among these; HideEffectRangeOfBallKeep closes it.
void Character::HideEffectRange() {
  for (const auto& range : f_effectRanges) range->Close();
}
bool Character::IsEffectRangeShown(EffectRangeType type) const { return f_effectRanges[static_cast<size_t>(+type)]->IsOpened(); }
bool Character::IsEffectRangeBlinking(EffectRangeType type) const {
  return f_effectRanges[static_cast<size_t>(+type)]->IsBlinking();
}
void Character::BlinkEffectRange(EffectRangeType type, bool blinked) {
  EffectRange& range = *f_effectRanges[static_cast<size_t>(+type)];
  // A ring that blinks leaves the turns first. Ending the blinking does not put it back into them.
  if (blinked) range.Switch(false, 0, 0);
  range.Blink(blinked);
}

void Character::ShowEffectRangeOfBallKeep() {
  const bool keeper = IsKeeper(*this);
  const float size = keeper ? Reaches::BALL_KEEP_RANGE_GK : Reaches::BALL_KEEP_RANGE_FP;
  // Set again at each call, because the slow-down display may have left this ring as Catch.
  f_ballKeepEffectRange->SetRangeType(keeper ? EffectRangeType::Catch : EffectRangeType::Keep, GetTeam() == Playing().myTeam);
  OpenRange(*f_ballKeepEffectRange, size);
  // A keeper has a second ring of the same size on top.
  if (keeper) OpenRange(*f_effectRanges[static_cast<size_t>(+EffectRangeType::CatchEffect)], size);
}
// Closes both rings whoever the character is, and so ends the slow-down display as well.
void Character::HideEffectRangeOfBallKeep() {
  f_ballKeepEffectRange->Close();
  f_effectRanges[static_cast<size_t>(+EffectRangeType::CatchEffect)]->Close();
}
bool Character::IsEffectRangeOfBallKeepShown() const { return f_ballKeepEffectRange->IsOpened(); }

void Character::ShowEffectRangeOfBallSlowDown() {
  if (Match().rules.IsProhibition(Define::Prohibition::KeeperBallSlowDown)) return;
  f_ballKeepEffectRange->SetRangeType(EffectRangeType::Catch, GetTeam() == Playing().myTeam);
  // The same two rings as for keeping the ball, but with the range of the keeper's special move.
  for (EffectRange* range :
       {f_ballKeepEffectRange.get(), f_effectRanges[static_cast<size_t>(+EffectRangeType::CatchEffect)].get()})
    OpenRange(*range, GetSpecialMoveRange(SpecialMoveType::Keeper));
}
/// It may have been taken away before the ball came: somebody was asked for a special move.
void Character::FlashEffectRangeOfBallSlowDown() {
  // Asked here too, since the call below would return without opening the rings and they would
  // then flash all the same.
  if (Match().rules.IsProhibition(Define::Prohibition::KeeperBallSlowDown)) return;
  ShowEffectRangeOfBallSlowDown();
  f_ballKeepEffectRange->Flash();
  f_effectRanges[static_cast<size_t>(+EffectRangeType::CatchEffect)]->Flash();
}

// The ring of those who can be chosen

void Character::ShowChoiceEffect(bool animationPlay) {
  // The wish is noted even when a disabled character gets no ring now.
  f_medalChoiceEffectShowed = true;
  if (!IsActiveActionDisabled()) f_medalChoiceEffect->Show(animationPlay);
}
void Character::HideChoiceEffect() {
  // Cleared together with the ring, so that the flag does not keep an old wish.
  f_medalChoiceEffectShowed = false;
  f_medalChoiceEffect->Hide();
}
void Character::SetChoiceEffectType(MedalEffectType type) { f_medalChoiceEffect->SetType(type); }

}  // namespace Orvane
