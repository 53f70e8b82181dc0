// What the sides change of their teams during a match. Formations and places change at a kick-off, substitutes come on when
// the turn of their side begins.
#include "match/play/GameChanges.h"

#include "analytics/GameLog.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "match/core/Formations.h"
#include "match/hud/CharacterCard.h"
#include "match/hud/GameFooter.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GamePlaces.h"
#include "match/play/GamePools.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CharacterChangeEffect.h"
#include "match/show/PlayEffect.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"

#include <algorithm>
#include <utility>

namespace Orvane {

using engine::Vector3;

namespace {

using MemberIDs = std::array<int32_t, 6>;

// Index of the bench in the six IDs; 0 to 4 are the places on the pitch. A loop with < BENCH
// therefore leaves the substitute out, one with <= BENCH takes him in.
constexpr size_t BENCH = 5;

/// In which places change, from that side on; -1 when nobody has decided it.
int32_t GetSwitchPhase(GameTeam from) {
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    // Asks just whether a decision is there, not whether it moves anybody. SwitchPosition finds
    // that out at its first tick and goes straight on to the next phase when nobody moves.
    if (team < from || !ChangeOf(team).old) continue;
    return team == WorkArea::GetMyTeam() ? Game::PHASE_SWITCH_POSITION : Game::PHASE_ENEMY_SWITCH_POSITION;
  }
  return -1;
}

/// Who comes to stand in the place; -1 where nobody moves. Until the substitute is on, whoever leaves holds its place.
int32_t TargetOf(const TeamChange& change, size_t place) {
  // Both lists must be there, for they are read unasked. SwitchPosition checks exists() at tick 0
  // before it comes here.
  const MemberIDs &old = *change.old, &changed = *change.changed;
  if (old[place] == changed[place]) return -1;
  // With old {1,2,3,4,5|6} and changed {1,6,3,4,2|5}, place 1 is meant for 6, who still sits on
  // the bench. The loop finds 5, who will leave, in place 4 and sends him to place 1, while 2 goes
  // to place 4. In a straight swap, changed {1,6,3,4,5|2}, the one who leaves is in the place
  // already, so the answer is -1.
  if (old[BENCH] == -1 || changed[place] != old[BENCH]) return changed[place];
  for (size_t i = 0; i < BENCH; ++i) {
    if (i != place && old[i] == changed[BENCH]) return old[i];
  }
  return -1;
}

/// The substitute takes the place of who leaves.
template <class IDs>
void Exchange(IDs& memberIDs, int32_t outgoingID) {
  // {1,5,3,4,2|6} with 5 leaving becomes {1,6,3,4,2|5}. The outgoing ID has to be among the first
  // five: the bench is overwritten in any case, and the ID that sat there would be lost.
  for (size_t place = 0; place < BENCH; ++place) {
    if (memberIDs[place] == outgoingID) memberIDs[place] = static_cast<int32_t>(memberIDs[BENCH]);
  }
  memberIDs[BENCH] = outgoingID;
}

// Luck, ties and contacts go by numbers and by the order of bodies. A match that is resumed counts everybody by place, and so
// does one that goes on.

void NumberByPlace(GameTeam team, const Game::Characters& characters) {
  std::vector<CharacterState> states;
  // Everybody leaves before anybody joins, because the new numbers are still held by others of the
  // same team until then. The states are copied first and put back under the new number, so each
  // character keeps his own.
  for (const engine::Ref<Character>& character : characters) {
    states.push_back(character->state());
    character->LeaveMatch();
  }
  for (size_t place = 0; place < characters.size(); ++place) {
    characters[place]->JoinMatch(Turns::ToNo(team, static_cast<int32_t>(place)));
    characters[place]->state() = states[place];
  }
}

/// The pitch, the ball, characters, and what has come onto the pitch since, as it has come.
void ArrangeBodies(PhysicsState& physics) {
  // Bodies without an owner get 0, the ball 1, character number 3 gets 5, and whatever else has an
  // owner comes behind the last character.
  const auto rank = [&](BodyNo no) {
    const ObjectNo owner = physics[no].owner;
    return owner == NO_OBJECT ? 0 : owner == BALL_NO ? 1 : IsCharacterNo(owner) ? 2 + owner : 2 + CHARACTER_NUM;
  };
  // The sort has to be stable: things that are neither ball nor character share one rank and keep
  // the order in which they came. Just the first count entries are in use.
  std::stable_sort(physics.order.begin(), physics.order.begin() + physics.count,
                   [&](BodyNo a, BodyNo b) { return rank(a) < rank(b); });
}

// The nearer side line; a character exactly in the middle, at x = 0, goes to the left one.
float TouchLineOf(const Vector3& position) { return position.x <= 0 ? -70.0f : 70.0f; }

}  // namespace

