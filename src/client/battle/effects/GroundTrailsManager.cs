namespace Trelm.Battle;

/// <summary>Manages the tracks that units leave on the ground. The tracks continue to exist when another scene is loaded.</summary>
/// <remarks>
/// The Y coordinate of a vertex is the time at which it was added. The shader uses it to fade the track out, so the mesh need not be
/// updated for that.
/// </remarks>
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
                // The material was destroyed, because another map with its own materials has been loaded.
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
