namespace Trelm.Battle;

/// <summary>
/// Delays the appearance of its object by some seconds. If an object above it is delayed as well, the time begins when that object appears.
/// </summary>
public sealed class FX_DelayActive : FX_Component
{
    /// <summary>Delay in seconds of game time. The speed of the effect has no influence on it.</summary>
    public float Delay;

    FX_DelayActive? m_Parent;

    /// <summary>True when <see cref="parent"/> has already been searched.</summary>
    bool m_isFoundParent;

    /// <summary>True during the delay.</summary>
    bool isWaiting;

    /// <summary>True when the delay is over and the object is active.</summary>
    public bool isFinishActive { get; set; }

    /// <summary>The next delayed object above this one in the same effect, or null when there is none.</summary>
    public FX_DelayActive? parent
    {
        get
        {
            if (m_isFoundParent) return m_Parent;
            m_isFoundParent = true;
            for (var ancestor = Transform.Parent; ancestor is not null; ancestor = ancestor.Parent)
            {
                m_Parent = ancestor.Get<FX_DelayActive>();
                if (m_Parent is not null) break;
                var isTopOfEffect = ancestor.Get<IFX_Root>() is not null;
                if (isTopOfEffect) break;
            }
            return m_Parent;
        }
    }

    /// <summary>Ends the delay and activates the object.</summary>
    public void OnStartActive()
    {
        isWaiting = false;
        isFinishActive = true;
        Object.SetActive(true);
    }

    /// <summary>Starts the delay from the beginning, even if it is still running.</summary>
    public override void Restart()
    {
        StopWaiting();
        base.Restart();
    }

    /// <summary>
    /// Makes sure that the delay is cancelled when the effect returns to its pool. During the delay, this object is inactive and is not
    /// notified of that, so it uses an event of the parent object.
    /// </summary>
    public override void RecordInit()
    {
        if (Transform.Parent is { } parentNode) parentNode.Object.GetOrAdd<Watch>().Disabled += StopWaiting;
    }

    /// <summary>Starts the delay and deactivates the object.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        // A delayed object above this one is still waiting. When it becomes active, this method is called again.
        if (parent is { isFinishActive: false }) return;
        if (Delay <= 0f) isFinishActive = true;
        // Activating the object after the delay calls this method again. Nothing is left to do then.
        if (isFinishActive) return;
        isWaiting = true;
        CancelDelayed();
        After(Delay, OnStartActive);
        Object.SetActive(false);
    }

    protected override void OnDisabled() => isFinishActive = false;

    /// <summary>
    /// Cancels the delay and activates the object. An inactive object would not be notified when the effect is used again, so its delay
    /// would not start then.
    /// </summary>
    void StopWaiting()
    {
        if (!isWaiting) return;
        isWaiting = false;
        CancelDelayed();
        Object.SetActive(true);
    }

    /// <summary>Raises an event when its object is deactivated.</summary>
    sealed class Watch : Component
    {
        public event Action? Disabled;

        protected override void OnDisabled() => Disabled?.Invoke();
    }
}
