/*
 * Keeps the console's commands under their lower-case keys and runs the one that a line of text
 * names. A line can be queued from another thread: it waits in input_, is taken out at the next
 * frame and split into words, and the first word picks the command. An empty line or an unknown
 * key ends quietly, with nothing written to the output.
 */
#include "zone/Console/CommandHandler.h"

#include <cstdio>
#include <utility>

#include "base/Text.h"
#include "foundation/Logger/Log.h"

namespace ZoneServerLib {

static constexpr char kLogger[] = "CommandHandler";

void CommandLoggerOutput::WriteLine(const Str& text) { Logger::Log::Info(kLogger, "{0}", text); }
void CommandConsoleOutput::WriteLine(const Str& text) { std::puts(text.c_str()); }

CommandHandler::CommandHandler(GameEngine& engine, Ptr<ICommandOutput> output) : engine_(engine), output_(output ? *output : log_) {}

void CommandHandler::AddCommand(const CommandBase& command) {
  const Str key = ToLower(command.Key);
  if (!commands_.TryAdd(key, command).second) Logger::Log::Warn(kLogger, "already added key : {0}", key);
}
bool CommandHandler::RemoveHandler(std::string_view key) { return commands_.Remove(ToLower(key)); }

Str CommandHandler::BuildHelpMessage() const {
  std::string text;
  for (const auto& [key, command] : commands_) text += Format(" * {0} : {1}\n", key, command.Description);
  return text;
}

void CommandHandler::ProcessInput(std::string line) {
  const std::lock_guard guard(lock_);
  input_ = std::move(line);
}

void CommandHandler::ProcessInput() {
  std::string line;
  {
    const std::lock_guard guard(lock_);
    if (input_.empty()) return;
    // Leaves input_ empty, so the line runs once. The lock is released before the command runs, so
    // a command may itself queue a line without a deadlock.
    line.swap(input_);
  }
  ProcessCommand(Tokenizer.Tokenize(line));
}

void CommandHandler::ProcessCommand(const Seq<Str>& args) {
  const auto* command = args.empty() ? nullptr : commands_.Find(args[0]);
  if (!command) return;
  const auto execute = command->Execute;  // it may remove itself
  execute(engine_, args, output_);
}

}  // namespace ZoneServerLib
