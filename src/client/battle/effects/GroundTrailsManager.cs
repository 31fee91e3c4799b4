namespace Trelm.Battle;

/// <summary>Tracks that units leave on the ground. It outlives the scenes in which they are drawn.</summary>
/// <remarks>A vertex's height is the time at which it was laid: its shader lets it fade, and nothing is written again as it ages.</remarks>
public sealed partial class GroundTrailsManager
{
    readonly Dictionary<Material, TrailObject> ms_trailGroups = [];
    bool isActive = true;

    static GroundTrailsManager() => App.RunEnded += static () =>
    {
        foreach (var tracks in instance.ms_trailGroups.Values) tracks.Destroy();
        instance = new();
    };

    public static GroundTrailsManager instance { get; private set; } = new();

    public void Update()
    {
        foreach (var (material, tracks) in ms_trailGroups)
        {
            if (material.IsAlive()) tracks.Update();
            else
            {
                // another map brought other materials
                tracks.Destroy();
                ms_trailGroups.Remove(material);
            }
        }
    }

    /// <summary>Shows or hides all tracks.</summary>
    public void SetActive(bool active)
    {
        isActive = active;
        foreach (var tracks in ms_trailGroups.Values) tracks.SetActive(active);
    }

    TrailObject GetTrailObj(Material material) =>
        ms_trailGroups.TryGetValue(material, out var tracks) ? tracks : ms_trailGroups[material] = new(material, isActive);
}
