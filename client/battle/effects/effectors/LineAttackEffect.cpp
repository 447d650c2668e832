#include "client/battle/effects/effectors/LineAttackEffect.h"

#include "core/scene/EngineUtils.h"
#include "platform/animation/Animator.h"
#include "platform/render/Lines.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {

namespace {

/// With animated parts at both ends.
class RichLineAttackEffect final : public LineAttackEffect {
 public:
    void DataParts(DataFields& data) {
        LineAttackEffect::DataParts(data);
        data("StartPivots", m_startPivots);
        data("EndPivots", m_endPivots);
        data("Animators", m_animators);
    }

    void Activate(const Transform& weaponTransform, Victim target) override {
        LineAttackEffect::Activate(weaponTransform, std::move(target));
        SetWorking(true);
    }

    void Deactivate() override {
        LineAttackEffect::Deactivate();
        SetWorking(false);
    }

 private:
    void OnCopied(const CopyMap& copies) override {
        LineAttackEffect::OnCopied(copies);
        RedirectParts(copies, m_startPivots, m_endPivots, m_animators);
    }

    void SetPositions(Vector3 start, Vector3 end) override {
        LineAttackEffect::SetPositions(start, end);
        for (const Live<SceneObject>& pivot : m_startPivots) {
            pivot->GetTransform().SetPosition(start);
            pivot->GetTransform().LookAt(end);
        }
        for (const Live<SceneObject>& pivot : m_endPivots) pivot->GetTransform().LookAt(start);
    }

    void SetWorking(bool isWorking) const {
        for (const Live<Animator>& animator : m_animators) animator->SetBool("IsWorking", isWorking);
    }

    std::vector<Live<SceneObject>> m_startPivots, m_endPivots;
    std::vector<Live<Animator>> m_animators;
};

struct UpdatableParticleSystem {
    Live<ParticleSystem> Of;
    bool Rotates = false;
    std::optional<float> MinLifeTime;  // on a short line
    float StartLifeTime = 0;

    void DataParts(DataFields& data) {
        data("Of", Of);
        data("Rotates", Rotates);
        data("MinLifeTime", MinLifeTime);
        StartLifeTime = Of->StartLifetime;
    }
    void Redirect(const CopyMap& copies) { copies.Redirect(Of); }
};

/// With particles that stream along it.
class UpdatableLineAttackEffect final : public LineAttackEffect {
 public:
    void DataParts(DataFields& data) {
        LineAttackEffect::DataParts(data);
        data("ParticleSystems", m_updatableParticleSystems);
        data("MinDistanceToShow", m_minDistanceToShow);
    }

    void Deactivate() override {
        LineAttackEffect::Deactivate();
        SetShort(false);
    }

 private:
    void OnCopied(const CopyMap& copies) override {
        LineAttackEffect::OnCopied(copies);
        RedirectParts(copies, m_updatableParticleSystems);
    }

    void SetPositions(Vector3 start, Vector3 end) override {
        LineAttackEffect::SetPositions(start, end);
        for (const UpdatableParticleSystem& system : m_updatableParticleSystems) {
            if (system.Rotates) system.Of->GetTransform().SetRotation(LookRotation(end - start));
        }
        if (LineLength() != m_minDistanceToShow) SetShort(LineLength() < m_minDistanceToShow);
    }

    void SetShort(bool isShort) const {
        for (const UpdatableParticleSystem& system : m_updatableParticleSystems) {
            if (system.MinLifeTime)
                system.Of->StartLifetime = isShort ? *system.MinLifeTime : system.StartLifeTime;
        }
    }

    std::vector<UpdatableParticleSystem> m_updatableParticleSystems;
    float m_minDistanceToShow = 0;
};

const TemplateClass<LineAttackEffect> kLineAttackEffect;
const TemplateClass<RichLineAttackEffect> kRichLineAttackEffect;
const TemplateClass<UpdatableLineAttackEffect> kUpdatableLineAttackEffect;

}  // namespace

void LineAttackEffect::DataParts(DataFields& data) {
    data("Lines", m_lines);
    data("EndPoint", m_endPoint);
    data("HiddenObjects", m_hiddenObjects);
    data("TargetDelta", m_targetDelta);
    data("TurnsEndPoint", m_isRotationNeedUpdate);
    data("NeedSoftHiding", m_needSoftHiding);
    data("IsReverse", m_isReverse);
    data("TransitionDelay", m_transitionDelay);
}

void LineAttackEffect::OnCopied(const CopyMap& copies) {
    RedirectParts(copies, m_lines, m_endPoint, m_hiddenObjects);
}

void LineAttackEffect::OnCreated() {
    for (const Live<LineRenderer>& line : m_lines)
        m_startColorSettings.push_back({line->StartColor, line->EndColor});
    ShowColors(0);
}

void LineAttackEffect::Activate(const Transform& weaponTransform, Victim target) {
    m_weaponTransform = &weaponTransform;
    m_target = std::move(target);
    SetPositions(weaponTransform.Position(), m_target->TargetPosition());
    Switch(true);
}

void LineAttackEffect::Deactivate() {
    m_target = nullptr;
    Switch(false);
}

void LineAttackEffect::Switch(bool isOn) {
    m_isOn = isOn;
    if (m_needSoftHiding) EngineUtils::SetActive(m_hiddenObjects, isOn);
}

void LineAttackEffect::SetPositions(Vector3 start, Vector3 end) {
    const Vector3 tip = end + m_targetDelta;
    if (m_endPoint) {
        m_endPoint->GetTransform().SetPosition(tip);
        if (m_isRotationNeedUpdate) m_endPoint->GetTransform().SetRotation(LookRotation(end - start));
    }
    for (const Live<LineRenderer>& line : m_lines) line->Points = {start, tip};
    m_lineLength = glm::distance(start, tip);
}

void LineAttackEffect::OnLateUpdate() {
    const float secondsForOneEnd = m_transitionDelay / std::ssize(m_lines) / 2;
    const float step = secondsForOneEnd > 0 ? FrameLoop::Current().Delta().count() / secondsForOneEnd : 2;
    ShowColors(std::clamp(m_shownEnds + (m_isOn ? step : -step), 0.0f, 2.0f));
    try {
        if (m_target) SetPositions(m_weaponTransform->Position(), m_target->TargetPosition());
    } catch (...) {
        HVLogger::Exception("Exception while SetPositions in LineAttackEffect", std::current_exception());
    }
    if (m_needSoftHiding && !m_isOn && m_shownEnds <= 0) Object().SetActive(false);
}

void LineAttackEffect::ShowColors(float ends) {
    m_shownEnds = ends;
    if (!m_needSoftHiding) return;
    // The end that comes first also goes first.
    float start = std::min(ends, 1.0f), end = std::max(ends - 1, 0.0f);
    if (m_isReverse == m_isOn) std::swap(start, end);
    for (auto colors = m_startColorSettings.begin(); const Live<LineRenderer>& line : m_lines) {
        if (!line) return;
        line->StartColor = (*colors)[0].WithAlpha((*colors)[0].A * start);
        line->EndColor = (*colors)[1].WithAlpha((*colors)[1].A * end);
        ++colors;
    }
}

}  // namespace zarn::view
