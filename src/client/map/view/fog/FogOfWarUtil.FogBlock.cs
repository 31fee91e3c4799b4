namespace Trelm.Map;

public static partial class FogOfWarUtil
{
    /// <summary>Which blocks of a map's fog must be drawn anew.</summary>
    public sealed class FogBlock;
}
