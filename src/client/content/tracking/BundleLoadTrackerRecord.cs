namespace Trelm.Content;

/// <summary>How long one bundle took to open, in seconds of real time since the start.</summary>
public sealed class BundleLoadTrackerRecord
{
    public string bundleName = "";
    public float startTime;
    public float completeTime;
    public float duration;
}
