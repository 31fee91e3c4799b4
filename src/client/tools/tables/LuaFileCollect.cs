namespace Trelm.Tools;

/// <summary>The names of all generated scripts, as their loader reads them.</summary>
public sealed class LuaFileCollect
{
    public List<string> fileNamesList = [];

    public void Add(string name) => fileNamesList.Add(name);
    public void Clear() => fileNamesList.Clear();
}
