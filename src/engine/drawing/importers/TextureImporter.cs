namespace Trelm.Engine;

/// <summary>Reads picture files as textures.</summary>
sealed class TextureImporter : IImporter
{
    /// <summary>The import options of a picture.</summary>
    sealed class Options
    {
        public TextureFilter Filter = TextureFilter.Bilinear;
        public TextureWrap Wrap = TextureWrap.Repeat;
        public bool Mips = false;

        /// <summary>True to keep the texels in memory, so that the game can read them.</summary>
        public bool Readable = false;
    }

    public string Kind => "texture";
    public IReadOnlyList<string> Extensions => [".png", ".jpg", ".jpeg"];

    /// <summary>Decodes the picture, and returns the function that makes the texture from it on the main thread.</summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        var picture = PictureFile.Read(file.Bytes) ?? throw new InvalidDataException("it is not a complete PNG or JPEG picture");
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
