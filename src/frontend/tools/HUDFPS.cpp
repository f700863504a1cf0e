/*
 * Measures frame rate, ping and memory and draws them as a text each frame. A component on an
 * object that outlives scene changes gathers sums in Count; about every half second Refresh turns
 * them into the text and starts the frame sums anew. The client's step adds its own time through
 * CountClient. Sync makes or destroys the component as the option says.
 */
#include "frontend/tools/HUDFPS.h"

#include <algorithm>
#include <deque>
#include <numeric>

#include "base/Format.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/WorldClock.h"
#include "engine/Device/Device.h"
#include "engine/Scene.h"
#include "engine/Ui/Panel.h"
#include "foundation/Util/Ping.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Options.h"

using engine::Color;

namespace HUDFPS {
namespace {

constexpr float kInterval = .5f;  // seconds between two refreshes
double clientMilliseconds = 0;    // since the last one

class Counter final : public engine::Component {
  void Update() override {
    const float seconds = engine::Time::deltaTime();
    if (seconds > 0) Count(seconds);  // else the game stands still
    engine::DevPanel::Area({8, 4});
    engine::DevPanel::Label(text_, 12, color_);
    engine::DevPanel::Label(system_, 12);
  }

  void Count(float seconds) {
    left_ -= seconds, sincePing_ += seconds;
    // The time scale is taken out again: at double speed a frame of 0.04 s counts as 2 / 0.04 = 50
    // per second.
    rates_ += engine::Time::timeScale / seconds, ++frames_;
    constexpr double kCountedFor = 1800;
    if (engine::Time::realtime() - began_ < kCountedFor) ++allFrames_;
    if (left_ <= 0) Refresh();
  }

  // About once a second.
  void SamplePing(double milliseconds) {
    constexpr size_t kMinute = 60, kTenMinutes = 600;
    sincePing_ = 0;
    // This sum ends with the 600th sample, while pings_ goes on with the newest 60.
    if (pingCount_ < kTenMinutes) ++pingCount_, allPings_ += milliseconds;
    pings_.push_back(milliseconds);
    if (pings_.size() > kMinute) pings_.pop_front();
  }

  void Refresh() {
    // frames_ is at least 1 here, since Count adds its frame first. fps is the mean of the single
    // frames' rates: 0.01 s and 0.03 s give (100 + 33.3) / 2 = 66.7, not 50.
    const double fps = rates_ / frames_, frame = kInterval / fps * 1000, ofClient = clientMilliseconds / frames_;
    const double ping = client().Ping->LastPing * 1000;
    if (sincePing_ > 1) SamplePing(ping);
    const double minute = pings_.empty() ? 0 : std::accumulate(pings_.begin(), pings_.end(), 0.0) / static_cast<double>(pings_.size());
    // From megabytes to bytes: 512 becomes 536870912.
    const int64_t memory = engine::Device::UsedMemoryMegabytes() << 20;
    peak_ = std::max(peak_, memory);
    // The zone runs within the client's step. Nothing is collected here: memory goes back when its last user lets go of it.
    text_ = Format(
        "{0:F2} FPS {1:F2}ms\n(Zelkor {2:F2} ClientLib {3:F2} VZS 0.00)\nPing :{4:F2}ms, Avg:{5:F2} ms, Avg(1min):{6:F2}ms\n"
        "[Ping Count(10min)] {7:F2}ms\n[GC Count] 0\n[GC Interval] Last:0s, Min:0s, Max:0s, Avg:0s\n[Memory] Used: {8:n}, Peaked: {9:n}\n"
        "[Buffering] {10:F2} ms\n[FrameCount(30min)] {11}",
        fps, frame, frame - ofClient, ofClient, ping, client().Ping->AveragePing * 1000, minute, allPings_, memory, peak_,
        client().Clock->Delay() * 1000.0, allFrames_);
    // Red below 10, yellow below 30; 30 itself is green already.
    color_ = fps < 10 ? Color{1, 0, 0, 1} : fps < 30 ? Color{1, 1, 0, 1} : Color{0, 1, 0, 1};
    left_ = kInterval, rates_ = 0, frames_ = 0, clientMilliseconds = 0;
  }

  const double began_ = engine::Time::realtime();
  const Str system_ = engine::Device::Description();
  float left_ = kInterval, sincePing_ = 0;
  double rates_ = 0, allPings_ = 0;
  int32_t frames_ = 0, allFrames_ = 0;
  size_t pingCount_ = 0;
  std::deque<double> pings_;  // in milliseconds, of the last minute
  int64_t peak_ = 0;
  Str text_ = "";
  Color color_{0, 1, 0, 1};
};
engine::Live<Counter> counter;

}  // namespace

void Activate() {
  client().PingAlways(true);
  // One counter is enough: two would draw over each other.
  if (counter) return;
  engine::GameObject& object = engine::GameObject::Create("HUDFPS");
  object.SurvivesSceneChange = true;
  counter = &object.AddComponent<Counter>();
}
void Deactivate() {
  client().PingAlways(false);
  if (counter) counter->Object().Destroy();
}
void Sync() { OptionFPS() == 1 ? Activate() : Deactivate(); }
void Toggle() {
  // Whatever isn't 1 counts as off and becomes 1.
  OptionFPS(OptionFPS() == 1 ? 0 : 1);
  Sync();
}
void CountClient(double milliseconds) { clientMilliseconds += milliseconds; }

}  // namespace HUDFPS
