#pragma once

#include <boost/describe/class.hpp>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"

namespace Vendors {

struct DeviceNotification {
  int Id = 0;
  Engine::DateTime Due;  // UTC
  std::string Title;
  std::string Message;
  std::string SmallIcon;
};
BOOST_DESCRIBE_STRUCT(DeviceNotification, (), (Id, Due, Title, Message, SmallIcon))

// The device's notification service. It shows notifications when they are due, even when the game isn't running.
class ILocalNotifications {
 public:
  static constexpr bool IsSystem = true;

  virtual ~ILocalNotifications() = default;

  // The device drops notifications that are scheduled before the app has a channel.
  virtual void CreateDefaultChannel() = 0;
  // Replaces a notification with the same id.
  virtual void Schedule(int id, Engine::TimeSpan delay, std::string title, std::string message,
                        std::string smallIcon) = 0;
  virtual void Cancel(int id) = 0;
  // Removes the notifications that have been shown.
  virtual void ClearShown() = 0;
  // The notification that the player tapped to open the game; -1 when the game was opened in another way.
  virtual int ClickedId() const = 0;
};

// A stand-in that shows nothing. It records the notifications in a file, which survives a restart.
class RecordedNotifications final : public ILocalNotifications {
 public:
  RecordedNotifications();

  int OpenedBy = -1;
  std::vector<DeviceNotification> Waiting() const { return Select(false); }
  std::vector<DeviceNotification> Shown() const { return Select(true); }

  void CreateDefaultChannel() override { hasChannel = true; }
  void Schedule(int id, Engine::TimeSpan delay, std::string title, std::string message, std::string smallIcon) override;
  void Cancel(int id) override;
  void ClearShown() override;
  int ClickedId() const override { return OpenedBy; }

 private:
  std::vector<DeviceNotification> Select(bool isDue) const;
  void Save() const;

  std::filesystem::path file;
  bool hasChannel = false;
  std::vector<DeviceNotification> known;
};

}  // namespace Vendors
