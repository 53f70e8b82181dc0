/*
 * Turns the fields of a save into a file image of fixed size and back. Seal calls Write for the
 * fields, adds a trailer with the scrambled key and a digest, and mixes the blocks in an order
 * drawn from the key; Take undoes this and calls Read only once the digest matches. An image goes
 * to the main file and to a copy that Load falls back on. The asynchronous calls share f_async,
 * which turns away a second call while one is running.
 */
#include "player/SealedSaveData.h"

#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Keepsake.h"
#include "engine/World.h"
#include "framework/Convert.h"
#include "framework/Random.h"
#include "framework/Scramble.h"
#include "player/File.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <random>
#include <stdexcept>

namespace Orvane {

namespace {

// The last 20 bytes hold 4 of key and 16 of digest, so the fields get format.size - 20.
constexpr int32_t KEY_SIZE = 4, DIGEST_SIZE = 16, TRAILER_SIZE = KEY_SIZE + DIGEST_SIZE;
constexpr float PRECISION = 1000.0f;

/// Drawn once for every installation. Nothing when there is no room to keep a new one.
std::optional<SaveArchive::Secret> GetSecret() {
  constexpr std::string_view FILE_NAME = "installation";
  SaveArchive::Secret secret;
  File::RestoreTempFile(FILE_NAME, File::DOCUMENT_DIRECTORY_NAME, File::DirectoryPathType::Relative);
  const std::string path = File::GetFilePath(FILE_NAME, File::DOCUMENT_DIRECTORY_NAME);
  if (const auto known = engine::Keepsake::Read(path, secret.size())) {
    std::ranges::copy(*known, secret.begin());
    return secret;
  }
  std::random_device device;
  for (uint8_t& byte : secret) byte = static_cast<uint8_t>(device());
  File::CreateDirectory(File::DOCUMENT_DIRECTORY_NAME);
  // Without a kept secret nothing may be sealed, as the file could not be opened on the next
  // start.
  if (!engine::Keepsake::Write(path, secret)) return std::nullopt;
  return secret;
}

int32_t KeyOfKey(const SaveArchive::Secret& secret, uint32_t number) {
  return engine::ByteReader(secret).Read<int32_t>() ^ static_cast<int32_t>(number * 0x9E3779B9u);
}

/// Where each block comes from: every pass takes one to the front. The last block, with the trailer, stays.
std::vector<size_t> MixBlocks(int32_t key, const SealedSaveData::Format& format) {
  std::vector<size_t> order(static_cast<size_t>(format.size / format.blockSize));
  std::iota(order.begin(), order.end(), size_t{0});
  // Needs at least two blocks, or the remainder below divides by zero, and a key that is not
  // negative, or the position would lie before the first block.
  const auto movable = static_cast<int32_t>(order.size()) - 1;
  for (int32_t pass = 1; pass <= format.swapCount; ++pass) {
    // With five blocks and key 10, pass 1 takes position 10 % 4 = 2 and gives 2 0 1 3 4; pass 2
    // takes 5 % 4 = 1 and gives 0 2 1 3 4.
    const auto chosen = order.begin() + key / pass % movable;
    std::rotate(order.begin(), chosen, chosen + 1);
  }
  return order;
}

/// What is damaged or lost comes back from there.
std::string CopyOf(const SealedSaveData::Format& format) {
  return File::GetFilePath(format.fileName, File::DOCUMENT_DIRECTORY_NAME) + ".copy";
}

bool WriteTwice(const SealedSaveData::Format& format, const engine::Bytes& image) {
  // The main file goes first: if it fails, the copy is not touched and still holds the previous
  // save.
  if (!File::Write(format.fileName, File::DOCUMENT_DIRECTORY_NAME, image)) return false;
  engine::Files::Write(CopyOf(format), image);
  return true;
}

engine::Bytes Digest(std::span<const uint8_t> image) {
  return Convert::HexToByte(Convert::BytesToMD5(image.first(image.size() - TRAILER_SIZE)));
}

}  // namespace

// ---- Fields ----

SaveArchive& SaveArchive::Float(float& value) {
  // Rounded, so that what has come from a file goes back into it unchanged.
  auto thousandths = engine::Wrap::To<int32_t>(std::round(value * PRECISION));
  // Writes the integer or replaces it with the stored one, depending on the direction. 1.2346 is
  // stored as 1235 and comes back as 1.235.
  One(thousandths);
  if (f_reading) value = static_cast<float>(thousandths) / PRECISION;
  return *this;
}

SaveArchive& SaveArchive::Vector(engine::Vector3& value) { return Float(value.x).Float(value.y).Float(value.z); }

SaveArchive& SaveArchive::Reserve(int32_t size) {
  // Both directions move on by the same size, so the fields after the gap keep their places.
  if (f_reading) f_reader.Read(size);
  else f_writer.Fill(size);
  return *this;
}

void SaveArchive::One(std::string& text) {
  if (!f_reading) {
    // Scrambled in a copy, so the caller's text stays as it is.
    std::string hidden = text;
    for (size_t i = 0; i < hidden.size(); ++i)
      hidden[i] = static_cast<char>(Scramble::Encode(static_cast<uint8_t>(hidden[i]), f_secret[i % f_secret.size()]));
    f_writer.WriteText(hidden);
    return;
  }
  text = f_reader.ReadText();
  for (size_t i = 0; i < text.size(); ++i)
    text[i] = static_cast<char>(Scramble::Decode(static_cast<uint8_t>(text[i]), f_secret[i % f_secret.size()]));
}

size_t SaveArchive::CheckCount(int32_t count, int32_t entrySize) const {
  if (count < 0) return 0;
  // The product is taken in 64 bits: a damaged count of 1,000,000,000 with 4 bytes each would not
  // fit into 32. Throwing stops the list before room is made for it, and Take then refuses the
  // file.
  if (int64_t{count} * entrySize > f_reader.remaining()) throw std::out_of_range("a list is longer than its file");
  return static_cast<size_t>(count);
}

// ---- The file ----

engine::Bytes SealedSaveData::Seal() {
  const auto secret = GetSecret();
  if (!secret) return {};
  engine::Bytes plain(static_cast<size_t>(f_format.size));
  try {
    // The span ends before the trailer, so too many fields throw instead of running into it, and
    // Seal answers with an empty image.
    SaveArchive archive(std::span<uint8_t>(plain).first(plain.size() - TRAILER_SIZE), *secret);
    Write(archive);
  } catch (const std::out_of_range&) {
    return {};
  }
  const int32_t key = Random::NextInt(std::numeric_limits<int32_t>::max(), 0);
  engine::ByteWriter trailer(plain, f_format.size - TRAILER_SIZE);
  trailer.Write(Scramble::Encode(key, KeyOfKey(*secret, f_format.number)));
  trailer.Write(std::span<const uint8_t>(Digest(plain)));

  engine::Bytes image(plain.size());
  const auto size = static_cast<size_t>(f_format.blockSize);
  const std::vector<size_t> order = MixBlocks(key, f_format);
  // Block i of the image comes from block order[i] of the plain data; Take copies the other way
  // with the same order.
  for (size_t i = 0; i < order.size(); ++i) std::copy_n(plain.begin() + order[i] * size, size, image.begin() + i * size);
  return image;
}

bool SealedSaveData::Put(const engine::Bytes& image) const {
  if (image.empty() || !WriteTwice(f_format, image)) return false;
  // Only now: until then the old copy may have been the only good one.
  if (f_format.movedFromOldFolder && File::Exists(f_format.fileName, File::DOCUMENT_DIRECTORY_NAME_OLD))
    File::Delete(f_format.fileName, File::DOCUMENT_DIRECTORY_NAME_OLD);
  return true;
}

bool SealedSaveData::Save(bool checkStorage) { return (!checkStorage || HasRoomToSave()) && Put(Seal()); }

void SealedSaveData::AsyncSave() {
  if (IsSaving() || IsLoading()) return;
  // Sealed here and not on the executor, so later changes to the fields do not reach the image.
  engine::Bytes image = HasRoomToSave() ? Seal() : engine::Bytes();
  f_async->saveSucceeded = false;
  if (image.empty()) return;
  f_async->saving = true;
  // The tasks hold copies and the shared state but not this object, so it may go away while the
  // file is being written.
  engine::World::Current().executor().Run([format = f_format, image = std::move(image)] { return WriteTwice(format, image); },
                                          [async = f_async](bool succeeded) {
                                            async->saving = false;
                                            async->saveSucceeded = succeeded;
                                          });
}

std::optional<engine::Bytes> SealedSaveData::Get(const Format& format) {
  auto image = File::Read(format.fileName, File::DOCUMENT_DIRECTORY_NAME);
  if (!image && format.movedFromOldFolder) image = File::Read(format.fileName, File::DOCUMENT_DIRECTORY_NAME_OLD);
  return image;
}

bool SealedSaveData::Load() {
  if (Take(Get(f_format))) return true;
  // Tried when the main file is absent or refused by Take. A good copy is then written back to
  // both places.
  const auto copy = engine::Files::Read(CopyOf(f_format));
  if (!Take(copy)) return false;
  Put(*copy);
  return true;
}

void SealedSaveData::AsyncLoad() {
  if (IsSaving() || IsLoading()) return;
  f_async->loading = true;
  engine::World::Current().executor().Run([format = f_format] { return Get(format); },
                                          [this, kept = std::weak_ptr(f_async)](const std::optional<engine::Bytes>& image) {
                                            const auto async = kept.lock();
                                            // Without the state the object is gone too, and its
                                            // members must not be touched.
                                            if (async == nullptr) return;
                                            async->loading = false;
                                            async->loadSucceeded = Take(image) || Load();
                                          });
}

bool SealedSaveData::Take(const std::optional<engine::Bytes>& image) {
  const auto secret = image ? GetSecret() : std::nullopt;
  if (!secret || std::ssize(*image) != f_format.size) return false;

  // Read from the image before unmixing, which works because the last block is not moved; the
  // trailer must therefore fit into one block.
  engine::ByteReader trailer(*image);
  trailer.Seek(f_format.size - TRAILER_SIZE);
  const int32_t key = Scramble::Decode(trailer.Read<int32_t>(), KeyOfKey(*secret, f_format.number));
  if (key < 0) return false;
  engine::Bytes plain(image->size());
  const auto size = static_cast<size_t>(f_format.blockSize);
  const std::vector<size_t> order = MixBlocks(key, f_format);
  for (size_t i = 0; i < order.size(); ++i) std::copy_n(image->begin() + i * size, size, plain.begin() + order[i] * size);
  if (!std::ranges::equal(Digest(plain), trailer.Read(DIGEST_SIZE))) return false;

  try {
    SaveArchive archive(std::span<const uint8_t>(plain).first(plain.size() - TRAILER_SIZE), *secret);
    Read(archive);
  } catch (const std::out_of_range&) {
    return false;
  }
  // Converted data is written back at once in its new form; if that fails, the load still counts
  // as done.
  if (ConvertData()) Save(true);
  return true;
}

bool SealedSaveData::Delete() {
  // First of all: alone it would bring back what is over.
  engine::Files::Delete(CopyOf(f_format));
  for (const std::string_view folder : {File::DOCUMENT_DIRECTORY_NAME, File::DOCUMENT_DIRECTORY_NAME_OLD})
    File::Delete(f_format.fileName, folder);
  return true;
}

bool SealedSaveData::IsExisted() const {
  File::RestoreTempFile(f_format.fileName, File::DOCUMENT_DIRECTORY_NAME, File::DirectoryPathType::Relative);
  // A copy alone counts, since Load can restore the save from it.
  return File::Exists(f_format.fileName, File::DOCUMENT_DIRECTORY_NAME) || engine::Files::Exists(CopyOf(f_format));
}

}  // namespace Orvane
