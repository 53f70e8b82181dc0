/*
 * Keeps the two devices' copies of one match in step by exchanging records at fixed points: the
 * first turn, the change of turns, the opening of a special move and the positions around an
 * action. For each point one method sends and another is polled until it no longer answers that it
 * waits; the waiting ones share WaitForRecord, which reads a record whole before the match is
 * touched. Once turns run, the device whose team acts gives the clock and the seeds, and the other
 * adopts them. Fields carry no names, so writer and reader must keep the same order. Update
 * returns the match to local clocks when the line can play no more.
 */
#include "match/play/NetworkBattle.h"

#include "assets/SoundPlayers.h"
#include "framework/Random.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "match/core/Clocks.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/gimmicks/GimmickObject.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GamePools.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "ui/Dialog.h"

#include <algorithm>
#include <limits>

namespace Orvane {

using BattleRecords::KeloManager;
using BattleRecords::RELIABLE;
using engine::ByteReader;
using engine::ByteWriter;

namespace {

constexpr int32_t MAX = std::numeric_limits<int32_t>::max();
/// Seconds without a word, and ticks of waiting, after which the player is told; and ticks after which the opponent counts
/// as gone.
constexpr int64_t NETWORK_INFORMATION_OPEN_TIME_DELAY = 3;
// Both count ticks. The second is compared with the longer of the two waiting counters in Update,
// the first with each of them on its own terms.
constexpr int32_t NETWORK_INFORMATION_OPEN_TIME_SINCYING = 30, NETWORK_DICONECT_TIME_SYNCING = 1800;

/// In the unit of `moveDistance`, far beyond any pitch.
constexpr int32_t LONGEST_MOVE = 1'000'000'000;

// The words go out in the order in which ReadSeeds takes them back; a generator set from them
// continues with the same draws.
void WriteSeeds(ByteWriter& record, const XorShift::Seeds& seeds) {
  for (const int64_t word : seeds) record.Write(int64_t{word});
}
XorShift::Seeds ReadSeeds(ByteReader& record) {
  XorShift::Seeds seeds;
  for (auto& word : seeds) word = record.Read<int64_t>();
  return seeds;
}

/// In hundredths. The sender's own object moves there, too, and stays: a keeper may still be on his way to the ball.
void WritePlace(ByteWriter& record, FieldObject& object) {
  object.CancelMovePosition();
  object.FitPositionAndRotation();
  // Position comes before rotation, each as x, y, z. 3.14159 is sent as 314 and read back as 3.14.
  // The clamp keeps the product within 100,000,000, which fits 32 bits.
  for (const engine::Vector3& value : {object.GetPosition(), object.GetRotation()})
    for (const float c : {value.x, value.y, value.z})
      record.Write(static_cast<int32_t>(std::lround(std::clamp(c, -1e6f, 1e6f) * 100)));
}
struct Place {
  // Takes six numbers in the order of WritePlace and touches no object; Apply does that later,
  // once the whole record has proved readable.
  explicit Place(ByteReader& record) {
    for (engine::Vector3* value : {&position, &rotation})
      for (float* c : {&value->x, &value->y, &value->z}) *c = static_cast<float>(record.Read<int32_t>()) / 100;
  }
  void Apply(FieldObject& object) const {
    // It may still be on its way to where it was seen last.
    object.CancelMovePosition();
    object.SetPosition(position);
    object.SetRotation(rotation);
  }

  engine::Vector3 position, rotation;
};

/// What a side will gain when its turn begins.
void WriteGains(ByteWriter& record, const TeamPoints& points) {
  record.Write(int32_t{points.addTTP()});
  record.Write(int32_t{points.addOhajikiPoint()});
}
struct Gains {
  explicit Gains(ByteReader& record) : TTP(record.Read<int32_t>()), ohajikiPoint(record.Read<int32_t>()) {}
  void Apply(TeamPoints& points) const {
    points.SetAddTTP(TTP);
    points.SetAddOhajikiPoint(ohajikiPoint);
  }

