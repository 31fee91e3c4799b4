namespace Trelm.Content;

/// <summary>
/// Time that opening one bundle took. All values are in seconds; the start and the end are counted from the start of the program.
/// </summary>
public sealed class BundleLoadTrackerRecord
{
    public string bundleName = "";
    public float startTime;
    public float completeTime;
    public float duration;
}
