#include "client/Account/FamilyInfo.h"

#include "client/Account/BlockList.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/DailyContents.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FurnitureInventory.h"

namespace ClientLib::Family {

FamilyInfo::FamilyInfo()
    : Asset(Ref<WebGameService::Contracts::Models::FamilyAsset>::New()),
      RepresentCharacter(Ref<WebGameService::Contracts::Models::FamilyRepresentChar>::New()),
      Chars(Ref<CharacterInventory>::New()),
      FamilyItems(Ref<FamilyInventory>::New()),
      FurnitureInven(Ref<FurnitureInventory>::New()),
      BarrackPartner(Ref<BarrackPartnerContainer>::New()),
      Fellows(Ref<FellowInventory>::New()),
      DailyQuestList(Ref<DailyQuests>::New()),
      DailyEventList(Ref<DailyEvents>::New()),
      DungeonFeeInven(Ref<DungeonFeeInventory>::New()),
      BuffInventory(Ref<FamilyBuffInventory>::New()),
      Storage(Ref<FamilyStorage>::New(*this)),
      Block(Ref<BlockList>::New()) {}

FamilyInfo::~FamilyInfo() = default;

}  // namespace ClientLib::Family
