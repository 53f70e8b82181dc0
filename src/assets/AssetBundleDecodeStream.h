#pragma once

#include "engine/AssetBundle.h"

namespace Orvane {

/// The wrapper of a bundle file, little-endian:
///   int64 time stamp, uint32 name check, int32 count; so many texts, each with its int32 length in bytes; the bundle.
/// The first two numbers and the bundle's first 1,024 bytes are scrambled.
///
/// Presents the bundle alone: position 0 is its first byte. Opening throws std::runtime_error when the file is missing,
/// cut short, or was wrapped for another name.
class AssetBundleDecodeStream : public engine::ReadStream {
 public:
  static constexpr int32_t ENCRYPT_SIZE = 1024;

  AssetBundleDecodeStream(const std::string& filePath, std::string_view baseFileName);

  /// Other bundles that this one needs, each once.
  const std::vector<std::string>& DependencyNames() const { return m_dependencyNames; }

  int64_t length() const override { return m_fileSize; }
  int64_t position() const override { return m_stream.position() - m_basePosition; }
  /// A position before the start is the start.
  bool Seek(int64_t position) override;
  size_t Read(std::span<uint8_t> target) override;

  /// Wraps a bundle under its name.
  static std::vector<uint8_t> Wrap(std::string_view baseFileName, int64_t timestamp, std::span<const std::string> dependencyNames,
                                   std::span<const uint8_t> bundle);

 private:
  template <class T>
  T ReadNumber();

  engine::Files::Stream m_stream;
  int64_t m_fileSize = 0;
  int64_t m_timestamp = 0;
  std::vector<std::string> m_dependencyNames;
  int64_t m_basePosition = 0;
};

}  // namespace Orvane
