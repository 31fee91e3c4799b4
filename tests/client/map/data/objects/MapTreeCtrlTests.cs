using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

public sealed class MapTreeCtrlTests : DrawingTest
{
    [Fact]
    public void Tree_is_translucent_while_figures_stand_in_it()
    {
        AddCamera();
        GameLayers.Define();
        LayerDataMgr.Init();
        var tree = new GameObject("tree") { Layer = LayerDataMgr.layerVegetation };
        var renderer = tree.Add<MeshRenderer>();
        renderer.Mesh = Square();
        renderer.SharedMaterials = [Plain(Color.White)];
        tree.Add<MapTreeCtrl>();
        tree.Add<SphereCollider>(sphere => sphere.IsTrigger = true);
        var firstFigure = CreateObjectNextToTree("ColliderInstanced");
        var secondFigure = CreateObjectNextToTree("ColliderInstanced");
        var otherObject = CreateObjectNextToTree("");

        // An opaque tree has no shader value of its own, which is read as 0.
        otherObject.Transform.Position = default;
        Assert.Equal(0f, OpacityAfterFading());

        firstFigure.Transform.Position = default;
        secondFigure.Transform.Position = default;
        Assert.Equal(0.3f, OpacityAfterFading());
        firstFigure.Transform.Position = new(9f);
        Assert.Equal(0.3f, OpacityAfterFading());
        secondFigure.SetActive(false);
        Assert.Equal(0f, OpacityAfterFading());

        float OpacityAfterFading()
        {
            for (var i = 0; i < 60; i++) GameLoop.Step();
            var block = new PropertyBlock();
            renderer.GetBlock(block);
            return block.GetFloat(MapShader.AlphaScale);
        }
    }

    static GameObject CreateObjectNextToTree(string tag)
    {
        var obj = new GameObject("figure") { Tag = tag };
        obj.Transform.Position = new(9f);
        obj.Add<SphereCollider>(sphere => sphere.IsTrigger = true);
        return obj;
    }
}
