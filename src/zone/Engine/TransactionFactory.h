// Gives the zone its reward transactions.
#pragma once

#include "zone/Contracts/ITransactionFactory.h"

namespace ZoneServerLib::Modules {

class TransactionFactory final : public ITransactionFactory {
 public:
  Ref<Transactions::ITxCommands> Create(Ptr<IPC> pc) override;
};

}  // namespace ZoneServerLib::Modules
