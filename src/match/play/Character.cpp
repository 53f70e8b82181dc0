/*
 * Builds a player on the pitch and keeps figure, medal, touch colliders and physics body in step
 * with the state that the match holds. Set-up calls store values, OnLoad requests the assets with
 * them, and OnLoading waits for these, then builds the body and shows the character. JoinMatch
 * places the state and the entity's parameters in the match, and LeaveMatch brings them back in
 * the reverse order. Afterwards Show, Hide and SetViewMode decide between figure and medal, while
 * OnUpdate does work of its own just in the fall and dribble phases.
 */
#include "match/play/Character.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Colliders.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "match/core/Searches.h"
#include "match/hud/Balloons.h"
#include "match/hud/CharacterGauge.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/AuraEffect.h"
#include "match/show/EffectRange.h"
#include "match/show/KizunaSpurt.h"
#include "match/show/Medal.h"
#include "match/show/MedalChoiceEffect.h"
#include "match/show/StatusEffect.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

using engine::Vector3;

namespace {

// OnLoad requests these names and OnLoading later uses the same ones for the model and the sprite,
// so a new prefab needs an entry in both places.
constexpr const char *DRIBBLE_BALL_PREFAB_NAME = "ModelPrefabs/Games/Objects/ball_dribble_effect",
                     *SIDE_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_side";
// Height of the capsule's centre at medal scale 1. BuildBody multiplies it by the scale, so that
// at 1.2 the centre lies at 3.0.
constexpr float COLLIDER_CENTER_Y = 2.5f;

// The same factor on all three axes, so that scaled models and sprites keep their proportions.
Vector3 Uniform(float scale) { return {scale, scale, scale}; }
// Sizes in the master data are whole hundredths: 250 becomes 2.5. The cast comes before the
// division, which would otherwise drop the fraction.
float ToUnits(int32_t hundredths) { return static_cast<float>(hundredths) / 100.0f; }

}  // namespace

Character::Character() = default;
// A character destroyed while it still has a number must take back the parameters it lent, because
// the entity is shared and may live on. After LeaveMatch, or without an entity, there is nothing
// to return.
Character::~Character() {
  if (no() != NO_OBJECT && f_characterEntity != nullptr) f_characterEntity->status().TakeBackParam();
}

void Character::OnAwake() {
  FieldObject::OnAwake();
  SetName("Character");
  SyncToRigidBody(false);
  f_characterGauge = AddTask(MakeTask<CharacterGauge>(*this));
  f_characterMedalDetail = AddTask(MakeTask<CharacterMedalDetail>());
}

// The order matters: the state moves into the match's slot first, EnterPitch then works on that
// slot, and only then are the entity's parameters lent to the state's param. The entity is
// dereferenced, so SetCharacterEntity must come before.
void Character::JoinMatch(ObjectNo no) {
  FieldObject::JoinMatch(no);
  f_state.LendTo(Match().character(no));
  EnterPitch(Match(), no, *f_characterEntity, IsCaptain());
  f_characterEntity->status().LendParam(state().param);
}

// Undoes JoinMatch backwards: parameters, then state, then the slot. The slot is emptied only
// after the state has been taken back from it, and the base class comes last because the number is
// needed until then. Without a number nothing happens.
void Character::LeaveMatch() {
  if (no() == NO_OBJECT) return;
  f_characterEntity->status().TakeBackParam();
  f_state.TakeBack();
  Match().character(no()) = {};
  FieldObject::LeaveMatch();
}

// Set-up

void Character::SetData(int32_t characterID) {
  // Only looks the record up. Loading dereferences it for the figure, the voice and the sizes, so
  // this must run before OnLoad.
  FieldObject::SetData(characterID);
  f_characterInfo = Data::GetCharacterInfo(characterID);
}
void Character::SetCharacterEntity(std::shared_ptr<CharacterEntity> characterEntity) {
  f_characterEntity = std::move(characterEntity);
}
// Can be called at any time. Before there is a figure the colour is just remembered, and OnLoad
// hands it on; later it reaches the figure at once.
void Character::SetTeamColor(const Color& color) {
  f_teamColor = color;
  if (f_characterFigure != nullptr) f_characterFigure->SetTeamColor(color);
}
void Character::SetMedalColor(const Color& color) {
  f_medalColor = color;
  if (f_medal != nullptr) f_medal->SetTeamColor(color);
}
// The flag goes to the state even when there is no figure yet; OnLoading passes it on to the
// figure.
void Character::SetCaptain(bool captain) {
  state().captain = captain;
  if (f_characterFigure != nullptr) f_characterFigure->SetCaptain(captain);
}
// Changes the state alone. The figure, the side sprite and the body's game type read the team
// while loading, so the team has to be settled by then.
void Character::SetTeam(GameTeam team) { state().team = team; }

