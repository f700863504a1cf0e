#include "services/WebGameService/Commands.h"

namespace WebGameService::Contracts {

std::string_view CommandWrapper::Name() const {
#define COMMAND(Command) \
  if (_##Command) return #Command;
  COMMAND(QueryAFK)
  COMMAND(QueryUpdateCharacterExp)
  COMMAND(QueryUpdateCharacterJobChange)
  COMMAND(QueryUpdateCharacterLocation)
  COMMAND(QueryUpdateFamilyGameMoney)
  COMMAND(QueryUpdateCharacterHpMp)
  COMMAND(QueryCreateCharacterItem)
  if (_QueryUpdateCharacterItemCount) return "QueryAddCharacterItemCount";
  COMMAND(QueryDeleteCharacterItem)
  COMMAND(QueryEquipCharacterItem)
  COMMAND(QueryUnEquipCharacterItem)
  COMMAND(QueryMergetCharacterItem)
  COMMAND(QueryUpdateCharacterJobProps)
  COMMAND(QueryUpdateCharacterJobStance)
  COMMAND(QuerySaveSkillCooldown)
  COMMAND(QuerySaveGroupItemCooldown)
  COMMAND(QueryRestoreMainQuest)
  COMMAND(QueryUpdateProgressCount)
  COMMAND(QueryOnEndDungeonClearQuest)
  COMMAND(QueryCancelProgress)
  COMMAND(QueryCompleteProgress)
  COMMAND(QueryUpdateCraftProgress)
  COMMAND(QueryCancelCraftProgress)
  COMMAND(QuerySaveBuff)
  COMMAND(QueryFindDistrictObj)
  COMMAND(QuerySubQuestStart)
  COMMAND(QuerySubQuestAdd)
  COMMAND(QueryStatueWarp)
  COMMAND(QueryVidaruBoxOpen)
  COMMAND(QueryVidaruRankUp)
  COMMAND(QueryVidaruPresentItem)
  COMMAND(QueryVidaruEquip)
  COMMAND(QueryUpdatePlayWiki)
  COMMAND(QueryUpdateAchievementCount)
  COMMAND(QueryUpdateDailyQuest)
  COMMAND(QueryUpdateMapfog)
  COMMAND(QueryUpdateMasterAchievement)
  COMMAND(QueryUpdateDailyRankingPoint)
  COMMAND(QueryUpdateHighScoreRankingPoint)
  COMMAND(QueryUpdatePeriodRankingPoint)
#undef COMMAND
  return {};
}

}  // namespace WebGameService::Contracts
