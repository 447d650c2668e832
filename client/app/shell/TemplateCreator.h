#pragma once
#include "platform/scene/Component.h"

namespace zarn {

class DataFields;

/// In its first frame it makes a child out of each of its templates.
class TemplateCreator final : public Component {
 public:
    std::vector<Live<SceneObject>> Templates;

    void ClearRef() { Templates.clear(); }
    void DataParts(DataFields& data);

 private:
    void OnFirstFrame() override;
};

}  // namespace zarn
