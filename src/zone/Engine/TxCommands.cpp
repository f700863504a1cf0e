/*
 * Applies rewards to a player as command objects with a check, a commit and a rollback. The public
 * methods of TxCommandsBase wrap a reward in a command and hand it to the virtual Add, which keeps
 * either the last one or all of them. Commit runs PreCheck first, which also prepares state that a
 * command may need, and then the command's own Commit. A TxException there leads to TakeBack, a
 * log entry and the result false.
 */
#include "zone/Engine/TxCommands.h"

#include <algorithm>

#include "base/Enum.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/JobUtil.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocAchievement.h"

namespace ZoneServerLib::Transactions {

// TxCommands executes in this order: money before experience, and MustFail last, so that it fails
// after the other commands have been applied.
ENUM(TxPriority, int32_t, ChangeProperty, AddGameMoney, AddTP, AddExp, AddStatusPoint, AddCompanionExp, AddFellowExp, FindXXXX, Unlock,
     CreateItem, AddItem, CreateEquipmentItem, RemoveItem, MustFail);

// One change to a player. PreCheck has to come before Commit, and TakeBack undoes the change only
// if there was one.
class TxCommand {
 public:
  const TxPriority Priority;
  // Only a view, so the text must outlive the command; the commands below pass literals.
  const std::string_view Name;

  TxCommand(TxPriority priority, std::string_view name) : Priority(priority), Name(name) {}
  virtual ~TxCommand() = default;
  virtual bool PreCheck(FieldObject& pc) = 0;
  // Throws TxException on failure.
  virtual void Commit(FieldObject& pc, std::string_view msg) = 0;
  void TakeBack(FieldObject& pc) {
    if (isAdded_) Rollback(pc);
  }

 protected:
  virtual void Rollback(FieldObject& pc) = 0;

  bool isAdded_ = false;  // whether Commit changed anything
};

namespace {

constexpr int32_t kMax = INT32_MAX;

class TxException : public Error {
 public:
  TxException(const TxCommand& command, std::string_view error)
      : Error(Format("ZoneServerLib.Transactions.{0} - {1}", command.Name, error)) {}
};

// Sums wrap around: one that is too large is negative.
int32_t Sum(int64_t current, int32_t added) { return static_cast<int32_t>(current) + added; }

// The highest total allowed is INT32_MAX - 1, the same limit as in the pre-checks with their sum <
// kMax.
void CheckExp(const TxCommand& command, int32_t sum) {
  if (sum < 0) throw TxException(command, "경험치는 음수가 될수 없습니다. Experience can't be negative.");
  if (sum == kMax) throw TxException(command, "경험치 최대 수치를 넘겼습니다. Nobody can have so much experience.");
}

// From and to are totals, so a rollback passes them swapped: 100 to 150 is undone as 150 to 100.
// Without the component nothing happens.
template <class Component>
void AddExp(Ptr<Component> component, int64_t from, int64_t to, int32_t added = 0) {
  if (component) component->AddExpByHunt(from, to, added);
}

class TxCommandAddExpByHunt final : public TxCommand {
 public:
  explicit TxCommandAddExpByHunt(int32_t added) : TxCommand(TxPriority::AddExp, "TxCommandAddExpByHunt"), added_(added) {}
  bool PreCheck(FieldObject& pc) override {
    // A negative amount is accepted as long as the total doesn't fall below zero.
    const int32_t sum = Sum(pc.Exp(), added_);
    return sum >= 0 && sum < kMax;
  }
  void Commit(FieldObject& pc, std::string_view) override {
    // Checked again, since an earlier command of the same transaction may have changed the total
    // after PreCheck.
    CheckExp(*this, Sum(pc.Exp(), added_));
    before_ = static_cast<int32_t>(pc.Exp());
    isAdded_ = true;
    AddExp(pc.Persist(), before_, before_ + added_);
  }

 protected:
  void Rollback(FieldObject& pc) override { AddExp(pc.Persist(), before_ + added_, before_); }

