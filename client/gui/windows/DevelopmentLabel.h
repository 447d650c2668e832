#pragma once
#include "platform/ui/View.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

class Container;
class PersistentFeatureToggleRepository;

/// The small line in a corner by which a screenshot tells support of which build, time and session it is.
class UIMenuDevelopmentLabel : public View {
 public:
    /// So much is shown of an id.
    static constexpr std::size_t MAX_GUID_SIZE = 9;

    void Construct(Optional<PersistentFeatureToggleRepository> features) {
        m_featureToggleRepository = std::move(features);
    }

 protected:
    virtual std::string PrintSpecificInfo() const { return ""; }
    static std::string PrintShortGuid(std::string_view prefix, std::string_view id);

    Part<TextLabel> m_developmentLabel{this, "Line"};

 private:
    struct Shown {
        std::int64_t Minute = -1;
        int Progress = -1, AccountId = 0;
        friend bool operator==(const Shown&, const Shown&) = default;
    };

    void OnCreated() override;
    void OnUpdate() override;
    bool IsTester() const;
    std::string PrintBuild() const;

    std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggleRepository;
    Shown m_shown;
};

namespace UIDevelopmentLabelCreator {

/// Puts one over the scene's screen.
void Create(Container& scene, const std::string& templatePath = "Common/MenuDevelopmentLabel");

}  // namespace UIDevelopmentLabelCreator
}  // namespace zarn
