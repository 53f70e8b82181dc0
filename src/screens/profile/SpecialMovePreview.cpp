/*
 * Casts the player's characters for the roles of one special move clip, sets them on a pitch and
 * plays the clip. OnAwake creates the pitch and the figures, then OnUpdate waits until everything
 * is ready before it makes the director, because that takes the finished list of figures. When the
 * director is gone, the task ends itself. The pitch is kept in Playing(), which is shared with
 * other code, so OnDestroy empties those fields again.
 */
#include "screens/profile/SpecialMovePreview.h"

#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Teams.h"
#include "match/clips/OwnedCasting.h"
#include "match/clips/SpecialMoveClip.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "match/show/FieldShadow.h"
#include "match/show/Place.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "ui/ScreenStack.h"

#include <algorithm>

namespace Orvane {

using Define::ActorType;

namespace {

constexpr int32_t TEAM_NUM = 10;

/// The team that plays now comes first, then the others, and those whom everybody knows.
std::map<int32_t, std::shared_ptr<CharacterEntity>> FindActors(const BaseClipDirector::ActorInfos& roles,
                                                               const SpecialMovePartnerConditionInfo* partnerInfo, ActorType type,
                                                               OwnedCharacters candidates, const std::vector<int32_t>& taken) {
  // Only roles of the wanted type count. With none of them the loop below doesn't run and the cast
  // stays empty.
  const auto needed = static_cast<size_t>(std::ranges::count(roles, type, &ClipActorInfo::type));
  std::map<int32_t, std::shared_ptr<CharacterEntity>> cast;
  // Stage 0 adds the selected team, stage 1 all ten teams, stages 2 and 3 the default characters,
  // with a different flag each time. The search stops at the first stage that fills every role;
  // after stage 3 the cast is returned even if it is still too small.
  for (int32_t stage = 0; stage < 4 && cast.size() < needed; ++stage) {
    if (stage == 0) WorkArea::AddTeamCharacterEntityToList(candidates, taken, Work().serverSaveData->GetSelectedTeamNo());
    if (stage == 1)
      for (int32_t teamNo = 0; teamNo < TEAM_NUM; ++teamNo) WorkArea::AddTeamCharacterEntityToList(candidates, taken, teamNo);
    if (stage >= 2) WorkArea::AddDefaultCharacterEntityToList(candidates, taken, stage == 2);
    // The cast is made anew from the whole list, which keeps the candidates of earlier stages,
    // instead of filling gaps in the last cast.
    cast = CastOwnedCharacters(roles, candidates, partnerInfo, type);
  }
  return cast;
}

}  // namespace

SpecialMovePreview::SpecialMovePreview(std::shared_ptr<CharacterEntity> character, int32_t specialMoveID, Callback onStart,
                                       Callback onEnd)
    : f_character(std::move(character)), f_specialMoveID(specialMoveID), f_onStart(std::move(onStart)),
      f_onEnd(std::move(onEnd)) {}

SpecialMoveClipInfo* SpecialMovePreview::FindMovie(const CharacterEntity& character, int32_t specialMoveID) {
  // Null has three causes here: an unknown move, no clip for the character's main series, or a
  // clip that isn't played as a movie.
  const SpecialMoveInfo* move = Data::GetSpecialMoveInfo(specialMoveID);
  SpecialMoveClipInfo* clip = move != nullptr ? move->GetSpecialMoveClipInfo(character.info()->mainSeries) : nullptr;
  return clip != nullptr && clip->playMovie ? clip : nullptr;
}

void SpecialMovePreview::OnAwake() {
  SetName("SpecialMovePreview");
  BuildPitch();
  CastFigures();
  SetPhase(PHASE_LOAD);
}

void SpecialMovePreview::BuildPitch() {
  const FieldInfo& field = *Data::GetFieldInfo(Define::CLIP_BACKGROUND_FIELD_ID);
  Playing().field = AddTask(MakeTask<Field>());
  Playing().field->SetData(field.ID);
  Playing().fieldShadow = AddTask(MakeTask<FieldShadow>());
  Playing().fieldShadow->SetData(field.fieldShadowInfos, field.shadowColor);
  Playing().place = AddTask(MakeTask<Place>());
  Playing().place->SetData(field.placeID);
}

void SpecialMovePreview::CastFigures() {
  // FindMovie is dereferenced unchecked, so whoever creates a preview must have made sure that it
  // isn't null for this character and move.
  const SpecialMoveClipInfo& clip = *FindMovie(*f_character, f_specialMoveID);
  const SpecialMovePartnerConditionInfo* partnerInfo = Data::GetSpecialMoveInfo(f_specialMoveID)->specialMovePartnerConditionInfo;
  const auto& rows = clip.clipActorInfoList;
  // The count from the data is kept within the list: with five rows, 3 takes the first three, 9
  // takes all five and -1 takes none.
  const BaseClipDirector::ActorInfos roles(rows.begin(),
                                           rows.begin() + std::clamp<ptrdiff_t>(clip.numOfPlayingActors, 0, std::ssize(rows)));
  std::vector<int32_t> taken;
  // The owner is the only candidate at the start, before any team is added. The map runs by
  // ascending key, so the first Main actor with an info becomes f_figures.front(), which the
  // director gets separately.
  for (const auto& [role, actor] : FindActors(roles, partnerInfo, ActorType::Main, {f_character}, taken)) {
    AddFigure(actor, GameTeam::Left);
    // The search for the Sub roles below is given these IDs, so the Main cast has to be complete
    // first.
    taken.push_back(actor->ID());
  }
  for (const auto& [role, actor] : FindActors(roles, partnerInfo, ActorType::Sub, {}, taken)) AddFigure(actor, GameTeam::Right);
}

void SpecialMovePreview::AddFigure(const std::shared_ptr<CharacterEntity>& character, GameTeam team) {
  const CharacterInfo* info = character->info();
  // A character without an info gets no figure, so f_figures can be shorter than the cast.
  if (info == nullptr) return;
  auto* figure = AddTask(MakeTask<CharacterFigure>());
  figure->SetRarity(character->rarity());
  figure->SetData(info->figureInfo, CharacterFigure::PoseTypeInGame::IdleFP, CharacterFigure::PedestalType::GameTeamColor);
  figure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
  figure->SetTeam(team);
  if (const TeamColorInfo* color =
          Data::GetTeamColorInfo(team == GameTeam::Left ? Define::TEAM_COLOR_ID_MINE : Define::TEAM_COLOR_ID_ENEMY))
    figure->SetTeamColor(color->color3D);
  figure->SetAttribute(info->attribute);
  // The position in which the player has placed the character goes before its own; None means that
  // it has no such place.
  const Define::FieldPosition placed = character->placementFieldPosition();
  figure->SetFieldPosition(placed != Define::FieldPosition::None ? placed : info->fieldPosition);
  figure->SetCharacterEntity(character);
  figure->Hide();
  f_figures.emplace_back(figure);
}

bool SpecialMovePreview::IsReady() const {
  return Playing().field->IsReady() && !Playing().fieldShadow->IsLoading() && Playing().place->IsReady() &&
         std::ranges::all_of(f_figures, [](const auto& figure) { return figure->IsReady(); });
}

void SpecialMovePreview::OnUpdate() {
  if (GetPhase() == PHASE_LOAD && IsReady()) {
    // front() needs at least one figure, and IsReady() doesn't check that, as it is also true for
    // an empty list.
    f_director = AddTask(MakeTask<SpecialMoveClipDirector>(f_specialMoveID, f_figures.front(), f_figures,
                                                           Callback::Weak(this, [this] { OnClipStarted(); }),
                                                           Callback::Weak(this, [this] { OnClipEnded(); })));
    SetPhase(PHASE_PLAY);
  } else if (GetPhase() == PHASE_PLAY && (f_director == nullptr || f_director->IsExited())) {
    Exit();
  }
}

void SpecialMovePreview::OnClipStarted() {
  ScreenStack::BeginFilm(*this);
  f_onStart();
}
void SpecialMovePreview::OnClipEnded() {
  ScreenStack::EndFilm(*this);
  f_onEnd();
}

void SpecialMovePreview::OnDestroy() {
  // This covers a preview that is destroyed in mid clip. After a normal end it is the second call,
  // so EndFilm has to bear being repeated.
  ScreenStack::EndFilm(*this);
  Playing().field = nullptr;
  Playing().fieldShadow = nullptr;
  Playing().place = nullptr;
}

}  // namespace Orvane
