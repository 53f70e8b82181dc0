#pragma once
#include <stdexcept>

#include "engine/Encoding.h"
#include "engine/Files.h"

namespace KvSystem {

/// A write of a whole file that is done later.
class FileWriteActor {
 public:
  FileWriteActor(std::string savePath, engine::Bytes bytesData)
      : SavePath(std::move(savePath)), BytesData(std::move(bytesData)) {}
  virtual ~FileWriteActor() = default;

  virtual void Action() {
    if (!engine::Files::Write(SavePath, BytesData)) throw std::runtime_error("Cannot write " + SavePath);
  }

  std::string SavePath;
  engine::Bytes BytesData;
};

}  // namespace KvSystem
