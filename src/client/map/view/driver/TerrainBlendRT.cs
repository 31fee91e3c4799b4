using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Shows the ground of the world map in another scene, where it scrolls below a moving object. The ground is drawn by the renderer of this
/// object for a camera of its own. The world map and its own camera are inactive meanwhile.
/// </summary>
public sealed class TerrainBlendRT : Component
{
    /// <summary>Factor by which the drawn ground is larger than the view.</summary>
    const float Beyond = 1.2f;

    /// <summary>
    /// Squared distance that the moving object cannot travel in one frame. If it has moved farther, it was placed elsewhere, and the ground
    /// does not scroll.
    /// </summary>
    const float JumpSqr = 1000f;

    /// <summary>Height of the ground. It is flat in this view and lies just above the water.</summary>
    const float Level = 0.1f;

    /// <summary>The moving object. The ground scrolls by the distance that this object travels.</summary>
    public GameObject? movingRefObj;
    public Camera? viewCamera;

    World2D? world;
    bool initFromWorld;
    Material? material;
    MeshRenderer? render;
    Vector3 worldOffset, lastOffset;

    /// <summary>
    /// Called with true when this view replaces the world map, and with false when the world map returns. The renderer of shadows uses
    /// shadow maps only in this view.
    /// </summary>
    public static Action<bool>? ShadowMapsWanted { get; set; }

    /// <summary>
    /// Activates or deactivates the world map. While the world map is inactive, shadows and dynamic resolution follow the camera of this
    /// view.
    /// </summary>
    public void ToggleWorld2D(bool enable)
    {
        if (world == null)
        {
            if (Camera.Main is not { } main) return;
            World2D.CameraFound?.Invoke(main);
            DynamicResolutionCtrl.Instance.SetRenderCamera(viewCamera);
            return;
        }
        world.Object.SetActive(enable);
        if (world.mainCamera != null) world.mainCamera.Object.SetActive(enable);
        ShadowMapsWanted?.Invoke(!enable);
        if (render != null && render.SharedMaterial is { } shown && shown.IsAlive()) shown.SetVector(MapShader.WorldOffset, default);
        var camera = enable ? world.mainCamera : viewCamera;
        if (camera != null) World2D.CameraFound?.Invoke(camera);
        DynamicResolutionCtrl.Instance.SetRenderCamera(camera);
    }

    protected override void OnEnabled()
    {
        (world, render) = (World2D.Instance, Get<MeshRenderer>());
        initFromWorld = world != null;
        if (world != null)
        {
            if (render != null && world.mapInst?.mapInfo.GetTerrainMaterial(world.useBakedNormal) is { } ground && ground.IsAlive())
            {
                DestroyNow(material);
                render.SharedMaterial = material = new(ground);
            }
            ToggleWorld2D(false);
        }
        worldOffset = lastOffset = Place;
    }

    protected override void OnDisabled()
    {
        if (initFromWorld) ToggleWorld2D(true);
    }

    protected override void OnDestroyed() => DestroyNow(material);

    protected override void OnLateFrame()
    {
        if (render == null || render.Mesh == null || viewCamera == null || render.SharedMaterial is not { } ground || !ground.IsAlive()) return;
        var (low, high) = (Transform.LocalToWorld.Point(render.Mesh.Bounds.Min), Transform.LocalToWorld.Point(render.Mesh.Bounds.Max));
        var size = high - low;
        World2D.CalculateViewRange(viewCamera, viewCamera.Transform.Position.Y, out var min, out var max);
        Vector2 extent = (max - min) * Beyond, corner = (min + max - extent) * 0.5f;

        var place = Place;
        if ((place - lastOffset).LengthSquared() > JumpSqr) lastOffset = place;
        worldOffset += place - lastOffset;
        lastOffset = place;

        ground.SetVector(MapShader.WorldBounds, new(low.X, low.Z, 1f / size.X, 1f / size.Z));
        ground.SetTexture(MapShader.HeightTex, Texture2D.White);
        ground.SetVector(MapShader.WorldOffset, new(worldOffset, 0f));
        ShaderGlobals.SetVector(MapShader.BoundsMin, new(corner.X, Level, corner.Y, 0f));
        ShaderGlobals.SetVector(MapShader.BoundsSizeInv, new(1f / extent.X, 1f, 1f / extent.Y, 0f));
    }

    Vector3 Place => movingRefObj != null ? movingRefObj.Transform.Position : default;
}
