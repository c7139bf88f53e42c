#pragma once

#include <filesystem>
#include <string>

#include "engine/screen/Screen.h"

// The command-line options.
struct Options {
  Engine::ScreenSettings Screen{.Title = "Gavelon"};
  std::filesystem::path Screenshot;  // written when the game ends
  double Seconds = 0;                // the game quits after this time; 0: no limit
  bool Debug = false;                // the testers' tools and the whole log
  std::string Server;                // the address of the game services; empty: the local ones
  double MissingMegabytes = 0;       // of content that the player is asked to download first

  // Prints the usage and exits on --help or on an invalid option.
  static Options Read(int count, char** arguments);
};
