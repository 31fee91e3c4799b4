namespace Trelm.Engine;

/// <summary>Reads render textures: {"width": 512, "height": 512}.</summary>
sealed class RenderTextureImporter : IImporter
{
    public string Kind => "rendertexture";
    public IReadOnlyList<string> Extensions => [".rendertexture"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var (width, height) = (file.Json.GetProperty("width").GetInt32(), file.Json.GetProperty("height").GetInt32());
        return () => new RenderTexture(width, height);
    }
}
