/*
 * Waits for a dead player's choice of how to come back, and judges it. A signal only stores the
 * choice; the next Run checks it, answers the client and either finishes the task or keeps it
 * running for another try. The base class holds this cycle and the answer packet, while the two
 * final classes decide which choices are allowed, what happens without one and what follows a
 * success. Taking the soul crystal is part of the check, so a choice must be checked exactly once.
 */
#include "zone/Scripting/ResurrectionWaits.h"

#include <optional>

#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Character.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ScriptLib::ScriptDialog {

using Packet::Message::PKS_ZC_PLAYER_RESURRECTION_RESULT;
using ZoneServerLib::FieldObject;
using Reason = PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT;

namespace {

class ResurrectionWait : public ts::ITask {
 public:
  // The clock starts when the task is made, not at its first Run, and Reset doesn't restart it.
  explicit ResurrectionWait(FieldObject& pc) : pc_(pc), start_(pc.Time_Total()) { Id = ts::TaskHelper::TaskId(); }

  void Run(ts::TaskScheduler&) override {
    if (State == ts::TaskState::Ready) {
      State = ts::TaskState::Running;
      // A click that came before the first Run doesn't count.
      isClicked_ = false;
    }
    if (State != ts::TaskState::Running) return;
    // Reached only without a pending choice, so a choice that waits in the same turn is judged
    // before any timeout.
    if (!isClicked_) return OnNothing();
    isClicked_ = false;
    if (const auto reason = Check(Result)) {
      // Cleared, so that a refused choice doesn't count later.
      Result = nullptr;
      if (*reason != kIgnored) Answer(*reason);
    } else {
      // The Result stays set here, as the script reads from it which way the player chose. The
      // client hears of the success before OnSuccess runs.
      State = ts::TaskState::Finished;
      pc_.ResetTriggers();
      pc_.ResetState();
      Answer(Reason::SUCCESS);
      OnSuccess();
    }
  }
  void Reset() override {
    ITask::Reset();
    isClicked_ = false;
    Result = nullptr;
  }

 protected:
  // Refuses a choice without telling the client; Run filters it out before Answer.
  static constexpr auto kIgnored = static_cast<Reason>(-1);

  ~ResurrectionWait() = default;
  // The reason to refuse the choice, if there is one.
  virtual std::optional<Reason> Check(const Str& choice) = 0;
  virtual double TimeToWait() { return 0; }
  virtual void OnNothing() {}
  virtual void OnSuccess() {}

  // Of several choices between two Runs only the last one is judged.
  void Choose(std::string_view choice) {
    Result = choice;
    isClicked_ = true;
  }
  int32_t CountCrystals() { return pc_.ItemCount("Soul_Crystal"); }
  // No reason means that the crystal has been used up. Both having one and using it must succeed.
  std::optional<Reason> TakeCrystal() {
    if (CountCrystals() >= 1 && pc_.TryUseItem("Soul_Crystal")) return std::nullopt;
    return Reason::FAILED_SOUL_CRYSTAL;
  }
  static std::optional<Reason> Unknown(const char* logger) {
    Logger::Log::Error(logger, "Unknown Resurrect Choice");
    return Reason::FAILED;
  }
  // Without a client nothing is sent, but the outcome stands. The waiting time and the crystals
  // are filled in only for a refusal.
  void Answer(Reason reason) {
    const auto client = pc_.Client();
    if (!client) return;
    PKS_ZC_PLAYER_RESURRECTION_RESULT packet;
    packet.result = reason;
    if (reason != Reason::SUCCESS) {
      packet.respawnWaitTime = static_cast<float>(TimeToWait());
      packet.soulCrystalCount = CountCrystals();
    }
    client->SendPacket(packet);
  }

  FieldObject& pc_;
  const double start_;

 private:
  bool isClicked_ = false;
};

class LatentWaitForResurrect final : public ResurrectionWait {
 public:
  LatentWaitForResurrect(FieldObject& pc, double requiredTime, int32_t dialogHandle, bool canGoToStart)
      : ResurrectionWait(pc), requiredTime_(requiredTime), dialogHandle_(dialogHandle), canGoToStart_(canGoToStart) {}

  void OnSignal(std::string_view signal, int32_t handle) override {
    // Answers to other dialogues of the player are passed over.
    if (handle == dialogHandle_) Choose(signal);
  }

 private:
  std::optional<Reason> Check(const Str& choice) override {
    if (choice == "1") return TakeCrystal();
    if (choice == "2") return canGoToStart_ ? std::nullopt : std::optional(Reason::FAILED);
    // Strictly below zero: with a start at 100 and 30 seconds required, "3" is refused at 130 and
    // allowed just after it.
    if (choice == "3") return TimeToWait() < 0 ? std::nullopt : std::optional(Reason::FAILED_RESPAWN_TIME);
    return Unknown("LatentWaitForResurrect");
  }
  double TimeToWait() override { return start_ + requiredTime_ - pc_.Time_Total(); }
  // The same call for all three choices; the script tells them apart by the Result.
  void OnSuccess() override { pc_.Resurrect(); }

  const double requiredTime_;
  const int32_t dialogHandle_;
  const bool canGoToStart_;
};

// Takes signals of any handle and leaves the resurrection itself to the script, as OnSuccess isn't
// overridden.
class LatentWaitForResurrectInDungeon final : public ResurrectionWait {
 public:
  LatentWaitForResurrectInDungeon(FieldObject& pc, double timeout) : ResurrectionWait(pc), timeout_(timeout) {}

  void OnSignal(std::string_view signal, int32_t) override { Choose(signal); }

 private:
  std::optional<Reason> Check(const Str& choice) override {
    if (choice == "1") return TakeCrystal();
    if (choice == "2" || choice == "3") return kIgnored;
    return Unknown("LatentWaitForResurrectInDungeon");
  }
  void OnNothing() override {
    // With a start at 200 and a timeout of 60, the first Run after 260 without a pending choice
    // ends the wait.
    if (!(pc_.Time_Total() > start_ + timeout_)) return;
    State = ts::TaskState::Finished;
    Result = nullptr;
    Answer(Reason::FAILED_TIMEOUT);
  }

  const double timeout_;
};

}  // namespace

Ref<ts::ITask> WaitForResurrect(FieldObject& pc, double respawnTime, int32_t dialogHandle, bool canGoToStart) {
  return Ref<LatentWaitForResurrect>::New(pc, respawnTime, dialogHandle, canGoToStart);
}
Ref<ts::ITask> WaitForResurrectInDungeon(FieldObject& pc, double responseTimeout) {
  return Ref<LatentWaitForResurrectInDungeon>::New(pc, responseTimeout);
}

}  // namespace ScriptLib::ScriptDialog