// The result holds references to what is stored, not copies. Writing -1 to its formationID or
// calling Clear() on a temporary therefore changes the stored decision itself. The captain of the
// other side is kept in NetworkBattle, apart from the rest.
TeamChange ChangeOf(GameTeam team) {
  if (team == WorkArea::GetMyTeam())
    return {Playing().oldMyCharacterIDs, Playing().changedMyCharacterIDs, Playing().changedFormationID,
            Playing().changedCaptainID};
  return {Playing().oldEnemyCharacterIDs, Playing().changedEnemyCharacterIDs, Playing().changedEnemyFormationID,
          NetworkBattle::GetInstance().enemyCaptainID};
}

// When

int32_t GameChanges::GetChangePhase() {
  // The checks below look at old alone, so a decision that has come back to where it began must be
  // gone before them, or it would open a phase in which nothing happens.
  for (const Team team : {Team::Left, Team::Right}) ChangeOf(team).ClearIfTakenBack();
  // Meant to be asked again after each phase it has named. The two flags let each kind of change
  // be offered once: the first call at a kick-off may give a formation or a switch of places, the
  // next one a substitution, the last one -1. After a kick-off turnChangeCount is no longer 0, and
  // the formation flag is not even touched.
  if (Match().turn.turnChangeCount == 0 && !std::exchange(f_formationChecked, true)) {
    if (const int32_t phase = GetFormationChangePhase(Team::Left); phase != -1) return phase;
  }
  const Team playing = GetPlayingTeam();
  if (!std::exchange(f_characterChangeChecked, true) && ChangeOf(playing).old) {
    return playing == WorkArea::GetMyTeam() ? PHASE_CHARACTER_CHANGE : PHASE_ENEMY_CHARACTER_CHANGE;
  }
  // Nothing is left to play out, so both flags are made ready for the next round of questions. A
  // captain needs no phase of his own and is changed here on the spot.
  f_formationChecked = f_characterChangeChecked = false;
  if (ChangeCaptain(playing)) {
    ResetPlacementFieldPosition(playing);
    f_game.view->UpdateKizunaSpurt();
    f_game.pools->ApplyMaxTTP(playing);
    Hud().OnMembersChanged(playing);
  }
  return -1;
}

/// The next one of the phases of a kick-off, from that side on; -1 when nothing is left to change. First the left side, then the
/// right one: two devices push the same bodies aside.
int32_t GameChanges::GetFormationChangePhase(Team from) const {
  for (const Team team : {Team::Left, Team::Right}) {
    if (team < from || ChangeOf(team).formationID == -1) continue;
    return team == WorkArea::GetMyTeam() ? PHASE_CHANGE_FORMATION : PHASE_ENEMY_CHANGE_FORMATION;
  }
  // From the left side again, whatever from was: places change after the formations of both sides,
  // so neither side has had its switch yet.
  return GetSwitchPhase(Team::Left);
}

/// False when nobody has decided it.
bool GameChanges::ChangeCaptain(Team team) {
  // Read and cleared in one step, so a second call for the same decision does nothing and returns
  // false.
  const int32_t captainID = std::exchange(ChangeOf(team).captainID, -1);
  if (captainID == -1) return false;
  GetTeamParam(team)->teamEntity->captainID = captainID;
  return true;
}

