namespace Trelm.UI;

/// <summary>Finds the shaders of the UI by name, first among those of the loaded content and then among those of the engine.</summary>
public static class KivuShaderLoader
{
    static readonly Dictionary<string, Shader?> shaderDict = [];

    /// <summary>The names that were not found, so that the warning about each of them is logged only once.</summary>
    static readonly HashSet<string> unknown = [];

    /// <summary>The asset bundle with the UI shaders.</summary>
    static EngineObject? uiShaderAB;

    static KivuShaderLoader() => App.RunEnded += Reset;

    /// <summary>Registers the shaders of the UI asset bundle. A shader replaces an earlier one of the same name.</summary>
    public static void Init(EngineObject? bundle, Shader[]? shaders)
    {
        uiShaderAB = bundle;
        if (bundle is null) return;
        foreach (var shader in shaders ?? [])
        {
            // Two shaders of the same name are a mistake in the content.
            if (shaderDict.TryGetValue(shader.Name, out var known))
                Log.Error($"Shader Added: {shader.Name} {(known == null ? "NULL" : known.Name)} AB:{bundle.Name}");
            shaderDict[shader.Name] = shader;
        }
    }

    /// <summary>Returns the shader of this name, or null if there is none. An unknown name is searched again at the next call.</summary>
    public static Shader? LoadShader(string name)
    {
        if (shaderDict.TryGetValue(name, out var known) && known != null) return known;
        // The name can be that of a built-in shader. Create these first, unless they exist already.
        WidgetShaders.Register();
        var found = Shader.Find(name);
        if (found != null) shaderDict[name] = found;
        else if (unknown.Add(name)) Log.Warning($"There is no shader '{name}'. A default shader is used instead.");
        return found;
    }

    /// <summary>Removes all registered shaders.</summary>
    public static void Reset() => shaderDict.Clear();
}
