namespace Trelm.Engine;

/// <summary>
/// The names of the 32 layers. Each object is in one layer, and a camera can draw some layers only. The game defines the names when it
/// starts.
/// </summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    /// <summary>The mask that contains all layers. Bit n of a mask stands for layer n.</summary>
    public const int All = -1;

    public static void Define(int index, string name) => names[index] = name;

    /// <summary>Returns the index of a layer, or -1 if none has this name.</summary>
    public static int IndexOf(string name) => Array.IndexOf(names, name);
}