void GameChanges::ResetPlacementFieldPosition(Team team) {
  TeamParam& teamParam = *GetTeamParam(team);
  // The totals are unlocked while places, captain and skills are worked out anew, and locked again
  // behind the loop. A return in between would leave them open.
  teamParam.LockTotalParam(false);
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    CharacterStatus& status = character->GetCharacterEntity()->status();
    // Captain and formation are read from the team entity, so callers write both there before they
    // come here.
    character->SetCaptain(character->GetID() == teamParam.teamEntity->captainID);
    if (CharacterCard* card = Playing().gameFooter ? Playing().gameFooter->GetCharacterCard(character.get()) : nullptr)
      card->ShowCaptain();
    status.CalcCorrectionFieldPositionAndCaptain(*teamParam.teamEntity, teamParam.teamEntity->formationID);
    status.CalcCorrectionSkill(teamParam);
  }
  teamParam.LockTotalParam(true);
  f_game.UpdateContestsOfSides();
}

// Formations

void GameChanges::FormationChange() {
  // Both sides share this method, and the phase tells which one is meant. Work is done at ticks 0,
  // 10 and 50; the ticks between leave the characters time to walk.
  const Team team = GetPhase() == PHASE_CHANGE_FORMATION ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
  if (GetPhaseTime() == 0) {
    // Whoever crosses the pitch would push the ball off its spot.
    Playing().field->GetDynamicWorld()->Disable();
    if (RecordManager* records = team == WorkArea::GetMyTeam() ? GetRecords() : nullptr) records->RecordChangedFormationInGame();
    f_game.ChangeItemGetCharacter(team);
    Hud().OnFormationChanged(team);
    SOUND::SE().PLAY(Define::SE::Dialog);
  } else if (GetPhaseTime() == 10) {
    // A reference to the stored decision. It is cleared further down, after its last use; left
    // standing, it would bring the same formation change again at the next kick-off.
    int32_t& formationID = ChangeOf(team).formationID;
    f_game.places->MoveFormation(team, GetHalf(), team == GetPlayingTeam(), formationID);
    GetTeamParam(team)->teamEntity->formationID = formationID;
    if (team == WorkArea::GetMyTeam()) {
      GameLog::Current().formationIDList.push_back(formationID);
      Playing().achievementChecker->ProcessFormationChanged(*GetTeamParam(team)->teamEntity);
    }
    formationID = -1;
    // Comes after the new formation is in the team entity, since the corrections are calculated
    // from there.
    ResetPlacementFieldPosition(team);
  } else if (GetPhaseTime() == 50) {
    // First both formations, the left side's before the right one's, then the places.
    const int32_t phase = team == Team::Left ? GetFormationChangePhase(Team::Right) : GetSwitchPhase(Team::Left);
    SetPhase(phase == -1 ? PHASE_TURN_CHANGE : phase);
  }
}

// Substitutes

