namespace Trelm.Engine;

/// <summary>The names of the 32 layers; the game defines them once at its start.</summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    /// <summary>All layers as a mask.</summary>
    public const int All = -1;

    public static void Define(int index, string name) => names[index] = name;

    /// <summary>-1 for a name that no layer has.</summary>
    public static int IndexOf(string name) => Array.IndexOf(names, name);
}
