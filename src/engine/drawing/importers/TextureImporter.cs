namespace Trelm.Engine;

/// <summary>Reads picture files as textures.</summary>
sealed class TextureImporter : IImporter
{
    /// <summary>The import options of a picture.</summary>
    sealed class Options
    {
        public TextureFilter Filter = TextureFilter.Bilinear;
        public TextureWrap Wrap = TextureWrap.Repeat;
        public bool Mips = false, Readable = false;
    }

    public string Kind => "texture";
    public IReadOnlyList<string> Extensions => [".png", ".jpg", ".jpeg"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var picture = PictureFile.Read(file.Bytes) ?? throw new InvalidDataException("it is no PNG or JPEG picture, or it breaks off");
        file.Size = picture.Pixels.Length;
        var options = file.Options<Options>();
        return () =>
        {
            var texture = new Texture2D(picture, options.Mips) { Filter = options.Filter, Wrap = options.Wrap };
            texture.Apply(dropCopy: !options.Readable);
            // Upload the texture now, while the game is loading, and not in the frame that first shows it.
            if (GlDevice.Current is { } device) texture.Upload(device);
            return texture;
        };
    }

    public EngineObject? Find(string name) => Texture2D.Named(name);
}
