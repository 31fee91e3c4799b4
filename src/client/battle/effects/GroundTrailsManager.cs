namespace Trelm.Battle;

/// <summary>Tracks that units leave on the ground. The place of that system in the frame; there are no tracks yet.</summary>
public sealed class GroundTrailsManager
{
    public static GroundTrailsManager instance => field ??= new();

    public void Update() { }

    /// <summary>Shows or hides all tracks.</summary>
    public void SetActive(bool active) { }
}
