#pragma once

#include "partner/AssetLoader.h"

namespace KvSystem::AssetBundle {

/// Remembers which checksum each copied file came from.
class ICheckSumAccessor {
 public:
  virtual ~ICheckSumAccessor() = default;
  virtual bool IsChangedThan(const std::string& name, const std::string& checkSum) = 0;
  virtual void Changed(const std::string& name, const std::string& checkSum) = 0;
  virtual const std::string& BasePath() const = 0;
};

/// In a small file beside each copied one.
class AssetBundleCheckSumAccessor : public ICheckSumAccessor {
 public:
  static constexpr std::string_view VersionSuffix = ".version";

  explicit AssetBundleCheckSumAccessor(std::string basePath);
  bool IsChangedThan(const std::string& name, const std::string& checkSum) override;
  void Changed(const std::string& name, const std::string& checkSum) override;
  const std::string& BasePath() const override { return f_basePath; }

 private:
  std::string f_basePath;
};

/// Copies the text assets below a folder of the bundle index out to plain files, those whose bundle has changed since.
class AssetBundleFileProvider {
 public:
  struct ExtractEntry {
    std::string Checksum;
    std::string Entry;
  };
  using Loader = std::shared_ptr<IAssetLoader>;
  using CheckSums = std::shared_ptr<ICheckSumAccessor>;

  static IFuture<std::vector<ExtractEntry>> GetExtractEntries(const Loader& loader, const CheckSums& checkSumAccessor,
                                                              std::vector<std::string> childEntries);
  static IFuture<bool> IsSaveFilesFromAssetBundleRequired(const Loader& loader, const std::string& rootDirectory,
                                                          const CheckSums& checkSumAccessor);
  static IFuture<Empty> SaveFilesFromAssetBundle(const Loader& loader, const std::string& rootDirectory,
                                                 const CheckSums& checkSumAccessor);

  class SaveFileFutureQueue : public FutureQueueBase<ExtractEntry, Empty> {
   public:
    static constexpr int WORKER_COUNT = 4;

    SaveFileFutureQueue(Loader loader, CheckSums checkSumAccessor, Context context)
        : FutureQueueBase(CoroutineExecuter::Instance(), WORKER_COUNT), f_loader(std::move(loader)),
          f_checkSumAccessor(std::move(checkSumAccessor)), f_context(std::move(context)) {}
    IFuture<Empty> Process(const ExtractEntry& argument) override;
    std::string Description(const ExtractEntry& argument, const Future<Empty>& future) override;

   private:
    Loader f_loader;
    CheckSums f_checkSumAccessor;
    Context f_context;
  };
};

}  // namespace KvSystem::AssetBundle
