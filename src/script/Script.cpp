/*
 * Loads a binary script and hands out its commands one at a time. LoadData starts the loading, and
 * once IsLoading is false, ConversionBinaryData passes the bytes to Read, which splits them into
 * commands and labels. An address here is the place of a command in f_addressList, not an offset
 * into the words of f_scripts. ReadCommand moves f_addressCursor on, and SearchIf and the skips
 * look ahead from there. Two of the skips leave their target in f_forceAddress for the next
 * ReadCommand.
 */
#include "script/Script.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/RsKinds.h"
#include "engine/Bytes.h"
#include "engine/Enum.h"
#include "engine/Numbers.h"
#include "framework/Scramble.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr Script::Command COMMANDS[] = {
#define COMMAND(NAME, NUMBER, ARGUMENTS) {NUMBER, "@" #NAME, ARGUMENTS},
#include "script/Commands.inc"
#undef COMMAND
};
// With less_equal as the order, two equal neighbours count as unsorted, so a repeated number fails
// to compile as well. GetCommand needs the order for its binary search.
static_assert(std::ranges::is_sorted(COMMANDS, std::ranges::less_equal(), &Script::Command::ID), "each number once, in order");

bool IsArgument(int32_t word) {
  return word < Script::TEXT_COMMAND_START || (word >= Script::TEXT_VARIABLE_START && word <= Script::TEXT_VARIABLE_END);
}

}  // namespace

// Capital letters in the argument pattern stand for required arguments: a pattern "ABc" would give
// 2.
int32_t Script::Command::required() const {
  return static_cast<int32_t>(std::ranges::count_if(arguments, [](char c) { return c >= 'A' && c <= 'Z'; }));
}

std::span<const Script::Command> Script::Commands() { return COMMANDS; }

const Script::Command* Script::GetCommand(int32_t ID) {
  const auto found = std::ranges::lower_bound(COMMANDS, ID, {}, &Command::ID);
  // The search stops at the first ID that is not smaller, which may be a higher one, hence the
  // comparison.
  return found != std::end(COMMANDS) && found->ID == ID ? found : nullptr;
}

std::string Script::GetFileName(int32_t scriptID, FileType fileType) {
  std::string folder;
  switch (static_cast<ScriptType>(scriptID / 100000)) {
    case ScriptType::Tutorial:
    case ScriptType::Tutorial_Additional:
    case ScriptType::Tutorial_Common: folder = "Tutorials/"; break;
    case ScriptType::Story_Varo: folder = "Stories/100000/"; break;
    case ScriptType::Story_Selik: folder = "Stories/200000/"; break;
    case ScriptType::Story_Drovan: folder = "Stories/300000/"; break;
    case ScriptType::TeamStory: folder = "Events/TeamStories/"; break;
    case ScriptType::RankingBattle:
    case ScriptType::Collabo_RankingBattle: folder = "Events/Rankings/"; break;
    case ScriptType::Collabo_TeamStory: folder = "Events/Collabos/"; break;
    case ScriptType::SpecialMapEvent: folder = "Events/SpecialMapEvents/"; break;
    case ScriptType::Provisional_Contract: folder = "ProvisionalContracts/"; break;
    case ScriptType::Information: folder = "Informations/"; break;
    case ScriptType::CharacterStory: folder = "Characters/"; break;
    case ScriptType::HomeCharacter:
      // Integer division rounds down to a full 10000: a scriptID of 223412345 leaves 12345, and
      // the folder is named 10000.
      folder = "HomeCharacters/" + engine::ToText((scriptID - 223400000) / 10000 * 10000) + "/";
      break;
    case ScriptType::Test: folder = "Tests/"; break;
    // An unknown type gives an empty name, for which LoadData loads nothing.
    default: return {};
  }
  return "Binaries/Scripts/" + folder + engine::ToText(scriptID) + (fileType == FileType::Text ? "_txt" : "");
}

// Loading

void Script::LoadData(int32_t scriptID) {
  f_scriptID = scriptID;
  f_scriptFileName = GetFileName(scriptID, FileType::Script);
  if (!f_scriptFileName.empty()) ResourceLoader::GetInstance()->LoadRsBinary(f_scriptFileName);
}

