namespace Trelm.Engine;

/// <summary>Reads lists of shader variants to warm up: [{"shader": name or path, "keywords": [...], "instanced": true}, ...].</summary>
sealed class ShaderVariantsImporter : IImporter
{
    /// <summary>An entry of the file.</summary>
    sealed class Variant
    {
        public Shader? Shader = null;
        public string[] Keywords = [];
        public bool Instanced = false;
    }

    public string Kind => "shader variants";
    public IReadOnlyList<string> Extensions => [".shadervariants"];

    /// <summary>Parses the JSON, and returns the function that makes the list on the main thread. Missing shaders are left out.</summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () =>
        {
            var variants = new ShaderVariants();
            foreach (var variant in file.Read<Variant[]>(root)!)
                if (variant.Shader != null) variants.Variants.Add(new(variant.Shader.Name, variant.Keywords, variant.Instanced));
            return variants;
        };
    }
}