void GameChanges::CharacterChange() {
  // The substitution runs by ticks: choose who leaves at 0, announce at 10, hold while the effect
  // plays at 20, walk off at 30, exchange at 50, prepare the new one at 51, walk on at 60, settle
  // at 80. What one tick finds out is kept in the fields for the later ones.
  const bool mine = GetPhase() == PHASE_CHARACTER_CHANGE;
  const Team team = mine ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
  TeamChange change = ChangeOf(team);
  const Characters& characters = GetCharacters(team);
  const int32_t time = GetPhaseTime();
  if (time == 0) {
    Playing().field->GetDynamicWorld()->Disable();
    // A substitution needs both lists and the turn of its own side. Without them, or when nobody
    // is found to leave, the phase ends here before anything has been changed in the team.
    const bool possible = change.exists() && GetPlayingTeam() == team;
    const int32_t ID = possible ? WorkArea::GetExchangedCharacter((*change.old)[BENCH], 0, team) : -1;
    f_outgoingCharacter = ID == -1 ? nullptr : SearchCharacter(team, ID);
    if (!f_outgoingCharacter) return SetPhase(PHASE_TURN_CHANGE);
    // A screen that only opens goes too: what is being played could still be taken back there.
    if (mine) Hud().Close(MatchPage::Team, true);
    // Taken while everybody still stands in his place. The one who leaves walks away at tick 30,
    // yet his field position is needed at 50 and his spot on the pitch at 60 and 80.
    KeepPlaces(team);
    PlayEffect<PositionChangeBalloonEffect>(PositionChangeBalloonEffect::BalloonType::substitution, f_outgoingCharacter.get());
    SOUND::SE().PLAY(Define::SE::Nice);
  } else if (time == 10) {
    if (mine) Hud().Close(MatchBar::Cards);
    Hud().Announce(mine ? AnnouncerType::CharacterChange : AnnouncerType::CharacterChangeEnemy);
    Hud().Say(Define::AnnouncerVoice::SubstitutionOfPlayer);
    PlayEffect<CharacterChangeEffect>(team, f_outgoingCharacter->GetID(), (*change.old)[BENCH]);
  } else if (time == 20) {
    // The time is put back as long as the effect plays, so tick 30 is not reached before its end.
    if (IsEffectPlaying<CharacterChangeEffect>()) SetPhaseTime(19);
  } else if (time == 30) {
    SOUND::SE().PLAY(Define::SE::Footstep);
    // The result is not needed: EndChange recalculates the team at tick 80 anyway. The captain is
    // in the entity before the new character is made.
    ChangeCaptain(team);
    const Vector3& position = f_outgoingCharacter->GetPosition();
    // Someone at x = -12 leaves for x = -70 at his own height y; z is 4 for the player's side and
    // -4 for the other one. The walk takes 20 ticks and so ends at tick 50, when he is exchanged.
    f_touchLine = {TouchLineOf(position), position.y, mine ? 4.0f : -4.0f};
    f_outgoingCharacter->MovePosition(f_touchLine,
                                      {.time = 20, .mode = mine ? Interpolation::Mode::InQuad : Interpolation::Mode::OutQuad});
  } else if (time == 50) {
    if (mine) {
      // Recorded before the exchange, while the outgoing character still has his field position.
      if (RecordManager* records = GetRecords()) records->RecordCharacterChangedInGame(f_outgoingCharacter->GetFieldPosition());
      Playing().achievementChecker->ProcessCharacterChanged();
    }
    ExchangeCharacter(team, (*change.old)[BENCH]);
  } else if (time == 51) {
    if (AnyFieldObject([](const FieldObject& object) { return object.IsLoading(); })) return SetPhaseTime(51);
    const FormationPositionInfo* info = Data::GetFormationPositionInfo(GetTeamParam(team)->teamEntity->formationID);
    // All five, not just the new one: the pass ranges of the others were measured with the one who
    // has left.
    for (int32_t place = 0; place < static_cast<int32_t>(characters.size()); ++place) {
      characters[static_cast<size_t>(place)]->ResetPassCharacterAll();
      PutInFieldPosition(team, info, place);
    }
    GetPlayer(team)->SearchCharacterInPassRange();
    f_incomingCharacter->SyncToRigidBody(true);
    f_incomingCharacter->SetPosition(f_touchLine.x, f_touchLine.y, 8);
    f_game.EnterField(*f_incomingCharacter);
    // Sorted after the newcomer has entered, so that his body stands in the order by his number
    // and not by his late arrival.
    ArrangeBodies(Match().physics);
    // Leaps over the idle ticks, since the newcomer is ready to walk on.
    SetPhaseTime(59);
  } else if (time == 60) {
    SOUND::SE().PLAY(Define::SE::Footstep);
    for (size_t place = 0; place < characters.size(); ++place) {
      characters[place]->Show();
      characters[place]->SetRotation(Formations::GetRotation(team, GetHalf()));
      // 20 ticks of walking from tick 60 end at 80, where everybody is put exactly on the kept
      // spot.
      characters[place]->MovePosition(f_tempPositions[place], {.time = 20, .mode = Interpolation::Mode::OutQuad});
    }
  } else if (time == 80) {
    for (size_t place = 0; place < characters.size(); ++place) {
      // Takes the field positions from before the change, which tick 51 has replaced by those of
      // the formation.
      characters[place]->SetFieldPosition(f_tempFieldPositions[place]);
      characters[place]->SetPosition(f_tempPositions[place]);
    }
    // Brings old up to date: {1,5,3,4,2|6} becomes {1,6,3,4,2|5}. If places are still to change,
    // old and changed go on differing and the switch waits for a kick-off. EndChange has to come
    // after this, and saving after EndChange, so that what is saved holds the finished state.
    Exchange(*change.old, (*change.changed)[BENCH]);
    EndChange(team);
    f_game.pools->ApplyMaxTTP(team);
    Hud().OnMembersChanged(team);
    if (mine) f_game.savePoints->SaveGameData();
    SetPhase(PHASE_TURN_CHANGE);
  }
}

