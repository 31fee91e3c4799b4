namespace Trelm.Content;

/// <summary>Load time of one asset. All values are in seconds; the start and the end are counted from the start of the program.</summary>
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
