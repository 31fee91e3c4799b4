using Trelm.Engine.Tests;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class TextureExtensionTests : DrawingTest
{
    /// <summary>A shader that mixes the colours on both sides of each pixel, at a distance of "_Offset" pixels.</summary>
    const string Blur = """
        {
            "name": "Test/Blur", "depthTest": "off", "depthWrite": false, "cull": "off",
            "properties": { "_MainTex": "white", "_Offset": 0 },
            "passes": [{ "name": "down" }, { "name": "up" }]
        }
        VARYING vec2 uv;

        #vertex
        void main()
        {
            uv = uv0.xy;
            gl_Position = toClip(position);
        }

        #fragment
        uniform sampler2D _MainTex;
        uniform float _Offset;

        void main()
        {
            vec2 reach = _Offset / vec2(textureSize(_MainTex, 0));
            result = (texture(_MainTex, uv + reach) + texture(_MainTex, uv - reach)) / 2.0;
        }
        """;

    /// <summary>Creates a texture of 32 x 32 pixels, whose left half is black and whose right half is white.</summary>
    static RenderTexture Halves()
    {
        const int Size = 32;
        Texture2D halves = new(Size, Size);
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++) halves.SetPixel(x, y, x < Size / 2 ? Color.Black : Color.White);
        halves.Apply();
        RenderTexture target = new(Size, Size);
        Graphics.Blit(halves, target);
        return target;
    }

    [Fact]
    public void A_blur_softens_an_edge_both_directly_and_with_a_command_buffer()
    {
        Material material = new(Shader.Load(System.Text.Encoding.UTF8.GetBytes(Blur), "blur.shader"));
        RenderTexture direct = Halves(), recorded = Halves();
        TextureExtension.BlurTextureDual(direct, pixelRadius: 1f, iterCount: 2, material, cb: null);

        // Recording the commands does not change the texture yet. Its right half is still white from the edge on.
        CommandBuffer commands = new();
        TextureExtension.BlurTextureDual(recorded, pixelRadius: 1f, iterCount: 2, material, commands);
        AssertColor(Color.White, Shot(recorded).GetPixel(16, 16));
        Graphics.Execute(commands);

        foreach (var picture in new[] { Shot(direct), Shot(recorded) })
        {
            AssertColor(Color.Black, picture.GetPixel(1, 16));
            AssertColor(Color.White, picture.GetPixel(30, 16));
            // Near the edge in the middle, black and white are mixed.
            Assert.InRange(picture.GetPixel(14, 16).R, 0.1f, 0.5f);
            Assert.InRange(picture.GetPixel(17, 16).R, 0.5f, 0.9f);
        }
    }
}
