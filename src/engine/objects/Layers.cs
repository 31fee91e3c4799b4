namespace Trelm.Engine;

/// <summary>The names of the 32 layers; the game defines them once at its start.</summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    /// <summary>A mask that contains all layers.</summary>
    public const int All = -1;

    public static void Define(int index, string name) => names[index] = name;

    /// <summary>Returns the index of a layer, or -1 if none has this name.</summary>
    public static int IndexOf(string name) => Array.IndexOf(names, name);
}
