// Rewards that a player gets all at once or not at all.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib {

namespace Transactions {

class ITxCommands {
 public:
  virtual void AddExpByHunt(int32_t addValue) {}
  virtual void AddFellowExpByHunt(int32_t addValue) {}
  virtual void AddGameMoneyByHunt(int32_t addValue) {}
  virtual void AddJobExpByHunt(int32_t addValue) {}
  // False if a command failed; the others are undone then. Category and message are for the log.
  virtual bool Commit(std::string_view category = "", std::string_view msg = "") { return {}; }
  // Makes Commit fail.
  virtual void MustFail() {}

 protected:
  ~ITxCommands() = default;
};

}  // namespace Transactions

namespace Modules {

class ITransactionFactory {
 public:
  virtual Ref<Transactions::ITxCommands> Create(Ptr<IPC> pc) { return {}; }

 protected:
  ~ITransactionFactory() = default;
};

// From the player's engine.
namespace TransactionFactoryUtil {
Ref<Transactions::ITxCommands> CreateTx(IPC& pc);
}

}  // namespace Modules

}  // namespace ZoneServerLib
