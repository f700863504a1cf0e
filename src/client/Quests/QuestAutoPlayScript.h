// Plays quests on its own: in each frame it takes one of the player's objectives and does what that needs, and at intervals it sees to the
// character. What the character lacks it orders with the chat commands of game masters, which the zone refuses to others.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "client/Fwd.h"
#include "client/Session/Subject.h"
#include "foundation/Util/Clock.h"
#include "services/WebGameService/Shop.h"

namespace ClientLib::Behaviors {

class QuestAutoPlayScript final : public Subject {
 public:
  explicit QuestAutoPlayScript(Client& client);
  void Forget(Ended what) override;

  bool IsQuestAutoPlay = false;
  bool IsDialogAutoSkip = false;          // answers dialogues also while automatic play is off
  bool IsQuestAutoPlayUseWarp = false;    // asks the zone to move the player to objectives in other zones, which it does for game masters
  bool IsOptionalSubQuests = false;       // begins the side quests that are open
  bool IsQuestAutoPlaySkipMovie = false;  // ends movies and videos as they begin
  bool IsPaused = false;                  // while a cutscene plays
  int32_t Preferred = 0;                  // the quest that comes before all others, if the player has it
  bool AcceptAllSubQuests = false;        // also those that a dialogue offers

  void Update(double elapsedTime);
  // Takes no objective for so many seconds. Of several waits the longest holds.
  void AddWaitTime(double seconds);

  // Tasks that run at intervals, by name: "ItemSelling", "Resurrect" ... ArgumentError to enable what is enabled.
  void SetContentEnabled(const Str& content, bool enabled, float updateInterval);
  bool IsContentEnabled(std::string_view content) const { return contentUpdateClocks_.contains(content); }

 private:
  using Valuables = OrderedMap<Str, Ref<ItemInstance>>;
  struct Content;
  static const Content kContents[];

  // Whether the frame is over for automatic play.
  bool CheckFieldMapChanged(double elapsedTime);
  bool CheckDialogWindow(double elapsedTime);
  bool CheckDeadWindow(double elapsedTime);
  // Whether they have done something, as all that follow.
  bool CheckPlayerLowHp();
  bool UpdateDungeon();
  bool ChangeChannel(const ProgressChecker& step);
  Ref<ProgressChecker> ChooseStep();
  bool Play(const ProgressChecker& step);

  // For objectives (QuestAutoPlayActions.cpp).
  void OnCraftQuest(const ProgressChecker& nextProgress, std::string_view questType);
  void CraftWithMaterials(const IES::IESClass& craft);
  void OnItemLevelUpQuest();
  void OnJobChange(const ProgressChecker& nextProgress);
  void OnTriggerType(const ProgressChecker& nextProgress, std::string_view questType);
  void BuyPotion(const ProgressChecker& step, const Str& itemName);
  void UseItem(std::string_view itemName);
  bool Consume(ItemInstance& item);
  void EquipVidaru();
  // With the command of game masters, if that is wanted.
  bool MoveTo(int32_t zoneId);
  void EnterDungeon(const Str& charName, int32_t dungeonId, const char* reason);
  Str CharacterName() const;
  void Order(const Str& command);  // unless a chat line went out just now

  // At intervals (QuestAutoPlayUpkeep.cpp).
  bool CheckAbleToItemLevelUp();
  bool CheckUnusableItems();
  bool CheckJobChange();
  bool CheckAbleToItemEquipments();
  bool CheckConsumeCategoryItems();
  bool CheckPlayerDead();
  bool CheckVidaruEquip();
  bool CheckFellowSummon();
  bool CheckAchievementRewards();
  bool CheckFieldAchievementRewards();
  bool CheckDailyEventRewards();
  bool CheckCharacterMails();
  void QueryCashShop_Consume();
  // The best item of each sub-category that suits the job.
  Valuables QueryValuableEquipments() const;
  bool IsSpare(const ItemInstance& item, const Valuables& valuables) const;
  // As material, in game money.
  static int32_t LevelUpCost(const ItemInstance& material);

  double waitUntil_ = 0;           // in boot time
  bool isAwayFromPublic_ = false;  // left a public channel for an objective that needs the zone in this process
  OrderedMap<Str, Util::Clock> contentUpdateClocks_;
  OrderedSet<Str> skipQuestNames_;  // quests that some other quest's end completes
  // Quests whose dungeon has refused the player. They wait for the next login.
  OrderedSet<int32_t> passedOver_;
  int32_t entering_ = 0;  // the quest that leads into a dungeon just now
  Subscription refusals_;
  double dialogOpenTime_ = 0, fieldMapPlayTime_ = 0;
  Str fieldMapName_;
  Seq<WebGameService::Contracts::ShopItem> cashShopConsumeList_;
  double nextShopQuery_ = 0;  // in boot time
};

}  // namespace ClientLib::Behaviors