/// The one who comes on takes over place, pass ranges and the ball.
void GameChanges::ExchangeCharacter(Team team, int32_t incomingID) {
  TeamParam& teamParam = *GetTeamParam(team);
  Character& outgoing = *f_outgoingCharacter;
  // What weakens him would stay with the player's own character.
  outgoing.GetStatusCondition().Reset();
  teamParam.LockTotalParam(false);
  Characters& characters = GetCharacters(team);
  // Found by address, and expected to be there. The iterator is used again when the newcomer takes
  // the slot, so nothing up to then may add to the list or remove from it.
  const auto place = std::ranges::find(characters, &outgoing, &engine::Ref<Character>::get);
  const int32_t outgoingID = outgoing.GetID();
  // The newcomer gets the same number, so whatever names the character by number, such as the
  // turn, now means the newcomer.
  const ObjectNo no = outgoing.no();
  // Otherwise the newcomer, under the old number, would count as the one who passed last.
  if (Match().turn.previousPassed == no) Match().turn.previousPassed = NO_OBJECT;
  // A copy, taken before the outgoing character leaves the match.
  const CharacterState kept = outgoing.state();

  Playing().field->RemoveFieldObject(&outgoing);
  outgoing.GetCharacterEntity()->memberChanged = true;
  // The old character gives up the number before AddCharacter hands it to the new one.
  outgoing.LeaveMatch();
  outgoing.Exit();
  Exchange(teamParam.teamEntity->memberIDs, outgoingID);

  const auto member = GetCharacterEntity(team, incomingID);
  // Set in the entity first, because the character is then made from it.
  member->SetPlacementFieldPosition(f_tempFieldPositions[static_cast<size_t>(place - characters.begin())]);
  Character* incoming = f_game.AddCharacter(team, static_cast<int32_t>(place - characters.begin()), member, no);
  *place = f_incomingCharacter = incoming;
  incoming->SetPosition(f_touchLine.x, f_touchLine.y, 8);
  // Just these three pass over, because they belong to the place and the ball. The rest of the
  // state is what AddCharacter has given the newcomer.
  incoming->state().distancePass = kept.distancePass;
  incoming->state().distanceAfterPass = kept.distanceAfterPass;
  incoming->state().ballKept = kept.ballKept;
  // After the slot holds the newcomer, or the player would go on working with the one who has
  // left.
  GetPlayer(team)->ApplyTeamCharacters();
  f_game.AssociateCharacterByKizunaSpurt(team);
  teamParam.LockTotalParam(true);
}

// Places