  // Members are initialised in the order of declaration, so TTP must stay in front of ohajikiPoint
  // to match WriteGains.
  int32_t TTP, ohajikiPoint;
};

// This order is part of the record: the sender writes the values of each character by it, and
// Positions reads and applies them by it.
constexpr std::array POOLS{CharacterParam::ValueType::GP, CharacterParam::ValueType::TP, CharacterParam::ValueType::KP,
                           CharacterParam::ValueType::SP};

using Members = std::optional<std::array<int32_t, 6>>;
// A count goes first, 0 for no list and 6 for a full one, so that the reader knows whether numbers
// follow.
void WriteMembers(ByteWriter& record, const Members& members) {
  record.Write(members ? static_cast<int32_t>(members->size()) : 0);
  if (members)
    for (const int32_t ID : *members) record.Write(ID);
}
std::array<int32_t, 6> OpponentsTeam() {
  const auto& memberIDs = Playing().game->GetTeamParam(WorkArea::GetEnemyTeam())->teamEntity->memberIDs;
  std::array<int32_t, 6> team;
  for (int32_t i = 0; i < std::ssize(team); ++i) team[static_cast<size_t>(i)] = memberIDs[i];
  return team;
}
/// The opponent's team, in whatever order: nobody else can come on. None is told when nothing has been decided.
Members ReadMembers(ByteReader& record) {
  const int32_t count = record.Read<int32_t>();
  if (count <= 0) return std::nullopt;
  std::array<int32_t, 6> read;
  if (count != static_cast<int32_t>(read.size())) throw std::out_of_range("members");
  for (int32_t& ID : read) ID = record.Read<int32_t>();
  // Comparing as a permutation also refuses doubles: for a team 1 to 6, the list 1, 1, 3, 4, 5, 6
  // does not pass.
  if (!std::ranges::is_permutation(read, OpponentsTeam())) throw std::out_of_range("members");
  return read;
}
/// -1 for none, and from games that do not tell it yet.
int32_t ReadCaptain(ByteReader& record) {
  // A missing captain is recognised by the record being at its end, so this has to remain the last
  // field of its record.
  const int32_t ID = record.remaining() == 0 ? -1 : record.Read<int32_t>();
  const std::array<int32_t, 6> team = OpponentsTeam();
  if (ID != -1 && std::ranges::find(team, ID) == team.end()) throw std::out_of_range("captain");
  return ID;
}

using Boosts = std::vector<std::shared_ptr<BoostItemEntity>>;
/// One of each kind acts everywhere, and one in the event.
constexpr int32_t BOOSTS_MAX = 8;
constexpr int32_t ONE_MATCH = 3600;
bool IsStrengthening(const ItemInfo* item) {
  using enum Define::ItemEffectType;
  constexpr std::array EFFECTS{BoostParamBasicRate, BoostParamBasicFixed, BoostParamTechnicalRate, BoostParamTechnicalFixed};
  return item != nullptr && std::ranges::find(EFFECTS, item->itemEffectType) != EFFECTS.end();
}
/// What makes a player's team stronger for a while in a league. Nobody else can know of it.
void WriteBoosts(ByteWriter& record) {
  std::vector<int32_t> IDs;
  const int32_t eventID = Choices().selectedEventID;
  for (const auto& [place, boosts] : Work().serverSaveData->boostItemDictionary) {
    // Boosts under -1 count for any event, the others for the selected event alone. Outside the
    // Ranking category all are passed over, and a count of 0 is sent.
    if (Work().gameInfo->stageInfo()->category != StageCategory::Ranking || (place != -1 && place != eventID)) continue;
    for (const auto& boost : boosts)
      if (IsStrengthening(boost->itemInfo()) && boost->IsInEffect()) IDs.push_back(boost->itemID());
  }
  record.Write(static_cast<int32_t>(IDs.size()));
  for (const int32_t ID : IDs) record.Write(ID);
}
/// None from games that do not tell it yet.
Boosts ReadBoosts(ByteReader& record) {
  // As with the captain, an exhausted record means that nothing was told, so the boosts must stay
  // the last field of the offer.
  const int32_t count = record.remaining() == 0 ? 0 : record.Read<int32_t>();
  if (count < 0 || count > BOOSTS_MAX) throw std::out_of_range("boosts");
  Boosts boosts;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t ID = record.Read<int32_t>();
    const bool twice = std::ranges::any_of(boosts, [ID](const auto& boost) { return boost->itemID() == ID; });
    // A repeated item or one without a strengthening effect is dropped without ending the game;
    // its number has been read already, so the next one is still read from the right place.
    if (!twice && IsStrengthening(Data::GetItemInfo(ID)))
      boosts.push_back(std::make_shared<BoostItemEntity>(-1, ID, Work().GetUnixTime(), ONE_MATCH, -1));
  }
  return boosts;
}

void Strengthen(TeamParam& team, const Boosts& boosts) {
  for (const auto& member : team.characterEntities) {
    if (member == nullptr) continue;
    // The boost correction is reset before it is calculated anew, and the total comes last because
    // it is to include the new correction. The pools are set up once all members are done.
    member->status().InitParamCorrection(CharacterStatus::CorrectionType::BoostItem);
    member->status().CalcCorrectionBoostItem(boosts);
    member->status().CalcTotalParam();
  }
  Playing().game->pools->SetupTeamParam(team);
}

bool IsMine(GameTeam team) { return team == WorkArea::GetMyTeam(); }

/// Whose special shot this is; none when it is no shot.
GameTeam TeamOfShot() {
  // Both devices ask this to know whether a record of an opened special move carries a distance,
  // so they must agree on the shooter and the attack at that moment.
  const Character* shooter = ToCharacter(Match().turn.shooted);
  const Game::MovePtr& attack = Playing().game->contests->GetAttackSpecialMove();
  const bool shot = attack != nullptr && attack->info->type == Define::SpecialMoveType::Shoot;
  return shot && shooter != nullptr ? shooter->GetTeam() : GameTeam::None;
}

template <class F>
void EachCharacter(F f) {
  // Goes by ascending number and passes over absent characters. The records of positions hold no
  // character numbers, so both devices must have the same ones present.
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no)
    if (Character* character = ToCharacter(no)) f(*character);
}

}  // namespace

