using Trelm.Battle;
using Trelm.Engine.Tests;

namespace Trelm.Tests;

/// <summary>Draws the flag of a village.</summary>
public sealed class VillageFlagTests : DrawingTest
{
    /// <summary>A shader that multiplies the picture of the flag by its background colour.</summary>
    static ReadOnlySpan<byte> Cloth => """
        { "name": "Cloth", "properties": { "_LogoTex": "white", "_TintCol": [1, 1, 1, 1] } }
        #vertex
        void main() { gl_Position = toClip(localPosition); }
        #fragment
        uniform sampler2D _LogoTex;
        uniform vec4 _TintCol;
        void main() { result = texture(_LogoTex, vec2(0.5)) * _TintCol; }
        """u8;

    [Fact]
    public void Flag_shows_the_emblem_and_the_colour_of_the_owner()
    {
        AddCamera();
        var cloth = new GameObject("cloth").Add<MeshRenderer>(static made =>
        {
            made.Mesh = Square();
            made.SharedMaterial = new(Shader.Load(Cloth, "cloth.shader")!);
        });
        Texture2D emblem = new(1, 1);
        emblem.SetPixel(0, 0, Color.Red);
        emblem.Apply();
        new GameObject("village").Add<ProduceVillageAnimCtrl>(village => village.m_rdFlag = cloth).SetVillageFlag(emblem, Color.Grey);
        GameLoop.Step();
        // The red emblem is multiplied by the grey background colour.
        AssertColor(new(0.5f, 0f, 0f), Pixel(Width / 2, Height / 2));
    }
}
