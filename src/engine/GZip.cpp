/*
 * Packs and unpacks whole byte buffers in memory with zlib, in the gzip format. Both directions
 * end their stream before they judge its result, so a failed run throws without leaving zlib's
 * working memory behind.
 */
#include "engine/GZip.h"

#include <zlib.h>

namespace engine::GZip {

namespace {
// Adds the gzip header and trailer to the largest window.
constexpr int GZIP_WINDOW = 15 + 16;
}  // namespace

std::vector<uint8_t> Deflate(std::span<const uint8_t> data) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZIP_WINDOW, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::runtime_error("packing failed");
  // With room for the worst case a single call finishes the stream, and anything but its end
  // counts as failure.
  std::vector<uint8_t> packed(deflateBound(&stream, data.size()));
  stream.next_in = const_cast<uint8_t*>(data.data());
  stream.avail_in = uInt(data.size());
  stream.next_out = packed.data();
  stream.avail_out = uInt(packed.size());
  const int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw std::runtime_error("packing failed");
  return packed;
}

std::vector<uint8_t> Inflate(std::span<const uint8_t> data, size_t limit) {
  z_stream stream{};
  if (inflateInit2(&stream, GZIP_WINDOW) != Z_OK) throw std::runtime_error("unpacking failed");
  stream.next_in = const_cast<uint8_t*>(data.data());
  stream.avail_in = uInt(data.size());
  std::vector<uint8_t> plain;
  int result = Z_OK;
  // The buffer grows by 64 KiB, then doubles: 65536, 131072, 262144. Input that is cut off ends
  // the loop too, because zlib answers a call without progress with an error.
  while (result == Z_OK && plain.size() <= limit) {
    const size_t filled = plain.size();
    plain.resize(filled + std::max<size_t>(filled, 65536));
    stream.next_out = plain.data() + filled;
    stream.avail_out = uInt(plain.size() - filled);
    result = inflate(&stream, Z_NO_FLUSH);
    plain.resize(plain.size() - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || plain.size() > limit) throw std::runtime_error("the packed data is damaged");
  return plain;
}

}  // namespace engine::GZip
