// The operator's console: lines of text that inspect and drive the running zone. Each runs at the start of a frame.
#pragma once

#include <mutex>
#include <string>

#include "base/Format.h"
#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "foundation/Util/SimpleTokenizer.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class GameEngine;

class ICommandOutput {
 public:
  virtual ~ICommandOutput() = default;
  virtual void WriteLine(const Str& text) = 0;
  template <class... Args>
  void WriteLine(std::string_view format, const Args&... args) requires(sizeof...(Args) > 0) {
    WriteLine(Format(format, args...));
  }
};
// Writes to the log.
struct CommandLoggerOutput final : ICommandOutput {
  void WriteLine(const Str& text) override;
};
// Writes to the program's standard output.
struct CommandConsoleOutput final : ICommandOutput {
  void WriteLine(const Str& text) override;
};

struct CommandBase {
  Str Key, Description;
  // `args` are all words of the line; the first is the key.
  Func<void(GameEngine& engine, const Seq<Str>& args, ICommandOutput& output)> Execute;
};

class CommandHandler {
 public:
  const Util::SimpleTokenizer Tokenizer{};

  // Without an output it writes to the log.
  explicit CommandHandler(GameEngine& engine, Ptr<ICommandOutput> output = {});

  // Keys are kept in lower case. A second command of the same key is ignored.
  void AddCommand(const CommandBase& command);
  bool RemoveHandler(std::string_view key);
  const OrderedMap<Str, CommandBase>& GetHandlers() const { return commands_; }
  Str BuildHelpMessage() const;

  // From any thread: queues the line for the next frame. It replaces a line that still waits.
  void ProcessInput(std::string line);
  // Runs the queued commands at the start of each frame. An exception from a command reaches the caller.
  void ProcessInput();
  // Runs a command at once. The key must be in lower case.
  void ProcessCommand(const Seq<Str>& args);

 private:
  GameEngine& engine_;
  CommandLoggerOutput log_;
  ICommandOutput& output_;
  OrderedMap<Str, CommandBase> commands_;
  std::mutex lock_;
  std::string input_;  // under the lock
};

// The console's own commands, in the order in which "help" lists them.
void AddCommands(CommandHandler& console);

}  // namespace ZoneServerLib
