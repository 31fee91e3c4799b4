using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>Wakes an object once the map is there.</summary>
sealed class AfterMap : Component
{
    public GameObject? next;

    /// <summary>The woken one has a camera in place of the map's.</summary>
    public bool takesOver;

    protected override void OnCreated() => World2D.OnWorldLoaded += Wake;
    protected override void OnDestroyed() => World2D.OnWorldLoaded -= Wake;

    void Wake()
    {
        if (takesOver) World2D.Instance?.mainCamera?.Object.SetActive(false);
        if (next.IsAlive()) next.SetActive(true);
    }
}
