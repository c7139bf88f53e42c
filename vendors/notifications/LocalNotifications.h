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
};
BOOST_DESCRIBE_STRUCT(DeviceNotification, (), (Id, Due, Title, Message))

// The device's own notifications: it shows them when they are due, whether the game runs or not.
class ILocalNotifications {
 public:
  virtual ~ILocalNotifications() = default;

  // One of the same id is replaced.
  virtual void Schedule(int id, Engine::TimeSpan delay, std::string title, std::string message) = 0;
  virtual void Cancel(int id) = 0;
  // Takes away those that have been shown.
  virtual void ClearShown() = 0;
  // The id of the one whose tap opened the game; -1 when it was opened otherwise.
  virtual int ClickedId() const = 0;
};

// A device that shows nothing but remembers all, in a file that stays when the game ends.
class RecordedNotifications final : public ILocalNotifications {
 public:
  RecordedNotifications();

  int OpenedBy = -1;
  std::vector<DeviceNotification> Waiting() const { return Select(false); }
  std::vector<DeviceNotification> Shown() const { return Select(true); }

  void Schedule(int id, Engine::TimeSpan delay, std::string title, std::string message) override;
  void Cancel(int id) override;
  void ClearShown() override;
  int ClickedId() const override { return OpenedBy; }

 private:
  std::vector<DeviceNotification> Select(bool isDue) const;
  void Save() const;

  std::filesystem::path file;
  std::vector<DeviceNotification> known;
};

}  // namespace Vendors