void GameChanges::SwitchPosition() {
  const bool mine = GetPhase() == PHASE_SWITCH_POSITION;
  const Team team = mine ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
  // The left side hands on to the right one if that has decided something; after the right side
  // the turn goes on.
  const int32_t following = team == Team::Left ? GetSwitchPhase(Team::Right) : -1,
                next = following == -1 ? PHASE_TURN_CHANGE : following;
  TeamChange change = ChangeOf(team);
  Characters& characters = GetCharacters(team);
  if (GetPhaseTime() == 0) {
    bool moves = false;
    // exists() stands in the condition because TargetOf reads both lists without asking.
    for (size_t place = 0; change.exists() && place < characters.size(); ++place) {
      Character* target = SearchCharacter(team, TargetOf(change, place));
      if (target == nullptr) continue;
      PlayEffect<PositionChangeBalloonEffect>(PositionChangeBalloonEffect::BalloonType::changePosition, target);
      moves = true;
    }
    // A straight substitution moves nobody here and leaves the decision for later. This way out
    // lies before Disable(), whose counterpart comes at tick 50.
    if (!moves) return SetPhase(next);
    SOUND::SE().PLAY(Define::SE::Nice);
    if (mine) Hud().Close(MatchBar::Cards);
    Playing().field->GetDynamicWorld()->Disable();
    KeepPlaces(team);
  } else if (GetPhaseTime() == 30) {
    for (size_t place = 0; place < characters.size(); ++place) {
      Character* target = SearchCharacter(team, TargetOf(change, place));
      // The target walks to where the holder of that place stood at tick 0. Eight ticks from 30
      // end before the list is rearranged at 40.
      if (target != nullptr) target->MovePosition(f_tempPositions[place], {.time = 8, .mode = Interpolation::Mode::OutQuad});
    }
    if (RecordManager* records = mine ? GetRecords() : nullptr) records->RecordFieldPositionChangedInGame();
  } else if (GetPhaseTime() == 40) {
    // A copy, because characters is the live list. If 2 and 5 change places, writing 5 into place
    // 1 would drop 2 from the list before place 4 looks for him.
    const Characters before = characters;
    std::vector<CharacterState> kept;
    for (const engine::Ref<Character>& character : before) kept.push_back(character->state());
    for (size_t place = 0; place < before.size(); ++place) {
      const int32_t targetID = TargetOf(change, place);
      const auto target =
          std::ranges::find_if(before, [=](const engine::Ref<Character>& each) { return each->GetID() == targetID; });
      if (target != before.end()) characters[place] = *target;
    }
    TeamParam& teamParam = *GetTeamParam(team);
    const FormationPositionInfo* info = Data::GetFormationPositionInfo(teamParam.teamEntity->formationID);
    for (size_t place = 0; place < characters.size(); ++place) {
      Character& character = *characters[place];
      character.ResetPassCharacterAll();
      // Pass distances and the ball stay with the place: if the ball was kept in place 1, whoever
      // arrives there has it now.
      character.state().distancePass = kept[place].distancePass;
      character.state().distanceAfterPass = kept[place].distanceAfterPass;
      character.state().ballKept = kept[place].ballKept;
      PutInFieldPosition(team, info, static_cast<int32_t>(place));
      // While a substitute waits, nobody is to change places again at the next kick-off.
      teamParam.teamEntity->memberIDs[place] = (*change.old)[place] = character.GetID();
    }
    // Needs the list in its new order and the states already corrected, since it copies them. The
    // bodies are sorted afterwards, by the numbers given here.
    NumberByPlace(team, characters);
    ArrangeBodies(Match().physics);
    f_game.AssociateCharacterByKizunaSpurt(team);
    GetPlayer(team)->SearchCharacterInPassRange();
  } else if (GetPhaseTime() == 50) {
    EndChange(team);
    Hud().OnMembersChanged(team);
    if (mine) f_game.savePoints->SaveGameData();
    Playing().field->GetDynamicWorld()->Enable();
    SetPhase(next);
  }
}

void GameChanges::KeepPlaces(Team team) {
  // Emptied first, so that index and place agree and nothing of an earlier change remains.
  f_tempPositions.clear();
  f_tempFieldPositions.clear();
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    f_tempPositions.push_back(character->GetPosition());
    f_tempFieldPositions.push_back(character->GetFieldPosition());
  }
}

