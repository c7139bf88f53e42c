#include "app/Browser.h"

#include <algorithm>
#include <string_view>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Console.h"

void OpenForPlayer(const std::string& address) {
  constexpr std::string_view kinds[] = {"https://", "http://", "mailto:", "market://", "itms-apps://"};
  if (!std::ranges::any_of(kinds, [&](std::string_view kind) { return address.starts_with(kind); }))
    return Engine::LogWarning("An address that isn't meant for the player was not opened");

  const std::string excuse = "There is no xdg-open here to show you " + address + "\n";
  // The intermediate process exits at once, so the game needn't wait for the browser, which inherits no open files.
  const pid_t between = fork();
  if (between == 0) {
    if (fork() == 0) {
      close_range(STDERR_FILENO + 1, ~0U, 0);
      execlp("xdg-open", "xdg-open", address.c_str(), nullptr);
      if (write(STDERR_FILENO, excuse.data(), excuse.size()) < 0) _exit(1);
    }
    _exit(0);
  }
  if (between > 0) waitpid(between, nullptr, 0);
}