// Makes this character the figure's parent task and its subject. Passing null merely forgets the
// present figure. A figure that is set before OnLoad is used as it is, without going through
// CreateFigure.
void Character::SetFigure(CharacterFigure* characterFigure) {
  f_characterFigure = characterFigure;
  if (characterFigure == nullptr) return;
  characterFigure->SetParentTask(this);
  characterFigure->SetCharacter(this);
}

CharacterFigure* Character::GetFigure() const { return f_characterFigure; }
Medal* Character::GetMedal() const { return f_medal; }
CharacterGauge* Character::GetCharacterGuage() const { return f_characterGauge; }
CharacterMedalDetail* Character::GetMedalDetail() const { return f_characterMedalDetail; }

// Call it after the points have changed: the old values come in as arguments, the new ones are
// read from the state. With beforeGP 80 and 50 left, the GP gauge is opened with 80 and 50.
void Character::ShowPoints(int32_t beforeGP, int32_t beforeTP, GaugeDisplayPosition displayPosition, bool autoClose) const {
  Hud().OnGPChanged(*this, true);
  Hud().OnTPChanged(*this, true);
  const CharacterParam& param = state().param;
  f_characterGauge->Open(CharacterGauge::StatusType::GP, beforeGP, param.GP(), displayPosition, autoClose);
  f_characterGauge->Open(CharacterGauge::StatusType::TP, beforeTP, param.TP(), displayPosition, autoClose);
}
// The null test is needed because both colliders are null until BuildBody; without it a null
// argument would match them.
bool Character::HaveCollider(const engine::Component* collider) const {
  return collider != nullptr && (collider == f_collider || collider == f_assistCollider);
}

// Loading

void Character::OnLoad() {
  f_poseType = +CharacterFigure::PoseTypeInGame::IdleFP;
  // A figure given through SetFigure is kept. The team colour is applied below in both cases,
  // since SetFigure does not pass it on.
  if (f_characterFigure == nullptr) CreateFigure();
  f_medal = AddTask(MakeTask<Medal>());
  f_medal->SetData(GetID());
  f_medalChoiceEffect = AddTask(MakeTask<MedalChoiceEffect>());
  f_medalChoiceEffect->Hide();
  f_sideSprite = graphic()->AddSprite(this);
  f_characterFigure->SetTeamColor(f_teamColor);
  f_medal->SetTeamColor(f_medalColor);
  // The request is registered under this character, and OnLoading asks with the same key whether
  // it has finished.
  resourceLoader()->LoadRsPrefab({DRIBBLE_BALL_PREFAB_NAME, SIDE_PREFAB_NAME, CharacterMedalDetail::DETAIL_PREFAB_NAME}, this);
  SOUND::VOICE_CHARACTER_GROUP_SET(f_voiceChannel, f_characterInfo->voiceInfo);
}

// Pose, pedestal and shader group are those of a match. The rarity comes from the entity when
// there is one and otherwise from the master data, and a kit is set only when a game exists to
// supply it.
void Character::CreateFigure() {
  using Figure = CharacterFigure;
  SetFigure(AddTask(MakeTask<Figure>()));
  f_characterFigure->SetData(
      f_characterInfo->figureInfo, Figure::PoseTypeInGame::IdleFP,
      Playing().enabledPedestalChangeInGame ? Figure::PedestalType::GameTeamColor : Figure::PedestalType::GameRarityColor);
  f_characterFigure->SetShaderParamGroup(Figure::ShaderParamGroup::Game);
  f_characterFigure->SetAttribute(f_characterInfo->attribute);
  f_characterFigure->SetRarity(f_characterEntity != nullptr ? f_characterEntity->rarity()
                                                            : static_cast<Define::Rarity>(f_characterInfo->rarity));
  if (Playing().game != nullptr) f_characterFigure->SetKit(Playing().game->view->GetKit(GetTeam()));
}

