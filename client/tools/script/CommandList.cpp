#include "client/tools/script/CommandList.h"

#include "client/gui/layers/ViewLoader.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::tools {
namespace {

const TemplateClass<CommandRowView> kCommandRowView;
const TemplateClass<CommandListView> kCommandListView([](CommandListView& list, DataFields& data) {
    data("ItemSize", list.ItemSize);
    data("Spacing", list.Spacing);
});

CommandRowView& RowOf(const ViewsHolder& holder) {
    return *Live(holder.Root().GetComponent<CommandRowView>());
}

}  // namespace

std::shared_ptr<ViewsHolder> CommandListView::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<ViewsHolder>();
    holder->Init(ViewTemplate("Tools/CommandRow"), Scroll().Content(), index);
    Prepare(RowOf(*holder));
    return holder;
}

void CommandListView::UpdateViewsHolder(ViewsHolder& holder) { FillItem(RowOf(holder), holder.ItemIndex); }

}  // namespace zarn::tools
