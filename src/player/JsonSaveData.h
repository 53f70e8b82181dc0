#pragma once

#include "engine/FieldJson.h"
#include "player/SaveData.h"

namespace Orvane {

/// A save file that holds one record as scrambled text.
class JsonSaveData : public SaveData {
 public:
  static constexpr int32_t SAVE_DATA_SIZE = 256;

  bool Save(bool checkStorage) override;
  bool Load() override;
  bool Delete() override;
  bool IsSaveData() const;

 protected:
  explicit JsonSaveData(std::string_view fileName) : f_fileName(fileName) { InitTempBuffer(SAVE_DATA_SIZE); }
  virtual std::string ToText() = 0;
  /// False, and nothing changed, for a text that is no such record.
  virtual bool FromText(std::string_view text) = 0;
  template <class Record>
  static bool ReadRecord(std::string_view text, Record& record) {
    auto loaded = engine::FromJson<Record>(text);
    if (loaded) record = std::move(*loaded);
    return loaded.has_value();
  }

 private:
  /// Scrambles the key under which the text is scrambled.
  static constexpr int32_t KEY_OF_KEY = 0x3B7E4D91;

  const std::string_view f_fileName;
};

/// `Config` has a field list.
template <class Config>
class RecordSaveData : public JsonSaveData {
 public:
  bool Init() override {
    config = {};
    return true;
  }

  Config config;

 protected:
  using JsonSaveData::JsonSaveData;
  std::string ToText() override { return engine::ToJson(config); }
  bool FromText(std::string_view text) override { return ReadRecord(text, config); }
};

}  // namespace Orvane
