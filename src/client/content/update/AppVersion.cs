using System.Globalization;

namespace Trelm.Content;

/// <summary>
/// Version of the installed package together with the revision that patches have reached, written as "game.major.minor.revision".
/// </summary>
public struct AppVersion : IEquatable<AppVersion>, IComparable<AppVersion>
{
    /// <summary>The version 0.0.0.0, which stands for a missing or unreadable version.</summary>
    public static readonly AppVersion InitVersion;

    public int GameVersion;
    public int MajorVersion;
    public int MinorVersion;
    public int Revision;

    public AppVersion(int gameVersion, int majorVersion, int minorVersion, int revision) =>
        (GameVersion, MajorVersion, MinorVersion, Revision) = (gameVersion, majorVersion, minorVersion, revision);

    /// <summary>Parses a version. Missing or unreadable numbers become 0, and numbers after the fourth are ignored.</summary>
    public AppVersion(string text)
    {
        var parts = text.Split('.');
        (GameVersion, MajorVersion, MinorVersion, Revision) = (Part(0), Part(1), Part(2), Part(3));

        int Part(int index)
        {
            if (index >= parts.Length) return 0;
            var isNumber = int.TryParse(parts[index], NumberStyles.Integer, CultureInfo.InvariantCulture, out var number);
            return isNumber ? number : 0;
        }
    }

    public readonly string GetVersionString() => $"{GameVersion}.{MajorVersion}.{MinorVersion}";
    public readonly string GetVersionStringWithPatch() => $"{GameVersion}.{MajorVersion}.{MinorVersion}.{Revision}";
    public readonly override string ToString() => GetVersionString();

    /// <summary>Returns true when two versions are equal except for their revision.</summary>
    public readonly bool IsSameVersionSame(AppVersion other) =>
        (GameVersion, MajorVersion, MinorVersion) == (other.GameVersion, other.MajorVersion, other.MinorVersion);

    /// <summary>Returns true when all numbers of the version except the revision are 0.</summary>
    public readonly bool IsDebugVersion() => IsSameVersionSame(InitVersion);
    public readonly int GetVersionCode() => 1;

    /// <summary>Sets the minor version to that of the given version plus one.</summary>
    public void UpdatePatchNumber(AppVersion version) => MinorVersion = version.MinorVersion + 1;

    public readonly int CompareTo(AppVersion other)
    {
        var numbers = (GameVersion, MajorVersion, MinorVersion, Revision);
        var otherNumbers = (other.GameVersion, other.MajorVersion, other.MinorVersion, other.Revision);
        return numbers.CompareTo(otherNumbers);
    }

    public readonly bool Equals(AppVersion other) => CompareTo(other) == 0;
    public readonly override bool Equals(object? other) => other is AppVersion version && Equals(version);
    public readonly override int GetHashCode() => HashCode.Combine(GameVersion, MajorVersion, MinorVersion, Revision);

    public static bool operator ==(AppVersion a, AppVersion b) => a.Equals(b);
    public static bool operator !=(AppVersion a, AppVersion b) => !a.Equals(b);
    public static bool operator >(AppVersion a, AppVersion b) => a.CompareTo(b) > 0;
    public static bool operator <(AppVersion a, AppVersion b) => a.CompareTo(b) < 0;
    public static bool operator >=(AppVersion a, AppVersion b) => a.CompareTo(b) >= 0;
    public static bool operator <=(AppVersion a, AppVersion b) => a.CompareTo(b) <= 0;
}
