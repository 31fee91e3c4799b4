using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

public sealed class MapTreeCtrlTests : DrawingTest
{
    [Fact]
    public void A_tree_fades_while_figures_stand_in_it()
    {
        AddCamera();
        GameLayers.Define();
        LayerDataMgr.Init();
        var tree = new GameObject("tree") { Layer = LayerDataMgr.layerVegetation };
        var renderer = tree.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterials) = (Square(), [Plain(Color.White)]);
        tree.Add<MapTreeCtrl>();
        tree.Add<SphereCollider>(ball => ball.IsTrigger = true);
        GameObject first = Figure("ColliderInstanced"), second = Figure("ColliderInstanced"), stranger = Figure("");

        stranger.Transform.Position = default;
        Assert.Equal(0f, Alpha());      // no value of its own: it is drawn together with others
        first.Transform.Position = second.Transform.Position = default;
        Assert.Equal(0.3f, Alpha());
        first.Transform.Position = new(9f);
        Assert.Equal(0.3f, Alpha());
        second.SetActive(false);
        Assert.Equal(0f, Alpha());

        float Alpha()
        {
            for (var i = 0; i < 60; i++) GameLoop.Step();
            PropertyBlock block = new();
            renderer.GetBlock(block);
            return block.GetFloat(MapShader.AlphaScale);
        }
    }

    static GameObject Figure(string tag)
    {
        var figure = new GameObject("figure") { Tag = tag };
        figure.Transform.Position = new(9f);
        figure.Add<SphereCollider>(ball => ball.IsTrigger = true);
        return figure;
    }
}
