namespace Trelm.Shell;

/// <summary>A node in the tree of forbidden words: one character, and the characters that can follow it.</summary>
public sealed class SensitiveHashWordEasyNode(char key)
{
    public readonly char key = key;

    /// <summary>The nodes of the characters that can follow, sorted by key and without duplicates.</summary>
    public readonly List<SensitiveHashWordEasyNode> childs = [];

    /// <summary>True when a forbidden word ends with this character. Longer words may continue.</summary>
    public bool isEnd;
}
