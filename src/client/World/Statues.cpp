/*
 * Finds the statue that serves a zone and prices the way to it. Both functions only read the
 * tables and the family's records and change nothing.
 */
#include "client/World/Statues.h"

#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/ZoneLinkGraph.h"

namespace ClientLib {

using IES::IESTableManager::GetTable;

Ptr<IES::IESClass> FindFoundStatue(const Client& client, std::string_view zoneClassName) {
  // The first statue of the zone decides: if the family hasn't found that one, the answer is null
  // and no other is tried.
  for (const auto& statue : IES::IESTableManager::GetByCategory("StaticNpc", "Warp_statue"))
    if (statue->GetStringOrDefault("Zone") == zoneClassName)
      return client.PlayWikiMgr->IsFind("WarpStatueWiki", statue->ClassName()) ? statue : nullptr;
  return nullptr;
}

int32_t GetWarpCost(const Client& client, const Str& currentMap, const Str& nextZone) {
  const auto graph = Globals::ZoneLinkGraph();
  const auto statues = GetTable("StaticNpc"), warps = GetTable("Warp");
  const Seq<Str> path = graph ? graph->FindPath(currentMap, nextZone) : Seq<Str>();
  // A missing graph or table also ends in 0, so 0 alone doesn't tell a caller that the way is
  // free.
  if (path.empty() || !statues || !warps) return 0;
  const auto token = client.FamilyData->BuffInventory->GetToken();
  return PureFormula::Pure::CalcStatueWarpCostGameMoney(path, *statues, *warps, token.get());
}

}  // namespace ClientLib
