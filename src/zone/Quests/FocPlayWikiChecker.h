// A player's discoveries: a mask for each row of the categories' tables.
#pragma once

#include <vector>

#include "base/Str.h"
#include "rules/ServiceCommon/PlayWiki.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/Batch.h"

namespace ZoneServerLib::Modules {
class PlayWikiLookupModule;
}

namespace ZoneServerLib::Components {

class FocPlayWikiChecker : public FOComponent, public ILeaveWorldProcess {
 public:
  // Nothing is recorded before Load. The list may be absent.
  void Load(const Seq<PlayWikiData>& wiki);
  // Has the service reward the discovery of an object of the district. False if there is nothing new to discover.
  bool FindDistrictObj(std::string_view name);
  // Whether the player has discovered the name; the category is one of PlayWikiMsg.
  bool IsFind(std::string_view category, std::string_view name);
  // Counted with the next update.
  void OnReceiveWikiMsg(std::string_view kind, std::string_view name);

  Promise<> SaveData() override;
  void OnUpdate(double elapsedTime) override;

  // For operators: the client and the service forget all discoveries.
  void ResetCheat();

 private:
  using Category = ServiceCommon::EPlayWikiCategory;
  // Masks by category and row; -1 for a complete row.
  struct Pages : OrderedMap<Category, OrderedMap<int32_t, int32_t>> {
    // Keeps newer masks, which include the older ones.
    void PutBack(const Pages& sent);
  };

  void Record(Category category, std::string_view name);
  // Records the reported discoveries, and tells the client.
  void ApplyReports();
  Promise<> Save();

  Pages _categories, _changeList;
  Quest::Batch<FocPlayWikiChecker, Pages> batch_;
  Ptr<Modules::PlayWikiLookupModule> _lookupModule;
  std::vector<std::pair<Category, Str>> _pendingMsgQueue;
  bool _loadCompleted = false;
  double retryDelay_ = 0;  // seconds until the next try after a failed save
};

}  // namespace ZoneServerLib::Components
