// Rewards for a kill as commands that apply together or not at all. A pre-check finds
// the commands that can't work before anything changes; if one fails later, the others are rolled back.
#pragma once

#include <memory>
#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Transactions {

class TxCommand;

class TxCommandsBase {
 public:
  void AddExpByHunt(int32_t addValue);
  void AddFellowExpByHunt(int32_t addValue);
  void AddGameMoneyByHunt(int32_t addValue);
  void AddJobExpByHunt(int32_t addValue);
  // Has Commit fail.
  void MustFail();
  // False if a command failed; the others are undone then. Category and message are for the log.
  virtual bool Commit(std::string_view category = "", std::string_view msg = "") = 0;

 protected:
  explicit TxCommandsBase(FieldObject& pc) : pc_(pc) {}
  ~TxCommandsBase() = default;
  virtual void Add(std::unique_ptr<TxCommand> command) = 0;

  FieldObject& pc_;
};

// Carries out only the last command.
class TxCommands_2 final : public TxCommandsBase {
 public:
  explicit TxCommands_2(FieldObject& pc);
  ~TxCommands_2();
  bool Commit(std::string_view category, std::string_view msg) override;

 private:
  void Add(std::unique_ptr<TxCommand> command) override;

  std::unique_ptr<TxCommand> command_;
};

// Carries out all commands, by priority.
class TxCommands final : public TxCommandsBase {
 public:
  explicit TxCommands(FieldObject& pc);
  ~TxCommands();
  bool Commit(std::string_view category, std::string_view msg) override;

 private:
  void Add(std::unique_ptr<TxCommand> command) override;

  std::vector<std::unique_ptr<TxCommand>> commands_;
};

// A transaction for the rewards that the zone gives the player.
Ref<TxCommandsBase> CreateTx(FieldObject& pc);

}  // namespace ZoneServerLib::Transactions
