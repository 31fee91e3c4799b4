using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests.Battle;

/// <summary>Shadows and decals on the ground, and objects that are moved there.</summary>
public sealed class GroundTests : RunTest
{
    [Fact]
    public void Only_props_near_the_camera_have_shadows_and_each_is_listed_once()
    {
        var camera = new GameObject("camera").Add<Camera>(camera => camera.IsMain = true);
        new GameObject("light").Add<FastShadowMode>(mode => mode.mode = FastShadowManager.ShadowMode.ProjShadow);
        var shadows = new GameObject("shadows").Add<FastShadowManager>();
        // At this quality level, shadows are drawn up to a distance of 70 from the camera, which is at the origin.
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        Assert.Equal((true, false), (shadows.CanCastShadow(new(69f, 0f, 0f)), shadows.CanCastShadow(new(71f, 0f, 0f))));

        FastShadowCaster first = new GameObject("first").Add<FastShadowCaster>(), second = new GameObject("second").Add<FastShadowCaster>();
        shadows.AddShadowCaster(first);
        shadows.AddShadowCaster(second);
        shadows.AddShadowCaster(first);     // This prop is already listed.
        Assert.Equal((0, 1), (first.idxInManager, second.idxInManager));

        // A prop can still be removed when there is no camera any more. Its index is then -1, and the last prop takes over its place.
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
    public void Layer_of_a_decal_sets_the_render_queue_unless_the_material_has_its_own()
    {
        Material material = new(Shader.Find("Lit"));
        var decalObject = new GameObject("decal", typeof(MeshRenderer));
        decalObject.Get<MeshRenderer>()!.SharedMaterials = [material];
        var decal = decalObject.Add<Decal>();
        // The queue of the lowest layer is 2450, and each layer has the queue after that of the layer below. A new decal is in Ground_0.
        const int LowestQueue = 2450;
        Assert.Equal(LowestQueue + (int)Decal.DecalLayer.Ground_0, material.RenderQueue);
        decal.drawLayer = Decal.DecalLayer.Building_1;
        Assert.Equal(LowestQueue + (int)Decal.DecalLayer.Building_1, material.RenderQueue);

        Material customMaterial = new(Shader.Find("Lit")) { RenderQueue = 2100 };
        var customObject = new GameObject("custom", typeof(MeshRenderer));
        customObject.Get<MeshRenderer>()!.SharedMaterials = [customMaterial];
        customObject.Add<Decal>(decal => decal.customRenderQueue = true);
        Assert.Equal(2100, customMaterial.RenderQueue);
    }

    [Theory]
    [InlineData(5f, true)]
    [InlineData(15f, false)]
    public void Object_is_moved_to_the_ground_if_it_is_near(float height, bool isNear)
    {
        // An object is near the ground if it is at most 10 metres above it. The ground is the top of this box, which is at height 0.
        new GameObject("ground").Add<BoxCollider>(box =>
        {
            box.Center = new(0f, -1f, 0f);
            box.Size = new(50f, 2f, 50f);
        });
        var parent = new GameObject("parent");
        parent.Transform.Position = new(3f, height, 4f);
        var child = new GameObject("child").Transform;
        child.SetParent(parent.Transform, keepWorld: false);
        child.LocalPosition = Vector3.UnitY;
        parent.Add<FollowTerrainComponent>(static component => component.followTerrainInChildren = true);
        FollowTerrainComponent.FollowTerrain(parent);
        Assert.Equal(new Vector3(3f, isNear ? 0f : height, 4f), parent.Transform.Position);
        // The child was 1 metre above its parent. It is moved to the ground, too, and not just down together with its parent.
        Assert.Equal(isNear ? 0f : height + 1f, child.Position.Y);
    }
}
