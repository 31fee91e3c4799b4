namespace Trelm.Map;

/// <summary>Decorations as old files of the map tools pack them: the kind's id below, the steps by which it is turned above.</summary>
public static class ForegroundHelper
{
    /// <summary>Pieces of river bank have this id, or a higher one.</summary>
    public const int riverBankStartID = 7500;

    const int IdMask = 0xffff, AngleShift = 24, AngleMask = 7;

    public static int GetId(int packed) => packed & IdMask;
    public static int GetAngle(int packed) => packed >> AngleShift & AngleMask;
    public static void GetIdAngle(int packed, out int id, out int angle) => (id, angle) = (GetId(packed), GetAngle(packed));
    public static int SetIdAngle(int id, int angle) => id | (angle & AngleMask) << AngleShift;
    public static int SetId(ref int packed, int id) => packed = packed & ~IdMask | id & IdMask;
    public static int SetAngle(ref int packed, int angle) => packed = packed & ~(AngleMask << AngleShift) | (angle & AngleMask) << AngleShift;
    public static int GetRiverBankForegroundID(int id) => id + riverBankStartID;
    public static bool IsForegroundRiverBank(int id) => id >= riverBankStartID;
}
