using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests.Battle;

/// <summary>What lies on the ground: shadows, pictures, and things that are put there.</summary>
public sealed class GroundTests : RunTest
{
    [Fact]
    public void Shadows_are_thrown_near_the_camera_and_once_each()
    {
        var camera = new GameObject("camera").Add<Camera>(camera => camera.IsMain = true);
        new GameObject("light").Add<FastShadowMode>(mode => mode.mode = FastShadowManager.ShadowMode.ProjShadow);
        var shadows = new GameObject("shadows").Add<FastShadowManager>();
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        Assert.Equal((true, false), (shadows.CanCastShadow(new(69f, 0f, 0f)), shadows.CanCastShadow(new(71f, 0f, 0f))));

        FastShadowCaster first = new GameObject("first").Add<FastShadowCaster>(), second = new GameObject("second").Add<FastShadowCaster>();
        shadows.AddShadowCaster(first);
        shadows.AddShadowCaster(second);
        shadows.AddShadowCaster(first);
        Assert.Equal((0, 1), (first.idxInManager, second.idxInManager));
        // also once the camera that let them in has gone
        shadows.SetRenderCamera(null);
        shadows.RemoveShadowCaster(first);
        Assert.Equal((-1, 0), (first.idxInManager, second.idxInManager));
        second.Object.SetActive(false);
        Assert.Equal(-1, second.idxInManager);

        shadows.SetRenderCamera(camera);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Off);
        Assert.False(shadows.CanCastShadow(new(1f, 0f, 0f)));
    }

    [Fact]
    public void Pictures_lie_in_layers()
    {
        Material shared = new(Shader.Find("Lit")), own = new(Shader.Find("Lit")) { RenderQueue = 2100 };
        var marks = new GameObject("mark", typeof(MeshRenderer));
        marks.Get<MeshRenderer>()!.SharedMaterials = [shared];
        var decal = marks.Add<Decal>();
        Assert.Equal(2451, shared.RenderQueue);
        decal.drawLayer = Decal.DecalLayer.Building_1;
        Assert.Equal(2455, shared.RenderQueue);

        var custom = new GameObject("custom", typeof(MeshRenderer));
        custom.Get<MeshRenderer>()!.SharedMaterials = [own];
        custom.Add<Decal>(decal => decal.customRenderQueue = true);
        Assert.Equal(2100, own.RenderQueue);
    }

    [Theory]
    [InlineData(5f, 0f)]
    [InlineData(15f, 15f)]      // too far above the ground
    public void Things_drop_onto_the_ground(float from, float to)
    {
        new GameObject("ground").Add<BoxCollider>(box => (box.Center, box.Size) = (new(0f, -1f, 0f), new(50f, 2f, 50f)));
        var thing = new GameObject("thing");
        thing.Transform.Position = new(3f, from, 4f);
        var part = new GameObject("part").Transform;
        part.SetParent(thing.Transform, keepWorld: false);
        part.LocalPosition = Vector3.UnitY;
        thing.Add<FollowTerrainComponent>(static follower => follower.followTerrainInChildren = true);
        FollowTerrainComponent.FollowTerrain(thing);
        Assert.Equal(from > to ? to : to + 1f, part.Position.Y);
        Assert.Equal(new Vector3(3f, to, 4f), thing.Transform.Position);
    }
}
