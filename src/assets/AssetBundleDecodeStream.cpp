/*
 * Reads a bundle through the wrapper around it, and makes such wrappers. The constructor takes the
 * header in file order and so ends at the bundle's first byte; from then on Seek and position()
 * count from there, and Read unscrambles what lies in the scrambled head. Wrap is the counterpart
 * and must keep the same order of fields and the same keys, or the constructor refuses its files.
 */
#include "assets/AssetBundleDecodeStream.h"

#include "engine/Bytes.h"
#include "engine/Text.h"
#include "framework/HashCode.h"
#include "framework/Scramble.h"

namespace Orvane {

namespace {

engine::Files::Stream Open(const std::string& path) {
  auto stream = engine::Files::Stream::Open(path);
  if (!stream) throw std::runtime_error("cannot open " + path);
  return std::move(*stream);
}

/// The check is made of the name alone, without folder and ending.
uint32_t CheckOf(std::string_view baseFileName) {
  // Without a slash, npos + 1 wraps to 0 and the whole text stays. Only the last ending goes:
  // "a/ball.x.y" becomes "ball.x".
  const std::string_view name = baseFileName.substr(baseFileName.rfind('/') + 1);
  return HashCode::Make(name.substr(0, name.rfind('.')));
}

/// The time stamp only serves as the key of the bundle's first bytes.
uint8_t KeyOf(int64_t timestamp) { return static_cast<uint8_t>(timestamp % 2147483647); }

std::string DependencyName(std::string_view text) {
  // Unlike the name check, this cuts at the first dot: "Generals/ball.x.y" becomes "ball".
  return engine::Replace(engine::Replace(text.substr(0, text.find('.')), "Generals/", ""), "Necessaries/", "");
}

}  // namespace

AssetBundleDecodeStream::AssetBundleDecodeStream(const std::string& filePath, std::string_view baseFileName)
    : m_stream(Open(filePath)) {
  // Still scrambled, as is the check after it: their key is the bundle's size, known only when all
  // the names have been read.
  const int64_t storedTimestamp = ReadNumber<int64_t>();
  const uint32_t storedCheck = ReadNumber<uint32_t>();
  const int32_t count = ReadNumber<int32_t>();
  for (int32_t i = 0; i < count; ++i) {
    const int32_t length = ReadNumber<int32_t>();
    // Tested before the text is made, since a negative length would turn into a huge size_t.
    if (length < 0 || length > m_stream.length() - m_stream.position()) throw std::runtime_error("bundle cut short: " + filePath);
    std::string text(static_cast<size_t>(length), '\0');
    m_stream.Read({reinterpret_cast<uint8_t*>(text.data()), text.size()});
    std::string name = DependencyName(text);
    // Texts that differ in folder or ending can shorten to the same name.
    if (std::ranges::find(m_dependencyNames, name) == m_dependencyNames.end())
      m_dependencyNames.push_back(std::move(name));
  }
  m_basePosition = m_stream.position();
  m_fileSize = m_stream.length() - m_basePosition;
  m_timestamp = Scramble::Decode(storedTimestamp, m_fileSize);
  if (Scramble::Decode(storedCheck, static_cast<uint32_t>(m_fileSize)) != CheckOf(baseFileName))
    throw std::runtime_error(filePath + " is not the bundle of " + std::string(baseFileName));
}

template <class T>
T AssetBundleDecodeStream::ReadNumber() {
  const auto number = engine::ReadNumber<T>(m_stream);
  if (!number) throw std::runtime_error("bundle cut short");
  return *number;
}

// The base is added after the clamp, so a negative position cannot land in the header.
bool AssetBundleDecodeStream::Seek(int64_t position) { return m_stream.Seek(std::max<int64_t>(position, 0) + m_basePosition); }

size_t AssetBundleDecodeStream::Read(std::span<uint8_t> target) {
  // Must be taken before the read, which moves the position.
  const int64_t start = position();
  const size_t count = m_stream.Read(target);
  // Only the part of this read below ENCRYPT_SIZE is decoded. From 1000 with 100 bytes read that
  // is 24; from 2000 the difference is -976 and becomes 0. Each byte is decoded by itself, so a
  // read may begin anywhere.
  const size_t scrambled = static_cast<size_t>(std::clamp<int64_t>(ENCRYPT_SIZE - start, 0, static_cast<int64_t>(count)));
  for (uint8_t& byte : target.first(scrambled)) byte = Scramble::Decode(byte, KeyOf(m_timestamp));
  return count;
}

std::vector<uint8_t> AssetBundleDecodeStream::Wrap(std::string_view baseFileName, int64_t timestamp,
                                                   std::span<const std::string> dependencyNames,
                                                   std::span<const uint8_t> bundle) {
  engine::ByteWriter writer;
  writer.Write(Scramble::Encode(timestamp, static_cast<int64_t>(bundle.size())));
  writer.Write(Scramble::Encode(CheckOf(baseFileName), static_cast<uint32_t>(bundle.size())));
  writer.Write(static_cast<int32_t>(dependencyNames.size()));
  for (const std::string& name : dependencyNames) writer.WriteText(name);
  std::vector<uint8_t> file = writer.Take();
  for (size_t i = 0; i < bundle.size(); ++i)
    file.push_back(i < static_cast<size_t>(ENCRYPT_SIZE) ? Scramble::Encode(bundle[i], KeyOf(timestamp)) : bundle[i]);
  return file;
}

}  // namespace Orvane
