using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests that trees let the player see the figures that stand in them.</summary>
public sealed class MapTreeCtrlTests : DrawingTest
{
    /// <summary>Tag of the colliders that belong to figures.</summary>
    const string FigureTag = "ColliderInstanced";

    /// <summary>Default opacity of a tree in which figures stand.</summary>
    const float Translucent = 0.3f;

    /// <summary>Shader value of an opaque tree. The opacity is only set for translucent trees, so reading it returns 0.</summary>
    const float Opaque = 0f;

    static readonly Vector3 inTree = default, nextToTree = new(9f);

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
        var firstFigure = CreateObjectNextToTree(FigureTag);
        var secondFigure = CreateObjectNextToTree(FigureTag);
        var otherObject = CreateObjectNextToTree(tag: "");

        // Only figures have an effect on the tree.
        otherObject.Transform.Position = inTree;
        Assert.Equal(Opaque, OpacityAfterFading());
        firstFigure.Transform.Position = inTree;
        secondFigure.Transform.Position = inTree;
        Assert.Equal(Translucent, OpacityAfterFading());

        // The tree becomes opaque again when the last figure has left it or is deactivated.
        firstFigure.Transform.Position = nextToTree;
        Assert.Equal(Translucent, OpacityAfterFading());
        secondFigure.SetActive(false);
        Assert.Equal(Opaque, OpacityAfterFading());

        float OpacityAfterFading()
        {
            // The tree needs less than 60 frames to fade.
            for (var frame = 0; frame < 60; frame++) GameLoop.Step();
            var block = new PropertyBlock();
            renderer.GetBlock(block);
            return block.GetFloat(MapShader.AlphaScale);
        }
    }

    /// <summary>Creates an object with a collider that does not touch the tree yet.</summary>
    static GameObject CreateObjectNextToTree(string tag)
    {
        var obj = new GameObject("figure") { Tag = tag };
        obj.Transform.Position = nextToTree;
        obj.Add<SphereCollider>(sphere => sphere.IsTrigger = true);
        return obj;
    }
}
