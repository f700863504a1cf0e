/*
 * Creates, for the given pc, a transaction that holds a single command.
 */
#include "zone/Engine/TransactionFactory.h"

#include "zone/Engine/TxCommands.h"

namespace ZoneServerLib::Modules {

Ref<Transactions::ITxCommands> TransactionFactory::Create(Ptr<IPC> pc) { return Ref<Transactions::TxCommands_2>::New(*pc); }

}  // namespace ZoneServerLib::Modules