void GameChanges::PutInFieldPosition(Team team, const FormationPositionInfo* info, int32_t place) {
  Character& character = *GetCharacters(team)[static_cast<size_t>(place)];
  // The place number alone decides, through the formation. Character and entity both get the
  // result, so that the corrections calculated from the entity agree with the pitch.
  const Define::FieldPosition fieldPosition = f_game.places->GetFieldPosition(team, info, place);
  character.SetFieldPosition(fieldPosition);
  character.GetCharacterEntity()->SetPlacementFieldPosition(fieldPosition);
}

/// What still has to wait for a kick-off or a turn stays decided.
void GameChanges::EndChange(Team team) {
  f_game.places->ResetFirstPassCharacter(team, -1);
  ResetPlacementFieldPosition(team);
  f_game.view->UpdateKizunaSpurt();
  TeamChange change = ChangeOf(team);
  const auto& memberIDs = GetTeamParam(team)->teamEntity->memberIDs;
  // Compares all six with the team as it stands. After the switch in {1,5,3,4,2|6} and with
  // {1,6,3,4,2|5} decided, place 1 differs and the decision stays; after the substitution they are
  // equal and it is cleared.
  for (size_t i = 0; i <= BENCH; ++i) {
    if ((*change.changed)[i] != memberIDs[i]) return;
  }
  change.Clear();
}

// A lesson goes on with the same teams, rested, in other places. Then it waits for its script.

void GameChanges::TutorialCharacterReset() {
  if (GetPhaseTime() == 0) {
    Playing().field->GetDynamicWorld()->Disable();
    // The players are set to wait before their characters are taken from them.
    for (const engine::Ref<Player>& player : f_game.players) player->ChangeScene(PlayerScene::Wait, false);
    for (const Team team : {Team::Left, Team::Right}) RebuildTeam(team);
    return;
  }
  if (AnyFieldObject([](const FieldObject& object) { return object.IsLoading(); })) return SetPhaseTime(1);
  // The teams are put on the pitch once. Later ticks do nothing, and no phase is set here.
  if (GetPhaseTime() > 1) return;
  EachCharacter([this](Character& character) {
    character.SyncToRigidBody(true);
    f_game.EnterField(character);
    character.Show();
  });
  f_game.UpdateContestsOfSides();
  for (const Team team : {Team::Left, Team::Right}) {
    f_game.places->SetFormation(team, GetHalf(), false, -1);
    f_game.pools->ApplyMaxTTP(team);
    Hud().OnMembersChanged(team);
  }
  // Follows the formations of both sides, and the note follows everything else, so whoever waits
  // for it finds the teams standing.
  f_game.places->SetBallPosition();
  Notes().Set(MatchNotes::VariableType::CharacterReset);
}

void GameChanges::RebuildTeam(Team team) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    Playing().field->RemoveFieldObject(character);
    character->LeaveMatch();
    character->Exit();
  }
  // Emptied after the loop, which still walks through this list.
  GetCharacters(team).clear();
  TeamParam& old = *GetTeamParam(team);
  // Read before the team parameters are made anew and written back behind that, so the lesson
  // keeps its score.
  const int32_t score = old.points().score();
  old.SyncTotalParam(true);
  old.LockTotalParam(false);
  old.TakeBackPoints();
  f_game.CreateTeamParam(team);
  Match().side(team).points.SetScore(score);

  Player& player = *GetPlayer(team);
  // The player still points to the former parameters and has to be led to the new ones. Likewise
  // the selected character, the receiver of a pass and the keeper of the ball are forgotten, since
  // those characters have left.
  player.GetParam()->teamParam = GetTeamParam(team);
  player.SelectCharacter(nullptr);
  player.SetPassReceivedCharacter(nullptr);
  player.side().ballKeptCharacter = NO_OBJECT;
  f_game.CreateCharacter(team);
  // Last, when the new characters exist.
  player.ApplyTeamCharacters();
}

}  // namespace Orvane
