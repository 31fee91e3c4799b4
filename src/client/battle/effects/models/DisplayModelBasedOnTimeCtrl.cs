using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Battle;

/// <summary>
/// Replaces one model by another at a certain time. A third one can be shown for some seconds in between. The time is set for a whole group
/// of models in <see cref="ModelMoments"/>.
/// </summary>
public sealed class DisplayModelBasedOnTimeCtrl : UpdatableT<DisplayModelBasedOnTimeCtrl, EnumOnlyUpdate>
{
    public string m_group = "";
    public GameObject? m_BeforeModel, m_AfterModel;

    /// <summary>Optional model that is shown between the other two, for <see cref="m_fadeTime"/> seconds.</summary>
    public GameObject? m_FadeModel;

    public float m_fadeTime;

    ModelStateDefine m_state;

    /// <summary>Server time of the next change, in milliseconds.</summary>
    long changesAt;

    public enum ModelStateDefine { None, Before, Fade, After }

    public override void Tick()
    {
        if (TimeStampUtil.GetServerTime() < changesAt) return;
        if (m_state == ModelStateDefine.Before && m_FadeModel.IsAlive())
        {
            changesAt += (long)(m_fadeTime * 1000f);
            Show(ModelStateDefine.Fade);
        }
        else Show(ModelStateDefine.After);
    }

    protected override void OnCreated() => ModelMoments.Changed += OnMomentChanged;
    protected override void OnDestroyed() => ModelMoments.Changed -= OnMomentChanged;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Begin();
    }

    void Begin()
    {
        changesAt = ModelMoments.Get(m_group) * 1000L;
        Show(TimeStampUtil.GetServerTime() < changesAt ? ModelStateDefine.Before : ModelStateDefine.After);
    }

    /// <summary>
    /// Starts again when a group gets a new time. The component has disabled itself after the last change, so it is enabled first.
    /// </summary>
    void OnMomentChanged(string group)
    {
        Enabled = true;
        if (group == m_group && Object.ActiveInHierarchy) Begin();
    }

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
