#include "platform/tasks/Task.h"

namespace zarn {

void ReportTaskFailure(const std::exception_ptr& failure) { ReportFailure(failure, "A task failed"); }

}  // namespace zarn
