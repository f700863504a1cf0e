// Plays the game in the terminal, from the login to a won fight:
//   play [--fast] [--steps]
// --fast leaves out the waiting, --steps adds the requests and replies. What was won is kept for the next time.
#include <cstdio>
#include <filesystem>
#include <string_view>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "client/World/FieldObject.h"
#include "engine/Log.h"
#include "engine/PlayerPrefs.h"
#include "foundation/Logger/Log.h"
#include "frontend/shell/ZelkorLogger.h"
#include "frontend/terminal/Session.h"
#include "frontend/terminal/Story.h"
#include "services/LocalServices/WebGameServer.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"

namespace {

void Print(const Str& line) {
  std::printf("%s\n", line.c_str());
  std::fflush(stdout);
}

// The names of the packets in both directions. Those that come again and again are named once in a row.
struct Steps {
  std::string last;
  Subscription sent, received;

  explicit Steps(ClientLib::Client& client)
      : sent(client.OnPacketSent.Subscribe([this](const auto& args) { Show("  > ", args); })),
        received(client.OnPacketReceived.Subscribe([this](const auto& args) { Show("  < ", args); })) {}
  void Show(const char* direction, const Packet::PacketHandler::PacketHandledEventArgs& args) {
    const auto* type = Packet::PacketList::Get(args.Id);
    const std::string line = direction + std::string(type ? type->Name : "?");
    if (std::exchange(last, line) != line) Print(line);
  }
};

// Whether the fight was won and its gains are stored.
bool Play(bool isFast, bool showsSteps) {
  const std::string data = Format("{0}/content", ProjectDir).c_str(), saved = Format("{0}/saved", ProjectDir).c_str();
  std::filesystem::create_directories(saved);
  engine::PlayerPrefs::Open(saved + "/settings.json");
  auto service = LocalServices::WebGameServer::Options::OfData(data);
  service.File = saved + "/accounts.json";
  const LocalServices::WebGameServer server(std::move(service));

  Terminal::Session session({.DataRoot = data, .RealTime = !isFast, .Tell = Print});
  const Terminal::Story story(session.Client, Print);
  std::optional<Steps> steps;
  if (showsSteps) steps.emplace(session.Client);

  const Str hero = session.Login(server.Url(), "player", "Fam", "Hero");
  const auto before = session.Stored();
  session.EnterField(hero);
  if (!session.Client.Player->IsAlive()) session.Resurrect();
  bool isWon = false;
  for (int32_t tries = 3; !isWon && tries > 0; --tries) {
    isWon = session.Fight(session.FindMonster());
    Print(isWon ? "The fight is won." : "The fight is lost.");
    if (!isWon) session.Resurrect();
  }
  session.LeaveField();
  const auto after = session.Stored();
  session.Logout();
  Print(Format("Stored: level {0}, {1} experience (+{2}), {3} job experience (+{4}), {5} gold (+{6}).", after.Level, after.Exp,
               after.Exp - before.Exp, after.JobExp, after.JobExp - before.JobExp, after.Money, after.Money - before.Money));
  if (isWon && after.Exp <= before.Exp) throw Terminal::Failure("The fight's gains are not stored.");
  return isWon;
}

}  // namespace

int main(int argc, char** argv) {
  bool isFast = false, showsSteps = false;
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    isFast |= option == "--fast";
    showsSteps |= option == "--steps";
    if (option != "--fast" && option != "--steps") {
      std::fprintf(stderr, "usage: play [--fast] [--steps]\n");
      return 2;
    }
  }
  Logger::ZelkorLogger logger;
  logger.IsDebugEnabled = logger.IsInfoEnabled = false;
  Logger::Log::logger(&logger);
  int code = 1;
  try {
    if (Play(isFast, showsSteps)) code = 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  Logger::Log::logger(nullptr);
  return code;
}
