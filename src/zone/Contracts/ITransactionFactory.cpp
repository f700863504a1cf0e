/*
 * Gets a player's reward commands from the factory of that player's own engine.
 */
#include "zone/Contracts/ITransactionFactory.h"

#include "zone/Contracts/IGameEngine.h"
#include "zone/Contracts/IPC.h"

namespace ZoneServerLib::Modules::TransactionFactoryUtil {

// The player must already have an engine with a factory.
Ref<Transactions::ITxCommands> CreateTx(IPC& pc) { return pc.GetEngine()->TransactionFactory()->Create(&pc); }

}  // namespace ZoneServerLib::Modules::TransactionFactoryUtil
