namespace Trelm.Map;

/// <summary>
/// Packs and unpacks decorations in the format of old map editor files. The lower bits contain the id of the decoration, the upper bits its
/// rotation in steps of 60 degrees.
/// </summary>
public static class ForegroundHelper
{
    /// <summary>Lowest id of a piece of river bank. All other decorations have lower ids.</summary>
    public const int riverBankStartID = 7500;

    const int IdMask = 0xffff, AngleShift = 24, AngleMask = 7;

    public static int GetId(int packed) => packed & IdMask;
    public static int GetAngle(int packed) => packed >> AngleShift & AngleMask;

    public static void GetIdAngle(int packed, out int id, out int angle)
    {
        id = GetId(packed);
        angle = GetAngle(packed);
    }

    /// <summary>Packs the id of a decoration with its rotation in steps of 60 degrees.</summary>
    public static int SetIdAngle(int id, int angle) => id | (angle & AngleMask) << AngleShift;

    /// <summary>Replaces the id in a packed decoration, and returns the new value.</summary>
    public static int SetId(ref int packed, int id) => packed = packed & ~IdMask | id & IdMask;

    /// <summary>Replaces the rotation in a packed decoration, and returns the new value.</summary>
    public static int SetAngle(ref int packed, int angle) =>
        packed = packed & ~(AngleMask << AngleShift) | (angle & AngleMask) << AngleShift;

    /// <summary>Converts the id of a piece of river bank to its id among all decorations.</summary>
    public static int GetRiverBankForegroundID(int id) => id + riverBankStartID;

    /// <summary>Returns true when a decoration is a piece of river bank.</summary>
    public static bool IsForegroundRiverBank(int id) => id >= riverBankStartID;
}
