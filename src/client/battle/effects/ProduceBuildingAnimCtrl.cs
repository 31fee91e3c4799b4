using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// Shows the state of a building on its model: whether the building produces something, burns, is damaged, selected or attacked.
/// </summary>
[Exposed]
public partial class ProduceBuildingAnimCtrl : Component
{
    /// <summary>Largest share of health at which the building has a small fire.</summary>
    const float SmallFireHealth = 0.66f;

    /// <summary>Share of health below which the building has a large fire.</summary>
    const float LargeFireHealth = 0.33f;

    /// <summary>Seconds for which the previous fire continues when a larger or smaller one replaces it.</summary>
    const float FireOverlap = 1f;

    /// <summary>Smaller changes of the camera height are ignored.</summary>
    const float LeastHeightChange = 0.01f;

    /// <summary>The values of <see cref="m_statusParam"/>, as the shader defines them.</summary>
    const int Plain = 0, Highlighted = 1, Attacked = 2;

    public Animation? m_Animation;

    /// <summary>
    /// Names of two clips, for a building that produces something and for one that does not. If one of the names is empty, the current clip
    /// is used for both states, and stands still while nothing is produced.
    /// </summary>
    public string? m_ProduceAnimName = "", m_NormalAnimName = "";

    /// <summary>Objects that are visible only while the building produces.</summary>
    public List<GameObject?> m_ProduceObject = [];

    /// <summary>The effects that scripts switch on and off with <see cref="SetBuildingActivated"/>.</summary>
    [NotExposed] public GameObject? activeFxRootObj;

    /// <summary>The arrow that scripts can show above the building.</summary>
    public GameObject? arrowObj;

    /// <summary>The fires on a damaged building.</summary>
    public GameObject? buildFireSmallFx, buildFireLargeFx;

    /// <summary>The effect that scripts switch on and off with <see cref="SetRavenCampAlarmActive"/>.</summary>
    public GameObject? ravenCampPreAlarmFX;

    /// <summary>True when scripts want the arrow to be shown.</summary>
    public bool isShowArrowObj;

    /// <summary>The renderers that show the state of the building, such as being selected.</summary>
    public Renderer?[]? m_HighlightRenders;

    /// <summary>The renderers that show the ambient occlusion of a village.</summary>
    public Renderer?[]? villiageAoRenders;

    /// <summary>The effects that scripts hide with <see cref="PauseFxs"/> and show again with <see cref="ShowFxs()"/>.</summary>
    public Transform?[]? m_FireFxPointTrans;

    /// <summary>Largest height of the camera at which small things, such as the arrow, are visible.</summary>
    public float lowHeight = 55f;

    /// <summary>A height of the camera for the use of scripts. The client itself does not read it.</summary>
    public float highHeight = 99f;

    /// <summary>Two scales for the use of scripts. The client itself does not read them.</summary>
    public Vector3 lowScale = Vector3.One, highScale = new(2f);
    public Curve? scaleCurve;
    public Transform? scaleTrans;
    public Collider? hideCollider;
    public bool hideobjsUseActive;
    public GameObject?[]? hideObjs;

    /// <summary>
    /// Renderers that are visible only while the camera is not higher than <see cref="lowHeight"/>. Scripts call
    /// <see cref="UpdateHideRenders"/> to apply this.
    /// </summary>
    public Renderer?[]? hideRenders;

    /// <summary>Height of the camera at the last update.</summary>
    [NonSerialized] public float curHeight;

    /// <summary>True when the building produces something.</summary>
    bool m_CurrShowProduceState = true;

    /// <summary>True when the building's health decides how destroyed the model looks.</summary>
    bool m_bAllowHpControlDFactor = true;
    ShowFireFxType CurShowFireFx;

    /// <summary>Ends the previous fire after a short time.</summary>
    Routine? deActiveSmallFxCor;

