#pragma once

#include "engine/Bytes.h"
#include "engine/Vector.h"
#include "engine/Wrap.h"
#include "player/SaveData.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Orvane {

/// Goes over the fields of a save file, in one order for writing and for reading. Numbers are little-endian.
class SaveArchive {
 public:
  using Secret = std::array<uint8_t, 16>;

  SaveArchive(std::span<uint8_t> image, const Secret& secret) : f_writer(image), f_secret(secret), f_reading(false) {}
  SaveArchive(std::span<const uint8_t> image, const Secret& secret) : f_reader(image), f_secret(secret), f_reading(true) {}

  bool reading() const { return f_reading; }

  template <class... Fields>
  SaveArchive& operator()(Fields&... fields) {
    (One(fields), ...);
    return *this;
  }
  /// Kept in thousandths.
  SaveArchive& Float(float& value);
  SaveArchive& Vector(engine::Vector3& value);
  /// Bytes for later versions.
  SaveArchive& Reserve(int32_t size);
  /// A list behind its length, which is checked against what is left before anything is made of it.
  template <class T>
  bool Count(std::vector<T>& list, int32_t entrySize) {
    auto count = static_cast<int32_t>(list.size());
    One(count);
    if (f_reading) list.assign(CheckCount(count, entrySize), T{});
    return !list.empty();
  }

 private:
  template <engine::ByteValue T>
  void One(T& value) {
    if (f_reading) value = f_reader.Read<T>();
    else f_writer.Write(value);
  }
  /// Unreadable without the secret of the installation.
  void One(std::string& text);
  template <class T, size_t N>
  void One(std::array<T, N>& values) {
    for (T& value : values) One(value);
  }
  size_t CheckCount(int32_t count, int32_t entrySize) const;

  engine::ByteReader f_reader;
  engine::ByteWriter f_writer;
  const Secret& f_secret;
  const bool f_reading;
};

/// A save file of fixed size. Its end holds a digest, so that damage is noticed, and its blocks stand in a mixed order.
class SealedSaveData : public SaveData {
 public:
  struct Format {
    std::string_view fileName;
    int32_t size, blockSize, swapCount;
    /// Tells the seals of the files apart.
    uint32_t number;
    /// Older versions kept it in another folder.
    bool movedFromOldFolder = true;
  };

  bool Save(bool checkStorage) override;
  bool Load() override;
  bool Delete() override;
  bool IsExisted() const;

  // Beside the game: a save writes what the fields hold now, a load fills them once all has been read. What is asked for while
  // one of them runs is left out.
  void AsyncSave();
  bool IsSaving() const { return f_async->saving; }
  bool IsSucceededSave() const { return f_async->saveSucceeded; }
  void AsyncLoad();
  bool IsLoading() const { return f_async->loading; }
  bool IsSucceededLoad() const { return f_async->loadSucceeded; }

 protected:
  explicit SealedSaveData(const Format& format) : f_format(format) {}

  /// May throw std::out_of_range where the file ends, and must then leave the fields as they were.
  virtual void Read(SaveArchive& archive) = 0;
  virtual void Write(SaveArchive& archive) = 0;
  /// Brings what an older version has written up to date; true when there was something to do.
  virtual bool ConvertData() { return false; }

 private:
  struct Async {
    bool saving = false, saveSucceeded = false, loading = false, loadSucceeded = false;
  };

  /// Empty when the fields do not fit.
  engine::Bytes Seal();
  bool Put(const engine::Bytes& image) const;
  static std::optional<engine::Bytes> Get(const Format& format);
  /// False, and nothing changed, when the image is not sound.
  bool Take(const std::optional<engine::Bytes>& image);

  const Format f_format;
  const std::shared_ptr<Async> f_async = std::make_shared<Async>();
};

/// `Record` lists its fields in `void Fields(SaveArchive&)`.
template <class Record>
class SealedRecord : public SealedSaveData, public Record {
 protected:
  using SealedSaveData::SealedSaveData;
  void Read(SaveArchive& archive) override {
    Record record = *this;
    record.Fields(archive);
    static_cast<Record&>(*this) = std::move(record);
  }
  void Write(SaveArchive& archive) override { Record::Fields(archive); }
};

}  // namespace Orvane
