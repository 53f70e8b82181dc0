/*
 * Marks characters near a bond partner while that display is on, and plays a separate burst over a
 * character's head. KizunaSpurt starts and stops effects on the characters; the marks themselves
 * run as effects derived from KizunaMark. There OnAwake adds the sprite, OnStart lets the derived
 * class choose file and scale in Begin, and OnUpdate steps through open, wait and close and calls
 * Follow to keep the sprite on its character. The burst walks through the same phase numbers with
 * a particle sprite of its own.
 */
#include "match/show/KizunaSpurt.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/core/Ground.h"
#include "match/hud/GameFooter.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

using engine::Vector3;

namespace {

using Files = std::array<const char*, 2>;
constexpr Files CIRCLE_FILES{"SpritePrefabs/Effects/Status/Medals/effect_status_medal_1011000",
                             "SpritePrefabs/Effects/Status/Medals/effect_status_medal_1011001"};
constexpr Files HEAD_FILES{"SpritePrefabs/Effects/Status/Figures/effect_status_top_1011000",
                           "SpritePrefabs/Effects/Status/Figures/effect_status_top_1011001"};
constexpr Files LINE_FILES{"SpritePrefabs/Effects/Status/Figures/effect_status_line_1011000",
                           "SpritePrefabs/Effects/Status/Figures/effect_status_line_1011001"};
constexpr Files BURST_FILES{"SpritePrefabs/Effects/Status/Figures/effect_status_figure_1011000",
                            "SpritePrefabs/Effects/Status/Figures/effect_status_figure_1011001"};
constexpr const char *ANIMATION_NAME_OPEN = "open", *ANIMATION_NAME_WAIT = "wait", *ANIMATION_NAME_CLOSE = "close";
constexpr const char* PARTS_NAME_MARK = "mark";

// 0 for the player's own team and 1 for the other, which is the order of the two names in each
// file pair.
size_t IndexOfSide(const Character& character) { return character.GetTeam() == Playing().myTeam ? 0 : 1; }
// Reads the medal without a test, so the character must have one.
Vector3 FootOf(const Character& character) { return character.GetPosition() + character.GetMedal()->GetPositionOffset(); }
Vector3 Uniform(float scale) { return {scale, scale, scale}; }
// The character's own scale times that of the match rules: 1.2 and 0.5 give a ring of 0.6.
float RingScale(const Character& character) { return character.GetMedalScale() * Match().rules.medalScale; }

}  // namespace

void KizunaSpurt::OnUpdate() {
  using Effect = CharacterEffectType;
  // While hidden, the loop still runs as long as the phase time is 0. That pass stops the effects
  // left over from the shown phase; without it they would stay on the characters.
  if (GetPhase() == PHASE_HIDE && GetPhaseTime() != 0) return;
  // Lines lead from the one that is chosen below the pitch.
  const Character* selected = Playing().gameFooter == nullptr ? nullptr : Playing().gameFooter->GetSelectedCharacter();
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    Character* character = ToCharacter(no);
    if (character == nullptr) continue;
    // False for everyone in the hidden phase, so the same loop that starts the effects also clears
    // them.
    const bool shown = GetPhase() == PHASE_SHOW && character->IsInRangeOfKizunaCharacter();
    // Called on each pass for on and off alike, so a character who leaves the range, changes view
    // mode or is no longer selected loses the mark on the next update. The head mark is for
    // characters not viewed as a medal, and the line needs the selected one.
    const auto set = [&](Effect effect, bool on) { on ? character->PlayEffect(effect) : character->StopEffect(effect); };
    set(Effect::KizunaSpurtCircle, shown);
    set(Effect::KizunaSpurtHead, shown && character->GetViewMode() != CharacterViewMode::Medal);
    set(Effect::KizunaSpurtLine, shown && character == selected);
  }
}

// Marks

KizunaMark::KizunaMark(Character& character) : f_character(&character) {}

Sprite* KizunaMark::AddMark() {
  Sprite* sprite = graphic()->AddSprite(this);
  sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  return sprite;
}
void KizunaMark::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = AddMark();
}
// Begin has to come first: it may add a second sprite, and a colour given before the start must
// reach that one too. SetColor keeps the colour in f_color for this purpose.
void KizunaMark::OnStart() {
  Begin();
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_GUIDE_EFFECT_KIZUNA_CIRCLE);
  SetRotation({0, Playing().viewAngle(), 0});
  SetColor(f_color);
  Follow();
}

const char* KizunaMark::ChooseFile(const Files& fileNames) const { return fileNames[IndexOfSide(*f_character)]; }

void KizunaMark::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_OPEN:
      if (!f_sprite->IsAnimatingByName(ANIMATION_NAME_OPEN)) SetPhase(PHASE_WAIT);
      break;
    case PHASE_WAIT:
      if (GetPhaseTime() == 0) PlayAnimation(ANIMATION_NAME_WAIT);
      // Overwrites the sprite's own frame with the shared counter on each update. Two marks that
      // opened 20 frames apart therefore show the same frame once both are waiting.
      f_sprite->SetAnimationFrame(Work().sharedAnimationFrame);
      break;
    default:
      // The mark removes itself once the closing animation is over, and returns before Follow
      // touches the character again.
      if (!f_sprite->IsAnimatingByName(ANIMATION_NAME_CLOSE)) return Exit();
  }
  if (f_character != nullptr) Follow();
}

