/*
 * Turns the binary layout of a board into a MapLayout and back. Reading unscrambles the bytes,
 * breaks them into a flat list of tokens, and then walks that list by key words and counts;
 * writing puts out the same sequence of tokens and scrambles it last. Both sides must agree on
 * byte order, keys, token counts and units. A round trip keeps stages, points and cuts, but drops
 * heights and the Other section, and rounds positions to whole units or hundredths.
 */
#include "screens/map/MapLayout.h"

#include "engine/Numbers.h"
#include "framework/Scramble.h"

#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

// One tag stands before each value. The numbers are part of the files, so a new type belongs at
// the end.
enum class MapDataType : uint8_t { Byte, Short, Int, String };

/// A file is a row of numbers and words.
struct MapDataInfo {
  // A word leaves intValue at 0 and a number leaves stringValue empty, so asking a token for the
  // wrong sort gives 0 or an empty word.
  int32_t intValue = 0;
  std::string stringValue;
};

// These words stand in the files themselves: a changed key is no longer found in those already
// written.
constexpr std::string_view STAGE = "Stage", POINT = "Point", CUT = "Cut", OTHER = "Other";
constexpr std::string_view CHILD_COUNT = "ChildCount", ELEMENT_COUNT = "ElementCount", NAME = "Name", POSITION = "Position";
/// Dots and pictures stand in hundredths.
constexpr float HUNDREDTH = 0.01f;

std::vector<MapDataInfo> ReadTokens(std::span<const uint8_t> file) {
  engine::Bytes bytes(file.begin(), file.end());
  Scramble::Decode(bytes);
  engine::ByteReader reader(bytes, std::endian::big);
  std::vector<MapDataInfo> tokens;
  // A file that breaks off ends the reading without an error: the whole tokens stay, the half-read
  // one is dropped.
  try {
    while (reader.remaining() > 0) {
      MapDataInfo token;
      switch (reader.Read<MapDataType>()) {
        case MapDataType::Byte: token.intValue = reader.Read<uint8_t>(); break;
        case MapDataType::Short: token.intValue = reader.Read<int16_t>(); break;
        case MapDataType::Int: token.intValue = reader.Read<int32_t>(); break;
        case MapDataType::String: token.stringValue = reader.ReadText(); break;
        default: break;
      }
      tokens.push_back(std::move(token));
    }
  } catch (const std::out_of_range&) {
  }
  return tokens;
}

// f_position is the shared cursor; ReadCounts, ReadPlaces and ReadGroups each leave it behind what
// they have used.
class SectionReader {
 public:
  explicit SectionReader(std::span<const uint8_t> file) : f_tokens(ReadTokens(file)) {}

  MapLayout Read() {
    MapLayout layout;
    // The first token belongs to whoever made the file.
    f_position = 1;
    while (f_position < f_tokens.size()) {
      const std::string_view key = Word(f_position++);
      // Sections may come in any order, and a repeated one replaces the one before. Other is read
      // and thrown away, so that a name inside it is not taken for a key.
      if (key == STAGE) layout.stages = ReadPlaces(ReadCounts(), 1);
      else if (key == POINT) layout.points = ReadGroups();
      else if (key == CUT) layout.cuts = ReadGroups();
      else if (key == OTHER) ReadPlaces(ReadCounts(), 1);
    }
    return layout;
  }

 private:
  struct Counts {
    int32_t entries = 0, tokens = 0;
  };

  // Past the end lies nothing.
  std::string_view Word(size_t position) const {
    return position < f_tokens.size() ? std::string_view(f_tokens[position].stringValue) : "";
  }
  int32_t Number(size_t position) const { return position < f_tokens.size() ? f_tokens[position].intValue : 0; }
  /// Counts come from the file as well.
  bool HasMore(int32_t entry, int32_t entries) const { return entry < entries && f_position < f_tokens.size(); }

  Counts ReadCounts() {
    Counts counts;
    // Either count may be missing and is then 0, which yields no entries.
    if (Word(f_position) == CHILD_COUNT) counts.entries = Number(f_position + 1), f_position += 2;
    if (Word(f_position) == ELEMENT_COUNT) counts.tokens = Number(f_position + 1), f_position += 2;
    return counts;
  }