void NetworkBattle::Begin() {
  *this = {};
  // `f_met` remembers that the match began with an opponent on the line, while `networkPlayed` is
  // cleared when that opponent drops out. IsOpponentGone lives on the difference between the two.
  f_met = Work().gameInfo->stageInfo()->IsNetworkBattle() && Work().network && Work().network->kelo &&
          Work().network->kelo->CanPlay();
  Playing().networkPlayed = f_met;
}

void NetworkBattle::End() {
  if (Work().network && Work().network->kelo) Work().network->kelo->EndGame(false);
  Playing().networkPlayed = false;
}

void NetworkBattle::ChooseMyTeam(GameTeam team) {
  // Both copies of the team are set together with the camera, so that a change of side during the
  // first turn's agreement reaches all of them.
  Playing().myTeam = Match().myTeam = team;
  Playing().cameraDirection = Playing().cameraFirstDirection =
      team == GameTeam::Left ? Define::Direction::BottomToTop : Define::Direction::TopToBottom;
}

// Waiting

/// The opponent's next record of that type. What lies before it belongs to a play that is over, but one of the type `excluded`
/// tells that the two matches have gone apart. `read` changes nothing, and throws where the record makes no sense: then that
/// was the last word of this opponent. Only what has been read whole reaches `apply`.
template <class Read, class Apply>
bool NetworkBattle::WaitForRecord(int32_t type, Read read, Apply apply, int32_t excluded) {
  // True means that the caller must ask again in the next tick. False means that the record was
  // applied, but also that there is no line or that the game was ended here, in which case `apply`
  // was not called.
  KeloManager* line = BattleRecords::Line();
  if (line == nullptr) return false;
  // Looks ahead before anything is dropped, so that an excluded record in front of the wanted one
  // is noticed and not skipped. An excluded record behind it does no harm and stays in the queue.
  const int32_t count = line->GetNumOfCanReceived(RELIABLE);
  for (int32_t i = 0; i < count && line->GetType(i, RELIABLE) != type; ++i)
    if (line->GetType(i, RELIABLE) == excluded) return line->EndGame(true), false;
  while (line->GetNumOfCanReceived(RELIABLE) > 0 && line->GetType(0, RELIABLE) != type) line->Seek(1, RELIABLE);
  if (line->GetNumOfCanReceived(RELIABLE) == 0) {
    // Counts calls without a result; Update reads the counter to tell the player and finally to
    // give up. Any record of the wanted type sets it back to 0.
    ++f_networkWaitTime;
    return true;
  }
  f_networkWaitTime = 0;
  const engine::Bytes bytes = line->PopBytes(RELIABLE);
  std::optional<std::invoke_result_t<Read, ByteReader&>> told;
  try {
    ByteReader record(bytes);
    // The result is built completely inside the try block. If reading throws halfway, `told` stays
    // empty and the match keeps its state.
    told.emplace(read(record));
  } catch (const std::out_of_range&) {
    line->EndGame(true);
    return false;
  }
  apply(*told);
  return false;
}

bool NetworkBattle::CanBe(int64_t gameTime) const {
  const MatchClock& half = Match().clock;
  const auto& playTimes = Match().side(WorkArea::GetEnemyTeam()).playClock.timeLimitMicroseconds;
  // The latest believable time is the beginning of the play plus its two time limits and some room
  // for hitches. With a play begun at 60 seconds and limits of 10 and 5, that is 75 seconds and
  // two hitches, unless the half ends earlier.
  const int64_t longestPlay = playTimes[PlayTimerMode::PlayTime] + playTimes[PlayTimerMode::PullExtraTime] + 2 * LONGEST_HITCH;
  return gameTime >= half.gameTimeMicroseconds &&
         gameTime <= std::min(Clocks::TimeLimit(half, true), f_playBeganTime + longestPlay);
}

