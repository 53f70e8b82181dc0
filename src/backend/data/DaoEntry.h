#pragma once

#include "backend/Optional.h"
#include "engine/Field.h"
#include "engine/Json.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace KvSystem {

class ModifiableDao;

enum class DiffStatus : int32_t {
  INSERTED,  ///< since its table was loaded
  UPDATED,   ///< the backend may have it already
  DELETED,
};

/// One row of a backend table. The row classes say only which columns they have, see `Record`.
class DaoEntry {
 public:
  virtual ~DaoEntry() = default;
  DaoEntry& operator=(const DaoEntry&) = delete;

  uint32_t ID() const { return f_id; }
  /// Throws once the row belongs to a table.
  void SetID(uint32_t id);
  std::string IDAsString() const { return std::to_string(f_id); }

  /// Null before the row was inserted, and once its table has gone.
  std::shared_ptr<ModifiableDao> Parent() const { return f_parent.lock(); }
  /// Once and for good.
  void BindParent(const std::shared_ptr<ModifiableDao>& table);

  /// "ID", then every column in its order.
  engine::Json ToDict() const;
  /// Replaces every column: what the row lacks gets its default again. Throws when a value is of another kind.
  void Init(const engine::Json& row);
  /// The same values in a row without a table.
  virtual std::shared_ptr<DaoEntry> Clone() const = 0;
  /// May rewrite a row that was stored under another schema before `Init` reads it.
  virtual void SchemaConvertion(const OptionalText& dataSchemaVersion, engine::Json& row) {}

  virtual std::span<const engine::Field> Columns() const = 0;

  DiffStatus status = DiffStatus::UPDATED;
  bool isDisposed = false;

 protected:
  DaoEntry() = default;
  DaoEntry(const DaoEntry&) = delete;

  /// What the columns' offsets count from, and a row that nobody has changed.
  virtual const void* Start() const = 0;
  virtual const void* Defaults() const = 0;
  /// A row without it is refused.
  virtual bool IsRequired(std::string_view column) const { return column == "ID"; }

 private:
  uint32_t f_id = 0;
  bool f_bound = false;
  std::weak_ptr<ModifiableDao> f_parent;
};

/// The base of all rows. A row class holds its columns as plain members and lists them. Texts and lists are optional;
/// lists of truth values hold `engine::Flag`.
///
///   struct AreaEntry : Record<AreaEntry> {
///     static std::span<const engine::Field> Fields();  // {FIELD(AreaEntry, firstClearDate), …} in the order of the wire
///
///     int64_t firstClearDate = 0;
///     OptionalText firstClearDateText;
///     OptionalList<int32_t> stageIDs;
///   };
template <class E>
class Record : public DaoEntry {
 public:
  std::span<const engine::Field> Columns() const final { return E::Fields(); }
  std::shared_ptr<DaoEntry> Clone() const final {
    auto copy = std::make_shared<E>();
    copy->Init(ToDict());
    return copy;
  }

 protected:
  const void* Start() const final { return static_cast<const E*>(this); }
  const void* Defaults() const final {
    static const E defaults;
    return static_cast<const E*>(&defaults);
  }
};

/// Reads one value as strictly as the backend's clients have always done: a number with a point is no integer, integers
/// keep their low 32 bits, and lists pass over null. Throws `std::invalid_argument`.
void ReadColumn(const engine::FieldKind& kind, void* value, const engine::Json& json);

}  // namespace KvSystem
