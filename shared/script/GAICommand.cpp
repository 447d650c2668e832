#include "shared/script/GAICommand.h"

#include "shared/wire/records/RecordGraph.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::inline script {

Ref<GAICommand> GAICommand::cloneMe() const {
    const Ref<GAICommand> copy = boost::static_pointer_cast<GAICommand>(DeepCopy(*this));
    copy->Comment = Comment;
    return copy;
}

std::string GAICommand::ToString() const {
    const Row* own = recordType().Find(Row::Use::Text);
    return fmt::format("{}, delay={}, sideId={}}} ",
                       own ? ExpandText(own->Name, *this) : fmt::format("{}{{", recordType().Name), Delay,
                       SideId);
}

}  // namespace zarn::inline script
