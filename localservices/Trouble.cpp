/*
 * Turns script text into Trouble values, hands them out turn by turn and applies them to
 * responses. ParseTrouble cuts off the body and lets ReadWord set the fields word by word, so a
 * later word overrides an earlier one. Both forms of Take search in the order of adding and leave
 * the counting to UseUp. ApplyTo only alters a finished response; acting on Status and Body is up
 * to the caller.
 */
#include "localservices/Trouble.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Text.h"
#include "localservices/Route.h"

namespace LocalServices {

void Trouble::ApplyTo(DelayedResponse& response) const {
  if (Malformed) response.Body.resize(response.Body.size() / 2);
  if (Undated) std::erase_if(response.Headers, [](const HttpHeader& header) { return header.Name == DateHeader; });
  // This replaces the whole response, so the delay has to be set after it or a dropped connection
  // would lose it.
  if (Drop) response = HttpResponse{.Error = "The connection was dropped"};
  response.Delay = Delay;
}

// Both bounds are allowed. The exception carries the whole word, such as "times=0", not just the
// number.
static int ParseInRange(std::string_view word, std::string_view number, int from, int to) {
  const auto value = ParseInt(number);
  if (!value || *value < from || *value > to) throw std::invalid_argument(std::string(word));
  return *value;
}

static void RefuseAlways(Trouble& trouble, int code, std::string_view title) {
  trouble.Times = Trouble::Always;
  // The first three digits are the HTTP status: 42200 gives 422.
  trouble.Status = code / 100;
  trouble.Body = ErrorBody(code, title);
}

static void ReadWord(Trouble& trouble, std::string_view word) {
  // "times=3" splits into "times" and "3". Without an equals sign the name is the whole word and
  // the value is empty; the clamps keep substr within the word.
  const std::size_t equals = std::min(word.find('='), word.size());
  const std::string_view name = word.substr(0, equals);
  const std::string_view value = word.substr(std::min(equals + 1, word.size()));
  if (name == "times") {
    trouble.Times = ParseInRange(word, value, 1, 1'000'000);
  } else if (name == "status") {
    trouble.Status = ParseInRange(word, value, 200, 599);
  } else if (name == "delay") {
    const auto seconds = ParseNumber(value);
    if (!seconds || *seconds < 0) throw std::invalid_argument(std::string(word));
    trouble.Delay = *seconds;
  } else if (word == "always") {
    // From here on the whole word is compared, so "drop=1" is rejected.
    trouble.Times = Trouble::Always;
  } else if (word == "drop") {
    trouble.Drop = true;
  } else if (word == "malformed") {
    trouble.Malformed = true;
  } else if (word == "undated") {
    trouble.Undated = true;
  } else if (word == "refuse") {
    trouble.Room = RoomTrouble::RefuseJoin;
  } else if (word == "cut") {
    trouble.Room = RoomTrouble::Cut;
  } else if (word == "unrewarded") {
    trouble.Room = RoomTrouble::FailRewards;
  } else if (word == "maintenance") {
    RefuseAlways(trouble, Refusal::Maintenance, "Back in a moment");
  } else if (word == "update") {
    RefuseAlways(trouble, Refusal::RequiredUpdate, "This version is too old");
  } else {
    throw std::invalid_argument(std::string(word));
  }
}

Trouble ParseTrouble(std::string_view words) {
  Trouble trouble;
  // The body is cut off before the split because it may contain spaces.
  const std::size_t body = words.find(" body=");
  const std::vector<std::string_view> parts = Split(Trim(words.substr(0, body)), ' ');
  if (parts[0].empty()) throw std::invalid_argument("a script begins with a path");
  trouble.Path = parts[0];
  for (std::size_t i = 1; i < parts.size(); ++i) {
    // Repeated spaces leave empty parts, which mean nothing.
    if (!parts[i].empty()) ReadWord(trouble, parts[i]);
  }
  // Set last, so it replaces the error body of "maintenance" or "update" while their status stays.
  if (body != std::string_view::npos) trouble.Body = words.substr(body + std::string_view(" body=").size());
  return trouble;
}

Trouble Troubles::Take(std::string_view path) {
  const auto matches = [&](const Trouble& script) {
    // Without this, a room script with the default path "*" would match every request and be used
    // up by it.
    if (script.Room != RoomTrouble::None) return false;
    const std::string_view wanted = script.Path;
    return wanted.ends_with('*') ? path.starts_with(wanted.substr(0, wanted.size() - 1)) : path.ends_with(wanted);
  };
  return UseUp(std::ranges::find_if(scripts, matches));
}

// Without a match UseUp returns a default Trouble, whose Room is None and so differs from the kind
// asked for.
bool Troubles::Take(RoomTrouble kind) { return UseUp(std::ranges::find(scripts, kind, &Trouble::Room)).Room == kind; }

Trouble Troubles::UseUp(std::vector<Trouble>::iterator script) {
  if (script == scripts.end()) return {};
  // Copied first, since the script may be erased below. With Times at 1 it goes now; with 3 it
  // stays for two more turns. Always is negative and must not be counted down.
  Trouble trouble = *script;
  if (script->Times != Trouble::Always && --script->Times <= 0) scripts.erase(script);
  return trouble;
}

}  // namespace LocalServices
