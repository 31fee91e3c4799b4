namespace Trelm.Battle;

/// <summary>Tracks that units leave on the ground.</summary>
public sealed partial class GroundTrailsManager
{
    public static GroundTrailsManager instance => field ??= new();

    public void Update() { }

    /// <summary>Shows or hides all tracks.</summary>
    public void SetActive(bool active) { }
}