void Character::OnLoading() {
  // Returns until figure, medal, prefabs and choice effect have all arrived, since what follows
  // uses their models and objects. The SetPhase at the end leaves loading, so the assembly is not
  // repeated.
  if (f_characterFigure->IsLoading() || f_medal->IsLoading() || resourceLoader()->IsLoading(this) ||
      f_medalChoiceEffect->IsLoading())
    return;
  // One parent object for the figure, the medal and the rigid body, which hang side by side below
  // it.
  f_parentObject = graphic()->scene().Create("Character");
  f_parentObject->SetParent(graphic()->sceneObject(), false);
  f_characterFigure->GetRootModel()->SetParentGameObject(f_parentObject);
  f_medal->GetModel()->SetParentGameObject(f_parentObject);
  f_characterFigure->SetCaptain(IsCaptain());
  f_characterFigure->SetTeam(GetTeam());
  f_characterFigure->SetFieldPosition(GetFieldPosition());
  f_hookHeadTopObject = f_characterFigure->GetHookObject(FigureHookPoint::Top);
  BuildBody();
  CreateRanges();
  f_dribbleBall = graphic()->AddModel(this);
  f_dribbleBall->SetData(DRIBBLE_BALL_PREFAB_NAME);
  f_dribbleBall->SetScale(Uniform(Match().rules.ballScale));
  f_hookBallObject = f_dribbleBall->GetGameObject("transform_1");
  const CharacterSizeInfo& size = *f_characterInfo->figureInfo->sizeInfo;
  // The width is taken relative to the default medal: one of default width gets exactly the medal
  // scale, one of half that width gets half of it. The cast keeps the quotient from being cut to a
  // whole number.
  const Vector3 scale = Uniform(static_cast<float>(size.width) / Define::MEDAL_WIDTH_DEFAULT * Match().rules.medalScale);
  f_medalChoiceEffect->SetScale(scale);
  f_sideSprite->SetData(SIDE_PREFAB_NAME);
  f_sideSprite->SetRenderLayer(Define::RENDER_LAYER_BG);
  f_sideSprite->SetScale(scale);
  // The prefab holds a part for either side. The one that does not apply is hidden, so a member of
  // the own team keeps "player".
  f_sideSprite->Hide(GetTeam() == WorkArea::GetMyTeam() ? "enemy" : "player");
  FillMedalDetail();
  // The parts have only just been built, so they are brought to the character's present position
  // before Show makes them visible.
  OnUpdatePosition();
  Show();
  SetPhase(PHASE_WAIT);
}

// Dereferences the entity, so a character needs one by the end of loading. Without a game the card
// gets the view mode None.
void Character::FillMedalDetail() {
  f_characterMedalDetail->CreateSprites();
  f_characterMedalDetail->SetCharacter(*f_characterEntity, f_unknownDetail);
  f_characterMedalDetail->SetViewMode(Playing().game != nullptr ? Playing().game->view->GetCharacterMedalDetailViewMode()
                                                                : MedalDetailViewMode::None);
}

// Makes two separate things: colliders on the figure's model, which HaveCollider recognises, and a
// rigid body with its own capsule for the physics. The capsule copies the first collider's
// measures, so a change of size must reach both.
void Character::BuildBody() {
  const CharacterSizeInfo& size = *f_characterInfo->figureInfo->sizeInfo;
  const float medalScale = Match().rules.medalScale;
  engine::SceneObject* touched = f_characterFigure->GetRootModel()->sceneObject();
  f_collider = touched->AddComponent<engine::CapsuleCollider>();
  f_collider->height = ToUnits(size.height) * medalScale;
  // The width in hundredths is used as the radius: 120 at medal scale 1.5 gives 1.8.
  f_collider->radius = ToUnits(size.width) * medalScale;
  f_collider->center = {0, COLLIDER_CENTER_Y * medalScale, 0};
  // The second collider has half the height and a radius scaled by a match setting, around the
  // same centre.
  f_assistCollider = touched->AddComponent<engine::CapsuleCollider>();
  f_assistCollider->height = f_collider->height * 0.5f;
  f_assistCollider->radius = f_collider->radius * Match().defines->ToHundredth(Define::ParamType::MedalTouchableAreaSize);
  f_assistCollider->center = f_collider->center;

  engine::SceneObject* object = f_parentObject->scene().Create("RigidBody");
  object->SetParent(f_parentObject, false);
  f_rigidBody = object->AddComponent<ZqRigidBody>();
  // The callback keeps a plain pointer to this character, so the body must not report contacts
  // once the character is gone.
  f_rigidBody->SetCollisionStayCallBack([this](const Contact& collision) { OnCollisionStay(collision); });
  RigidBody& body = f_rigidBody->body();
  body.gameType = GetTeam() == GameTeam::Left ? RigidBodyGameType::LeftTeamCharacter : RigidBodyGameType::RightTeamCharacter;
  body.shape.kind = CollisionShapeKind::Capsule;
  body.shape.radius = f_collider->radius;
  body.shape.height = f_collider->height;
  body.shape.center = f_collider->center;
  body.mass = static_cast<float>(f_characterInfo->weightInfo->weight);
  // Contacts can push the body across the pitch but not up or down.
  body.freezePositionY = true;
  body.position = GetPosition();
  body.SetRotation(GetRotation());
  // A character that joined before loading had no body then, so the base class joins again now.
  // The qualified call skips Character::JoinMatch, which would lend state and parameters a second
  // time.
  if (no() != NO_OBJECT) FieldObject::JoinMatch(no());
  UpdateaFrictionAndRestiution(false, false);
  UpdateRigidBodyGroup();
  UpdateRigidBodyType();
}

// Life

