namespace Trelm.Engine.Tests;

public class MeshTests : DrawingTest
{
    /// <summary>Draws a mesh in a new frame, and returns the colour in the middle of the screen.</summary>
    Color Draw(Mesh mesh)
    {
        Graphics.DrawMesh(mesh, Matrix.Identity, Plain(Color.Red));
        GameLoop.Step();
        return Pixel(Width / 2, Height / 2);
    }

    [Fact]
    public void Mesh_can_be_filled_again_after_its_copy_in_memory_was_dropped()
    {
        AddCamera();
        var mesh = Square();
        mesh.Upload(dropCopy: true);
        Assert.True(mesh.Positions.Span.IsEmpty);
        AssertColor(Color.Red, Draw(mesh));
        mesh.Clear();
        AssertColor(Color.Black, Draw(mesh));
        // Fill the mesh with a triangle that reaches from -1 to 1 in both directions.
        mesh.Positions.Set([new(-1f, -1f, 0f), new(0f, 1f, 0f), new(1f, -1f, 0f)]);
        mesh.SetTriangles([0, 1, 2]);
        AssertColor(Color.Red, Draw(mesh));
        Assert.Equal(new Vector3(1f, 1f, 0f), mesh.Bounds.Extents);
    }

    [Fact]
    public void Sub_meshes_have_their_own_materials_and_can_use_more_than_65536_vertices()
    {
        AddCamera();
        var mesh = new Mesh();
        const int first = 70_000;
        var positions = mesh.Positions.Resize(first + 6);
        positions.Clear();
        // Two quads side by side, which share two vertices in the middle.
        ReadOnlySpan<Vector3> corners =
            [new(-1f, -1f, 0f), new(-1f, 1f, 0f), new(0f, 1f, 0f), new(0f, -1f, 0f), new(1f, 1f, 0f), new(1f, -1f, 0f)];
        corners.CopyTo(positions[first..]);
        int[] leftQuad = [first, first + 1, first + 2, first, first + 2, first + 3];
        int[] rightQuad = [first + 3, first + 2, first + 4, first + 3, first + 4, first + 5];
        mesh.SetTriangles(rightQuad, subMesh: 1);
        mesh.SetTriangles(leftQuad, subMesh: 0);
        var renderer = new GameObject("two").Add<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.SharedMaterials = [Plain(Color.Green), Plain(Color.Blue)];
        GameLoop.Step();
        AssertColor(Color.Green, Pixel(Width / 2 - 10, Height / 2));
        AssertColor(Color.Blue, Pixel(Width / 2 + 10, Height / 2));
        Assert.Equal(rightQuad, mesh.GetIndices(1).ToArray());
    }

    [Fact]
    public void SetQuads_makes_a_quad_of_every_four_vertices()
    {
        var mesh = new Mesh();
        mesh.Positions.Resize(12);
        // The first of the three quads belongs to sub-mesh 0, the other two to sub-mesh 1.
        mesh.SetQuads(..1);
        mesh.SetQuads(1.., subMesh: 1);
        Assert.Equal([0, 1, 2, 0, 2, 3], mesh.GetIndices().ToArray());
        Assert.Equal([4, 5, 6, 4, 6, 7, 8, 9, 10, 8, 10, 11], mesh.GetIndices(1).ToArray());
    }

