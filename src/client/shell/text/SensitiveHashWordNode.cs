using Trelm.Content;

namespace Trelm.Shell;

/// <summary>Finds forbidden words in texts. The words are stored in a tree that has one node per character.</summary>
/// <remarks>If one word is the beginning of another, such as "ab" and "abc", the shorter one is found only at the end of a text.</remarks>
public sealed class SensitiveHashWordNode
{
    const string ListPath = "assets/trelm/hotfixresources/prefabs/text/sensitivewords01.txt";

    static readonly string[] lineBreaks = ["\r\n", "\n\r", "\n", "\r"];

    readonly SensitiveHashWordEasyNode topNode = new('\0');

    /// <summary>Loads the word list of the installed content. Each line is one word; spaces are part of it.</summary>
    public static SensitiveHashWordNode Load()
    {
        var words = new SensitiveHashWordNode();
        if (ResourcesMgr.Instance.Load<TextAsset>(ListPath, autoRef: false) is { } list) words.AddLines(list.Text);
        return words;
    }

    /// <summary>Adds the words of a list, one from each line.</summary>
    public void AddLines(string text)
    {
        foreach (var word in text.Split(lineBreaks, StringSplitOptions.RemoveEmptyEntries)) AddRootNode(word.ToLowerInvariant());
    }

    /// <summary>Adds a word to the tree. It must be in lower case, because texts are searched in lower case.</summary>
    public void AddRootNode(ReadOnlySpan<char> word)
    {
        if (word.IsEmpty) return;
        var node = topNode;
        foreach (var character in word)
        {
            var index = Search(node.childs, character);
            if (index < 0)
            {
                // The character is missing. The complement of the result is the index where it has to be inserted.
                index = ~index;
                node.childs.Insert(index, new(character));
            }
            node = node.childs[index];
        }
        node.isEnd = true;
    }

    /// <summary>Returns true when the text contains a forbidden word, in upper or lower case.</summary>
    public bool IsIn(string text)
    {
        // PERF: Short texts are converted on the stack, which allocates nothing.
        Span<char> lower = text.Length <= 512 ? stackalloc char[text.Length] : new char[text.Length];
        text.AsSpan().ToLowerInvariant(lower);
        for (var start = 0; start < lower.Length; start++)
            if (Check(lower, start) is not null) return true;
        return false;
    }

    /// <summary>
    /// Returns the last node of the forbidden word that starts at this index, or null when there is none. The text must be in lower case.
    /// </summary>
    public SensitiveHashWordEasyNode? Check(ReadOnlySpan<char> text, int start)
    {
        var node = topNode;
        for (var i = start; i < text.Length; i++)
        {
            var index = FindNode(node.childs, text[i]);
            // No word continues with this character. A shorter word that has ended before it does not count: if "ab" and "abc" are
            // forbidden, the text "abx" is allowed. This is the known limit that the remarks of this class describe.
            if (index < 0) return null;
            node = node.childs[index];
            // No character can follow, so the word is complete.
            if (node.childs.Count == 0) return node;
        }
        return node.isEnd ? node : null;
    }

    /// <summary>Returns the index of the node with this key in a sorted list, or -1.</summary>
    public static int FindNode(List<SensitiveHashWordEasyNode> children, char key) => Math.Max(-1, Search(children, key));

    /// <summary>
    /// Returns the index of the node with this key in a sorted list. If it is missing, returns the bitwise complement of the index where it
    /// has to be inserted.
    /// </summary>
    static int Search(List<SensitiveHashWordEasyNode> children, char key)
    {
        var low = 0;
        var high = children.Count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var middleKey = children[middle].key;
            if (middleKey == key) return middle;
            if (middleKey > key) high = middle - 1;
            else low = middle + 1;
        }
        return ~low;
    }
}
