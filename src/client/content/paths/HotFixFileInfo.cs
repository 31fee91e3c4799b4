using Trelm.Foundation;

using System.Globalization;

namespace Trelm.Content;

/// <summary>Which bundle holds an asset.</summary>
public sealed class HotFixFileInfo(string assetName, int buildNumber, string assetBundleName)
{
    public string assetName { get; } = assetName;

    /// <summary>The build that made the asset.</summary>
    public int buildNumber { get; } = buildNumber;

    public string assetBundleName { get; } = assetBundleName;

    /// <summary>Null for a line with fewer than three fields, and for one whose bundle would lie outside the content folders.</summary>
    public static HotFixFileInfo? Parse(string line)
    {
        var fields = line.Split('|');
        if (fields.Length != 3) DebugUtil.LogE("[Asset File Rerord] format is invalid, please check");
        if (fields.Length < 3) return null;
        if (!StaysInside(fields[2]))
        {
            DebugUtil.LogE($"The asset record of '{fields[0]}' names the bundle '{fields[2]}', which lies outside the content.");
            return null;
        }
        _ = int.TryParse(fields[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out var buildNumber);
        return new(fields[0], buildNumber, fields[2]);
    }

    // the records may be downloaded, and the name becomes part of a path
    static bool StaysInside(string bundle) => !Path.IsPathRooted(bundle) && !bundle.Contains(':') && !bundle.Split('/', '\\').Contains("..");
}
