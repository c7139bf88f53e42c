#pragma once

#include <filesystem>
#include <string>

#include "engine/screen/Screen.h"

// What the program was asked for on the command line.
struct Options {
  Engine::ScreenSettings Screen{.Title = "Gavelon"};
  std::filesystem::path Screenshot;  // written when the game ends
  double Seconds = 0;                // after which it ends; 0: when the player wants
  std::string Server;                // the address of the game services; empty: those that run beside the game
  double MissingMegabytes = 0;       // of content that the player is asked to download first

  // Ends the program, with a word about what it understands, when it is asked for something else.
  static Options Read(int count, char** words);
};
