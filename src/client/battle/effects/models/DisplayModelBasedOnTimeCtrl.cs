using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Battle;

/// <summary>Shows one model before its group's moment, another after it, and perhaps a third on the way.</summary>
public sealed class DisplayModelBasedOnTimeCtrl : UpdatableT<DisplayModelBasedOnTimeCtrl, EnumOnlyUpdate>
{
    public string m_group = "";
    public GameObject? m_BeforeModel, m_AfterModel;

    /// <summary>Shown for some seconds between the two; there may be none.</summary>
    public GameObject? m_FadeModel;

    public float m_fadeTime;

    ModelStateDefine m_state;

    /// <summary>When the next change is due, in the server's milliseconds.</summary>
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

    /// <summary>Whoever has come to an end looks again.</summary>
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
        // the last state costs nothing
        if (state == ModelStateDefine.After) Enabled = false;
    }
}
