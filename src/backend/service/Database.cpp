#include "backend/service/Database.h"

#include "framework/BlankText.h"

#include <fcntl.h>
#include <locale.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <wctype.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

namespace KvSystem {

namespace {

constexpr int LONGEST_WAIT_MS = 5000;

DatabaseError::Kind KindOf(sqlite3* database, int code) {
  using enum DatabaseError::Kind;
  switch (code & 0xFF) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: return Damaged;
    case SQLITE_FULL: return Full;
    case SQLITE_READONLY:
    case SQLITE_PERM: return Unwritable;
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN: break;
    default: return Other;
  }
  switch (database != nullptr ? sqlite3_system_errno(database) : 0) {
    case ENOSPC: return Full;
    case ENOENT:
    case ENOTDIR:
    case EISDIR:
    case EACCES:
    case EPERM:
    case EROFS: return Unwritable;
    default: return Other;
  }
}

[[noreturn]] void Throw(sqlite3* database, int code) {
  throw DatabaseError(database != nullptr ? sqlite3_errmsg(database) : sqlite3_errstr(code), KindOf(database, code));
}

/// `plain_name`: in small letters, with one blank between words and none at the ends.
void MakePlainName(sqlite3_context* context, int, sqlite3_value** values) {
  // SQLite itself knows the small letters of English only.
  static const locale_t LETTERS = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
  if (text == nullptr) return sqlite3_result_null(context);
  const std::string_view name = Orvane::TrimBlanks({text, static_cast<size_t>(sqlite3_value_bytes(values[0]))});
  std::string plain;
  for (size_t position = 0; position < name.size();) {
    const char32_t letter = engine::NextCharacter(name, position);
    if (!Orvane::IsBlank(letter))
      engine::AppendCharacter(plain, LETTERS != nullptr ? towlower_l(static_cast<wint_t>(letter), LETTERS) : letter);
    else if (plain.back() != ' ') plain += ' ';
  }
  sqlite3_result_text(context, plain.data(), static_cast<int>(plain.size()), SQLITE_TRANSIENT);
}

/// Only the owner may read what players own. To close a file that this program has open elsewhere would free what is locked there.
void MakePrivate(const std::string& path) {
  if (access(path.c_str(), F_OK) == 0) return;
  const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file >= 0) close(file);
}

/// A file that is emptied for this program alone.
struct Lock {
  explicit Lock(const std::string& path) : file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    struct stat opened {}, present {};
    taken = flock(file, LOCK_EX | LOCK_NB) == 0 && fstat(file, &opened) == 0 && stat(path.c_str(), &present) == 0 &&
            opened.st_ino == present.st_ino && ftruncate(file, 0) == 0;
  }
  Lock(const Lock&) = delete;
  ~Lock() { close(file); }

  const int file;
  bool taken = false;
};

}  // namespace

Database::Database(const std::string& path, bool isThere) {
  if (path != ":memory:" && !isThere) MakePrivate(path);
  const int code = sqlite3_open_v2(path.c_str(), &f_database, SQLITE_OPEN_READWRITE | (isThere ? 0 : SQLITE_OPEN_CREATE), nullptr);
  try {
    if (code != SQLITE_OK) Throw(f_database, code);
    sqlite3_busy_timeout(f_database, LONGEST_WAIT_MS);
    sqlite3_create_function(f_database, "plain_name", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, MakePlainName, nullptr, nullptr);
    // Nothing that was confirmed is lost when the program or the device stops.
    if (!isThere) Run("PRAGMA journal_mode = WAL");
    for (const char* setting : {"PRAGMA synchronous = FULL", "PRAGMA foreign_keys = ON"}) Run(setting);
  } catch (...) {
    Close();
    throw;
  }
}

void Database::Close() {
  for (auto& [sql, statement] : f_statements) sqlite3_finalize(statement);
  f_statements.clear();
  sqlite3_close(std::exchange(f_database, nullptr));
}

