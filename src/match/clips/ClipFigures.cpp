// How figures come into a clip, and out of it again.
#include "match/clips/BaseClipPlayer.h"
#include "match/play/Playing.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "graphics/ObjectHelpers.h"

#include <array>

namespace Orvane {

using Define::ActorType;
using engine::ToText;

namespace {

/// Parts of the root effect that follow a part of an actor's body, by hook point.
constexpr std::array<std::string_view, 18> HookObjectNames{"top",   "eye_l", "eye_r",  "mouth",  "forehead", "ear_l",
                                                           "ear_r", "neck",  "",       "",       "back",     "nee_l",
                                                           "nee_r", "hip",   "hand_l", "hand_r", "foot_l",   "foot_r"};

// Gives the name of the root effect object that an actor stands on. HookCharacter and
// ReturnCharacters both go through here, so the shadow is taken from the same object it was added
// to. A type other than Main gets the enemy prefix.
std::string HookNameOf(ActorType type, int32_t number) {
  return (type == ActorType::Main ? BaseClipPlayer::CHARACTER_HOOK_NAME_PLAYER : BaseClipPlayer::CHARACTER_HOOK_NAME_ENEMY) +
         ToText(number);
}

}  // namespace

// The copy becomes a task of this player and starts hidden; HookCharacter shows it when it takes
// its place.
CharacterFigure* BaseClipPlayer::CopyFigure(const CharacterFigure& source, CharacterFigure::PoseCategory poseCategory) {
  CharacterFigure* copy = AddTask(MakeTask<CharacterFigure>());
  copy->SetDataLike(source, poseCategory, 0);
  copy->Hide();
  return copy;
}

// One figure cannot stand on two hooks at once, so a repeated ID gets a copy from its second place
// on. With IDs 7, 9, 7 the third entry is replaced, while the first keeps the real figure. Empty
// entries and those with ID -1 are left alone.
void BaseClipPlayer::CreateCopyFigure(Figures& figures, Figures& copies) {
  for (size_t i = 1; i < figures.size(); ++i) {
    if (figures[i] == nullptr || figures[i]->GetID() == -1) continue;
    const auto first = figures.begin(), last = first + static_cast<ptrdiff_t>(i);
    const bool repeated = std::any_of(
        first, last, [&](const CharacterFigure* other) { return other != nullptr && other->GetID() == figures[i]->GetID(); });
    // The copy goes into the cast in place of the repeated figure and also into `copies`, where
    // ReturnCharacters looks to tell copies from borrowed figures.
    if (repeated) copies.emplace_back(figures[i] = CopyFigure(*figures[i], CharacterFigure::PoseCategory::SpecialCommon));
  }
}

// Yields null for a number out of range, an empty entry or a figure that has exited, so callers
// need this one check before they use the result.
CharacterFigure* BaseClipPlayer::FigureOf(ActorType type, int32_t number) const {
  const Figures& figures = type == ActorType::Main ? f_mainCharacterFigureList : f_subCharacterFigureList;
  CharacterFigure* figure = number >= 0 && number < std::ssize(figures) ? figures[static_cast<size_t>(number)].get() : nullptr;
  // A match that is cut off takes them down before its clips.
  return figure != nullptr && !figure->IsExited() ? figure : nullptr;
}

void BaseClipPlayer::HookCharacters() {
  EachActor(true, [this](int32_t, ActorType type, int32_t number) {
    if (CharacterFigure* figure = FigureOf(type, number)) HookCharacter(*figure, type, number, number);
  });
}

// Puts a figure on its hook and ties the anchors of the effect to its body. `hookNo` selects the
// hook and `anchorNo` the anchors, so the two may differ. Returns the hook, or null if the effect
// or the hook is missing.
engine::SceneObject* BaseClipPlayer::HookCharacter(CharacterFigure& figure, ActorType type, int32_t hookNo, int32_t anchorNo,
                                                   int32_t renderLayer) {
  // Comes before the early returns, so the figure is visible even where there is nothing to hook
  // it to.
  figure.Show();
  if (f_clipRootEffect == nullptr) return nullptr;
  const std::string hookName = HookNameOf(type, hookNo);
  engine::SceneObject* hook = f_clipRootEffect->GetGameObject(hookName);
  if (hook == nullptr) return nullptr;
  // A negative `renderLayer` means the layer that the hook has in the effect.
  figure.SetRenderLayer(renderLayer >= 0 ? renderLayer : f_clipRootEffect->GetRenderLayer(hookName));
  figure.Hook(hook);
  // The shadow belongs to the hook, not to the figure, and must be removed by the same hook.
  if (FieldShadow* shadows = Playing().fieldShadow; f_shadowShown && shadows != nullptr)
    shadows->AddShadow(hook, f_shadowType, Define::RENDER_LAYER_GROUND, figure.GetShadowSize());
  // The index doubles as the HookPoint value, so the name table must keep the order of that enum;
  // its blanks hold the places of points without an anchor. Index 14 for main actor 2 looks for
  // "object_hand_l_player_2".
  for (size_t i = 0; i < HookObjectNames.size(); ++i) {
    if (HookObjectNames[i].empty()) continue;
    const std::string name =
        "object_" + std::string(HookObjectNames[i]) + (type == ActorType::Main ? "_player_" : "_enemy_") + ToText(anchorNo);
    engine::SceneObject* anchor = f_clipRootEffect->GetGameObject(name);
    if (anchor == nullptr) continue;
    auto* synchronizer = anchor->GetComponent<PositionSynchronizer>();
    // An anchor that already has a synchronizer keeps its own rotation setting; a new one follows
    // rotation too. Either way the target is set anew.
    if (synchronizer == nullptr) {
      synchronizer = anchor->AddComponent<PositionSynchronizer>();
      synchronizer->synchronizedRotation = true;
    }
    synchronizer->targetObject = figure.GetHookObject(static_cast<HookPoint>(i));
  }
  return hook;
}

// Undoes HookCharacter for the whole cast. Borrowed figures go back unhooked, with default layer
// and colours, and hidden, so whoever uses them next must show them.
void BaseClipPlayer::ReturnCharacters() {
  EachActor(false, [this](int32_t, ActorType type, int32_t number) {
    CharacterFigure* figure = FigureOf(type, number);
    if (figure == nullptr) return;
    engine::SceneObject* hook = f_clipRootEffect != nullptr ? f_clipRootEffect->GetGameObject(HookNameOf(type, number)) : nullptr;
    if (FieldShadow* shadows = Playing().fieldShadow; hook != nullptr && f_shadowShown && shadows != nullptr)
      shadows->RemoveShadow(hook);
    // Checked after the shadow is gone, since copies cast shadows as well. A copy belongs to this
    // clip and needs no resetting for later use.
    const Figures& copies = type == ActorType::Main ? f_copyMainCharacterFigureList : f_copySubCharacterFigureList;
    if (std::ranges::find(copies, figure, &engine::Ref<CharacterFigure>::get) != copies.end()) return;
    figure->OffHook();
    figure->SetAnchorPoint(HookPoint::None);
    figure->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
    figure->ResetRimLightParam();
    figure->ResetColor();
    figure->Hide();
  });
}

// What the timeline tells a figure

CharacterFigure* BaseClipPlayer::ConvertLabelToCharacterFigure(std::string_view label) const {
  // The first word that matches decides: the rest of the label must be a number, or the result is
  // null. The main word followed by "2" gives main actor 2.
  for (const auto& [word, type] : {std::pair{LABEL_CHARACTER, ActorType::Main}, {LABEL_ENEMY, ActorType::Sub}}) {
    if (!label.starts_with(word)) continue;
    const std::optional<int32_t> number = engine::ParseNumber<int32_t>(label.substr(word.size()));
    return number ? FigureOf(type, *number) : nullptr;
  }
  return nullptr;
}

// A label that names no present figure is ignored.
void BaseClipPlayer::OnSetCharacterFigureAnchor(Label label, HookPoint anchorPoint) {
  if (CharacterFigure* figure = ConvertLabelToCharacterFigure(label)) figure->SetAnchorPoint(anchorPoint);
}

}  // namespace Orvane
