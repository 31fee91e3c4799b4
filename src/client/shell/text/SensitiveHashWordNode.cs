namespace Trelm.Shell;

/// <summary>A tree of forbidden words, by character.</summary>
public sealed class SensitiveHashWordNode
{
    public static SensitiveHashWordNode? Load() => null;
}
