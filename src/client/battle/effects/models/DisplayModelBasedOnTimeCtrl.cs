using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Battle;

/// <summary>
/// Replaces a model with another one at a certain time. A third model can be shown for some seconds in between. <see cref="ModelMoments"/>
/// holds the time, which is the same for all components of a group.
/// </summary>
public sealed class DisplayModelBasedOnTimeCtrl : UpdatableT<DisplayModelBasedOnTimeCtrl, EnumOnlyUpdate>
{
    /// <summary>Name of the group. All models of a group are replaced at the same moment, see <see cref="ModelMoments"/>.</summary>
    public string m_group = "";

    /// <summary>The models that are shown before and after the change.</summary>
    public GameObject? m_BeforeModel, m_AfterModel;

    /// <summary>Optional model that is shown between the other two, for <see cref="m_fadeTime"/> seconds.</summary>
    public GameObject? m_FadeModel;

    public float m_fadeTime;

    ModelStateDefine m_state;

    /// <summary>Server time of the next change, in milliseconds.</summary>
    long changesAt;

    /// <summary>Tells which model is shown.</summary>
    public enum ModelStateDefine { None, Before, Fade, After }

    /// <summary>
    /// Shows the next model when the time of the change is reached: first the optional one for the transition, and then the last one.
    /// </summary>
    public override void Tick()
    {
        if (TimeStampUtil.GetServerTime() < changesAt) return;
        if (m_state == ModelStateDefine.Before && m_FadeModel.IsAlive())
        {
            changesAt += (long)(m_fadeTime * 1000f);
            Show(ModelStateDefine.Fade);
        }
        // This call also disables the component, so Tick does not run again.
        else Show(ModelStateDefine.After);
    }

    protected override void OnCreated() => ModelMoments.Changed += OnMomentChanged;
    protected override void OnDestroyed() => ModelMoments.Changed -= OnMomentChanged;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Begin();
    }

    /// <summary>Shows the model that belongs to the current time.</summary>
    void Begin()
    {
        changesAt = ModelMoments.Get(m_group) * 1000L;
        Show(TimeStampUtil.GetServerTime() < changesAt ? ModelStateDefine.Before : ModelStateDefine.After);
    }

    /// <summary>
    /// Selects the model again. Called when scripts have changed the moment at which the models of a group are replaced.
    /// </summary>
    void OnMomentChanged(string group)
    {
        // A component that already shows the last model has disabled itself. Enabling it calls OnEnabled, which selects the model again.
        // This is harmless for a component of another group: it selects the same model as before.
        Enabled = true;
        // For a component that was still enabled, OnEnabled is not called, so select the model here. Doing it twice changes nothing.
        if (group == m_group && Object.ActiveInHierarchy) Begin();
    }

    /// <summary>Shows one of the models and hides the others.</summary>
    void Show(ModelStateDefine state)
    {
        m_state = state;
        if (m_BeforeModel.IsAlive()) m_BeforeModel.SetActive(state == ModelStateDefine.Before);
        if (m_FadeModel.IsAlive()) m_FadeModel.SetActive(state == ModelStateDefine.Fade);
        if (m_AfterModel.IsAlive()) m_AfterModel.SetActive(state == ModelStateDefine.After);
        // No change follows the last model, so no more updates are needed.
        if (state == ModelStateDefine.After) Enabled = false;
    }
}