    /// <summary>Changes <see cref="m_destroyFactor"/> gradually.</summary>
    Routine? m_fadeDestoryFactor;

    /// <summary>How destroyed the model looks, from 0 to 1.</summary>
    float m_destroyFactor;

    /// <summary>1 when the model of a village is darkened near the ground (ambient occlusion), otherwise 0.</summary>
    int m_aoSelection;

    /// <summary>
    /// How the shader marks the building: <see cref="Plain"/>, <see cref="Highlighted"/> (selected) or <see cref="Attacked"/>.
    /// </summary>
    int m_statusParam;

    /// <summary>1 when the building is highlighted for an upgrade, otherwise 0.</summary>
    int m_statusLevel;

    /// <summary>Share of lost health at which the model looks completely destroyed.</summary>
    [Serialised] float m_destroyFactorMaxValue = 1f;

    /// <summary>
    /// Holds the shader values while they are passed to a renderer. The renderer copies them, so all buildings can share this object.
    /// </summary>
    public static PropertyBlock cachedMatProperty => field ??= new();

    /// <summary>
    /// Stores a position for each of the <see cref="hideObjs"/>, for the use of scripts. Null when there are no such objects. Scripts get a
    /// copy of the array, so they have to assign it after changing it.
    /// </summary>
    public Vector3[]? cachedHideObjPoses
    {
        get => hideObjs is { Length: > 0 } ? field ??= new Vector3[hideObjs.Length] : null;
        set;
    }

    protected override void OnEnabled()
    {
        UpdateArrowActive();
        ResetCtrlDatas();
    }

    protected override void OnFrame() => UpdateScale();
    protected override void OnDestroyed() => ClearDrawAfterFwdAlpha();

    /// <summary>Returns to the state of an undamaged building that produces something and is not selected.</summary>
    public void ResetCtrlDatas()
    {
        m_aoSelection = 0;
        m_statusParam = Plain;
        m_statusLevel = 0;
        // The arrow above the building is visible only while the camera is low. The camera is never as high as this value, so the next
        // frame sees a changed height and updates the arrow.
        curHeight = 9999f;
        SetDestroyFactor(0f, allowHpControl: true);
        m_CurrShowProduceState = true;
        CurShowFireFx = ShowFireFxType.None;
        SetObjActive(buildFireSmallFx, false);
        SetObjActive(buildFireLargeFx, false);
    }

    /// <summary>Shows the building as selected, or in its normal state.</summary>
    public void SetHighlight(bool isOn)
    {
        m_statusParam = isOn ? Highlighted : Plain;
        ShowStatus(m_HighlightRenders);
    }

    /// <summary>Shows the building as attacked, or in its normal state.</summary>
    public void SetAttacked(bool isOn)
    {
        m_statusParam = isOn ? Attacked : Plain;
        ShowStatus(m_HighlightRenders);
    }

    /// <summary>Highlights the building for an upgrade, or ends this.</summary>
    public void SetUpgradeBuildingHighlight(bool isOn)
    {
        m_statusLevel = isOn ? 1 : 0;
        ShowStatus(m_HighlightRenders);
    }

    /// <summary>Selects whether the model of a village is darkened near the ground (ambient occlusion).</summary>
    /// <param name="selection">0 for a model that is not darkened, 1 for one that is.</param>
    public void SetVilliageAO(int selection)
    {
        m_aoSelection = selection;
        ShowStatus(villiageAoRenders);
    }

    /// <summary>Sets how destroyed the model looks, from 0 to 1.</summary>
    /// <param name="allowHpControl">True when <see cref="SetDestroyFactorByHP"/> may change the value afterwards.</param>
    public void SetDestroyFactor(float value, bool allowHpControl)
    {
        m_bAllowHpControlDFactor = allowHpControl;
        m_fadeDestoryFactor?.Stop();
        DoSetDestroyFactor(value);
    }