int64_t NetworkBattle::ReadGameTime(ByteReader& record) const {
  const auto gameTime = record.Read<int64_t>();
  // The lower bound is this device's own clock, so a time that is adopted never turns the clock
  // back.
  if (!CanBe(gameTime)) throw std::out_of_range("time");
  return gameTime;
}

void NetworkBattle::OnPlayBegan() {
  f_playBegan = true;
  turnStartSynced = false;
  f_silentTime = 0;
  // From here CanBe measures how far the opponent's clock may have run, so it must be taken before
  // any time of this play is read.
  f_playBeganTime = Match().clock.gameTimeMicroseconds;
}

void NetworkBattle::OnHalfBegan() {
  turnStartSynced = false;
  // Until the next play begins, the upper bound in CanBe counts from zero.
  f_playBeganTime = 0;
}

bool NetworkBattle::IsLineLost() const {
  if (!f_met || !Work().network || !Work().network->kelo) return false;
  const KeloManager& kelo = *Work().network->kelo;
  // True when the line broke without the opponent having ended it; IsOpponentGone does not ask for
  // the cause.
  return !kelo.CanPlay() && !kelo.IsDisconnectedByOpponent();
}

bool NetworkBattle::IsOpponentGone() const { return f_met && !Playing().networkPlayed; }

void NetworkBattle::Update() {
  if (!Playing().networkPlayed) return;
  KeloManager& kelo = *Work().network->kelo;
  const Game& game = *Playing().game;
  // Giving up is possible once a play has begun or while the first turn is being agreed; in other
  // phases before the first play the counters may run past the limit.
  if (std::max(f_networkWaitTime, f_silentTime) >= NETWORK_DICONECT_TIME_SYNCING &&
      (f_playBegan || game.GetPhase() == Game::PHASE_FIRST_TURN_SELECT))
    kelo.EndGame(true);
  // A delay on the line takes precedence over waiting for the other match. Waiting is reported
  // after more than 30 ticks, plain silence after more than 3 * 30 = 90.
  const bool delayed = kelo.GetElapsedSecondsFromLastRecieved() >= NETWORK_INFORMATION_OPEN_TIME_DELAY;
  // A banner more or less before a turn is no silence.
  const bool syncing = f_networkWaitTime > NETWORK_INFORMATION_OPEN_TIME_SINCYING ||
                       f_silentTime > NETWORK_INFORMATION_OPEN_TIME_SINCYING * NETWORK_INFORMATION_OPEN_TIME_DELAY;
  const std::string_view trouble = delayed ? "GAME_NETWORK_DELAY" : syncing ? "GAME_NETWORK_SYNCING" : "";
  // Once the match is over, both may be silent.
  Hud().TellConnection(kelo.CanPlay() && !game.gameFinished ? trouble : "");
  // What follows happens once, since clearing `networkPlayed` makes the next Update return at its
  // top.
  if (kelo.CanPlay()) return;

  // Alone from here on, by the clocks of this device.
  Playing().networkPlayed = false;
  // Clocks that followed the opponent's device would stand still now, so the match clock, both
  // play clocks and the clock of the choice are all set running here.
  Match().clock.autoUpdateEnabled = true;
  for (SideState& side : Match().sides) side.playClock.autoUpdateEnabled = true;
  Playing().game->contests->choice.autoUpdateEnabled = true;
}

bool NetworkBattle::IsEndConfirmed(bool friendLeft) {
  // Meant to be asked repeatedly: the first call opens the dialog and fixes its text, later ones
  // merely look whether OK was pressed. A different `friendLeft` does not alter a dialog that is
  // open.
  if (!f_okDialog) {
    const std::string_view textName =
        friendLeft ? "GAME_DIALOG_FRIEND_BATTLE_END_TEXT" : "GAME_DIALOG_NETWORK_BATTLE_DISCONNECTION";
    f_okDialog = Playing().game->AddTask(MakeTask<OKDialog>(Data::GetText(textName, true)));
    f_okDialog->SetButtonSound(Dialog::Button::OK, Define::SE::TitleDecide);
  }
  return f_okDialog->IsButtonDecided();
}

// Who begins

/// Each device has drawn a priority and half of the seed. The higher one plays on the left, and its choice holds.
void NetworkBattle::OfferFirstTurn(int32_t& randomSeed) {
  if (!Playing().networkPlayed) return;
  f_firstTurnPriority = Random::NextInt(MAX, 0);
  // Halved so that two such seeds add up without overflow: at most 1073741823 + 1073741823 =
  // 2147483646, just within 32 bits.
  randomSeed = Random::NextInt(MAX, 0) / 2;
  ByteWriter record;
  for (const int32_t value : {f_firstTurnPriority, randomSeed, +Match().turn.firstPlayTeam}) record.Write(value);
  WriteBoosts(record);
  if (KeloManager* line = BattleRecords::Line()) line->Send(record.bytes(), KeloManager::DATA_TYPE_FIRST_TURN_SELECT, RELIABLE);
}

