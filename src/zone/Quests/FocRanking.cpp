/*
 * Reports a player's ranking points to the web game service and keeps the best overall score in
 * the family's properties. The overall score follows property changes: OnAdded subscribes to them,
 * and a score above the family's best is sent and then stored once the service reports success.
 * Points for repeatable quests and field bosses arrive through direct calls and go to the rankings
 * listed in their category's row. Requests are asynchronous, and their errors are only logged.
 */
#include "zone/Quests/FocRanking.h"

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Commands.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components::Basic {

using IES::IESTableManager::GetClass;
using Logger::Log::Error;

static constexpr std::string_view kLogger = "FocRanking", kOverAllPoint = "OverAllPoint";

ENUM(RankingEventType, int32_t, Period, Daily, HighScore);

static Ptr<IESClass> Category(std::string_view name) { return IES::IESTableManager::TryGetClass("RankingCategory", name); }

int32_t FocRanking::JobId() const {
  const auto job = Parent()->CurrentJob();
  return job ? job->ClassId() : 0;
}

void FocRanking::OnAdded() {
  // Without family properties there is no best score to compare with, so nothing is subscribed.
  // The two methods that take points directly don't need them and still work.
  if (!Parent()->FamilyProps()) return Error(kLogger, "Not Found FamilyRanking");
  propertyChanges_ = Parent()->IES()->PropertyValueChanged().Subscribe(
      [this](Sym name, const IESProperty& from, const IESProperty& to) { PropertyValueChanged(name, from, to); });
}
// The callback holds a plain pointer to this component, so the subscription must not outlive it.
void FocRanking::OnRemoved() { propertyChanges_.End(); }

// The family's best value is read here, because it isn't loaded yet when the component is created.
void FocRanking::PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to) {
  static const Sym overAllPoint(kOverAllPoint);
  if (name != overAllPoint || !from.IsNumber() || !to.IsNumber()) return;
  const auto family = Parent() ? Parent()->FamilyProps() : nullptr;
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!family || !persistency) return;
  const auto point = static_cast<int32_t>(to.Get());
  // The best score is kept separately for each class name: a parent whose ClassName is "A" uses
  // the property "OverAllPoint_A".
  const Str best = Format("{0}_{1}", kOverAllPoint, Parent()->ClassName());
  const auto category = Category(kOverAllPoint);
  // Only a higher score is worth a request. With a best of 500, a score of 500 stops here and 501
  // is sent.
  if (point <= family->IES()->GetIntOrDefault(best) || !category) return;
  persistency->Send(Web::QueryUpdateHighScoreRankingPoint{category->ClassId(), Parent()->Name(), JobId(), point})
      .Then([later = Quest::Later(*this), best, point](const Web::QueryUpdateHighScoreRankingPoint::Response& answer) {
        // The best score is raised only after a successful answer, so 510 and 520 can both be
        // under way against a best of 500. If 520 is answered first, the comparison below keeps
        // 510 from replacing it.
        if (!answer.Success) return;
        const auto self = Quest::Living(later);
        if (!self) return Error(kLogger, "m_parent was null");
        auto family = self->Parent()->FamilyProps();
        if (!family) return Error(kLogger, "not Found component - FamilyProperty");
        // Answers may come in any order.
        if (point > family->IES()->GetIntOrDefault(best)) family->SetFamilyPropertySync(best, point);
      })
      .Catch([](const std::exception& error) { Error(kLogger, "{0}", error.what()); });
}

void FocRanking::UpdateRankingPointRepeatQuest(std::string_view questName) {
  if (questName.empty()) throw ArgumentError("questClassName");
  const auto quest = GetClass("Quest", questName);
  // Only a quest with a RepeatableCountLimit, an Episode property and a positive RewardRankPoint
  // earns points. Others are passed over silently, while an empty name is an error of the caller.
  if (!quest || !quest->GetBoolOrDefault("RepeatableCountLimit") || !quest->ContainsKey("Episode")) return;
  const int32_t point = quest->GetIntOrDefault("RewardRankPoint");
  if (point > 0) UpdatePoint("RepeatQuestPoint", point);
}

void FocRanking::UpdateRankingPointFieldBossKill(int32_t point) {
  if (point < 1) throw OutOfRangeError("point");
  UpdatePoint("FieldBossPoint", point);
}

void FocRanking::UpdatePoint(std::string_view categoryName, int32_t point) {
  const auto persistency = Quest::PersistencyOf(Parent());
  const auto category = Category(categoryName);
  if (!persistency || !category) return;
  const auto note = [](const std::exception& error) { Error(kLogger, "{0}", error.what()); };
  const int32_t id = category->ClassId(), job = JobId();
  const Str name = Parent()->Name();
  // Each event gets its own request, so a failed one doesn't hold back the rest, and an unknown
  // name is logged and skipped.
  for (const Str& event : GetStringArray(*category, "Events")) {
    const auto* member = EnumInfoOf<RankingEventType>().Find(event);
    const auto type = member ? static_cast<RankingEventType>(member->Value) : RankingEventType();
    // This test has to come first: for an unknown name, type holds only a default value that could
    // pass for a real event.
    if (!member) {
      Error(kLogger, "Undefined RankingEventType! {0}", event);
    } else if (type == RankingEventType::Period) {
      persistency->Send(Web::QueryUpdatePeriodRankingPoint{id, name, job, point}).Catch(note);
    } else if (type == RankingEventType::Daily) {
      persistency->Send(Web::QueryUpdateDailyRankingPoint{id, name, job, point}).Catch(note);
    } else {
      persistency->Send(Web::QueryUpdateHighScoreRankingPoint{id, name, job, point}).Catch(note);
    }
  }
}

}  // namespace ZoneServerLib::Components::Basic