// The second sprite exists just in the line mark, and there not before Begin, hence the null test.
void KizunaMark::PlayAnimation(std::string_view animationName) {
  for (Sprite* sprite : {f_sprite.get(), f_lineSprite.get()}) if (sprite != nullptr) sprite->PlayAnimation(animationName);
}
// Animation and phase go together: OnUpdate leaves PHASE_OPEN as soon as no "open" animation runs,
// so the phase alone would turn into waiting at once.
void KizunaMark::Open() {
  PlayAnimation(ANIMATION_NAME_OPEN);
  SetPhase(PHASE_OPEN);
}
void KizunaMark::Close() {
  PlayAnimation(ANIMATION_NAME_CLOSE);
  SetPhase(PHASE_CLOSE);
}
void KizunaMark::SetColor(const Color& color) {
  f_color = color;
  for (Sprite* sprite : {f_sprite.get(), f_lineSprite.get()}) if (sprite != nullptr) sprite->SetColor(color);
}
// Leaves the line sprite out. Its angle points to the partner and would be lost if it were turned
// along with the ring.
void KizunaMark::SetRotation(const Vector3& rotation) { f_sprite->SetRotation(rotation); }

void KizunaSpurtCircleEffect::Begin() {
  f_sprite->SetData(ChooseFile(CIRCLE_FILES));
  f_sprite->SetScale(Uniform(RingScale(*f_character)));
}
void KizunaSpurtCircleEffect::Follow() {
  f_sprite->SetPosition(FootOf(*f_character));
  // The "mark" part is visible just while the character is viewed as a medal; the test is repeated
  // here because the view mode can change while the ring is up.
  f_sprite->SetShown(f_character->GetViewMode() == CharacterViewMode::Medal, PARTS_NAME_MARK);
}

void KizunaSpurtHeadEffect::Begin() { f_sprite->SetData(ChooseFile(HEAD_FILES)); }
void KizunaSpurtHeadEffect::Follow() { f_sprite->SetPosition(f_character->GetHeadTopPosition()); }

void KizunaSpurtLineEffect::Begin() {
  // Both characters are needed here, whereas Follow can do without the target later.
  const Vector3 &from = f_character->GetPosition(), &to = f_targetCharacter->GetPosition();
  f_lineSprite = AddMark();
  f_lineSprite->SetData(ChooseFile(LINE_FILES));
  f_lineSprite->SetScale(Uniform(Match().rules.medalScale));
  f_lineSprite->SetRotation({0, Ground::Angle(from, to), 0});
  // The line spans the gap between the two edges, not the centres: a distance of 10 with radii 1
  // and 1.5 leaves 7.5.
  const float length = Vector3::Distance(from, to) - f_character->GetRadius() - f_targetCharacter->GetRadius();
  // The length replaces the width, while the height is taken from "line_0" and given to all four
  // parts.
  const engine::Vector2 size{length, f_lineSprite->GetSize("line_0").y};
  for (const char* part : {"line_0", "line_1", "line_2", "line_3"}) f_lineSprite->SetSize(size, part);
  f_lineSprite->SetDrawPriority(Define::DRAW_PRIORITY_GUIDE_EFFECT_KIZUNA_LINE);
  // In this mark the inherited sprite is the ring under the partner, so it takes the partner's
  // scale and not that of f_character.
  f_sprite->SetData(ChooseFile(CIRCLE_FILES));
  f_sprite->SetScale(Uniform(RingScale(*f_targetCharacter)));
  f_sprite->Hide(PARTS_NAME_MARK);
  // Starts line and ring together. A call of Open before this point could have reached the ring
  // alone, as the line sprite did not exist yet.
  PlayAnimation(ANIMATION_NAME_OPEN);
}
// Moves both ends with their characters but leaves angle and length alone.
void KizunaSpurtLineEffect::Follow() {
  f_lineSprite->SetPosition(FootOf(*f_character));
  if (f_targetCharacter != nullptr) f_sprite->SetPosition(FootOf(*f_targetCharacter));
}

// Bursts

void KizunaSpurtEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = graphic()->AddSprite<ParticleSprite>(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
}
void KizunaSpurtEffect::OnStart() {
  f_sprite->SetData(BURST_FILES[IndexOfSide(*f_character)]);
  f_sprite->SetPosition(f_character->GetHeadTopPosition());
  f_sprite->PlayAnimation(ANIMATION_NAME_OPEN);
  f_sprite->PlayParticle();
  SOUND::SE().PLAY(Define::SE::StatusUp);
}
void KizunaSpurtEffect::OnUpdate() {
  if (GetPhase() == KizunaMark::PHASE_OPEN) {
    if (!f_sprite->IsAnimatingByName(ANIMATION_NAME_OPEN)) SetPhase(KizunaMark::PHASE_WAIT);
  } else if (GetPhase() == KizunaMark::PHASE_WAIT) {
    // With auto close, the burst begins to close on its first update after the opening animation.
    // Otherwise it stays in this phase until someone calls Close.
    if (f_autoCloseEnabled) Close();
  } else if (!f_sprite->IsAnimatingByName(ANIMATION_NAME_CLOSE)) {
    return Exit();
  }
  if (f_character != nullptr) f_sprite->SetPosition(f_character->GetHeadTopPosition());
}
void KizunaSpurtEffect::Close() {
  f_sprite->PlayAnimation(ANIMATION_NAME_CLOSE);
  SetPhase(KizunaMark::PHASE_CLOSE);
}

}  // namespace Orvane
