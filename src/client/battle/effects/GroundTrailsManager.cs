namespace Trelm.Battle;

/// <summary>Manages the tracks that figures leave on the ground, such as footprints and the marks of wheels.</summary>
/// <remarks>
/// The Y coordinate of a track's vertex is not a height but the time at which the vertex was added. With this time, the shader fades the
/// track without any change to the mesh.
/// </remarks>
public sealed partial class GroundTrailsManager
{
    /// <summary>The meshes with the tracks, one for each material.</summary>
    readonly Dictionary<Material, TrailObject> ms_trailGroups = [];
    bool isActive = true;

    static GroundTrailsManager() => App.RunEnded += static () =>
    {
        foreach (var tracks in instance.ms_trailGroups.Values) tracks.Destroy();
        instance = new();
    };

    public static GroundTrailsManager instance { get; private set; } = new();

    /// <summary>Updates the tracks and removes those whose material no longer exists. Called once per frame.</summary>
    public void Update()
    {
        foreach (var (material, tracks) in ms_trailGroups)
        {
            if (material.IsAlive()) tracks.Update();
            else
            {
                // The material was destroyed, because another map with its own materials has been loaded. Entries of a dictionary can be
                // removed during a foreach loop.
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

    /// <summary>Returns the mesh for tracks with this material, and creates it if necessary.</summary>
    TrailObject GetTrailObj(Material material)
    {
        if (!ms_trailGroups.TryGetValue(material, out var tracks))
        {
            tracks = new(material, isActive);
            ms_trailGroups[material] = tracks;
        }
        return tracks;
    }
}
