using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>Activates another object once the map is loaded.</summary>
sealed class AfterMap : Component
{
    /// <summary>The object to activate.</summary>
    public GameObject? next;

    /// <summary>True when the activated object has a camera of its own, which replaces the map's camera.</summary>
    public bool takesOver;

    protected override void OnCreated() => World2D.OnWorldLoaded += ActivateNext;
    protected override void OnDestroyed() => World2D.OnWorldLoaded -= ActivateNext;

    void ActivateNext()
    {
        if (takesOver) World2D.Instance?.mainCamera?.Object.SetActive(false);
        if (next.IsAlive()) next.SetActive(true);
    }
}