bool Script::IsLoading() const { return ResourceLoader::GetInstance()->IsLoading(); }

void Script::ConversionBinaryData() {
  const auto binary = std::dynamic_pointer_cast<RsBinary>(Resource::GetInstance()->GetRsObject(f_scriptFileName));
  // A file that is absent or of another kind is read as an empty script, so no commands of the
  // previous one remain. Read makes its own copy, which is why the file can be unloaded right
  // after it.
  Read(binary != nullptr ? binary->GetBuffer() : std::span<const uint8_t>());
  if (binary != nullptr) ResourceLoader::GetInstance()->UnloadRsBinary(f_scriptFileName);
}

void Script::SetDebugTextFileName(std::string fileName) {
  f_debugTextFileName = std::move(fileName);
  ResourceLoader::GetInstance()->LoadRsText(f_debugTextFileName);
}

void Script::SetDebugTextDictionary() {
  f_debugTextAddressDictionary.clear();
  const auto text = std::dynamic_pointer_cast<RsText>(Resource::GetInstance()->GetRsObject(f_debugTextFileName));
  if (text == nullptr) return;
  int32_t textID = TEXT_DEBUGTEXT_START;
  for (int32_t i = 0; i < text->GetNumLines(); ++i)
    if (const std::string& line = *text->GetText(i); !line.empty()) f_debugTextAddressDictionary[textID++] = line;
  ResourceLoader::GetInstance()->UnloadRsText(f_debugTextFileName);
}

void Script::Read(std::span<const uint8_t> bytes) {
  f_scripts.clear();
  f_addressList.clear();
  f_labelAddressDictionary.clear();
  f_addressCursor = 0;
  f_forceAddress = -1;
  // Decoding works in place, while the bytes passed in are read-only.
  std::vector<uint8_t> plain(bytes.begin(), bytes.end());
  Scramble::Decode(std::span(plain));
  // Up to three bytes left over at the end are dropped.
  for (engine::ByteReader reader(plain, std::endian::big); reader.remaining() >= 4;) f_scripts.push_back(reader.Read<int32_t>());

  const auto size = static_cast<int32_t>(f_scripts.size());
  for (int32_t i = 0; i < size;) {
    const int32_t word = f_scripts[static_cast<size_t>(i)];
    const Command* command = GetCommand(word);
    if (command == nullptr) {
      // A word in the place of a command that is none is a label. It points to the command that
      // comes next, and a label that occurs twice keeps the later place.
      f_labelAddressDictionary[word] = GetNumCommands();
      ++i;
      continue;
    }
    const int32_t required = command->required();
    // Required arguments are taken whatever their value, even if it equals the number of a
    // command; only further ones have to pass IsArgument. With 2 required at word 10, words 11 and
    // 12 are taken, and 13 is the first to be tested.
    int32_t n = required;
    while (i + required + n < size && i + n + 1 < size && IsArgument(f_scripts[static_cast<size_t>(i + n + 1)])) ++n;
    // A command that is cut off or has too many arguments ends the reading, and those before it
    // stay usable. The limit also keeps the copy in ReadCommand within its span.
    if (i + n >= size || n > ARGUMENT_MAX) break;
    f_addressList.push_back({i, n});
    i += n + 1;
  }
}

// Playing

ScriptCommand Script::CommandAt(int32_t address) const {
  if (address < 0 || address >= GetNumCommands()) return ScriptCommand::None;
  return static_cast<ScriptCommand>(f_scripts[static_cast<size_t>(f_addressList[static_cast<size_t>(address)].commandAddress)]);
}

