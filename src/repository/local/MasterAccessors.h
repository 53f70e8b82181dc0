#pragma once

#include "engine/Text.h"
#include "partner/AssetLoader.h"
#include "partner/Executers.h"
#include "partner/RawAssetDownloader.h"
#include "repository/Repository.h"

namespace T3K::Repository {

/// The way to the rows of a table that ships with the game's assets. TDao has a list `Entries` of rows and answers
/// `GetEntry(id)` by a pointer to one, or null. Before the table is loaded, all but `Exists` throw.
template <class TDao, class TIdentity = uint32_t>
class MasterAccessor {
 public:
  using Table = std::shared_ptr<TDao>;

  const TDao& Dao() const {
    if (f_dao == nullptr) throw std::logic_error("the table " + AssetPath + " is not loaded");
    return *f_dao;
  }
  bool IsDaoLoaded() const { return f_dao != nullptr; }
  auto GetEntry(const TIdentity& id) const { return Dao().GetEntry(id); }
  const auto& GetAllEntries() const { return Dao().Entries; }
  template <class Match>
  auto GetAllMatchedEntry(Match match) const {
    auto entries = GetAllEntries();
    std::erase_if(entries, [&](const auto& entry) { return !match(entry); });
    return entries;
  }
  bool Exists(const TIdentity& id) const { return IsDaoLoaded() && GetEntry(id) != nullptr; }
  void Unload() { f_dao = nullptr; }

  /// Where the table lies; "{VARIANT}" stands for the variant with which it is loaded.
  const std::string AssetPath;

 protected:
  explicit MasterAccessor(std::string assetPath) : AssetPath(std::move(assetPath)) {}

  std::string PathOf(const std::optional<std::string>& variant) const {
    return variant ? engine::Replace(AssetPath, "{VARIANT}", *variant) : AssetPath;
  }
  /// What is loaded stays, whatever the variant. The accessor must outlive the future.
  template <class Load>
  KvSystem::IFuture<Table> LoadOnce(Load load) {
    if (f_dao != nullptr) return KvSystem::Futures::Return(f_dao);
    return KvSystem::Futures::Do(
        KvSystem::IFuture<Table>(load()), [this](const KvSystem::IFuture<Table>& loaded) { f_dao = loaded->Result(); },
        KvSystem::FutureStatus::RanToCompletion);
  }

 private:
  Table f_dao;
};

/// Reads a table in a raw asset; subclasses know its format.
template <class TDao, class TIdentity = uint32_t>
class FlatBuffersAccessorBase : public MasterAccessor<TDao, TIdentity> {
 public:
  using Table = std::shared_ptr<TDao>;

  virtual ~FlatBuffersAccessorBase() = default;
  KvSystem::IFuture<Table> LoadAsync(std::shared_ptr<const KvSystem::RawAsset::RawAssetLoader> loader,
                                     const std::optional<std::string>& variant = {}) {
    return this->LoadOnce([&] {
      const auto read =
          KvSystem::Futures::StartNew([this, loader, path = this->PathOf(variant)] { return Parse(loader->Get(path)); },
                                      KvSystem::ThreadPoolExecuter::Instance());
      return KvSystem::Futures::NextOn(read, KvSystem::CoroutineExecuter::Instance());
    });
  }

 protected:
  using MasterAccessor<TDao, TIdentity>::MasterAccessor;
  /// On a worker thread. Throws for bytes that hold no such table.
  virtual Table Parse(const engine::Bytes& bytes) const = 0;
};

/// Reads a table that is an asset in a bundle.
template <class TDao, class TIdentity = uint32_t>
class ScriptableObjectAccessor : public MasterAccessor<TDao, TIdentity> {
 public:
  using Table = std::shared_ptr<TDao>;

  explicit ScriptableObjectAccessor(std::string assetPath) : MasterAccessor<TDao, TIdentity>(std::move(assetPath)) {}
  KvSystem::IFuture<Table> LoadAsync(KvSystem::AssetBundle::IAssetLoader& loader,
                                     const std::optional<std::string>& variant = {}) {
    return this->LoadOnce([&] { return loader.LoadAsync<TDao>(this->PathOf(variant), f_context); });
  }

 private:
  const KvSystem::AssetBundle::Context f_context = std::make_shared<KvSystem::AssetBundle::LoadingContext>();
};

/// Entities that are made of the rows of such an asset. Subclasses say how, by `Get`.
template <class TDao, class TEntity, class TIdentity = uint32_t>
class MasterScriptableDaoRepositoryBase : public RepositoryBase<TEntity, TIdentity> {
 public:
  explicit MasterScriptableDaoRepositoryBase(std::string assetPath) : masterAccessor(std::move(assetPath)) {}

  ScriptableObjectAccessor<TDao, TIdentity> masterAccessor;
};

}  // namespace T3K::Repository
