/*
 * Runs the local services as a command-line program. The words of the command line become Options,
 * which start a Loopback; after that the main thread only reads further trouble scripts from the
 * input. Bad arguments end the program with code 2 and the usage, a later exception with code 1.
 */
#include <csignal>
#include <cstdio>
#include <iostream>
#include <stdexcept>
#include <unistd.h>

#include "engine/data/Text.h"
#include "localservices/Loopback.h"

using namespace LocalServices;

static constexpr const char* Usage =
    "local-services [--port N] [--file services.db] [--now 2030-06-08T23:58:00Z]\n"
    "               [--trouble \"/me status=500 times=3\"]... [--admin]\n"
    "Without a port, a free one is chosen; without a file, everything is forgotten at the end.\n"
    "With --now, the clock starts at that time, such as the last minutes of a league's season.\n"
    "With --admin, they accept the calls of the testers' tools.\n"
    "While it runs, each line typed is a further script of trouble, and \"clear\" ends them all.\n";

struct Options {
  Settings Services;
  LoopbackSettings Network;
  std::vector<Trouble> Troubles;
};

// A clock that shows this time now.
static std::function<DateTime()> ClockFrom(DateTime start) {
  // The difference is taken once and the system's time anew at each call, so the clock keeps
  // running: a start two hours ahead stays two hours ahead.
  return [ahead = start.ToUtc() - SystemUtcNow()] { return SystemUtcNow() + ahead; };
}

static Options ParseOptions(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string name = words[i];
    // This option has no value, so it must be handled before the next word is consumed as one.
    if (name == "--admin") {
      options.Services.Admin = true;
      continue;
    }
    // Steps on to the value. If the option was the last word, the error names the option.
    if (++i == count) throw std::invalid_argument(name);
    const std::string value = words[i];
    if (name == "--port") {
      const auto port = ParseInt(value);
      if (!port || *port < 0 || *port > 65535) throw std::invalid_argument(value);
      options.Network.Port = *port;
    } else if (name == "--file") {
      options.Services.File = value;
    } else if (name == "--now") {
      const auto start = DateTime::Parse(value);
      if (!start) throw std::invalid_argument(value);
      options.Services.Now = ClockFrom(*start);
    } else if (name == "--trouble") {
      options.Troubles.push_back(ParseTrouble(value));
    } else {
      throw std::invalid_argument(name);
    }
  }
  return options;
}

static void ReadCommands(Loopback& loopback) {
  // Once the input has ended, the stream keeps that state and refuses to read. Clearing it lets
  // each call from the loop in main try again.
  std::cin.clear();
  for (std::string line; std::getline(std::cin, line);) {
    // Caught inside the loop, so a line with a mistake is reported and the next one is still read.
    try {
      if (line == "clear") {
        loopback.ClearTrouble();
      } else if (!line.empty()) {
        loopback.Add(ParseTrouble(line));
      }
    } catch (const std::invalid_argument& error) {
      std::cout << "Not understood: " << error.what() << std::endl;
    }
  }
}

int main(int count, char** words) {
  Options options;
  try {
    options = ParseOptions(count, words);
  } catch (const std::invalid_argument& error) {
    std::cerr << "Not understood: " << error.what() << "\n" << Usage;
    return 2;
  }
  try {
    // Must be set before the settings are moved into the Loopback, after which this copy is no
    // longer to be used.
    options.Services.Log = options.Services.Print = PrintToStandardOutput;
    options.Services.LogFault = nullptr;  // the log has those lines too
    Loopback loopback(std::move(options.Services), options.Network);
    for (Trouble& trouble : options.Troubles) loopback.Add(std::move(trouble));
    std::signal(SIGTTIN, SIG_IGN);  // it would stop a process that reads in the background
    // The flush matters when the output is a pipe: a program waiting for the address gets it at
    // once.
    std::cout << "Listening on " << loopback.Address() << std::endl;
    // It serves until the process is stopped. The input may end, or be there only in the foreground of a shell.
    for (;; sleep(1)) ReadCommands(loopback);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
