// Notifications for which the client has nothing to show.
#include "client/battle/commands/ClientCommandAdd.h"
#include "client/battle/commands/Views.h"

namespace zarn::view {

namespace {

void NotImplemented(std::string_view name) {
    HVLogger::Error(fmt::format("Command '{}' is not implemented", name));
}

}  // namespace

void ClientCommandAdd::addCommandBuildingNuclearMissileReady(const Building&, bool) {
    NotImplemented(__func__);
}

void ClientCommandAdd::addCommandBuildingNuclearLaunch(const Building&) { NotImplemented(__func__); }

void ClientCommandAdd::addCommandBuildingNuclearLaunchRejected(int) { NotImplemented(__func__); }

void ClientCommandAdd::addCommandBuildingNuclearLaunchDetected(const Building&, int, int, int) {
    NotImplemented(__func__);
}

void ClientCommandAdd::addCommandNuclearCounter(const Building&, bool) { NotImplemented(__func__); }

void ClientCommandAdd::addCommandTutorialCheckSelectedMine(int) { NotImplemented(__func__); }

void ClientCommandAdd::addCommandTutorialCheckMinedArea(std::int16_t, std::int16_t, std::int16_t,
                                                        std::int16_t, std::int8_t) {
    NotImplemented(__func__);
}

}  // namespace zarn::view
