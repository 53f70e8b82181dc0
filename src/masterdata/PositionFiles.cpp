/*
 * Turns the text of position files into layout records. The folder in a file's name picks the
 * record type and its list, and the number behind the folder becomes the ID. The text is split
 * once into lines and comma-separated fields, from which the Read overload for that type takes
 * what it understands. Rows that cannot be read are skipped without a report. The records are made
 * in an arena, and the lists hold pointers to them.
 */
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "masterdata/Positions.h"

#include <algorithm>
#include <array>
#include <optional>

namespace Orvane {

namespace {

using Fields = std::vector<std::string_view>;

/// `N` whole numbers from field `first` on; nothing when one is missing or unreadable.
template <size_t N>
std::optional<std::array<int32_t, N>> ReadNumbers(const Fields& fields, size_t first) {
  std::array<int32_t, N> numbers{};
  for (size_t i = 0; i < N; ++i) {
    // The bound is tested before the field is touched, so a short line gives nothing. With N = 3
    // and first = 1, the line "BALL,10,0" has fields 0 to 2 and fails at index 3.
    const auto number = first + i < fields.size() ? engine::ParseNumber<int32_t>(fields[first + i]) : std::nullopt;
    if (!number) return std::nullopt;
    numbers[i] = *number;
  }
  return numbers;
}

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

std::optional<Define::FieldPosition> ReadTag(std::string_view tag) {
  using enum Define::FieldPosition;
  // The tag may stand anywhere in the field, and the first name in this order wins: "DF_MF" gives
  // MF, because MF is tried before DF.
  for (const auto& [name, position] : {std::pair("GK", GK), std::pair("FW", FW), std::pair("MF", MF), std::pair("DF", DF)})
    if (Contains(tag, name)) return position;
  return std::nullopt;
}

template <class Info>
void SetPosition(Info& info, std::span<const int32_t> xyz) {
  // Needs at least three numbers and ignores the rest, so a gimmick can pass all seven of its own.
  info.positionX = xyz[0];
  info.positionY = xyz[1];
  info.positionZ = xyz[2];
}

template <class Info>
bool ReadBall(Info& info, const Fields& fields) {
  // The result says whether this is a ball line, not whether it was readable. With bad numbers the
  // ball keeps its former place, and the caller still does not take the line for a character.
  if (!Contains(fields[0], "BALL")) return false;
  if (const auto xyz = ReadNumbers<3>(fields, 1)) {
    info.ballPositionX = (*xyz)[0];
    info.ballPositionY = (*xyz)[1];
    info.ballPositionZ = (*xyz)[2];
  }
  return true;
}

// A missing field counts as the other side, just like any mark but "MY".
bool IsOurs(const Fields& fields, size_t index) { return index < fields.size() && engine::Trim(fields[index]) == "MY"; }

/// Lines that the first one counts, as far as there are any.
std::span<const Fields> CountedLines(std::span<const Fields> lines) {
  const auto count = ReadNumbers<1>(lines[0], 0);
  // A negative count is raised to 0 before the cast; as a size_t it would be huge and select every
  // line. With a count of 5 and four lines in all, min(5, 3) gives the three lines behind the
  // first.
  const auto wanted = static_cast<size_t>(count ? std::max((*count)[0], 0) : 0);
  return lines.subspan(1, std::min(wanted, lines.size() - 1));
}

// A line holds tag, ID, x, y, z and side: "FW,12,100,0,-50,MY" puts character 12 at (100, 0, -50)
// as a forward with owner 0. The ball is tried first because its line has no ID.
void ReadCharacterOrBall(TutorialPositionInfo& info, const Fields& fields) {
  if (ReadBall(info, fields)) return;
  const auto position = ReadTag(fields[0]);
  const auto numbers = ReadNumbers<4>(fields, 1);
  // Checked before anything is added, so the list never gets a half-filled entry.
  if (!position || !numbers) return;
  TutorialCharacterPositionInfo& character = info.characterPositionInfoList.emplace_back();
  character.ID = (*numbers)[0];
  character.fieldPosition = *position;
  SetPosition(character, std::span(*numbers).subspan(1));
  character.owner = IsOurs(fields, 5) ? 0 : 1;
}

void ReadGimmick(std::vector<GimmickPositionInfo>& list, const Fields& fields) {
  const auto ID = ReadNumbers<1>(fields, 0);
  // Field 1 is the prefab's name, so the numbers start at 2: position, rotation, then pairingNo. A
  // usable line has at least nine fields.
  const auto numbers = ReadNumbers<7>(fields, 2);
  if (!ID || !numbers) return;
  GimmickPositionInfo& gimmick = list.emplace_back();
  gimmick.ID = (*ID)[0];
  gimmick.prefabName = engine::Trim(fields[1]);
  SetPosition(gimmick, *numbers);
  gimmick.rotationX = (*numbers)[3];
  gimmick.rotationY = (*numbers)[4];
  gimmick.rotationZ = (*numbers)[5];
  gimmick.pairingNo = (*numbers)[6];
}

void Read(TutorialPositionInfo& info, std::span<const Fields> lines) {
  for (const Fields& fields : lines) ReadCharacterOrBall(info, fields);
}

void Read(TrainingPositionInfo& info, std::span<const Fields> lines) {
  for (const Fields& fields : lines) {
    // On a character's line the second field is its ID, so a gimmick's name there tells the two
    // apart.
    if (fields.size() > 1 && Contains(fields[1], "gimmick_")) ReadGimmick(info.gimmickPositionInfoList, fields);
    else ReadCharacterOrBall(info, fields);
  }
}

void Read(StageGimmickPositionInfo& info, std::span<const Fields> lines) {
  for (const Fields& fields : CountedLines(lines)) ReadGimmick(info.gimmickPositionInfoList, fields);
}

/// The goalkeeper comes first, then the defence.
void Read(FormationPositionInfo& info, std::span<const Fields> lines) {
  for (const Fields& fields : CountedLines(lines)) {
    const auto xyz = ReadNumbers<3>(fields, 1);
    if (!xyz) continue;
    CharacterPositionInfo& place = info.positions.emplace_back();
    // A line without a known tag is kept as a forward, not dropped.
    place.fieldPosition = ReadTag(fields[0]).value_or(Define::FieldPosition::FW);
    SetPosition(place, *xyz);
  }
  // Counts the places really read: a header of 11 with ten readable lines gives 10.
  info.characterNum = static_cast<int32_t>(info.positions.size());
  // Sorts by falling enum value, so the order of the enumerators matters. Being stable, it keeps
  // the file's order within one position. Later indices refer to this order, not to the file's
  // lines.
  std::ranges::stable_sort(info.positions, std::ranges::greater(), &CharacterPositionInfo::fieldPosition);
}

void Read(TacticsPositionInfo& info, std::span<const Fields> lines) {
  // Taken as it stands and not used to limit the lines, so it can differ from the size of
  // characterList.
  if (const auto count = ReadNumbers<1>(lines[0], 0)) info.characterNum = (*count)[0];
  for (const Fields& fields : lines.subspan(1)) {
    if (fields.size() < 2 || ReadBall(info, fields)) continue;
    // These lines have no tag: the actor's ID comes first, and the side is in field 4.
    const auto numbers = ReadNumbers<4>(fields, 0);
    if (!numbers) continue;
    TacticsCharacterPositionInfo& character = info.characterList.emplace_back();
    character.ID = (*numbers)[0];
    SetPosition(character, std::span(*numbers).subspan(1));
    character.myTeam = IsOurs(fields, 4);
  }
}

template <class Info>
void Make(RecordArena& arena, RecordList<Info>& list, int32_t ID, std::span<const Fields> lines) {
  // The first record with an ID wins, so adding the same file again changes nothing and makes no
  // record.
  if (std::ranges::find(list, ID, [](const Info* info) { return info->ID; }) != list.end()) return;
  Info* info = arena.Make<Info>();
  info->ID = ID;
  Read(*info, lines);
  list.push_back(info);
}

}  // namespace

void Data::AddPositionFile(std::string_view fileName, std::string_view text) {
  // The fields are views into text, which has to live until this call ends. The records keep
  // numbers and copied names, not views.
  std::vector<Fields> lines;
  for (const std::string_view line : engine::Split(text, "\n")) lines.push_back(engine::Split(line, ","));
  DataTables& t = tables();
  const auto in = [&](std::string_view folder, auto& list) {
    const size_t at = fileName.find(folder);
    if (at == std::string_view::npos) return false;
    // Without a readable number no record is made, but the folder still counts as found.
    if (const auto ID = engine::ParseNumber<int32_t>(fileName.substr(at + folder.size())))
      Make(t.positionInfos, list, *ID, lines);
    return true;
  };
  // The || chain stops at the first folder that matches, so a file goes into one list at most.
  in("Tutorials/", t.f_tutorialPositionInfoList) || in("Gimmicks/", t.f_stageGimmickPositionInfoList) ||
      in("Trainings/", t.f_trainingPositionInfoList) || in("Formations/", t.f_formationPositionInfoList) ||
      in("Tactics/", t.f_tacticsPositionInfoList);
}

}  // namespace Orvane
