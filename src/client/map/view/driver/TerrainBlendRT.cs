using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Shows the ground of the world map in another scene, where it scrolls below a moving object. The ground is drawn by the renderer of this
/// object for a camera of its own. The world map and its own camera are inactive meanwhile.
/// </summary>
public sealed class TerrainBlendRT : Component
{
    /// <summary>Factor by which the ground that the height map covers is larger than the view.</summary>
    const float HeightMapOversize = 1.2f;

    /// <summary>
    /// Squared distance that <see cref="movingRefObj"/> cannot travel in one frame. If the object has moved farther, it was placed
    /// elsewhere, and the ground below it does not scroll.
    /// </summary>
    const float JumpDistanceSqr = 1000f;

    /// <summary>Height of the ground. It is flat in this view and lies just above the water.</summary>
    const float GroundHeight = 0.1f;

    /// <summary>The moving object. The ground scrolls by the distance that this object travels.</summary>
    public GameObject? movingRefObj;
    public Camera? viewCamera;

    World2D? world;

    /// <summary>True when there was a world map when this view was activated. The map is activated again when this view ends.</summary>
    bool initFromWorld;

    /// <summary>Copy of the map's ground material for this view.</summary>
    Material? material;
    MeshRenderer? render;

    /// <summary>
    /// Offset by which the shader scrolls the ground. It follows the position of the moving object, but leaves out its jumps (see
    /// <see cref="JumpDistanceSqr"/>), so the two can differ.
    /// </summary>
    Vector3 worldOffset;

    /// <summary>Position of the moving object in the last frame.</summary>
    Vector3 lastOffset;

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
        // The world map may have been destroyed while this view was shown. Then the shadows follow the main camera, and the dynamic
        // resolution follows the camera of this view.
        if (world == null)
        {
            if (Camera.Main is not { } mainCamera) return;
            SetShadowCamera(mainCamera);
            DynamicResolutionCtrl.Instance.SetRenderCamera(viewCamera);
            return;
        }
        world.Object.SetActive(enable);
        if (world.mainCamera != null) world.mainCamera.Object.SetActive(enable);
        // Only this view asks for shadow maps. The world map normally has flat shadows instead.
        ShadowMapsWanted?.Invoke(!enable);
        if (render != null)
        {
            // Scroll the ground back to its original position.
            var groundMaterial = render.SharedMaterial;
            if (groundMaterial.IsAlive()) groundMaterial.SetVector(MapShader.WorldOffset, default);
        }
        var camera = enable ? world.mainCamera : viewCamera;
        if (camera != null) SetShadowCamera(camera);
        DynamicResolutionCtrl.Instance.SetRenderCamera(camera);
    }

    /// <summary>Takes over the ground material of the world map, and deactivates the world map.</summary>
    protected override void OnEnabled()
    {
        world = World2D.Instance;
        render = Get<MeshRenderer>();
        initFromWorld = world != null;
        if (world != null)
        {
            var mapMaterial = world.mapInst?.mapInfo.GetTerrainMaterial(world.useBakedNormal);
            if (render != null && mapMaterial.IsAlive())
            {
                // Copy the material, because this view changes its values.
                DestroyNow(material);
                material = new(mapMaterial);
                render.SharedMaterial = material;
            }
            ToggleWorld2D(false);
        }

        // The ground scrolls as far as the moving object travels, starting from the object's position.
        lastOffset = MovingObjectPosition;
        worldOffset = lastOffset;
    }

    protected override void OnDisabled()
    {
        if (initFromWorld) ToggleWorld2D(true);
    }

    protected override void OnDestroyed() => DestroyNow(material);

    /// <summary>Scrolls the ground below the moving object, and passes the view to the shader of the ground.</summary>
    protected override void OnLateFrame()
    {
        if (viewCamera == null || render == null || render.Mesh == null) return;
        var groundMaterial = render.SharedMaterial;
        if (!groundMaterial.IsAlive()) return;

        var meshMin = Transform.LocalToWorld.Point(render.Mesh.Bounds.Min);
        var meshMax = Transform.LocalToWorld.Point(render.Mesh.Bounds.Max);
        var meshSize = meshMax - meshMin;

        // The ground that the height map covers: the view and a margin on all sides, so that no visible ground lies outside.
        World2D.CalculateViewRange(viewCamera, viewCamera.Transform.Position.Y, out var viewMin, out var viewMax);
        var coveredSize = (viewMax - viewMin) * HeightMapOversize;
        var coveredMin = (viewMin + viewMax - coveredSize) * 0.5f;

        // An object that has jumped was placed elsewhere and did not travel there, so the ground does not scroll.
        var position = MovingObjectPosition;
        var hasJumped = (position - lastOffset).LengthSquared() > JumpDistanceSqr;
        if (!hasJumped) worldOffset += position - lastOffset;
        lastOffset = position;

        // An area is passed to the shaders as its minimum corner and the reciprocal of its size.
        groundMaterial.SetVector(MapShader.WorldBounds, new(meshMin.X, meshMin.Z, 1f / meshSize.X, 1f / meshSize.Z));
        // The ground is flat, so the shader gets a height map that is white everywhere.
        groundMaterial.SetTexture(MapShader.HeightTex, Texture2D.White);
        groundMaterial.SetVector(MapShader.WorldOffset, new(worldOffset, 0f));
        ShaderGlobals.SetVector(MapShader.BoundsMin, new(coveredMin.X, GroundHeight, coveredMin.Y, 0f));
        ShaderGlobals.SetVector(MapShader.BoundsSizeInv, new(1f / coveredSize.X, 1f, 1f / coveredSize.Y, 0f));
    }

    /// <summary>Lets the shadows follow a camera. The renderer of shadows listens to <see cref="World2D.CameraFound"/>.</summary>
    static void SetShadowCamera(Camera camera) => World2D.CameraFound?.Invoke(camera);

    Vector3 MovingObjectPosition => movingRefObj != null ? movingRefObj.Transform.Position : default;
}