    /// <summary>
    /// Sets how destroyed the model looks by its lost health. This is ignored while <see cref="SetDestroyFactor"/> or
    /// <see cref="FadeDestroyFactor"/> decides it.
    /// </summary>
    /// <param name="value">The lost part of the health, from 0 to 1.</param>
    public void SetDestroyFactorByHP(float value)
    {
        if (m_bAllowHpControlDFactor) DoSetDestroyFactor(value / m_destroyFactorMaxValue);
    }

    /// <summary>Changes gradually how destroyed the model looks.</summary>
    /// <param name="fadeTime">Duration of the change in seconds.</param>
    public void FadeDestroyFactor(float toVal, float fadeTime)
    {
        // Stop an earlier fade, and ignore changes of the health until this one has ended.
        SetDestroyFactor(m_destroyFactor, allowHpControl: false);
        // Routines do not run on an inactive object, so set the final value at once.
        if (fadeTime > 0f && Object.ActiveInHierarchy) m_fadeDestoryFactor = Run(Fade(toVal, fadeTime));
        else SetDestroyFactor(toVal, allowHpControl: true);
    }

    /// <summary>Shows whether the building produces something.</summary>
    public void ChangeStateToProduce(bool isProducing)
    {
        m_CurrShowProduceState = isProducing;
        RefreshProduceAnimShow();
    }

    /// <summary>Shows or hides the arrow when the height of the camera has changed. Despite the name, nothing is scaled.</summary>
    public void UpdateScale()
    {
        if (EntityAdminUtil.Running?.dataCacheComp?.curCtrlCam is not { } camera || !camera.IsAlive()) return;
        var height = camera.Transform.Position.Y;
        if (MathF.Abs(height - curHeight) <= LeastHeightChange) return;
        curHeight = height;
        UpdateArrowActive();
    }

    /// <summary>Shows the <see cref="hideRenders"/> when the camera is near, otherwise hides them.</summary>
    public void UpdateHideRenders()
    {
        foreach (var renderer in hideRenders ?? [])
            if (renderer.IsAlive()) renderer.Enabled = curHeight <= lowHeight;
    }

    public void SetArrowActive(bool isShown)
    {
        isShowArrowObj = isShown;
        UpdateArrowActive();
    }

    public Vector3 GetBuildingHidePos() => cachedHideObjPoses is [var first, ..] ? first : default;

    public void SetBuildingActivated(bool isActive) => SetObjActive(activeFxRootObj, isActive);
    public void SetRavenCampAlarmActive(bool isActive) => SetObjActive(ravenCampPreAlarmFX, isActive);

    public void SetObjActive(GameObject? obj, bool isActive)
    {
        if (obj.IsAlive()) obj.SetActive(isActive);
    }

    public void PauseAnim()
    {
        if (m_Animation.IsAlive()) m_Animation.Stop();
    }

    public void ShowAnim()
    {
        if (m_Animation.IsAlive()) m_Animation.Play();
    }

    public void PauseFxs() => ShowFxs(isShown: false);
    public void ShowFxs() => ShowFxs(isShown: true);

    public void PauseAllAnimAndFxs()
    {
        PauseAnim();
        PauseFxs();
    }

    public void ShowAllAnimAndFxs()
    {
        ShowAnim();
        ShowFxs();
    }

    void ShowFxs(bool isShown)
    {
        foreach (var point in m_FireFxPointTrans ?? [])
            if (point.IsAlive()) point.Object.SetActive(isShown);
    }

    /// <summary>Passes the current state to the shaders of some renderers. Their other shader values stay as they are.</summary>
    void ShowStatus(Renderer?[]? renderers)
    {
        foreach (var renderer in renderers ?? [])
        {
            if (!renderer.IsAlive()) continue;
            renderer.GetBlock(cachedMatProperty);
            cachedMatProperty.SetFloat(ShaderMgr.propIDAOSel, m_aoSelection);
            cachedMatProperty.SetFloat(ShaderMgr.propIDStatusParam, m_statusParam);
            cachedMatProperty.SetFloat(ShaderMgr.propIDStatusLevel, m_statusLevel);
            cachedMatProperty.SetFloat(ShaderMgr.propIDDestoryMin, m_destroyFactor);
            renderer.SetBlock(cachedMatProperty);
        }
    }

