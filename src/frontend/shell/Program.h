// The game from its first picture on, with all services on this machine:
//
//   Program program({.Data = ..., .Saved = ...});
//   while (window.Read()) Scene::RunFrame(seconds);
#pragma once

#include "base/Str.h"
#include "services/LocalServices/BundleServer.h"
#include "services/LocalServices/WaitQueueServer.h"
#include "services/LocalServices/WebGameServer.h"

class Program {
 public:
  struct Folders {
    Str Data;                   // the game's files
    Str Saved;                  // what it keeps: settings, data from the server, the accounts of its service
    bool IsDevelopers = false;  // the player may use the operators' commands
    bool KnowsGuides = false;   // new families have read them
  };
  explicit Program(const Folders& folders);
  Program(const Program&) = delete;
  ~Program();

  LocalServices::WebGameServer Game;
  LocalServices::WaitQueueServer Queue;
  LocalServices::BundleServer Bundles;
};