 private:
  const int32_t added_;
  int32_t before_ = 0;
};

class TxCommandAddJobExpByHunt final : public TxCommand {
 public:
  explicit TxCommandAddJobExpByHunt(int32_t added) : TxCommand(TxPriority::AddExp, "TxCommandAddJobExpByHunt"), added_(added) {}
  bool PreCheck(FieldObject& pc) override {
    // Kept for Commit, which reads the experience from it and so relies on PreCheck having run.
    job_ = pc.CurrentJob();
    if (!job_) return false;
    const int32_t sum = Sum(job_->JobExp(), added_);
    return sum >= 0 && sum < kMax;
  }
  void Commit(FieldObject& pc, std::string_view) override {
    CheckExp(*this, Sum(job_->JobExp(), added_));
    before_ = job_->JobExp();
    const auto job = pc.CurrentJob();
    // At the highest level the command succeeds without a change. isAdded_ stays false, so
    // TakeBack leaves the experience alone.
    if (!job || job->JobLevel() >= PureFormula::JobUtil::JobMaxLevel(job->ClassId())) return;
    isAdded_ = true;
    AddExp(pc.JobInventory(), before_, before_ + added_);
  }

 protected:
  void Rollback(FieldObject& pc) override { AddExp(pc.JobInventory(), before_ + added_, before_); }

 private:
  const int32_t added_;
  int32_t before_ = 0;
  Ptr<JobInstance> job_;
};

class TxCommandAddFellowExpByHunt final : public TxCommand {
 public:
  explicit TxCommandAddFellowExpByHunt(int32_t added) : TxCommand(TxPriority::AddFellowExp, "TxCommandAddFellowExpByHunt"), added_(added) {}
  bool PreCheck(FieldObject& pc) override {
    const auto owner = pc.FellowInventory();
    // Unlike the other commands, this one refuses a negative amount. It also needs a fellow that
    // is equipped and, as checked below, present on the player's map.
    if (!owner || owner->EquipFellowHandle() <= 0 || added_ < 0) return false;
    const auto map = pc.CurrentMap();
    const auto fellow = map ? map->GetFieldObject(owner->EquipFellowHandle()) : nullptr;
    // Added in 64 bits, and a total of exactly INT32_MAX is still allowed here: 2147483600 + 47
    // passes, + 48 doesn't.
    return fellow && int64_t{fellow->GetIntOrDefault("Exp")} + added_ <= kMax;
  }
  void Commit(FieldObject& pc, std::string_view) override {
    const auto owner = pc.FellowInventory();
    if (!owner) throw TxException(*this, "Not Found FocFellowOwner.");
    const auto fellow = owner->EquipFellowInst();
    if (!fellow) throw TxException(*this, Format("Not Found Fellow : {0}", owner->EquipFellowHandle()));
    if (int64_t{fellow->Exp()} + added_ > kMax)
      throw TxException(*this, "경험치 최대 수치를 넘겼습니다. Nobody can have so much experience.");
    before_ = fellow->Exp();
    // Passes the amount alone; the totals, which the other experience commands give, are both 0.
    AddExp(owner, 0, 0, added_);
    isAdded_ = true;
  }

 protected:
  // Not by AddExpByHunt, which only adds.
  void Rollback(FieldObject& pc) override {
    // The inventory needs no check: Commit found it, or isAdded_ would be false.
    const auto fellow = pc.FellowInventory()->EquipFellowInst();
    // If the experience went from 100 to 150, the second argument is 50, the gain since before_
    // was saved.
    if (fellow) fellow->SyncExpByWeb(fellow->Exp() - fellow->AddedExp(), fellow->Exp() - before_);
  }

 private:
  const int32_t added_;
  int32_t before_ = 0;
};

class TxCommandAddGameMoneyByHunt final : public TxCommand {
 public:
  explicit TxCommandAddGameMoneyByHunt(int32_t added) : TxCommand(TxPriority::AddGameMoney, "TxCommandAddGameMoneyByHunt"), added_(added) {}
  bool PreCheck(FieldObject& pc) override {
    const int32_t sum = Sum(pc.GameMoney(), added_);
    return sum >= 0 && sum < kMax;
  }
  void Commit(FieldObject& pc, std::string_view) override {
    // Leaves isAdded_ false, so there is nothing to undo, and the achievement isn't updated.
    if (added_ == 0) return;
    const int32_t before = pc.GameMoney(), sum = Sum(before, added_);
    if (sum < 0) throw TxException(*this, "돈은 음수가 될수 없습니다. Money can't be negative.");
    if (sum == kMax) throw TxException(*this, "돈이 최대 수치를 넘겼습니다. Nobody can have so much money.");
    pc.SetGameMoneyByZone(sum);
    before_ = before;
    isAdded_ = true;
    if (const auto achievement = pc.Achievement()) achievement->UpdateCharPropertyAchievement("GameMoney");
  }

 protected:
  // Puts back the saved total instead of subtracting, which relies on later money commands being
  // undone first.
  void Rollback(FieldObject& pc) override { pc.SetGameMoneyByZone(before_); }