    /// <summary>Applies how destroyed the model looks, and shows the fire that belongs to it.</summary>
    void DoSetDestroyFactor(float value)
    {
        m_destroyFactor = value;
        ShowStatus(m_HighlightRenders);
        UpdateFire(1f - value);
    }

    /// <summary>
    /// The steps of <see cref="FadeDestroyFactor"/>. Changes of the health are ignored during the fade, and have an effect again after it.
    /// </summary>
    IEnumerator<Wait> Fade(float toVal, float fadeTime)
    {
        var value = m_destroyFactor;
        var endTime = Clock.GameTime + fadeTime;
        var changePerSecond = (toVal - m_destroyFactor) / fadeTime;
        while (Clock.GameTime < endTime)
        {
            value += Clock.Delta * changePerSecond;
            DoSetDestroyFactor(value);
            yield return Wait.Frame;
        }
        DoSetDestroyFactor(toVal);
        m_bAllowHpControlDFactor = true;
    }

    /// <summary>Shows a small, a large or no fire. A fire that is replaced by another one continues for a short time.</summary>
    /// <param name="health">The remaining part of the health, from 0 to 1.</param>
    void UpdateFire(float health)
    {
        var newFire = ShowFireFxType.None;
        if (health < LargeFireHealth) newFire = ShowFireFxType.Large;
        else if (health <= SmallFireHealth) newFire = ShowFireFxType.Small;
        if (newFire == CurShowFireFx) return;
        // Cancel the delayed end of an earlier fire. The following steps decide again which fires are visible.
        deActiveSmallFxCor?.Stop();
        var replacesOtherFire = newFire != ShowFireFxType.None && CurShowFireFx != ShowFireFxType.None;
        ShowOrHide(buildFireSmallFx, ShowFireFxType.Small);
        ShowOrHide(buildFireLargeFx, ShowFireFxType.Large);
        CurShowFireFx = newFire;
        // A burning building does not produce anything, so update the animation that shows this.
        RefreshProduceAnimShow();

        void ShowOrHide(GameObject? fire, ShowFireFxType size)
        {
            var isShown = size == newFire;
            var endsLater = !isShown && replacesOtherFire && Object.ActiveInHierarchy;
            if (endsLater) deActiveSmallFxCor = Run(EndLater(fire));
            else SetObjActive(fire, isShown);
        }
    }

    /// <summary>Hides a fire that has been replaced, after a short time in which both are visible.</summary>
    IEnumerator<Wait> EndLater(GameObject? fire)
    {
        yield return Wait.Seconds(FireOverlap);
        SetObjActive(fire, false);
    }

    /// <summary>Shows on the model whether the building produces something. A burning building does not.</summary>
    void RefreshProduceAnimShow()
    {
        var isProducing = m_CurrShowProduceState && CurShowFireFx == ShowFireFxType.None;
        if (m_Animation.IsAlive())
        {
            if (string.IsNullOrEmpty(m_ProduceAnimName) || string.IsNullOrEmpty(m_NormalAnimName))
            {
                // Both states use the same clip, so stop the clip while nothing is produced.
                foreach (var state in m_Animation.States) state.Speed = isProducing ? 1f : 0f;
            }
            else m_Animation.Play(isProducing ? m_ProduceAnimName : m_NormalAnimName);
        }
        foreach (var target in m_ProduceObject) SetObjActive(target, isProducing);
    }

    void UpdateArrowActive() => SetObjActive(arrowObj, isShowArrowObj && curHeight <= lowHeight);
}
