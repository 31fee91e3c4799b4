namespace Trelm.Tools;

/// <summary>The names of all generated scripts. This object is saved as a JSON file.</summary>
public sealed class LuaFileCollect
{
    public List<string> fileNamesList = [];

    public void Add(string name) => fileNamesList.Add(name);
    public void Clear() => fileNamesList.Clear();
}