// Agreed is the starting value, so it is also the answer when the line is missing or the offer
// could not be read; the caller learns of that through the state of the connection.
NetworkBattle::FirstTurn NetworkBattle::WaitForFirstTurn(int32_t& randomSeed) {
  struct Offer {
    int32_t priority, seed, team;
    Boosts boosts;
  };
  FirstTurn result = FirstTurn::Agreed;
  const auto read = [](ByteReader& record) {
    const int32_t priority = record.Read<int32_t>(), seed = record.Read<int32_t>();
    const int32_t team = record.Read<int32_t>();
    return Offer{priority, seed, team, ReadBoosts(record)};
  };
  const auto apply = [&](const Offer& offer) {
    // Equal priorities decide nothing, so neither the seed nor the teams are touched.
    if (offer.priority == f_firstTurnPriority) {
      result = FirstTurn::Drawn;
      return;
    }
    // Comes before ChooseMyTeam, which can change the team that counts as the enemy's.
    if (!offer.boosts.empty()) Strengthen(*Playing().game->GetTeamParam(WorkArea::GetEnemyTeam()), offer.boosts);
    // A sum is the same from both ends: seeds 700 and 300 give 1000 on either device. Wrapping
    // covers an offered seed that was not halved.
    randomSeed = engine::Wrap::Add(randomSeed, offer.seed);
    // With priorities 900 and 400, the device with 900 stops here and keeps its choice of who
    // begins; the one with 400 takes over that choice and moves to the right.
    if (f_firstTurnPriority > offer.priority) return;
    Match().turn.firstPlayTeam = offer.team == +GameTeam::Right ? GameTeam::Right : GameTeam::Left;
    ChooseMyTeam(GameTeam::Right);
    result = FirstTurn::Reversed;
  };
  const bool waiting = WaitForRecord(KeloManager::DATA_TYPE_FIRST_TURN_SELECT, read, apply);
  return waiting ? FirstTurn::Awaited : result;
}

// Between two turns

bool NetworkBattle::WaitForTurnChange(bool begins) {
  // Called first with `begins`, which sends and answers true, then without it until it answers
  // false. With no opponent it answers false at once.
  if (!Playing().networkPlayed) return false;
  if (begins) {
    // What the player decides now would come too late for the opponent.
    Playing().game->characterChangeEnable = false;
    Hud().Close(MatchPage::Team);
    SendEventTurnChanged();
    return true;
  }
  if (WaitUntilReceivedEventTurnChanged()) return true;
  // By now both devices hold the seeds of the acting side, so these three draws give equal seeds
  // on both. Their order must not change, and nothing may draw from this generator between sending
  // and this point.
  XorShift& random = Match().random;
  auto& others = Random::GetInstance().generators;
  others[Define::RANDOM_DYNAMIC_WORLD].SetSeed(random.NextInt(MAX, 0));
  Match().gimmickRandom.SetSeed(random.NextInt(MAX, 0));
  others[Define::RANDOM_VOICE].SetSeed(random.NextInt(MAX, 0));
  turnStartSynced = true;
  return false;
}

void NetworkBattle::SendEventTurnChanged() {
  const MatchState& match = Match();
  ByteWriter record;
  record.Write(match.clock.gameTimeMicroseconds);
  // The other device tests the same condition from its side to know whether these fields are
  // there. With no active team, both send the short form.
  if (IsMine(match.turn.activeTeam)) {
    // The sender's own side stands first.
    for (const GameTeam team : {WorkArea::GetMyTeam(), WorkArea::GetEnemyTeam()}) WriteGains(record, match.side(team).points);
    WriteSeeds(record, match.random.GetSeed());
    record.Write(match.side(match.turn.activeTeam).elapsedPlayTimeMicroseconds);
  }
  // These go out in either form, as each player can have changed members, formation or captain
  // whoever acts.
  WriteMembers(record, Playing().oldMyCharacterIDs);
  WriteMembers(record, Playing().changedMyCharacterIDs);
  record.Write(Playing().changedFormationID);
  record.Write(Playing().changedCaptainID);
  if (KeloManager* line = BattleRecords::Line()) line->Send(record.bytes(), KeloManager::DATA_TYPE_TURN_CHANGE_SYNC, RELIABLE);
}

