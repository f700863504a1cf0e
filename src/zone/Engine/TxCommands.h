// Rewards for a kill as commands that apply together or not at all. A pre-check finds
// what can't work before anything changes; the rest is rolled back when one fails.
#pragma once

#include <memory>
#include <vector>

#include "zone/Contracts/ITransactionFactory.h"

namespace ZoneServerLib::Transactions {

class TxCommand;

class TxCommandsBase : public ITxCommands {
 public:
  void AddExpByHunt(int32_t addValue) override;
  void AddFellowExpByHunt(int32_t addValue) override;
  void AddGameMoneyByHunt(int32_t addValue) override;
  void AddJobExpByHunt(int32_t addValue) override;
  void MustFail() override;

 protected:
  explicit TxCommandsBase(IPC& pc) : pc_(pc) {}
  ~TxCommandsBase() = default;
  virtual void Add(std::unique_ptr<TxCommand> command) = 0;

  IPC& pc_;
};

// Only the last command counts.
class TxCommands_2 final : public TxCommandsBase {
 public:
  explicit TxCommands_2(IPC& pc);
  ~TxCommands_2();
  bool Commit(std::string_view category, std::string_view msg) override;

 private:
  void Add(std::unique_ptr<TxCommand> command) override;

  std::unique_ptr<TxCommand> command_;
};

// Applies its commands by priority.
class TxCommands final : public TxCommandsBase {
 public:
  explicit TxCommands(IPC& pc);
  ~TxCommands();
  bool Commit(std::string_view category, std::string_view msg) override;

 private:
  void Add(std::unique_ptr<TxCommand> command) override;

  std::vector<std::unique_ptr<TxCommand>> commands_;
};

}  // namespace ZoneServerLib::Transactions