  std::vector<MapLayout::Place> ReadPlaces(const Counts& counts, float unit) {
    std::vector<MapLayout::Place> places;
    // A token count of 0 or less would not move the cursor forward, so nothing is read then.
    for (int32_t entry = 0; HasMore(entry, counts.entries) && counts.tokens > 0; ++entry) {
      MapLayout::Place& place = places.emplace_back();
      const size_t end = f_position + static_cast<size_t>(counts.tokens);
      // With Name, a, Position, 10, 20 the index goes from 0 to 2, and tokens 3 and 4 give x = 10
      // and z = 20.
      for (size_t at = f_position; at < end && at < f_tokens.size(); ++at) {
        if (Word(at) == NAME) place.name = Word(at + 1), at += 2;
        if (Word(at) != POSITION) continue;
        place.position = Vector3{static_cast<float>(Number(at + 1)), 0, static_cast<float>(Number(at + 2))} * unit;
        at += 3;
      }
      // The stated length decides where the next entry begins, whatever was found in this one.
      f_position = end;
    }
    return places;
  }

  std::vector<MapLayout::Group> ReadGroups() {
    std::vector<MapLayout::Group> groups;
    const Counts counts = ReadCounts();
    for (int32_t entry = 0; HasMore(entry, counts.entries) && counts.tokens > 0; ++entry) {
      MapLayout::Group& group = groups.emplace_back();
      Counts places;
      // The token count covers only the head of the group. Its places follow behind and use the
      // counts found in that head.
      const size_t end = f_position + static_cast<size_t>(counts.tokens);
      for (size_t at = f_position; at < end && at < f_tokens.size(); ++at) {
        if (Word(at) == NAME) group.name = Word(at + 1), at += 2;
        if (Word(at) == CHILD_COUNT) places.entries = Number(at + 1), at += 2;
        if (Word(at) == ELEMENT_COUNT) places.tokens = Number(at + 1), at += 2;
      }
      f_position = end;
      group.places = ReadPlaces(places, HUNDREDTH);
    }
    return groups;
  }

  std::vector<MapDataInfo> f_tokens;
  size_t f_position = 0;
};

class SectionWriter {
 public:
  void Write(std::string_view word) {
    f_writer.Write(MapDataType::String);
    f_writer.WriteText(word);
  }
  // Small numbers are written as Int too; the reader accepts all three widths.
  void Write(int32_t number) {
    f_writer.Write(MapDataType::Int);
    f_writer.Write(number);
  }
  void WriteCounts(size_t entries, int32_t tokens) {
    Write(CHILD_COUNT), Write(static_cast<int32_t>(entries));
    Write(ELEMENT_COUNT), Write(tokens);
  }
  void Write(const MapLayout::Place& place, float unit) {
    Write(NAME), Write(place.name);
    Write(POSITION);
    // With the name these make five tokens, the count that callers announce. A quotient that comes
    // out just under 250 is rounded to 250, where a plain cast would cut it to 249.
    for (const float value : {place.position.x, place.position.z}) Write(static_cast<int32_t>(std::lround(value / unit)));
  }
  void Write(std::string_view key, const std::vector<MapLayout::Group>& groups) {
    Write(key);
    // Six tokens head each group: Name and its text, then both counts with their numbers.
    WriteCounts(groups.size(), 6);
    for (const MapLayout::Group& group : groups) {
      Write(NAME), Write(group.name);
      WriteCounts(group.places.size(), 5);
      for (const MapLayout::Place& place : group.places) Write(place, HUNDREDTH);
    }
  }
  engine::Bytes Take() {
    engine::Bytes bytes = f_writer.Take();
    // ReadTokens undoes this over the whole file before it looks at the first tag.
    for (uint8_t& b : bytes) b = Scramble::Encode(b, Scramble::KEY);
    return bytes;
  }

 private:
  engine::ByteWriter f_writer{std::endian::big};
};

}  // namespace

MapLayout MapLayout::Read(std::span<const uint8_t> file) { return SectionReader(file).Read(); }

engine::Bytes MapLayout::Write() const {
  SectionWriter writer;
  // Reading starts at the second token, so without this word the Stage key would be skipped.
  writer.Write("Map");
  writer.Write(STAGE);
  writer.WriteCounts(stages.size(), 5);
  for (const Place& stage : stages) writer.Write(stage, 1);
  writer.Write(POINT, points);
  writer.Write(CUT, cuts);
  return writer.Take();
}

}  // namespace Orvane