bool NetworkBattle::WaitUntilReceivedEventTurnChanged() {
  struct Acting {
    int64_t gameTime;
    Gains theirs, ours;
    XorShift::Seeds seeds;
    int64_t elapsedPlayTime;
  };
  struct TurnChange {
    std::optional<Acting> acting;
    Members old, changed;
    int32_t formationID, captainID;
  };
  const GameTeam active = Match().turn.activeTeam;
  const auto read = [&](ByteReader& record) {
    TurnChange told;
    if (active == GameTeam::None || IsMine(active)) {
      // The time of a side that does not act is read to get past it and then dropped.
      record.Read<int64_t>();
    } else {
      const int64_t gameTime = ReadGameTime(record);
      // The declarators are read from left to right, and the sender's own gains stand first, so
      // `theirs` belongs to the enemy team here.
      const Gains theirs(record), ours(record);
      const XorShift::Seeds seeds = ReadSeeds(record);
      told.acting = Acting{gameTime, theirs, ours, seeds, BattleRecords::ReadTime(record)};
    }
    told.old = ReadMembers(record);
    told.changed = ReadMembers(record);
    told.formationID = record.Read<int32_t>();
    told.captainID = ReadCaptain(record);
    // -1 stands for no change; a formation that the master data does not know ends the game like
    // any unreadable record.
    if (told.formationID != -1 && Data::GetFormationPositionInfo(told.formationID) == nullptr)
      throw std::out_of_range("formation");
    return told;
  };
  const auto apply = [&](const TurnChange& told) {
    MatchState& match = Match();
    if (told.acting) {
      match.clock.gameTimeMicroseconds = told.acting->gameTime;
      told.acting->theirs.Apply(match.side(WorkArea::GetEnemyTeam()).points);
      told.acting->ours.Apply(match.side(WorkArea::GetMyTeam()).points);
      match.random.SetSeed(told.acting->seeds);
      match.side(active).elapsedPlayTimeMicroseconds = told.acting->elapsedPlayTime;
    }
    // A list that was not told leaves the earlier one in place, whereas formation and captain are
    // overwritten even with -1.
    if (told.old) Playing().oldEnemyCharacterIDs = told.old;
    if (told.changed) Playing().changedEnemyCharacterIDs = told.changed;
    Playing().changedEnemyFormationID = told.formationID;
    enemyCaptainID = told.captainID;
  };
  return WaitForRecord(KeloManager::DATA_TYPE_TURN_CHANGE_SYNC, read, apply);
}

// A special move is about to be chosen

void NetworkBattle::SendEventSpecialMoveOpened() {
  // Opens the way for TellSpecialMove, which falls silent after it has told a decision.
  f_specialMoveTold = false;
  ByteWriter record;
  record.Write(Match().clock.gameTimeMicroseconds);
  WriteSeeds(record, Match().random.GetSeed());
  // The distance comes from the device of the shooting side, whoever's turn it is, so this field
  // can be present in a record whose time and seeds are not adopted.
  if (TeamOfShot() == WorkArea::GetMyTeam())
    record.Write(Playing().game->contests->GetSpecialMovePower(Define::SpecialMoveType::Shoot).moveDistance);
  if (KeloManager* line = BattleRecords::Line())
    line->Send(record.bytes(), KeloManager::DATA_TYPE_SPECIAL_MOVE_OPEN_SYNC, RELIABLE);
}

bool NetworkBattle::WaitUntilReceivedEventSpecialMoveOpened() {
  struct Opened {
    int64_t gameTime;
    XorShift::Seeds seeds;
    std::optional<int32_t> moveDistance;
  };
  const bool leads = !IsMine(Match().turn.activeTeam);
  const auto read = [&](ByteReader& record) {
    // Braces guarantee evaluation from left to right, so the time is read before the seeds. The
    // time is checked only where it will be adopted.
    Opened told{leads ? ReadGameTime(record) : record.Read<int64_t>(), ReadSeeds(record), {}};
    // The number goes into the calculation of the shot, so it is brought into the range 0 to
    // LONGEST_MOVE instead of being refused.
    if (TeamOfShot() == WorkArea::GetEnemyTeam()) told.moveDistance = std::clamp(record.Read<int32_t>(), 0, LONGEST_MOVE);
    return told;
  };
  const auto apply = [&](const Opened& told) {
    if (leads) {
      Match().clock.gameTimeMicroseconds = told.gameTime;
      Match().random.SetSeed(told.seeds);
    }
    if (told.moveDistance)
      Playing().game->contests->GetSpecialMovePower(Define::SpecialMoveType::Shoot).moveDistance = *told.moveDistance;
  };
  // Meeting a record of positions first would mean that the opponent has passed this point without
  // a special move, so the matches no longer agree.
  return WaitForRecord(KeloManager::DATA_TYPE_SPECIAL_MOVE_OPEN_SYNC, read, apply, KeloManager::DATA_TYPE_POSITION_SYNC);
}

