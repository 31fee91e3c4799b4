namespace Trelm.Content;

/// <summary>How long one asset took to load, in seconds of real time since the start.</summary>
public sealed class AssetLoadTrackerRecord
{
    public string asset = "";
    public float startTime;
    public float completeTime;
    public float duration;

    public void Complete()
    {
        completeTime = Clock.RealTime;
        duration = completeTime - startTime;
    }
}
