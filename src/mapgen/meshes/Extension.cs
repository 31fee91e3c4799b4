namespace HalfedgeDS;

/// <summary>Extension methods for the handles of mesh elements.</summary>
public static class Extension
{
    public static bool isValidHandle(this int h) => h >= 0;
}
