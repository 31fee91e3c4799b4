using HalfedgeDS;
using HalfedgeDS.Smooth;
using HalfedgeDS.Test;
using Trelm.Sample.Tour;

namespace Trelm.Tests;

/// <summary>Tests the half-edge mesh: adding faces, refining meshes, and properties of the elements.</summary>
public sealed class PolyMeshTests : RunTest
{
    readonly PolyMesh mesh = new();

    /// <summary>Adds vertices on a curve, so that no three of them lie on a line.</summary>
    void AddVertices(int count)
    {
        for (var i = 0; i < count; i++) mesh.AddVertex(new(i, i * i, 0f));
    }

    /// <summary>
    /// Checks that all links between the elements are consistent, and that each vertex on the boundary refers to a half-edge there.
    /// </summary>
    void AssertConsistent()
    {
        for (var h = 0; h < mesh.halfedgeCount; h++) Assert.Equal(h, mesh.GetPrevHalfedgeH(mesh.GetNextHalfedgeH(h)));
        for (var fh = 0; fh < mesh.faceCount; fh++) Assert.All(mesh.GetFaceHalfedges(fh), h => Assert.Equal(fh, mesh.GetFaceH(h)));
        for (var vh = 0; vh < mesh.vertexCount; vh++)
        {
            var leaving = mesh.GetVertexOHalfedges(vh);
            Assert.All(leaving, h => Assert.Equal(vh, mesh.GetStartVertexH(h)));
            Assert.Equal(leaving.Select(static h => h ^ 1).Order(), mesh.GetVertexIHalfedges(vh).Order());
            var facesWithVertex = Enumerable.Range(0, mesh.faceCount).Where(fh => mesh.GetFaceVertices(fh).Contains(vh));
            Assert.Equal(facesWithVertex, mesh.GetVertexFaces(vh).Order());
            Assert.Equal(leaving.Length == 0 || leaving.Any(mesh.IsBoundaryHalfedge), mesh.IsBoundaryVertex(vh));
        }
    }

    [Fact]
    public void Refined_cube_becomes_a_closed_and_almost_round_body()
    {
        HalfedgeTest.CreateCube(mesh, 1f);
        Assert.Equal((8, 18, 12), (mesh.vertexCount, mesh.edgeCount, mesh.faceCount));
        for (var step = 0; step < 4; step++) MeshStage.Refine(mesh);
        // For each closed body without holes, vertices - edges + faces = 2.
        Assert.Equal((3072, 2), (mesh.faceCount, mesh.vertexCount - mesh.edgeCount + mesh.faceCount));
        AssertConsistent();
        Assert.All(Enumerable.Range(0, mesh.vertexCount), vh => Assert.False(mesh.IsBoundaryVertex(vh)));
        Assert.All(Enumerable.Range(0, mesh.vertexCount), vh => Assert.InRange(mesh.GetPoint(vh).Length(), 0.7f, 1.1f));
    }

    [Fact]
    public void Meshes_with_a_boundary_can_be_refined_as_well()
    {
        HalfedgeTest.CreateSingleHexagon(mesh, 2f);
        Assert.False(mesh.IsBoundaryVertex(0));
        Assert.True(mesh.Smooth(0, out var center) && center.Length() < 0.0001f);
        Assert.True(mesh.Smooth(1, out var corner));
        Assert.Equal(1.75f, corner.Length(), 0.0001f);
        for (var step = 0; step < 2; step++) MeshStage.Refine(mesh);
        Assert.Equal(96, mesh.faceCount);
        AssertConsistent();
    }

    [Theory]
    [InlineData("a side that already belongs to a face", 0, 1, 2)]
    [InlineData("a vertex that is used twice", 2, 3, 2, 1)]
    [InlineData("only two vertices", 0, 3)]
    public void Face_that_does_not_fit_is_refused_and_changes_nothing(string why, params int[] corners)
    {
        Assert.NotEmpty(why);
        AddVertices(4);
        Assert.Equal(0, mesh.AddFace(0, 1, 2));
        Assert.Equal(-1, mesh.AddFace(corners));
        Assert.Equal((3, 1), (mesh.edgeCount, mesh.faceCount));
        AssertConsistent();
        Assert.Equal(1, mesh.AddFace(0, 2, 1));
    }

    [Fact]
    public void Faces_around_a_vertex_can_be_added_in_any_order()
    {
        // More neighbours than the methods that go around a vertex visit before they report an error.
        const int neighbours = 40;
        AddVertices(neighbours + 1);
        for (var odd = 1; odd >= 0; odd--)
            for (var i = 1; i <= neighbours; i++)
                if (i % 2 == odd) Assert.NotEqual(-1, mesh.AddFace(0, i, i % neighbours + 1));
        Assert.Equal((2 * neighbours, false), (mesh.edgeCount, mesh.IsBoundaryVertex(0)));
        Assert.Empty(Errors);
        Assert.Equal(32, mesh.GetVertexVertices(0).Length);
        Assert.StartsWith("Error: connectivity corrupted: ", Assert.Single(Errors));
    }

    [Fact]
    public void Property_values_belong_to_their_own_handle_and_exist_for_new_elements()
    {
        AddVertices(3);
        VPropH<int> first = new("first"), second = new("second");
        mesh.AddProperty(first);
        mesh.SetProperty(first, 2, 7);
        mesh.AddVertex();
        Assert.Equal((7, 0), (mesh.GetProperty(first, 2), mesh.GetProperty(first, 3)));
        mesh.RemoveProperty(first);
        mesh.AddProperty(second);
        Assert.Equal(first.idx, second.idx);
        Assert.Null(mesh.GetProperty(first));
        mesh.RemoveProperty(first);
        Assert.NotNull(mesh.GetProperty(second));
        Assert.Throws<ArgumentException>(() => mesh.GetProperty(first, 0));
        EPropH<float> length = new("length");
        mesh.AddProperty(length);
        mesh.AddFace(0, 1, 2);
        mesh.SetProperty(length, 2, 1.5f);
        Assert.Equal(1.5f, mesh.GetProperty(length, 2));
        mesh.Clear();
        mesh.AddVertex();
        Assert.Equal(0, mesh.GetProperty(second, 0));
    }

    [Theory]
    [InlineData(0, 0f, 0f)]
    [InlineData(1, 0.765625f, 0.234375f)]
    [InlineData(3, 0.4375f, 0.1875f)]
    [InlineData(6, 0.625f, 0.0625f)]
    [InlineData(20, 0.75047988f, 0.012476007f)]
    public void Weights_for_smoothing_depend_on_the_number_of_neighbours(int neighbours, float self, float each)
    {
        Assert.Equal(21, SmoothUtils.loopWeights.Count);
        Assert.Equal(self, SmoothUtils.loopWeights[neighbours].first, 0.000001f);
        Assert.Equal(each, SmoothUtils.loopWeights[neighbours].second, 0.000001f);
    }
}
