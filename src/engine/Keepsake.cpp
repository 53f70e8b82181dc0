/*
 * Keeps a few bytes in two files, the second with a SHA-256 digest behind the data. Reading
 * prefers the copy whose digest fits and mends the plain file from it; otherwise the plain file
 * answers, if its size is right, and the copy is made anew.
 */
#include "engine/Keepsake.h"

#include "engine/Files.h"

#include <openssl/sha.h>

#include <algorithm>

namespace engine::Keepsake {

namespace {

std::string CopyOf(const std::string& path) { return path + ".copy"; }

std::vector<uint8_t> WithDigest(std::span<const uint8_t> data) {
  std::vector<uint8_t> sealed(data.begin(), data.end());
  sealed.resize(data.size() + SHA256_DIGEST_LENGTH);
  SHA256(data.data(), data.size(), sealed.data() + data.size());
  return sealed;
}

}  // namespace

std::optional<std::vector<uint8_t>> Read(const std::string& path, size_t size) {
  auto file = Files::Read(path);
  if (file && file->size() != size) file.reset();
  if (auto copy = Files::Read(CopyOf(path)); copy && copy->size() == size + SHA256_DIGEST_LENGTH) {
    std::vector<uint8_t> data(copy->begin(), copy->begin() + static_cast<ptrdiff_t>(size));
    if (WithDigest(data) == *copy) {
      if (file != data) Files::Replace(path, data);
      return data;
    }
  }
  // Nothing tells whether it is sound, but there is nothing better.
  if (file) Files::Replace(CopyOf(path), WithDigest(*file));
  return file;
}

bool Write(const std::string& path, std::span<const uint8_t> data) {
  // The copy goes first: if the second step fails, the next Read finds a fitting digest there and
  // brings the plain file up to date.
  return Files::Replace(CopyOf(path), WithDigest(data)) && Files::Replace(path, data);
}

}  // namespace engine::Keepsake
