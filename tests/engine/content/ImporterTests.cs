using System.Runtime.InteropServices;
using System.Text;

namespace Trelm.Engine.Tests;

public class ImporterTests : ContentFixture
{
    /// <summary>Returns a PNG file with 2 x 2 pixels.</summary>
    static byte[] Picture()
    {
        var picture = new Texture2D(2, 2);
        picture.SetPixels([Color.Red, Color.Green, Color.Blue, Color.White]);
        return picture.EncodePng();
    }

    [Fact]
    public void Material_file_sets_shader_pictures_and_properties()
    {
        var bundle = Open("a", ("assets/a.png", Picture()), ("assets/a.mat", """
            {
              "shader": "Unlit/Texture", "queue": 3100, "keywords": ["FAST"],
              "_MainTex": "./a.png", "_Color": "#FF0000", "_Size": 2.5, "_Wave": [1, 2]
            }
            """u8.ToArray()));
        var material = bundle.Load<Material>("assets/a.mat")!;
        Assert.Empty(Errors);
        Assert.Equal(("Unlit/Texture", 3100, true), (material.Shader!.Name, material.RenderQueue, material.IsKeywordEnabled("FAST")));
        Assert.Equal((Color.Red, 2.5f, new Vector4(1, 2, 0, 0)),
            (material.Color, material.GetFloat("_Size"), material.GetVector("_Wave")));
        Assert.Same(bundle.Load<Texture2D>("assets/a.png"), material.MainTexture);
        Assert.Equal((2, 2), (material.MainTexture!.Width, material.MainTexture.Height));
    }

    [Fact]
    public void Shader_can_include_texts_from_other_bundles()
    {
        Open("common", ("assets/common/noise.glsl", "float noise();"));
        const string shader = """{ "name": "Sea/A", "include": ["../common/noise.glsl"] }""";
        const string shaderWithMissingText = """{ "name": "Sea/B", "include": ["./none.glsl"] }""";
        var bundle = Open("a", ("assets/sea/a.shader", shader), ("assets/sea/b.shader", shaderWithMissingText));
        var references = Importers.ReferencesOf(new("assets/sea/a.shader", "shader"), Encoding.UTF8.GetBytes(shader));
        Assert.Equal(["assets/common/noise.glsl"], references);
        Assert.Contains("float noise();", bundle.Load<Shader>("assets/sea/a.shader")!.Source.Compose("vertex", "", []));
        Assert.Null(bundle.Load<Shader>("assets/sea/b.shader"));
        Assert.Contains("./none.glsl", Assert.Single(Errors));
    }

    [Fact]
    public void Damaged_picture_is_logged_and_not_loaded()
    {
        // The end of the file is missing.
        var bundle = Open("a", ("assets/a.png", Picture()[..60]));
        Assert.Null(bundle.Load<Texture2D>("assets/a.png"));
        Assert.Contains("'assets/a.png'", Assert.Single(Errors));
    }

