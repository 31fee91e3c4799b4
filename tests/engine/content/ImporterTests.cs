using System.Runtime.InteropServices;
using System.Text;

namespace Trelm.Engine.Tests;

public class ImporterTests : ContentFixture
{
    static byte[] Picture()
    {
        var picture = new Texture2D(2, 2);
        picture.SetPixels([Color.Red, Color.Green, Color.Blue, Color.White]);
        return picture.EncodePng();
    }

    [Fact]
    public void A_material_names_its_shader_and_pictures()
    {
        var bundle = Open("a", ("assets/a.png", Picture()), ("assets/a.mat", """
            { "shader": "Unlit/Texture", "queue": 3100, "keywords": ["FAST"], "_MainTex": "./a.png", "_Color": "#FF0000", "_Size": 2.5, "_Wave": [1, 2] }
            """u8.ToArray()));
        var material = bundle.Load<Material>("assets/a.mat")!;
        Assert.Empty(Errors);
        Assert.Equal(("Unlit/Texture", 3100, true, Color.Red, 2.5f, new Vector4(1, 2, 0, 0)),
            (material.Shader!.Name, material.RenderQueue, material.IsKeywordEnabled("FAST"), material.Color, material.GetFloat("_Size"), material.GetVector("_Wave")));
        Assert.Same(bundle.Load<Texture2D>("assets/a.png"), material.MainTexture);
        Assert.Equal((2, 2), (material.MainTexture!.Width, material.MainTexture.Height));
    }

    [Fact]
    public void A_shader_takes_in_texts_of_other_bundles()
    {
        Open("common", ("assets/common/noise.glsl", "float noise();"));
        var bundle = Open("a", ("assets/sea/a.shader", """{ "name": "Sea/A", "include": ["../common/noise.glsl"] }"""), ("assets/sea/b.shader", """{ "name": "Sea/B", "include": ["./none.glsl"] }"""));
        Assert.Equal(["assets/common/noise.glsl"], Importers.ReferencesOf(new("assets/sea/a.shader", "shader"), """{ "name": "Sea/A", "include": ["../common/noise.glsl"] }"""u8.ToArray()));
        Assert.Contains("float noise();", bundle.Load<Shader>("assets/sea/a.shader")!.Source.Compose("vertex", "", []));
        Assert.Null(bundle.Load<Shader>("assets/sea/b.shader"));
        Assert.Contains("./none.glsl", Assert.Single(Errors));
    }

    [Fact]
    public void A_damaged_picture_gives_none()
    {
        var bundle = Open("a", ("assets/a.png", Picture()[..60]));
        Assert.Null(bundle.Load<Texture2D>("assets/a.png"));
        Assert.Contains("'assets/a.png'", Assert.Single(Errors));
    }

    [Fact]
    public void A_model_is_mirrored_into_our_space()
    {
        // one triangle that faces the reader of the file, on a bone that stands at x = 5 and is turned about y
        var bundle = Open("a", ("assets/flag.glb", Model("""
            {
              "asset": { "version": "2.0" }, "scene": 0, "scenes": [{ "nodes": [0, 1] }],
              "nodes": [{ "name": "Cloth", "mesh": 0, "skin": 0 }, { "name": "Pole", "translation": [5, 1, 2], "rotation": [0, 0.70710678, 0, 0.70710678] }],
              "skins": [{ "joints": [1], "inverseBindMatrices": 3 }],
              "materials": [{ "name": "Red", "pbrMetallicRoughness": { "baseColorFactor": [1, 0, 0, 1] } }],
              "meshes": [{ "name": "Cloth", "primitives": [{ "attributes": { "POSITION": 0, "TEXCOORD_0": 1, "JOINTS_0": 2, "WEIGHTS_0": 4 }, "material": 0 }] }],
              "buffers": [{ "byteLength": 184 }],
              "bufferViews": [
                { "buffer": 0, "byteOffset": 0, "byteLength": 36 }, { "buffer": 0, "byteOffset": 36, "byteLength": 24 }, { "buffer": 0, "byteOffset": 60, "byteLength": 12 },
                { "buffer": 0, "byteOffset": 72, "byteLength": 64 }, { "buffer": 0, "byteOffset": 136, "byteLength": 48 }],
              "accessors": [
                { "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 1, 0] }, { "bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC2" },
                { "bufferView": 2, "componentType": 5121, "count": 3, "type": "VEC4" }, { "bufferView": 3, "componentType": 5126, "count": 1, "type": "MAT4" },
                { "bufferView": 4, "componentType": 5126, "count": 3, "type": "VEC4" }]
            }
            """,
            [0, 0, 0, 1, 0, 0, 0, 1, 0, /* uv */ 0, 0, 1, 0, 0, 1, /* joints */ 0, 0, 0, /* bind */ 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -5, 0, 0, 1, /* weights */ 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0])));
        var template = bundle.Load<GameObject>("assets/flag.glb");
        Assert.Empty(Errors);
        var skin = template!.Transform.Find("Cloth")!.Get<SkinnedMeshRenderer>()!;
        var mesh = skin.Mesh!;
        Assert.Equal([new(0, 0, 0), new(-1, 0, 0), new Vector3(0, 1, 0)], mesh.Positions.Span.ToArray());
        Assert.Equal([0, 2, 1], mesh.GetIndices().ToArray());
        Assert.Equal(new Vector3(0, 0, 1), mesh.Normals.Span[0]);
        Assert.Equal(new Vector2(0, 1), mesh.Uv0.Span[0]);
        Assert.Equal((new Vector3(5, 0, 0), "Red", Color.Red), (mesh.BindPoses[0].Translation, skin.SharedMaterial!.Name, skin.SharedMaterial.Color));
        var pole = skin.Bones[0]!;
        Assert.Equal((new Vector3(-5, 1, 2), "Pole"), (pole.LocalPosition, pole.Name));
        Assert.Equal(270f, pole.LocalEuler.Y, 2);
        Assert.Same(mesh, bundle.Load<Mesh>("assets/flag.glb#cloth"));
    }

    static byte[] Model(string json, float[] data)
    {
        var text = Encoding.UTF8.GetBytes(json);
        Array.Resize(ref text, (text.Length + 3) / 4 * 4);
        text.AsSpan().Replace((byte)0, (byte)' ');
        var binary = MemoryMarshal.AsBytes(data.AsSpan());
        using var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        foreach (var word in (uint[])[0x46546C67, 2, (uint)(28 + text.Length + binary.Length), (uint)text.Length, 0x4E4F534A]) writer.Write(word);
        writer.Write(text);
        writer.Write(binary.Length);
        writer.Write(0x004E4942);
        writer.Write(binary);
        return output.ToArray();
    }
}