// Before and after an action

void NetworkBattle::SendEventFieldObjectPositionSync() {
  KeloManager* line = BattleRecords::Line();
  // Leaves before any WritePlace, which would move the sender's own objects.
  if (line == nullptr) return;
  MatchState& match = Match();
  ByteWriter record;
  record.Write(match.clock.gameTimeMicroseconds);
  const GameTeam active = match.turn.activeTeam;
  if (IsMine(active)) {
    EachCharacter([&](Character& character) {
      WritePlace(record, character);
      for (const auto type : POOLS) record.Write(int32_t{character.state().param[type]});
    });
    WritePlace(record, *Playing().ball);
    // Gains go by the fixed order of the sides here, not with the sender's own first as at the
    // change of turns.
    for (const SideState& side : match.sides) WriteGains(record, side.points);
    const Character* receiver = Playing().game->GetActivePlayer()->GetPassReceivedCharacter();
    record.Write(receiver == nullptr ? -1 : receiver->GetID());
    record.Write(match.side(active).remainingPlayCount);
    // Each slot writes two numbers even when empty, because the reader counts slots by the size of
    // `gimmicks` and has no other sign of where the list ends.
    for (const engine::Ref<GimmickObject>& gimmick : Playing().gimmick->GetGimmickObjects()) {
      const bool lies = gimmick != nullptr && !gimmick->HasGone();
      record.Write(lies ? gimmick->GetID() : -1);
      record.Write(lies ? gimmick->state().gridNo : -1);
    }
    for (const int32_t number : Playing().game->GetItemGimmick()->GetEntryNumbers()) record.Write(number);
  }
  line->Send(record.bytes(), KeloManager::DATA_TYPE_POSITION_SYNC, RELIABLE);
}

namespace {

/// All that stands and lies on the pitch, as the side that acts has it.
struct Positions {
  struct Figure {
    Place place;
    std::array<int32_t, POOLS.size()> pools;
  };

  // The constructor reads and checks everything, Apply writes it into the match; keeping them
  // apart lets a bad record fail without leaving half a pitch moved.
  Positions(int64_t time, ByteReader& record);
  void Apply() const;

 private:
  void ApplyItems() const;

  int64_t f_gameTime;
  std::vector<Figure> f_figures;
  std::optional<Place> f_ball;
  std::vector<Gains> f_gains;
  int32_t f_receiverID, f_remainingPlayCount;
  /// Kind and cell.
  std::vector<std::pair<int32_t, int32_t>> f_items;
  std::array<int32_t, 4> f_entryNumbers;
};

Positions::Positions(int64_t time, ByteReader& record) : f_gameTime(time) {
  // Must follow SendEventFieldObjectPositionSync step by step: figures with their pools, ball,
  // gains, receiver, remaining plays, items, entry numbers.
  EachCharacter([&](const Character&) {
    Figure& figure = f_figures.emplace_back(Place(record));
    for (int32_t& value : figure.pools) value = record.Read<int32_t>();
  });
  f_ball.emplace(record);
  for (size_t side = 0; side < Match().sides.size(); ++side) f_gains.emplace_back(record);
  f_receiverID = record.Read<int32_t>();
  // A negative count is raised to 0 rather than refused.
  f_remainingPlayCount = std::max(record.Read<int32_t>(), 0);
  // Items lie in cells; whatever else there is has its place for the whole match.
  for (size_t i = 0; i < Match().gimmicks.size(); ++i) {
    // Both numbers are taken before the slot may be skipped, otherwise the next slot would begin
    // in the middle of this one. An unknown kind or a cell outside the grid rejects the whole
    // record.
    const int32_t ID = record.Read<int32_t>(), gridNo = record.Read<int32_t>();
    if (ID == -1 || gridNo == -1) continue;
    if (Data::GetGimmickInfo(ID) == nullptr || gridNo < 0 || gridNo >= Grid::CELL_NUM) throw std::out_of_range("item");
    f_items.emplace_back(ID, gridNo);
  }
  for (int32_t& number : f_entryNumbers) number = record.Read<int32_t>();
}

void Positions::Apply() const {
  MatchState& match = Match();
  match.clock.gameTimeMicroseconds = f_gameTime;
  // Walks along with EachCharacter in the order in which the constructor filled the list, one
  // figure for each character.
  auto figure = f_figures.begin();
  EachCharacter([&](Character& character) {
    figure->place.Apply(character);
    for (size_t i = 0; i < POOLS.size(); ++i) character.state().param.Set(POOLS[i], figure->pools[i]);
    ++figure;
  });
  Hud().OnAllPointsChanged(false);
  f_ball->Apply(*Playing().ball);
  for (size_t side = 0; side < f_gains.size(); ++side) f_gains[side].Apply(match.sides[side].points);
  const GameTeam active = match.turn.activeTeam;
  // If no character of the active team has that number, the receiver stays as it was.
  if (const Character* receiver = Playing().game->SearchCharacter(active, f_receiverID))
    Playing().game->GetActivePlayer()->SetPassReceivedCharacter(receiver);
  match.side(active).remainingPlayCount = f_remainingPlayCount;
  ApplyItems();
}

void Positions::ApplyItems() const {
  // Works on a copy from which each match is struck, so that what remains at the end is what this
  // device lacks, and two equal entries need two objects.
  auto items = f_items;
  for (const engine::Ref<GimmickObject>& gimmick : Playing().gimmick->GetGimmickObjects()) {
    // Objects that lie in no cell are not part of this comparison and stay.
    if (!gimmick || gimmick->HasGone() || gimmick->state().gridNo == -1) continue;
    const auto item = std::ranges::find(items, std::pair{gimmick->state().ID, gimmick->state().gridNo});
    // With kind 3 in cells 10 and 12 here, and kind 3 in 12 and kind 5 in 7 told, the object in 10
    // leaves, the one in 12 stays and kind 5 enters in 7.
    if (item == items.end()) gimmick->Exit();
    else items.erase(item);
  }
  for (const auto& [ID, gridNo] : items)
    if (GimmickObject* entered = Playing().gimmick->Entry(ID, gridNo)) entered->DisableAppearanceSound();
  // Set after the entries, so that the told numbers stand whatever those have done to them.
  Playing().game->GetItemGimmick()->SetEntryNumbers(f_entryNumbers);
}

}  // namespace