void Character::OnUpdate() {
  FieldObject::OnUpdate();
  if (GetPhase() == PHASE_FALL) UpdateFall();
  else if (GetPhase() == PHASE_DRIBBLE) UpdateDribble();
}

// The hit partner counts for one frame only. Cleared here, after the updates, it can still be read
// during OnUpdate.
void Character::OnLateUpdate() {
  FieldObject::OnLateUpdate();
  state().hitCharacter = NO_OBJECT;
}

void Character::OnDestroy() {
  StopEffect(EffectType::Num);
  FieldObject::OnDestroy();
}

// Look

void Character::SetColor(const Color& color) {
  f_color = color;
  if (f_medal != nullptr) f_medal->SetColor(color);
  if (f_medalChoiceEffect != nullptr) f_medalChoiceEffect->SetColor(color);
  if (f_characterFigure != nullptr) f_characterFigure->SetColor(color);
  if (f_kizunaCircleEffect != nullptr) f_kizunaCircleEffect->SetColor(color);
  for (const auto& line : f_kizunaLineEffects) if (line != nullptr) line->SetColor(color);
}

// While the character is hidden the mode is only stored, and the next Show applies it. Effects
// that exist are told in either case.
void Character::SetViewMode(ViewMode viewMode) {
  f_viewMode = viewMode;
  if (IsShown()) Show();
  for (const auto& effect : f_statusEffects) if (effect != nullptr) effect->SetViewMode(viewMode);
  if (f_auraEffect != nullptr) f_auraEffect->SetViewMode(viewMode);
}

// Before OnLoad only the base class takes note, and OnLoading calls Show again once the parts
// exist. One of figure and medal is hidden and the other shown. The choice effect returns only if
// it was wanted and the character can still act.
void Character::Show() {
  FieldObject::Show();
  if (f_medal == nullptr) return;
  f_viewMode == ViewMode::Medal ? HideFigure() : ShowFigure();
  f_viewMode == ViewMode::Medal ? ShowMedal() : HideMedal();
  if (f_auraEffect != nullptr) {
    f_auraEffect->SetViewMode(f_viewMode);
    f_auraEffect->Show();
  }
  if (f_medalChoiceEffectShowed && !IsActiveActionDisabled()) f_medalChoiceEffect->Show(false);
}

// Leaves f_medalChoiceEffectShowed as it is, so that a later Show can bring the choice effect
// back.
void Character::Hide() {
  FieldObject::Hide();
  if (f_medal == nullptr) return;
  HideFigure();
  HideMedal();
  if (f_auraEffect != nullptr) f_auraEffect->Hide();
  f_medalChoiceEffect->Hide();
}

void Character::ShowFigure() {
  f_characterFigure->Show();
  f_sideSprite->Show();
}
void Character::HideFigure() {
  f_characterFigure->Hide();
  f_sideSprite->Hide();
}
void Character::ShowTrailSprite() { f_characterFigure->ShowTrailSprite(); }
void Character::HideTrailSprite() { f_characterFigure->HideTrailSprite(); }
float Character::GetShadowSize() const { return f_characterFigure->GetShadowSize(); }
void Character::ShowMedal() {
  f_medal->Show();
  f_characterMedalDetail->Show();
}
void Character::HideMedal() {
  f_medal->Hide();
  f_characterMedalDetail->Hide();
}
void Character::SetMedalDetailViewMode(MedalDetailViewMode viewMode) {
  if (viewMode != f_characterMedalDetail->GetViewMode()) f_characterMedalDetail->SetViewMode(viewMode);
}

// Turns the flat parts by 0 or 180 degrees about the vertical axis, to match the side from which
// the camera looks. It uses the medal and the ranges unchecked, so it needs a loaded character;
// the bond effects are tested.
void Character::OnRotateCamera(Define::Direction direction) {
  const Vector3 facing{0, direction == Define::Direction::BottomToTop ? 0.0f : 180.0f, 0};
  f_medal->SetRotation(facing);
  f_medal->GetBalloon()->Rotate(direction != Define::Direction::BottomToTop);
  for (const auto& range : f_effectRanges) range->SetRotation(facing.y);
  if (f_kizunaCircleEffect != nullptr) f_kizunaCircleEffect->SetRotation(facing);
  for (const auto& line : f_kizunaLineEffects) if (line != nullptr) line->SetRotation(facing);
}

// Play state

bool Character::IsUnableActionState() const { return Rules::IsUnableActionState(state()); }
bool Character::IsUnableActionStateNextTurn() const {
  return Rules::IsUnableActionStateNextTurn(state());
}
void Character::SetEndPlayFlags(bool playEnded, bool overrideEnabled) {
  state().playEnded = playEnded;
  state().overrideEnabled = overrideEnabled;
}
Character* Character::GetHitCharacter() const { return ToCharacter(state().hitCharacter); }

}  // namespace Orvane
