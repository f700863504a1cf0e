// Developer commands that the service runs.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Run a developer command on the service.
struct CheatCommand {
  struct Response {
    bool IsSuccess{};
    int32_t Item{};  // single item class id result
    Seq<int32_t> Items;
    Seq<Models::Persistency::DbItemObject> CreatedItems{empty}, UpdatedItems{empty};
    Dict<uint64_t, int32_t> UpdatedItemsDic{empty};
    Seq<Models::Persistency::DbIESObject> Objs{empty};
    Seq<Models::AchievementModel> Achievements;
    Dict<int32_t, int32_t> MasterAchievements;  // class id to count
    FIELDS(IsSuccess, Item, Items, CreatedItems, UpdatedItems, UpdatedItemsDic, Objs, Achievements, MasterAchievements)
  };
  Str Command;
  Seq<Str> Args;
  FIELDS(Command, Args)
  ZONE_ROUTE(POST, "/character/cheat", Response)
};

// Ask whether the account may run developer commands.
struct CheatAuthCheck {
  struct Response {
    bool Success{};
    FIELDS(Success)
  };
  Str Command;
  Seq<Str> Args;
  FIELDS(Command, Args)
  ZONE_ROUTE(POST, "/character/cheat/auth", Response)
};

}  // namespace WebGameService::Contracts
