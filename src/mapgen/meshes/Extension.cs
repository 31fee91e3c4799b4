namespace HalfedgeDS;

/// <summary>What can be asked of the numbers that stand for elements.</summary>
public static class Extension
{
    public static bool isValidHandle(this int h) => h >= 0;
}
