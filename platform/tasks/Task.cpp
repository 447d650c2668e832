#include "platform/tasks/Task.h"

namespace zarn {

void ReportTaskFailure(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const OperationCanceledException&) {
    } catch (...) {
        ReportFailure(failure, "A task failed");
    }
}

}  // namespace zarn
