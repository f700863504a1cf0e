#include "client/Account/AchievementData.h"

#include "data/IES/IESTableManager.h"

namespace ClientLib {

Client::AchievementData::AchievementData(int32_t classId) : ClassId(classId) {
  const auto row = IES::IESTableManager::GetClass("Achievement", classId);
  const auto reward = row ? AchievementReward(*row, Level) : nullptr;
  MaxValue = reward ? reward->GetIntOrDefault("Value") : 1;
}

Ptr<IES::IESClass> AchievementReward(const IES::IESClass& achievement, int32_t level) {
  for (const auto reward : IES::IESTableManager::GetByCategory("AchievementReward", achievement.ClassName()))
    if (reward->GetIntOrDefault("Level") == level) return reward;
  return nullptr;
}

}  // namespace ClientLib
