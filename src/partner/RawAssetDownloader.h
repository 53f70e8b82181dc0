#pragma once

#include "partner/FutureQueue.h"
#include "partner/RawAssetStorage.h"
#include "partner/RunnableFuture.h"

namespace KvSystem::RawAsset {

/// Checks and deciphers raw assets. Any thread may use it.
class ICrypter {
 public:
  virtual ~ICrypter() = default;
  virtual Bytes Decrypt(std::span<const uint8_t> encryptedData) = 0;
  virtual std::string HashFor(std::span<const uint8_t> data) = 0;
};

class Crypter : public ICrypter {
 public:
  /// The time under which the tools encipher every raw asset.
  static constexpr uint64_t CONTENT_TIME = 1500000000;

  explicit Crypter(Bytes key) : f_key(std::move(key)) {}
  Bytes Decrypt(std::span<const uint8_t> encryptedData) override;
  std::string HashFor(std::span<const uint8_t> data) override;

 private:
  const Bytes f_key;
};

struct RawAssetIndexSourceResult {
  std::string BaseUrl;
  std::string IndexHash;
  /// Relative to BaseUrl.
  std::string IndexFile;
};

/// Finds the index file of the raw assets.
class IRawAssetIndexSource {
 public:
  virtual ~IRawAssetIndexSource() = default;
  virtual IFuture<RawAssetIndexSourceResult> Download(const std::string& assetListName, const std::string& indexName) = 0;
};

/// Finds it in the asset list of the backend, by the end of its name.
class TalliskRawAssetIndexSource : public IRawAssetIndexSource {
 public:
  IFuture<RawAssetIndexSourceResult> Download(const std::string& assetListName, const std::string& indexName) override;
};

/// Fetches the index: enciphered, packed, and trusted only with the digest that the asset list gives.
class RawAssetIndexDownloader {
 public:
  struct Result {
    std::shared_ptr<IRawAssetIndex> RawAssetIndex;
    /// Where the assets of the index lie.
    std::string BaseUrl;
  };

  RawAssetIndexDownloader(std::string indexName, std::string assetListName, std::shared_ptr<ICrypter> crypter,
                          std::shared_ptr<IRawAssetIndexSource> indexSource)
      : f_indexName(std::move(indexName)), f_assetListName(std::move(assetListName)), f_crypter(std::move(crypter)),
        f_indexSource(std::move(indexSource)) {}

  /// Nothing happens before it is started.
  std::shared_ptr<IRunnable<IFuture<Result>>> Download() const;
  /// With the time-out of the settings; any failure reads "WWW Timeout File: " and the address.
  static IFuture<ByteArray> GetWWWWithTimeout(const std::string& bundleUrl);

 private:
  std::string f_indexName;
  std::string f_assetListName;
  std::shared_ptr<ICrypter> f_crypter;
  std::shared_ptr<IRawAssetIndexSource> f_indexSource;
};

/// Brings the storage up to an index. Hold it by std::make_shared.
class RawAssetDownloader : public std::enable_shared_from_this<RawAssetDownloader> {
 public:
  class DownloadFuture : public CompositeFutureBase<DownloadFuture, Empty> {
   public:
    DownloadFuture(std::shared_ptr<RawAssetDownloader> downloader, std::string path)
        : f_downloader(std::move(downloader)), f_path(std::move(path)) {}
    IFuture<Empty> Run() override;
    std::string FormatAssetUri(std::string_view path) const;

   private:
    std::shared_ptr<RawAssetDownloader> f_downloader;
    std::string f_path;
  };

  class DownloadFutureQueue : public FutureQueueBase<std::string, Empty> {
   public:
    DownloadFutureQueue(const std::shared_ptr<RawAssetDownloader>& downloader, IExecuter& executer, int workerCount)
        : FutureQueueBase(executer, workerCount), f_downloader(downloader) {}
    IFuture<Empty> Process(const std::string& path) override;
    std::string Description(const std::string& path, const Future<Empty>& future) override;

   private:
    std::weak_ptr<RawAssetDownloader> f_downloader;
  };

  RawAssetDownloader(std::shared_ptr<IRawAssetIndex> index, std::shared_ptr<IRawAssetStorage> storage,
                     std::shared_ptr<ICrypter> crypter, std::string baseUri)
      : BaseUri(std::move(baseUri)), f_index(std::move(index)), f_storage(std::move(storage)), f_crypter(std::move(crypter)) {}

  std::shared_ptr<IRunnable<IFuture<Empty>>> Download(std::string path);
  /// Everything that the storage lacks.
  std::shared_ptr<IRunnable<IFuture<Empty>>> DownloadAll();

  std::string BaseUri;

 private:
  std::shared_ptr<IRawAssetIndex> f_index;
  std::shared_ptr<IRawAssetStorage> f_storage;
  std::shared_ptr<ICrypter> f_crypter;
  std::shared_ptr<DownloadFutureQueue> f_queue;
};

/// Serves stored assets in plain form. Any thread may call it; a missing or damaged asset throws.
class RawAssetLoader {
 public:
  RawAssetLoader(std::shared_ptr<IRawAssetStorage> storage, std::shared_ptr<IRawAssetIndex> index,
                 std::shared_ptr<ICrypter> crypter)
      : f_storage(std::move(storage)), f_crypter(std::move(crypter)), f_index(std::move(index)) {}
  Bytes Get(const std::string& path) const;

 private:
  std::shared_ptr<IRawAssetStorage> f_storage;
  std::shared_ptr<ICrypter> f_crypter;
  std::shared_ptr<IRawAssetIndex> f_index;
};

}  // namespace KvSystem::RawAsset