    [Fact]
    public void Model_is_mirrored_into_the_left_handed_space()
    {
        // A triangle in the x-y plane. Its bone is at x = 5 and is rotated by 90 degrees about the y axis.
        var bundle = Open("a", ("assets/flag.glb", Model("""
            {
              "asset": { "version": "2.0" }, "scene": 0, "scenes": [{ "nodes": [0, 1] }],
              "nodes": [
                { "name": "Cloth", "mesh": 0, "skin": 0 },
                { "name": "Pole", "translation": [5, 1, 2], "rotation": [0, 0.70710678, 0, 0.70710678] }],
              "skins": [{ "joints": [1], "inverseBindMatrices": 3 }],
              "materials": [{ "name": "Red", "pbrMetallicRoughness": { "baseColorFactor": [1, 0, 0, 1] } }],
              "meshes": [{
                "name": "Cloth",
                "primitives": [{ "attributes": { "POSITION": 0, "TEXCOORD_0": 1, "JOINTS_0": 2, "WEIGHTS_0": 4 }, "material": 0 }] }],
              "buffers": [{ "byteLength": 184 }],
              "bufferViews": [
                { "buffer": 0, "byteOffset": 0, "byteLength": 36 },
                { "buffer": 0, "byteOffset": 36, "byteLength": 24 },
                { "buffer": 0, "byteOffset": 60, "byteLength": 12 },
                { "buffer": 0, "byteOffset": 72, "byteLength": 64 },
                { "buffer": 0, "byteOffset": 136, "byteLength": 48 }],
              "accessors": [
                { "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 1, 0] },
                { "bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC2" },
                { "bufferView": 2, "componentType": 5121, "count": 3, "type": "VEC4" },
                { "bufferView": 3, "componentType": 5126, "count": 1, "type": "MAT4" },
                { "bufferView": 4, "componentType": 5126, "count": 3, "type": "VEC4" }]
            }
            """,
            [
                0, 0, 0, 1, 0, 0, 0, 1, 0,                           // positions
                0, 0, 1, 0, 0, 1,                                    // texture coordinates
                0, 0, 0,                                             // joints
                1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -5, 0, 0, 1,     // inverse bind matrix
                1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0,                  // weights
            ])));
        var template = bundle.Load<GameObject>("assets/flag.glb");
        Assert.Empty(Errors);
        var skin = template!.Transform.Find("Cloth")!.Get<SkinnedMeshRenderer>()!;
        var mesh = skin.Mesh!;

        // All x coordinates change their sign. This reverses the order of the corners, so the last two are exchanged.
        Assert.Equal([new(0, 0, 0), new(-1, 0, 0), new Vector3(0, 1, 0)], mesh.Positions.Span.ToArray());
        Assert.Equal([0, 2, 1], mesh.GetIndices().ToArray());
        Assert.Equal(new Vector3(0, 0, 1), mesh.Normals.Span[0]);
        // In the file, v counts from the top of a picture. In the engine, it counts from the bottom.
        Assert.Equal(new Vector2(0, 1), mesh.Uv0.Span[0]);
        Assert.Equal(new Vector3(5, 0, 0), mesh.BindPoses[0].Translation);
        Assert.Equal(("Red", Color.Red), (skin.SharedMaterial!.Name, skin.SharedMaterial.Color));

        // The bone is mirrored as well: its position, and the direction of its rotation. A rotation by -90 degrees is one by 270.
        var pole = skin.Bones[0]!;
        Assert.Equal((new Vector3(-5, 1, 2), "Pole"), (pole.LocalPosition, pole.Name));
        Assert.Equal(360f - 90f, pole.LocalEuler.Y, 2);
        Assert.Same(mesh, bundle.Load<Mesh>("assets/flag.glb#cloth"));
    }

    /// <summary>Returns a binary glTF file with this JSON and data.</summary>
    static byte[] Model(string json, float[] data)
    {
        // Pad the JSON with spaces, because its length has to be a multiple of 4 bytes.
        var text = Encoding.UTF8.GetBytes(json);
        Array.Resize(ref text, (text.Length + 3) / 4 * 4);
        text.AsSpan().Replace((byte)0, (byte)' ');
        var binary = MemoryMarshal.AsBytes(data.AsSpan());
        using var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        // The header consists of "glTF", the version and the length of the file. Each of the two parts begins with its length and type.
        const int headerLength = 12, partHeaderLength = 8;
        var fileLength = headerLength + partHeaderLength + text.Length + partHeaderLength + binary.Length;
        foreach (var word in (uint[])[0x46546C67, 2, (uint)fileLength]) writer.Write(word);
        writer.Write(text.Length);
        writer.Write(0x4E4F534A);   // "JSON"
        writer.Write(text);
        writer.Write(binary.Length);
        writer.Write(0x004E4942);   // "BIN"
        writer.Write(binary);
        return output.ToArray();
    }
}
