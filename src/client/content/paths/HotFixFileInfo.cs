using Trelm.Foundation;

using System.Globalization;

namespace Trelm.Content;

/// <summary>An asset record, which tells in which bundle an asset is.</summary>
public sealed class HotFixFileInfo(string assetName, int buildNumber, string assetBundleName)
{
    public string assetName { get; } = assetName;

    /// <summary>Number of the build that produced the asset.</summary>
    public int buildNumber { get; } = buildNumber;

    public string assetBundleName { get; } = assetBundleName;

    /// <summary>
    /// Parses a line of the form "asset|build number|bundle". Additional fields are logged, but otherwise ignored. Returns null when the
    /// line has fewer than three fields, or when the bundle would lie outside the content folders.
    /// </summary>
    public static HotFixFileInfo? Parse(string line)
    {
        var fields = line.Split('|');
        if (fields.Length != 3) DebugUtil.LogE("[Asset File Rerord] format is invalid, please check");
        if (fields.Length < 3) return null;
        var assetName = fields[0];
        var bundleName = fields[2];
        if (!StaysInside(bundleName))
        {
            DebugUtil.LogE($"The asset record of '{assetName}' names the bundle '{bundleName}', which lies outside the content.");
            return null;
        }
        _ = int.TryParse(fields[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out var buildNumber);
        return new(assetName, buildNumber, bundleName);
    }

    /// <summary>
    /// Returns true when a bundle's name cannot lead out of the content folder. The records can come from a download, and the name becomes
    /// part of a file path.
    /// </summary>
    static bool StaysInside(string bundleName)
    {
        if (Path.IsPathRooted(bundleName) || bundleName.Contains(':')) return false;
        return !bundleName.Split('/', '\\').Contains("..");
    }
}
