#pragma once

#include <atomic>
#include <concepts>
#include <condition_variable>
#include <cstdint>
#include <map>
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

struct sqlite3;
struct sqlite3_stmt;

namespace KvSystem {

struct DatabaseError : std::runtime_error {
  enum class Kind {
    Other,
    Damaged,
    Full,        ///< no room is left on the device
    Unwritable,  ///< the program has no right to change it
    Newer,       ///< a later version of the game has written it
  };
  explicit DatabaseError(const std::string& what, Kind kind = Kind::Other) : runtime_error(what), kind(kind) {}
  Kind kind;
};

/// An open SQLite file. Several programs may share one; each change waits a few seconds for its turn. Everything throws
/// `DatabaseError`. Questions may compare names by `plain_name(text)`: whoever types one minds neither capitals nor how many
/// blanks there are.
class Database {
 public:
  /// Made readable by its owner only. ":memory:" lives as long as this object. One that `isThere` is open already, and is not
  /// made anew when it is lost.
  explicit Database(const std::string& path, bool isThere = false);
  ~Database() { Close(); }
  Database(const Database&) = delete;

  /// The answer to a question, row by row: `while (rows.Next()) rows.Integer(0)`. Ends before the next question of the
  /// same text.
  class Rows {
   public:
    Rows(Database& database, sqlite3_stmt* statement) : f_database(database), f_statement(statement) {}
    Rows(Rows&& other) noexcept : f_database(other.f_database), f_statement(std::exchange(other.f_statement, nullptr)) {}
    ~Rows();

    bool Next();
    int64_t Integer(int column) const;
    double Number(int column) const;
    std::string Text(int column) const;
    bool IsNull(int column) const;

   private:
    Database& f_database;
    sqlite3_stmt* f_statement;
  };

  /// Values take the places of the question marks. They never become part of the text.
  template <class... Values>
  Rows Ask(std::string_view sql, const Values&... values) {
    sqlite3_stmt* statement = Prepare(sql);
    int place = 0;
    (Bind(statement, ++place, values), ...);
    return Rows(*this, statement);
  }
  /// Answers how many rows it has changed.
  template <class... Values>
  int64_t Run(std::string_view sql, const Values&... values) {
    Rows rows = Ask(sql, values...);
    while (rows.Next()) {}
    return Changes();
  }
  /// The first value of the first row.
  template <class... Values>
  int64_t Number(std::string_view sql, const Values&... values) {
    Rows rows = Ask(sql, values...);
    return rows.Next() ? rows.Integer(0) : 0;
  }
  int64_t LastId() const;
  /// How many rows were changed since it was opened.
  int64_t TotalChanges() const;
  /// Whether another file, or none, lies where this one did: what is written now would be lost.
  bool IsReplaced() const;
  /// What was confirmed last lies in a journal beside the file, and goes with it when that is damaged. Afterwards the file has
  /// everything, unless others read or write at that moment. To be called when nobody waits.
  void EmptyJournal();
  /// A whole file of what is in this one now. It takes the place of an older copy in one step.
  void CopyTo(const std::string& path);
  /// Whatever it is at fails as soon as this is true.
  void EndWhen(const std::atomic<bool>& ended);

  /// Everything until `Commit` happens, or nothing of it. One that reads and writes more than any game needs is ended: others
  /// wait for it.
  class Transaction {
   public:
    static constexpr int64_t MOST_BYTES = 64 << 20;

    explicit Transaction(Database& database) : f_database(database) {
      database.Run("BEGIN IMMEDIATE");
      database.f_left = MOST_BYTES;
    }
    ~Transaction();
    void Commit() {
      f_database.f_left = INT64_MAX;
      f_database.Run("COMMIT");
      f_ended = true;
    }

   private:
    Database& f_database;
    bool f_ended = false;
  };

 private:
  void Close();
  sqlite3_stmt* Prepare(std::string_view sql);
  int64_t Changes() const;
  void Use(size_t bytes);
  bool IsOver();
  template <class T>
  void Bind(sqlite3_stmt* statement, int place, const T& value) {
    if constexpr (std::integral<T>) BindInteger(statement, place, static_cast<int64_t>(value));
    else if constexpr (std::floating_point<T>) BindNumber(statement, place, value);
    else if constexpr (std::convertible_to<T, std::string_view>) BindText(statement, place, value);
    else if (value) Bind(statement, place, *value);  // an optional one stays null
  }
  static void BindInteger(sqlite3_stmt* statement, int place, int64_t value);
  static void BindNumber(sqlite3_stmt* statement, int place, double value);
  void BindText(sqlite3_stmt* statement, int place, std::string_view value);

  sqlite3* f_database = nullptr;
  /// Of what the transaction may read and write.
  int64_t f_left = INT64_MAX;
  const std::atomic<bool>* f_ended = nullptr;
  /// The file of a copy that is being made, and how much of it is on the disk.
  int f_copy = -1;
  int64_t f_copied = 0;
  std::map<std::string, sqlite3_stmt*, std::less<>> f_statements;
  friend class Journal;
};

/// Where many threads have something changed, a commit no longer waits for the disk. They wait here, together: while one step is under
/// way, the next ones gather, and one more is enough for all of them.
class Journal {
 public:
  /// Of a file on a disk.
  explicit Journal(Database& database);
  ~Journal();
  Journal(const Journal&) = delete;

  /// Returns when whatever had been changed at that count of `TotalChanges` outlives a loss of power. Throws when it does not, and
  /// from then on always.
  void Settle(int64_t changes);

 private:
  int f_file;
  std::mutex f_lock;
  std::condition_variable f_step;
  int64_t f_known = 0, f_settled = 0;
  bool f_busy = false, f_failed = false;
};

}  // namespace KvSystem