sqlite3_stmt* Database::Prepare(std::string_view sql) {
  const auto known = f_statements.find(sql);
  if (known != f_statements.end()) return known->second;
  sqlite3_stmt* statement = nullptr;
  const int code =
      sqlite3_prepare_v3(f_database, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
  if (code != SQLITE_OK) Throw(f_database, code);
  f_statements.emplace(sql, statement);
  return statement;
}

void Database::Use(size_t bytes) {
  // Whatever comes of it, a question takes its time.
  constexpr int64_t LEAST = 100;
  f_left -= LEAST + static_cast<int64_t>(bytes);
  if (f_left < 0) throw DatabaseError("one call asks for too much");
}

int64_t Database::Changes() const { return sqlite3_changes64(f_database); }
int64_t Database::TotalChanges() const { return sqlite3_total_changes64(f_database); }
int64_t Database::LastId() const { return sqlite3_last_insert_rowid(f_database); }

bool Database::IsReplaced() const {
  int moved = 0;
  return sqlite3_file_control(f_database, "main", SQLITE_FCNTL_HAS_MOVED, &moved) == SQLITE_OK && moved != 0;
}

void Database::EmptyJournal() {
  // Who waited here would hold up all others.
  sqlite3_busy_timeout(f_database, 0);
  try {
    // Others may write until the little is left that came meanwhile.
    for (const char* part : {"PRAGMA wal_checkpoint(PASSIVE)", "PRAGMA wal_checkpoint(TRUNCATE)"}) Run(part);
  } catch (const DatabaseError&) {
    // Without room the journal keeps it until the next time.
  }
  sqlite3_busy_timeout(f_database, LONGEST_WAIT_MS);
}

void Database::CopyTo(const std::string& path) {
  const std::string unfinished = path + ".new";
  // Another game that has just started may be at it, or done with it meanwhile: one copy is enough for both.
  const Lock lock(unfinished);
  if (!lock.taken) return;
  f_copy = lock.file;
  f_copied = 0;
  try {
    // Players need the room more than a copy does.
    std::error_code error;
    const int64_t size = Number("SELECT page_count * page_size FROM pragma_page_count, pragma_page_size");
    if (std::filesystem::space(unfinished, error).available < static_cast<uintmax_t>(size + size / 4))
      throw DatabaseError("there is no room for a copy", DatabaseError::Kind::Full);
    Run("VACUUM INTO ?", unfinished);
    f_copy = -1;
    if (fdatasync(lock.file) != 0 || std::rename(unfinished.c_str(), path.c_str()) != 0)
      throw DatabaseError("the copy cannot be written");
  } catch (const DatabaseError&) {
    f_copy = -1;
    std::remove(unfinished.c_str());
    throw;
  }
}

void Database::EndWhen(const std::atomic<bool>& ended) {
  f_ended = &ended;
  sqlite3_progress_handler(f_database, 1000, [](void* self) { return int{static_cast<Database*>(self)->IsOver()}; }, this);
}

bool Database::IsOver() {
  // Who confirms a change waits until the disk has all that was written before. So a long copy goes there little by little, and leaves
  // half of the time to others.
  using Clock = std::chrono::steady_clock;
  constexpr int64_t LITTLE = 4 << 20;
  struct stat copy {};
  if (f_copy >= 0 && fstat(f_copy, &copy) == 0 && copy.st_size >= f_copied + LITTLE) {
    f_copied = copy.st_size;
    const auto start = Clock::now();
    fdatasync(f_copy);
    std::this_thread::sleep_for(Clock::now() - start);
  }
  return *f_ended;
}

void Database::BindInteger(sqlite3_stmt* statement, int place, int64_t value) { sqlite3_bind_int64(statement, place, value); }
void Database::BindNumber(sqlite3_stmt* statement, int place, double value) { sqlite3_bind_double(statement, place, value); }
void Database::BindText(sqlite3_stmt* statement, int place, std::string_view value) {
  Use(value.size());
  sqlite3_bind_text64(statement, place, value.data(), value.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

Database::Rows::~Rows() {
  if (f_statement == nullptr) return;
  sqlite3_reset(f_statement);
  sqlite3_clear_bindings(f_statement);
}

bool Database::Rows::Next() {
  const int code = sqlite3_step(f_statement);
  if (code != SQLITE_ROW && code != SQLITE_DONE) Throw(sqlite3_db_handle(f_statement), code);
  f_database.Use(0);
  return code == SQLITE_ROW;
}

int64_t Database::Rows::Integer(int column) const { return sqlite3_column_int64(f_statement, column); }
double Database::Rows::Number(int column) const { return sqlite3_column_double(f_statement, column); }
bool Database::Rows::IsNull(int column) const { return sqlite3_column_type(f_statement, column) == SQLITE_NULL; }
std::string Database::Rows::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(f_statement, column));
  const auto size = static_cast<size_t>(sqlite3_column_bytes(f_statement, column));
  f_database.Use(size);
  return text == nullptr ? std::string() : std::string(text, size);
}

Database::Transaction::~Transaction() {
  f_database.f_left = INT64_MAX;
  if (f_ended) return;
  try {
    f_database.Run("ROLLBACK");
  } catch (const DatabaseError&) {
    // The failure that brought us here has ended it already.
  }
}

Journal::Journal(Database& database) {
  f_file = open(sqlite3_filename_wal(sqlite3_db_filename(database.f_database, "main")), O_RDONLY | O_CLOEXEC);
  // Without it each commit waits for the disk as before.
  if (f_file >= 0) database.Run("PRAGMA synchronous = NORMAL");
}

Journal::~Journal() {
  if (f_file >= 0) close(f_file);
}

void Journal::Settle(int64_t changes) {
  std::unique_lock guard(f_lock);
  f_known = std::max(f_known, changes);
  for (;;) {
    // The disk tells it only once, and later changes need the earlier ones.
    if (f_failed) throw DatabaseError("the disk does not take what was changed");
    if (f_file < 0 || f_settled >= changes) return;
    if (f_busy) {
      f_step.wait(guard);
      continue;
    }
    f_busy = true;
    const int64_t reached = f_known;
    guard.unlock();
    const bool done = fdatasync(f_file) == 0;
    guard.lock();
    f_busy = false;
    if (done) f_settled = reached;
    else f_failed = true;
    f_step.notify_all();
  }
}

}  // namespace KvSystem
