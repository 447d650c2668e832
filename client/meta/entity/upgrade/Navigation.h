#pragma once
#include "client/meta/entity/EntityInfoView.h"

namespace zarn::entity {

/// An arrow to the one before or after in the list of the army.
class EntityInfoScrollerButtonView final : public EntityInfoHidableViewAbstract {
 public:
    static inline Event<int> ScrollEntityButtonPressed;  // of both arrows: -1 or 1

    void DataParts(DataFields& data) { data("ScrollDirection", m_scrollDirection); }

 protected:
    void OnCreated() override;

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    Task<> Fade(float alpha, CancellationToken token) const;
    void OnPressed() { ScrollEntityButtonPressed.Raise(m_scrollDirection); }

    Part<UIButton> m_button{this, "Arrow"};
    int m_scrollDirection = 1;
};

}  // namespace zarn::entity
