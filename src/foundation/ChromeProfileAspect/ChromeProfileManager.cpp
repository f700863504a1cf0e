#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"

#include <unistd.h>

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>
#include <vector>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Json.h"

namespace ChromeProfileAspect::ChromeProfileManager {

bool enabled = false;
Str OutputPath;
int64_t SkipDuration = 0;

namespace {

struct Record {
  std::string name;
  int64_t ts, dur;
  int32_t tid;
  std::string argName, argValue;
};

struct Collected {
  std::mutex lock;
  std::vector<Record> records;
  std::string lastFile;
};
Collected& TheCollected() {
  static auto& collected = *new Collected;
  return collected;
}

// The background thread; it ends with the program.
class Writer {
 public:
  Writer() : thread_([this] { Watch(); }) {}
  ~Writer() {
    {
      const std::lock_guard guard(lock_);
      ended_ = true;
    }
    end_.notify_one();
    thread_.join();
  }

 private:
  void Watch() {
    using namespace std::chrono_literals;
    std::unique_lock guard(lock_);
    for (auto pause = 60s; !end_.wait_for(guard, pause, [this] { return ended_; });) {
      guard.unlock();
      try {
        // Looks again soon, in case the minute is about to end.
        pause = SaveToFile(Format("chromeTracing_{0:HHmm}.json", DateTime::Now())) ? 1s : 60s;
      } catch (const std::exception&) {
        pause = 60s;  // those spans are lost
      }
      guard.lock();
    }
  }

  std::mutex lock_;
  std::condition_variable end_;
  bool ended_ = false;
  std::thread thread_;
};

}  // namespace

int64_t ElapsedTick() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now() - start).count();
}

void Collect(std::string_view name, int64_t start, int64_t end, std::string_view argName, std::string_view argValue) {
  if (!Enabled()) return;
  Record record{std::string(name), start, end - start, gettid(), std::string(argName), std::string(argValue)};
  {
    const std::lock_guard guard(TheCollected().lock);
    TheCollected().records.push_back(std::move(record));
  }
  static const Writer writer;
}

void Collect(std::string_view type, std::string_view name, int64_t start, int64_t end, std::string_view argName,
             std::string_view argValue) {
  if (Enabled()) Collect(Format("{0}.{1}", type.substr(type.find_last_of(".:") + 1), name), start, end, argName, argValue);
}

bool SaveToFile(std::string_view fileName) {
  std::vector<Record> records;
  {
    const std::lock_guard guard(TheCollected().lock);
    if (TheCollected().lastFile == fileName) return false;
    TheCollected().lastFile = fileName;
    records.swap(TheCollected().records);
  }
  // A file that can't be written is done without.
  std::error_code ignored;
  const std::filesystem::path folder(OutputPath.view());
  if (!folder.empty()) std::filesystem::create_directories(folder, ignored);
  std::ofstream file(folder / fileName);
  file << "{\"traceEvents\":[\n";
  const int32_t pid = getpid();
  for (const Record& r : records)
    file << Format("{{\"pid\":{0},\"tid\":{1},\"ph\":\"X\",\"ts\":{2},\"dur\":{3},\"name\":{4},\"args\":{{{5}:{6}}}}},\n", pid, r.tid, r.ts,
                   r.dur, Json::Encode(r.name), Json::Encode(r.argName), Json::Encode(r.argValue));
  file << "{}]}";
  return true;
}

}  // namespace ChromeProfileAspect::ChromeProfileManager
