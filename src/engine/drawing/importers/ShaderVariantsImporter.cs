namespace Trelm.Engine;

/// <summary>Reads lists of shader variants to warm up.</summary>
sealed class ShaderVariantsImporter : IImporter
{
    public string Kind => "shader variants";
    public IReadOnlyList<string> Extensions => [".shadervariants"];

    public Func<EngineObject?> Read(AssetFile file) => () => ShaderVariants.Load(file.Bytes, file.Path);
}