    [Fact]
    public void Mesh_with_an_index_beyond_its_vertices_is_logged_once_and_not_drawn()
    {
        AddCamera();
        var mesh = Square();
        // The square has only the vertices 0 to 3.
        mesh.SetTriangles([0, 1, 4]);
        AssertColor(Color.Black, Draw(mesh));
        AssertColor(Color.Black, Draw(mesh));
        Assert.Contains("square", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void Computed_normals_point_to_the_viewer_and_tangents_in_the_direction_of_u()
    {
        var mesh = Square();
        mesh.RecalculateNormals();
        mesh.RecalculateTangents();
        Assert.All(mesh.Normals.Span.ToArray(), normal => Assert.Equal(-Vector3.UnitZ, normal));
        Assert.All(mesh.Tangents.Span.ToArray(), tangent => Assert.Equal(Vector3.UnitX, new(tangent.X, tangent.Y, tangent.Z)));
    }

    [Fact]
    public void Each_instance_has_its_own_position_and_shader_values()
    {
        AddCamera();
        Matrix[] places =
        [
            Matrix.Translate(new(-0.5f, 0f, 0f)),
            Matrix.Place(new(0.5f, 0f, 0f), Rotation.Euler(0f, 0f, 45f), Vector3.One),
            // The third instance is outside the picture.
            Matrix.Translate(new(0f, 5f, 0f)),
        ];
        var block = new PropertyBlock();
        block.SetVectors("_Color", [Color.Green, Color.Blue, Color.White]);
        Graphics.DrawInstances(Square(0.5f), places, Plain(Color.Red), block);
        // Matrices and values were copied, so changing them has no effect.
        block.Clear();
        places.AsSpan().Clear();
        GameLoop.Step();
        AssertColor(Color.Green, PixelAt(-0.5f, 0f));
        AssertColor(Color.Blue, PixelAt(0.5f, 0f));
        // The blue square stands on one of its corners. So it reaches up to 0.35, while the green one reaches only up to 0.25.
        AssertColor(Color.Blue, PixelAt(0.5f, 0.3125f));

        // Without values for each instance, all of them have the colour of the material.
        Graphics.DrawInstances(Square(0.5f), [Matrix.Identity, Matrix.Identity], Plain(Color.Yellow));
        GameLoop.Step();
        AssertColor(Color.Yellow, Pixel(Width / 2, Height / 2));

        // Draw more instances than the usual size of the value buffer allows. All but the last have a size of zero.
        places = new Matrix[100_000];
        places[^1] = Matrix.Identity;
        Graphics.DrawInstances(Square(0.5f), places, Plain(Color.Red));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void A_skinned_mesh_follows_its_bones()
    {
        AddCamera();
        var mesh = Square(0.5f);
        // The first two corners are on the left and follow bone 0. The other two are on the right and follow bone 1.
        mesh.Bones.Set([new(0f), new(0f), new(1f, 0f, 0f, 0f), new(1f, 0f, 0f, 0f)]);
        mesh.Weights.Set([Vector4.UnitX, Vector4.UnitX, Vector4.UnitX, Vector4.UnitX]);
        mesh.BindPoses = [Matrix.Identity, Matrix.Identity];
        var renderer = new GameObject("skinned").Add<SkinnedMeshRenderer>();
        Transform left = new GameObject("left").Transform, right = new GameObject("right").Transform;
        renderer.Mesh = mesh;
        renderer.SharedMaterial = Plain(Color.Red);
        renderer.Bones = [left, right];
        GameLoop.Step();
        AssertColor(Color.Black, PixelAt(0.625f, 0f));
        // The right side of the square moves with its bone, from 0.25 to 0.75. The left side stays where it is.
        right.Position = new(0.5f, 0f, 0f);
        GameLoop.Step();
        AssertColor(Color.Red, PixelAt(0.625f, 0f));
        AssertColor(Color.Red, Pixel(Width / 2 - 10, Height / 2));
    }

    [Fact]
    public void Sprite_meshes_with_a_higher_sorting_order_cover_the_others()
    {
        AddCamera();
        SpriteMeshInstance Add(Color color, int order)
        {
            var piece = new GameObject("piece").Add<SpriteMeshInstance>();
            piece.SpriteMesh = new() { Mesh = Square() };
            piece.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored"));
            piece.Color = color;
            piece.SortingOrder = order;
            return piece;
        }
        SpriteMeshInstance red = Add(Color.Red, order: 2), green = Add(Color.Green, order: 1);
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
        // Now the order of the red piece is lower than that of the green one.
        red.SortingOrder = 0;
        GameLoop.Step();
        AssertColor(Color.Green, Pixel(Width / 2, Height / 2));
        // Without its mesh, the green piece disappears.
        green.SpriteMesh = null;
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void Light_only_reaches_surfaces_that_face_it()
    {
        AddCamera();
        var sun = new GameObject("sun").Add<Light>();
        sun.Color = Color.Red;
        sun.Intensity = 0.5f;
        var mesh = Square();
        mesh.RecalculateNormals();
        Color Lit()
        {
            Graphics.DrawMesh(mesh, Matrix.Identity, new(Shader.Find("Lit")));
            GameLoop.Step();
            return Pixel(Width / 2, Height / 2);
        }
        // At first, the light shines in the direction in which the camera looks, so it reaches the visible side. Then it is turned around.
        var facing = Lit();
        sun.Transform.Rotation = Rotation.Euler(0f, 180f, 0f);
        var away = Lit();
        // The red light adds its intensity to the ambient light, and only to the red channel.
        Assert.Equal(0.5f, facing.R - away.R, 0.01f);
        Assert.Equal(away.G, facing.G);
    }
}
