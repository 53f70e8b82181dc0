/*
 * Writes and reads one record as a file made of a scrambled key, the text scrambled under that
 * key, padding and an MD5 digest. Save and Load must keep the same order of reads and writes, and
 * both work through the shared temp buffer and its cursor.
 */
#include "player/JsonSaveData.h"

#include "framework/Random.h"
#include "framework/Scramble.h"
#include "partner/Viva.h"
#include "player/File.h"

namespace Orvane {

namespace {
constexpr size_t DIGEST_SIZE = 16;

/// Ends the file: scrambled text gives damage no other chance to be noticed.
engine::Bytes DigestOf(std::span<const uint8_t> content) {
  const auto digest = Zelkor::VIVA::ComputeMD5(content);
  engine::ByteWriter writer(std::endian::big);
  writer.Write(digest.High);
  writer.Write(digest.Low);
  return writer.Take();
}
}  // namespace

bool JsonSaveData::Save(bool checkStorage) {
  const std::string json = ToText();
  const int32_t key = Random::NextInt(2147483647, 0);
  // The key, the text, and the last byte that no field may reach.
  const int32_t size = (DATA_SIZE_INT + CountWriteStringSize(json) + SAVE_DATA_SIZE) / SAVE_DATA_SIZE * SAVE_DATA_SIZE;
  // At least one byte stays spare: 255 bytes of content fit into 256, but 256 bytes need 512.
  if (size != tempBufferSize()) InitTempBuffer(size);
  InitTempBufferCursor();
  // The key goes first because Load needs it to read the text.
  WriteInt(Scramble::Encode(key, KEY_OF_KEY));
  WriteString(json, key);
  if (checkStorage && !HasRoomToSave()) return false;
  // The digest goes onto a copy, so the buffer keeps its whole number of blocks.
  std::vector<uint8_t> file = tempBuffer;
  std::ranges::copy(DigestOf(tempBuffer), std::back_inserter(file));
  return File::Write(f_fileName, File::DOCUMENT_DIRECTORY_NAME, file);
}

bool JsonSaveData::Load() {
  auto bytes = File::Read(f_fileName, File::DOCUMENT_DIRECTORY_NAME);
  if (!bytes || bytes->size() < DIGEST_SIZE) return false;
  const auto content = std::span(*bytes).first(bytes->size() - DIGEST_SIZE);
  // Checked before the buffer is replaced, so a damaged file leaves it as it was.
  if (!std::ranges::equal(DigestOf(content), std::span(*bytes).last(DIGEST_SIZE))) return false;
  tempBuffer.assign(content.begin(), content.end());
  InitTempBufferCursor();
  try {
    const int32_t key = Scramble::Decode(ReadInt(), KEY_OF_KEY);
    return FromText(ReadString(key));
  } catch (const std::out_of_range&) {
    return false;
  }
}

bool JsonSaveData::Delete() {
  File::Delete(f_fileName, File::DOCUMENT_DIRECTORY_NAME);
  return true;
}

bool JsonSaveData::IsSaveData() const { return File::Exists(f_fileName, File::DOCUMENT_DIRECTORY_NAME); }

}  // namespace Orvane