 private:
  const int32_t added_;
  int32_t before_ = 0;
};

// Passes the pre-check so that the failure comes in Commit, where it triggers the rollback. The
// caller's message becomes the error text.
class TxCommandMustFail final : public TxCommand {
 public:
  TxCommandMustFail() : TxCommand(TxPriority::MustFail, "TxCommandMustFail") {}
  bool PreCheck(FieldObject&) override { return true; }
  void Commit(FieldObject&, std::string_view msg) override { throw TxException(*this, msg); }

 protected:
  void Rollback(FieldObject&) override {}
};

void WarnOfPreCheck(std::string_view logger, std::string_view category, std::string_view msg, const TxCommand& command) {
  Logger::Log::Warn(logger, "{0}:{1} - pre checking is failed in 'ZoneServerLib.Transactions.{2}' command.", category, msg, command.Name);
}

}  // namespace

void TxCommandsBase::AddExpByHunt(int32_t addValue) { Add(std::make_unique<TxCommandAddExpByHunt>(addValue)); }
void TxCommandsBase::AddFellowExpByHunt(int32_t addValue) { Add(std::make_unique<TxCommandAddFellowExpByHunt>(addValue)); }
void TxCommandsBase::AddGameMoneyByHunt(int32_t addValue) { Add(std::make_unique<TxCommandAddGameMoneyByHunt>(addValue)); }
void TxCommandsBase::AddJobExpByHunt(int32_t addValue) { Add(std::make_unique<TxCommandAddJobExpByHunt>(addValue)); }
void TxCommandsBase::MustFail() { Add(std::make_unique<TxCommandMustFail>()); }

TxCommands_2::TxCommands_2(FieldObject& pc) : TxCommandsBase(pc) {}
// Defined here because the header only declares TxCommand, and unique_ptr needs the whole class to
// delete it.
TxCommands_2::~TxCommands_2() = default;
// An earlier command is destroyed without being executed: after AddExpByHunt and
// AddGameMoneyByHunt, only the money is given.
void TxCommands_2::Add(std::unique_ptr<TxCommand> command) { command_ = std::move(command); }

bool TxCommands_2::Commit(std::string_view category, std::string_view msg) {
  if (!command_) {
    Logger::Log::Warn("TxCommands_2", "{0}:{1} - m_txCommand was null", category, msg);
    return false;
  }
  if (!command_->PreCheck(pc_)) {
    WarnOfPreCheck("TxCommands_2", category, msg, *command_);
    return false;
  }
  try {
    command_->Commit(pc_, msg);
    return true;
  } catch (const TxException& e) {
    // The commands above throw before they set isAdded_, so for them this changes nothing.
    command_->TakeBack(pc_);
    Logger::Log::Error("TxCommands_2", "{0}:{1}\r\n {2}", category, msg, e.what());
    return false;
  }
}

TxCommands::TxCommands(FieldObject& pc) : TxCommandsBase(pc) {}
TxCommands::~TxCommands() = default;
void TxCommands::Add(std::unique_ptr<TxCommand> command) { commands_.push_back(std::move(command)); }

// With no commands this returns true, whereas TxCommands_2 returns false.
bool TxCommands::Commit(std::string_view category, std::string_view msg) {
  // Each check sees the player's present state, not the one after the commands before it. With 100
  // money, two commands of -60 both pass; the second then throws in Commit, at 40 - 60 = -20, and
  // the first is undone.
  for (auto& command : commands_) {
    if (command->PreCheck(pc_)) continue;
    WarnOfPreCheck("TxCommands", category, msg, *command);
    return false;
  }
  // Stable, so commands of equal priority, such as player and job experience, keep the order in
  // which they were added.
  std::stable_sort(commands_.begin(), commands_.end(), [](auto& a, auto& b) { return a->Priority < b->Priority; });
  // Counts the finished commands and so is the index of the one that throws. If the third throws,
  // it is 2, and the commands at 1 and 0 are undone, last first, so that each restores the total
  // it found.
  size_t applied = 0;
  try {
    for (; applied < commands_.size(); ++applied) commands_[applied]->Commit(pc_, msg);
    return true;
  } catch (const TxException& e) {
    while (applied > 0) commands_[--applied]->TakeBack(pc_);
    Logger::Log::Error("TxCommands", "{0}:{1}\r\n {2}", category, msg, e.what());
    return false;
  }
}

// Gives the kind that holds one command, so several rewards take a transaction each.
Ref<TxCommandsBase> CreateTx(FieldObject& pc) { return Ref<TxCommands_2>::New(pc); }

}  // namespace ZoneServerLib::Transactions
