namespace Trelm.Shell;

/// <summary>One character of forbidden words, and what may follow it.</summary>
public sealed class SensitiveHashWordEasyNode(char key)
{
    public readonly char key = key;

    /// <summary>By key, each once.</summary>
    public readonly List<SensitiveHashWordEasyNode> childs = [];

    /// <summary>A word ends here; longer ones may go on.</summary>
    public bool isEnd;
}