ScriptCommand Script::ReadCommand(int32_t& addressCursor, std::span<int32_t, ARGUMENT_MAX> arguments) {
  if (addressCursor < 0 || addressCursor >= GetNumCommands()) return ScriptCommand::None;
  // A forced address holds for one read only. The skips keep it below the number of commands, so
  // it is not checked again here.
  if (f_forceAddress != -1) addressCursor = std::exchange(f_forceAddress, -1);
  const Address& address = f_addressList[static_cast<size_t>(addressCursor)];
  // Places beyond the command's own arguments keep what the caller had in them.
  std::copy_n(f_scripts.begin() + address.commandAddress + 1, address.numArguments, arguments.begin());
  const ScriptCommand command = CommandAt(addressCursor);
  f_addressCursor = ++addressCursor;
  return command;
}

int32_t Script::GetLabelAddress(int32_t label) const {
  const auto found = f_labelAddressDictionary.find(label);
  return found != f_labelAddressDictionary.end() ? found->second : -1;
}

// Starts behind the command read last, so depth 0 is the level of an IF that was just read. If IF,
// ELSE, END_IF, ELSE, END_IF follow at 1 to 5, the inner block is passed over and the result is 4
// with choices and 5 without. The result is -1 if the block has no end.
int32_t Script::SearchIf(bool choices) const {
  int32_t depth = 0;
  for (int32_t address = f_addressCursor; address < GetNumCommands(); ++address) {
    const ScriptCommand command = CommandAt(address);
    if (command == ScriptCommand::IF) ++depth;
    const bool choice = command == ScriptCommand::ELSE_IF || command == ScriptCommand::ELSE;
    // Tested before the depth goes down, or the end of a nested block would be taken for the end
    // of this one.
    if (depth == 0 && ((choices && choice) || command == ScriptCommand::END_IF)) return address;
    if (command == ScriptCommand::END_IF) --depth;
  }
  return -1;
}

template <class F>
int32_t Script::PassOver(F passes) const {
  int32_t address = f_addressCursor;
  while (address < GetNumCommands() && passes(CommandAt(address))) ++address;
  // When everything up to the end passes, the last command is returned, so that there is still one
  // to read: with 10 commands and the cursor at 7, that is 9.
  return address == GetNumCommands() && address > f_addressCursor ? address - 1 : address;
}

int32_t Script::SkipTutorialBalloonWindow() {
  f_tutorialBallonWindowClosed = false;
  return PassOver([this](ScriptCommand command) {
    using enum ScriptCommand;
    // Once set, it stays set for the rest of the run, even if another balloon opens after the
    // closing.
    f_tutorialBallonWindowClosed |= command == TUTORIAL_BALLOON_CLOSE;
    return command == TUTORIAL_BALLOON_OPEN || command == TUTORIAL_BALLOON_CLOSE || command == TUTORIAL_BALLOON_PLAY ||
           command == TUTORIAL_BALLOON_CHARACTER_SET;
  });
}

void Script::SkipStickPuppetCommand() {
  using enum ScriptCommand;
  static constexpr ScriptCommand TALK[] = {
      CHARACTER_EMOTION_EFFECT_DELETE, CHARACTER_POSITION_SET, CHARACTER_FACE_SET, CHARACTER_IN, CHARACTER_OUT, CHARACTER_JUMP,
      CHARACTER_EMOTION_EFFECT_SET, CHARACTER_ALL_OUT, MESSAGE_WINDOW_OPEN, MESSAGE_WINDOW_CLOSE, MESSAGE_WINDOW_PLAY,
      MESSAGE_WINDOW_TYPE_SET, CHARACTER_ALL_IN, CHARACTER_SELECT_IN, CHARACTER_SELECT_OUT, CHARACTER_SELECT_FACE_SET,
      CHARACTER_MOVE_SIDEWAIYS};
  // At the end PassOver would return an address behind the last command, and that must not be
  // forced.
  if (f_addressCursor >= GetNumCommands()) return;
  f_forceAddress = PassOver([](ScriptCommand command) { return std::ranges::find(TALK, command) != std::end(TALK); });
}

void Script::SkipCommand() {
  if (f_addressCursor >= GetNumCommands()) return;
  // Stops at SKIP_DISABLE itself, which is then the next command to be read.
  f_forceAddress = PassOver([](ScriptCommand command) { return command != ScriptCommand::SKIP_DISABLE; });
}

}  // namespace Orvane
