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
        // Half-edges, faces and vertices are given by their index.
        for (var edge = 0; edge < mesh.halfedgeCount; edge++) Assert.Equal(edge, mesh.GetPrevHalfedgeH(mesh.GetNextHalfedgeH(edge)));
        for (var face = 0; face < mesh.faceCount; face++)
            Assert.All(mesh.GetFaceHalfedges(face), edge => Assert.Equal(face, mesh.GetFaceH(edge)));
        for (var vertex = 0; vertex < mesh.vertexCount; vertex++)
        {
            // The opposite of each half-edge that leaves the vertex arrives there.
            var leaving = mesh.GetVertexOHalfedges(vertex);
            Assert.All(leaving, edge => Assert.Equal(vertex, mesh.GetStartVertexH(edge)));
            Assert.Equal(leaving.Select(mesh.GetOppositeHalfedgeH).Order(), mesh.GetVertexIHalfedges(vertex).Order());

            var facesWithVertex = Enumerable.Range(0, mesh.faceCount).Where(face => mesh.GetFaceVertices(face).Contains(vertex));
            Assert.Equal(facesWithVertex, mesh.GetVertexFaces(vertex).Order());

            // IsBoundaryVertex() only looks at the one half-edge that is stored in the vertex. So on the boundary, this has to be a
            // half-edge of the boundary. A vertex without edges also counts as a part of the boundary.
            var isOnBoundary = leaving.Length == 0 || leaving.Any(mesh.IsBoundaryHalfedge);
            Assert.Equal(isOnBoundary, mesh.IsBoundaryVertex(vertex));
        }
    }

    [Fact]
    public void Refined_cube_becomes_a_closed_and_almost_round_body()
    {
        // Each of the cube's six sides is divided into two triangles by a diagonal.
        HalfedgeTest.CreateCube(mesh, 1f);
        Assert.Equal((8, 12 + 6, 6 * 2), (mesh.vertexCount, mesh.edgeCount, mesh.faceCount));

        // Each of the four steps divides every face into four.
        for (var step = 0; step < 4; step++) MeshStage.Refine(mesh);
        Assert.Equal(12 * 4 * 4 * 4 * 4, mesh.faceCount);

        // For each closed body without holes, vertices - edges + faces = 2.
        Assert.Equal(2, mesh.vertexCount - mesh.edgeCount + mesh.faceCount);
        AssertConsistent();
        Assert.All(Enumerable.Range(0, mesh.vertexCount), vertex => Assert.False(mesh.IsBoundaryVertex(vertex)));

        // Refining also smooths the mesh, which pulls the corners of the cube inwards. At first, they are 1.73 away from the centre, and
        // the middle of each side is 1 away. At the end, the distances of all vertices from the centre are similar.
        Assert.All(Enumerable.Range(0, mesh.vertexCount), vertex => Assert.InRange(mesh.GetPoint(vertex).Length(), 0.7f, 1.1f));
    }

    [Fact]
    public void Meshes_with_a_boundary_can_be_refined_as_well()
    {
        // The hexagon consists of six triangles around vertex 0, which lies at the origin. Its corners are at a distance of 2.
        HalfedgeTest.CreateSingleHexagon(mesh, 2f);
        Assert.False(mesh.IsBoundaryVertex(0));
        Assert.True(mesh.Smooth(0, out var center) && center.Length() < 0.0001f);

        // The smoothed position of a corner consists of 6/8 of its own position and 1/8 of the position of each corner next to it.
        Assert.True(mesh.Smooth(1, out var corner));

        // The corner is 2 away from the centre. The corners next to it lie 60 degrees to the side, so in the direction of the first corner,
        // they are only 2 * cos(60 degrees) = 1 away.
        Assert.Equal((6f * 2f + 1f + 1f) / 8f, corner.Length(), 0.0001f);

        // Both steps divide every face into four.
        for (var step = 0; step < 2; step++) MeshStage.Refine(mesh);
        Assert.Equal(6 * 4 * 4, mesh.faceCount);
        AssertConsistent();
    }

    [Theory]
    [InlineData("a side that already belongs to a face", 0, 1, 2)]
    [InlineData("a vertex that is used twice", 2, 3, 2, 1)]
    [InlineData("only two vertices", 0, 3)]
    public void Face_that_does_not_fit_is_refused_and_changes_nothing(string why, params int[] corners)
    {
        Assert.NotEmpty(why);       // The text only names the case in the test results.
        AddVertices(4);
        const int firstFace = 0, secondFace = 1, refused = -1;
        Assert.Equal(firstFace, mesh.AddFace(0, 1, 2));
        Assert.Equal(refused, mesh.AddFace(corners));

        // The mesh still contains only the first triangle.
        Assert.Equal((3, 1), (mesh.edgeCount, mesh.faceCount));
        AssertConsistent();

        // The other side of this triangle is still free.
        Assert.Equal(secondFace, mesh.AddFace(0, 2, 1));
    }

    [Fact]
    public void Faces_around_a_vertex_can_be_added_in_any_order()
    {
        // The methods that go around a vertex visit at most 32 neighbours, and then report an error. Adding faces has no such limit.
        const int maxVisited = 32, neighbours = 40;
        AddVertices(neighbours + 1);

        // Add the triangles around vertex 0: first every second one, and then those in the gaps.
        for (var i = 1; i <= neighbours; i += 2) AddTriangle(i);
        for (var i = 2; i <= neighbours; i += 2) AddTriangle(i);

        // The vertex has an edge to each neighbour, and each neighbour has an edge to the next neighbour.
        Assert.Equal((neighbours + neighbours, false), (mesh.edgeCount, mesh.IsBoundaryVertex(0)));
        Assert.Empty(Errors);

        Assert.Equal(maxVisited, mesh.GetVertexVertices(0).Length);
        Assert.StartsWith("Error: connectivity corrupted: ", Assert.Single(Errors));

        void AddTriangle(int neighbour) => Assert.NotEqual(-1, mesh.AddFace(0, neighbour, neighbour % neighbours + 1));
    }

    [Fact]
    public void Property_values_belong_to_their_own_handle_and_exist_for_new_elements()
    {
        // A vertex that is added later has the default value.
        AddVertices(3);
        VPropH<int> first = new("first"), second = new("second");
        mesh.AddProperty(first);
        mesh.SetProperty(first, handle: 2, value: 7);
        var newVertex = mesh.AddVertex();
        Assert.Equal((7, 0), (mesh.GetProperty(first, handle: 2), mesh.GetProperty(first, newVertex)));

        // The second property takes the index of the removed one. The old handle still contains this index, but must not find the new
        // property.
        mesh.RemoveProperty(first);
        mesh.AddProperty(second);
        Assert.Equal(first.idx, second.idx);
        Assert.Null(mesh.GetProperty(first));
        mesh.RemoveProperty(first);
        Assert.NotNull(mesh.GetProperty(second));
        Assert.Throws<ArgumentException>(() => mesh.GetProperty(first, handle: 0));

        // Edges that are added later have values as well.
        EPropH<float> length = new("length");
        mesh.AddProperty(length);
        mesh.AddFace(0, 1, 2);
        mesh.SetProperty(length, handle: 2, value: 1.5f);
        Assert.Equal(1.5f, mesh.GetProperty(length, handle: 2));

        // Clearing the mesh removes all vertices, but not the properties. So a new vertex has the default value of the second property.
        mesh.Clear();
        mesh.AddVertex();
        Assert.Equal(0, mesh.GetProperty(second, handle: 0));
    }

    [Theory]
    [InlineData(0, 0f, 0f)]
    [InlineData(1, 1f - 15f / 64f, 15f / 64f)]
    [InlineData(3, 1f - 36f / 64f, 36f / 64f / 3f)]
    [InlineData(6, 1f - 24f / 64f, 24f / 64f / 6f)]
    [InlineData(20, 0.75047988f, 0.012476007f)]     // Here t is about 4.9.
    public void Weights_for_smoothing_depend_on_the_number_of_neighbours(int neighbours, float self, float each)
    {
        // All neighbours together have the weight (40 - t * t) / 64, with t = 3 + 2 * cos(360 degrees / neighbours). So t is 5 for a single
        // neighbour, 2 for three, and 4 for six. The vertex itself has the rest of the weight. Without neighbours, there is nothing to
        // smooth, and both weights are 0.
        const int maxNeighbours = 20;
        Assert.Equal(maxNeighbours + 1, SmoothUtils.loopWeights.Count);
        Assert.Equal(self, SmoothUtils.loopWeights[neighbours].first, 0.000001f);
        Assert.Equal(each, SmoothUtils.loopWeights[neighbours].second, 0.000001f);
    }
}
