#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Orvane {

/// The commands by name.
enum class ScriptCommand : int32_t {
  None = -1,
#define COMMAND(NAME, NUMBER, ARGUMENTS) NAME = NUMBER,
#include "script/Commands.inc"
#undef COMMAND
};

/// A script is a row of numbers: commands, what they are told, labels, variables and texts, each in a range of its own.
/// People write it as a text (ScriptText.h). One that is damaged ends where the damage begins.
class Script {
 public:
  enum class FileType : int32_t { Script, Text };
  enum class ScriptType : int32_t {
    Tutorial = 2201, Tutorial_Additional = 2202, Tutorial_Common = 2203, Story_Varo = 2211, Story_Selik = 2212,
    Story_Drovan = 2213, TeamStory = 2221, RankingBattle = 2222, Collabo_RankingBattle = 2223, Collabo_TeamStory = 2224,
    SpecialMapEvent = 2225, Provisional_Contract = 2226, Information = 2231, CharacterStory = 2232, HomeCharacter = 2234,
    Test = 2299
  };
  struct Command {
    int32_t ID = -1;
    std::string_view name;
    /// A letter each: N a number, V a variable, L a label, D a line of the debug texts, A any word; small ones may be left out.
    std::string_view arguments;

    int32_t required() const;
  };
  struct Address {
    int32_t commandAddress = 0, numArguments = 0;
  };

  static constexpr int32_t TEXT_COMMAND_START = 1001000000, TEXT_COMMNAD_END = 1500000000;
  static constexpr int32_t TEXT_LABEL_START = 1500000001, TEXT_LABEL_END = 1600000000;
  static constexpr int32_t TEXT_VARIABLE_START = 1600000001, TEXT_VARIABLE_END = 1700000000;
  static constexpr int32_t TEXT_MESSAGE_START = 1800000001, TEXT_MESSAGE_END = 1900000000;
  static constexpr int32_t TEXT_DEBUGTEXT_START = 1900000001, TEXT_DEBUGTEXT_END = 2000000000;
  static constexpr int32_t TEXT_INFORMATION_START = 2000000001, TEXT_INFORMATION_END = 2100000000;
  static constexpr int32_t ARGUMENT_MAX = 10;

  static std::span<const Command> Commands();
  /// Null for a number that is no command.
  static const Command* GetCommand(int32_t ID);
  /// Empty for a number that belongs to no script.
  static std::string GetFileName(int32_t scriptID, FileType fileType);

  void LoadData(int32_t scriptID);
  int32_t GetID() const { return f_scriptID; }
  bool IsLoading() const;
  /// Once it has loaded. Without a file there is nothing to play.
  void ConversionBinaryData();
  void Read(std::span<const uint8_t> bytes);

  // What `@DEBUG_PRINT` writes: the lines of a text that are not empty, numbered from `TEXT_DEBUGTEXT_START`.
  void SetDebugTextFileName(std::string fileName);
  /// Once it has loaded.
  void SetDebugTextDictionary();
  const std::unordered_map<int32_t, std::string>& GetDebugTextDictionary() const { return f_debugTextAddressDictionary; }

  /// Moves the cursor on; `None` behind the last command.
  ScriptCommand ReadCommand(int32_t& addressCursor, std::span<int32_t, ARGUMENT_MAX> arguments);
  /// Where the command behind a label stands; -1 for a label that the script has not.
  int32_t GetLabelAddress(int32_t label) const;
  int32_t GetNumCommands() const { return static_cast<int32_t>(f_addressList.size()); }

  // From the command that runs: the next choice of its chain of ifs, and the chain's end. -1 without one.
  int32_t GetNextIfCommand() const { return SearchIf(true); }
  int32_t GetEndIfCommand() const { return SearchIf(false); }

  // What the skip button leaves out.
  int32_t SkipTutorialBalloonWindow();
  bool IsClosedBaloonWindow() const { return f_tutorialBallonWindowClosed; }
  void SkipStickPuppetCommand();
  void SkipCommand();

 private:
  ScriptCommand CommandAt(int32_t address) const;
  int32_t SearchIf(bool choices) const;
  /// The first command from the cursor on that `passes` does not let by, or the last of all.
  template <class F>
  int32_t PassOver(F passes) const;

  int32_t f_scriptID = -1;
  std::string f_scriptFileName, f_debugTextFileName;
  std::vector<int32_t> f_scripts;
  std::vector<Address> f_addressList;
  std::unordered_map<int32_t, int32_t> f_labelAddressDictionary;
  std::unordered_map<int32_t, std::string> f_debugTextAddressDictionary;
  int32_t f_addressCursor = 0, f_forceAddress = -1;
  bool f_tutorialBallonWindowClosed = false;
};

}  // namespace Orvane
