/*
 * Downloads raw assets by an index and reads them back from the storage. RawAssetIndexDownloader
 * asks the backend for the index file, then fetches, verifies, decrypts and inflates it.
 * RawAssetDownloader fetches the files that this index names and stores them as received once
 * their SHA-256 hash matches. RawAssetLoader checks the hash again at reading, and decrypts and
 * inflates only then.
 */
#include "partner/RawAssetDownloader.h"

#include "engine/GZip.h"
#include "partner/AssetBackend.h"
#include "partner/CoroutineExecuter.h"
#include "partner/HttpDownloadAgent.h"
#include "partner/ParallelFuture.h"
#include "partner/Viva.h"

namespace KvSystem::RawAsset {

Bytes Crypter::Decrypt(std::span<const uint8_t> encryptedData) {
  return Zelkor::VIVA::DecryptMessage(encryptedData, f_key, CONTENT_TIME);
}
std::string Crypter::HashFor(std::span<const uint8_t> data) { return Zelkor::VIVA::ComputeSha256(data).ToString(); }

IFuture<RawAssetIndexSourceResult> TalliskRawAssetIndexSource::Download(const std::string& assetListName,
                                                                        const std::string& indexName) {
  using Reply = AssetBackend::AssetListReply;
  return Futures::Select(AssetBackend::GetInstance().GetAssetList(assetListName), [indexName](const IFuture<Reply>& listed) {
    const Reply& reply = listed->Result();
    // Listed names may carry folders, so only the ending is compared: "a/b/index" matches "index".
    // The first match wins.
    for (const AssetBackend::AssetFile& file : reply.Files)
      if (file.File.ends_with(indexName)) return RawAssetIndexSourceResult{reply.BaseUrl, file.HashValue, file.File};
    throw KvSystemException("raw asset index not listed: " + indexName, KvSystemErrorType::AssetNullError);
  });
}

IFuture<ByteArray> RawAssetIndexDownloader::GetWWWWithTimeout(const std::string& bundleUrl) {
  // The limit covers the whole download, so a large file can fail even while data still arrives.
  return AssetBundle::DownloadBytes(bundleUrl, AssetBundle::TimeoutKind::Total, RawAssetSettings::Instance().wwwTimeout, nullptr);
}

std::shared_ptr<IRunnable<IFuture<RawAssetIndexDownloader::Result>>> RawAssetIndexDownloader::Download() const {
  // Works on a copy of the downloader, so the caller may drop the original before the work is
  // started.
  return Futures::Defer([*this] {
    return Futures::Next(f_indexSource->Download(f_assetListName, f_indexName), [crypter = f_crypter](
                                                                                    const IFuture<RawAssetIndexSourceResult>&
                                                                                        found) {
      const RawAssetIndexSourceResult source = found->Result();
      return Futures::Select(GetWWWWithTimeout(source.BaseUrl + source.IndexFile), [crypter,
                                                                                    source](const IFuture<ByteArray>& fetched) {
        // The hash belongs to the bytes as they were sent, so it is checked before they are
        // decrypted.
        if (crypter->HashFor(*fetched->Result()) != source.IndexHash)
          throw KvSystemException("RawIndex hash invalid", KvSystemErrorType::AssetBundleVersionError);
        const Bytes plain = engine::GZip::Inflate(crypter->Decrypt(*fetched->Result()));
        // The assets lie beside the index file.
        const size_t folderEnd = source.IndexFile.rfind('/');
        // With BaseUrl "B/" and IndexFile "raw/7/index" the result is "B/raw/7". It has no slash
        // at its end, since FormatAssetUri adds one. An index file without a folder leaves BaseUrl
        // alone.
        return Result{
            std::make_shared<KvSystem::RawAsset::RawAssetIndex>(plain),
            source.BaseUrl + (folderEnd == source.IndexFile.npos ? std::string() : source.IndexFile.substr(0, folderEnd))};
      });
    });
  });
}

std::shared_ptr<IRunnable<IFuture<Empty>>> RawAssetDownloader::Download(std::string path) {
  return std::make_shared<DownloadFuture>(shared_from_this(), std::move(path));
}

std::shared_ptr<IRunnable<IFuture<Empty>>> RawAssetDownloader::DownloadAll() {
  // The queue is made once, so a later change of the worker number in the settings has no effect
  // on this downloader.
  if (!f_queue)
    f_queue = std::make_shared<DownloadFutureQueue>(shared_from_this(), CoroutineExecuter::Instance(),
                                                    RawAssetSettings::Instance().rawAssetLoadWorkerNum);
  // The index and the storage are looked at when the work starts, not when DownloadAll() is
  // called.
  return Futures::Defer([self = shared_from_this()] {
    std::vector<IFuture<Empty>> downloads;
    for (const std::string& path : self->f_index->Pathes()) {
      const std::string* hash = self->f_index->HashFor(path);
      // Files stored with the right hash are skipped, so a run that broke off goes on with what is
      // missing. A path without a hash is queued too, and Run() refuses it.
      if (!hash || !self->f_storage->Contains(path, *hash)) downloads.push_back(self->f_queue->Enqueue(path));
    }
    const auto all = Futures::Parallel(downloads);
    // The queue does not hold its downloader, and the caller may let go of it.
    all->OnCompleted([self] {});
    return all;
  });
}

IFuture<Empty> RawAssetDownloader::DownloadFuture::Run() {
  return Futures::Next(RawAssetIndexDownloader::GetWWWWithTimeout(FormatAssetUri(f_path)),
                       [downloader = f_downloader, path = f_path](const IFuture<ByteArray>& fetched) {
    const std::string hash = downloader->f_crypter->HashFor(*fetched->Result());
    const std::string* expected = downloader->f_index->HashFor(path);
    // A path without a hash in the index counts as a mismatch, so nothing is stored that the index
    // cannot vouch for.
    if (!expected || hash != *expected) throw KvSystemException(KvSystemErrorType::AssetBundleVersionError);
    // Stored under the verified hash, by which DownloadAll() recognises the file next time.
    return downloader->f_storage->Store(path, fetched->Result(), hash);
  });
}

std::string RawAssetDownloader::DownloadFuture::FormatAssetUri(std::string_view path) const {
  return f_downloader->BaseUri + "/" + std::string(path);
}

IFuture<Empty> RawAssetDownloader::DownloadFutureQueue::Process(const std::string& path) {
  // The downloader owns this queue, so a strong pointer back would keep both alive for ever. Work
  // that is reached after the downloader has gone fails as cancelled.
  const auto downloader = f_downloader.lock();
  if (!downloader)
    return Futures::Throw<Empty>(std::make_exception_ptr(KvSystemException(KvSystemErrorType::FutureCanceledError)));
  // The continuation in Run() holds the downloader from here on, so it stays until the file is
  // handled.
  return downloader->Download(path)->Start();
}

std::string RawAssetDownloader::DownloadFutureQueue::Description(const std::string& path, const Future<Empty>&) {
  return "{Type=" + ShortTypeName(typeid(*this)) + ", Url=" + path + "}";
}

Bytes RawAssetLoader::Get(const std::string& path) const {
  if (!f_storage->Contains(path)) throw KvSystemException(KvSystemErrorType::AssetBundleNullError);
  const Bytes stored = f_storage->Get(path);
  const std::string* expected = f_index->HashFor(path);
  // Checked on the stored bytes before decryption, the same form that was hashed at download, so a
  // file changed on disk is refused.
  if (!expected || f_crypter->HashFor(stored) != *expected) throw KvSystemException(KvSystemErrorType::RejectByClientError);
  // Decryption depends on the file's mark in the index, while inflating is done for every file.
  return engine::GZip::Inflate(f_index->IsEncryptedFor(path) ? f_crypter->Decrypt(stored) : stored);
}

}  // namespace KvSystem::RawAsset
