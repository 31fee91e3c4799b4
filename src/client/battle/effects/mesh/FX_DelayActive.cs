namespace Trelm.Battle;

/// <summary>Keeps its object hidden for some seconds. Below another one, they count from when that one's object has appeared.</summary>
public sealed class FX_DelayActive : FX_Component
{
    /// <summary>Seconds of game time, whatever the effect's speed.</summary>
    public float Delay;

    FX_DelayActive? m_Parent;
    bool m_isFoundParent, isWaiting;

    public bool isFinishActive { get; set; }

    /// <summary>The nearest one above within the same effect.</summary>
    public FX_DelayActive? parent
    {
        get
        {
            if (m_isFoundParent) return m_Parent;
            m_isFoundParent = true;
            for (var above = Transform.Parent; above is not null; above = above.Parent)
            {
                if ((m_Parent = above.Get<FX_DelayActive>()) is not null || above.Get<IFX_Root>() is not null) break;
            }
            return m_Parent;
        }
    }

    public void OnStartActive()
    {
        isWaiting = false;
        isFinishActive = true;
        Object.SetActive(true);
    }

    /// <summary>Waits anew, also in the middle of waiting.</summary>
    public override void Restart()
    {
        StopWaiting();
        base.Restart();
    }

    /// <summary>While it waits, its object hears nothing: the one above tells when the effect is given back.</summary>
    public override void RecordInit()
    {
        if (Transform.Parent is { } above) above.Object.GetOrAdd<Watch>().Disabled += StopWaiting;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (parent is { isFinishActive: false }) return;
        if (Delay <= 0f) isFinishActive = true;
        if (isFinishActive) return;
        isWaiting = true;
        CancelDelayed();
        After(Delay, OnStartActive);
        Object.SetActive(false);
    }

    protected override void OnDisabled() => isFinishActive = false;

    /// <summary>The next use of the effect shall wait its full time.</summary>
    void StopWaiting()
    {
        if (!isWaiting) return;
        isWaiting = false;
        CancelDelayed();
        Object.SetActive(true);
    }

    sealed class Watch : Component
    {
        public event Action? Disabled;

        protected override void OnDisabled() => Disabled?.Invoke();
    }
}