bool NetworkBattle::WaitUntilReceivedEventFieldObjectPositionSync() {
  // In one's own turn the record is taken from the queue without being read; it merely shows that
  // the opponent has come to the same point.
  const auto read = [&](ByteReader& record) {
    std::optional<Positions> told;
    // Whoever does not act tells the time alone.
    if (!IsMine(Match().turn.activeTeam)) told.emplace(ReadGameTime(record), record);
    return told;
  };
  const auto apply = [](const std::optional<Positions>& told) {
    if (told) told->Apply();
  };
  return WaitForRecord(KeloManager::DATA_TYPE_POSITION_SYNC, read, apply, KeloManager::DATA_TYPE_SPECIAL_MOVE_OPEN_SYNC);
}

// For use after the selected character has been put somewhere else: the arrows are centred on the
// new place and pulled again by their angle and distance as whole numbers.
void NetworkBattle::AimFromPlace(Player& player) {
  Character* selected = player.GetSelectedCharacter();
  if (selected == nullptr || player.IsTacticsUsed()) return;
  const auto center = [&](auto& arrow) {
    const engine::Vector3& position = selected->GetPosition();
    arrow.SetPositionCenter({position.x, Player::POSITION_OFFSET_Y_SELECTED_GUIDE, position.z});
    arrow.SetPositionCenterOffset({});
    arrow.SelectCharacter(selected);
  };
  ArrowShot& shot = *Playing().arrowShot;
  ArrowPass& pass = *Playing().arrowPass;
  center(shot);
  // The limit of the distance is set for this character before the arrow is pulled again.
  shot.SetLimitOfDistance(*selected);
  center(pass);
  if (!player.IsPassModeEnabled()) return shot.PullFromInt(shot.GetAngleToInt(), shot.GetDistanceToInt());
  Ball& ball = *Playing().ball;
  // The ball's place is kept and restored at the end, so that aiming the pass again leaves it
  // where it was.
  const engine::Vector3 place = ball.GetPosition();
  player.UpdateArrowPassStatus(player.GetPassReceivedCharacter(), false);
  pass.PullFromInt(pass.GetAngleToInt(), pass.GetDistanceToInt());
  ball.SetPosition(place);
}

// A special move is chosen

void NetworkBattle::TellSpecialMove(GameTeam team) {
  const MoveChoice& choice = Playing().game->contests->choice;
  // Before the decision each call sends the time that has run; the first call after it sends the
  // place, and further calls send nothing until the next special move is opened.
  if (f_specialMoveTold) return;
  f_specialMoveTold = choice.IsDecided();
  if (f_specialMoveTold) BattleRecords::Tell(team, KeloManager::DATA_TYPE_SPECIAL_MOVE_DECIDED, choice.GetPlace());
  else BattleRecords::Tell(team, KeloManager::DATA_TYPE_SPECIAL_MOVE_SELECT_TIME, choice.timeMicroseconds);
}

}  // namespace Orvane
