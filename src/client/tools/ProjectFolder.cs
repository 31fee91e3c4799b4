namespace Trelm.Tools;

/// <summary>The folder of the designers' project. All file paths of the tools start there.</summary>
public static class ProjectFolder
{
    static ProjectFolder() => App.RunEnded += static () => Path = "";

    /// <summary>Path of the folder. When it is empty, the tools use the working directory.</summary>
    public static string Path { get; set; } = "";

    /// <summary>Returns the path of a file in the project folder.</summary>
    /// <param name="path">Path of the file, relative to the project folder.</param>
    public static string Find(string path) => System.IO.Path.Combine(Path, path);

    /// <summary>Writes a text file below the project folder and logs its full path. The file's own folder must exist.</summary>
    internal static void Save(string path, string text)
    {
        File.WriteAllText(Find(path), text);
        Log.Info("Written: " + System.IO.Path.GetFullPath(Find(path)));
    }
}
