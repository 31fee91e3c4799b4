using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Draws the trails of all projectiles as a single mesh, which needs only one draw call. The scene contains this component and sets its
/// material.
/// </summary>
public sealed class BulletTrailManager : MonoSingletonT<BulletTrailManager>
{
    public Material? trailMat;

    readonly BulletTrailList trails = new();
    readonly RibbonVertices vertices = new();
    Mesh? trailMesh;

    public void RegistTrail(BulletTrail trail)
    {
        if (!trails.Contains(trail)) trails.Add(trail);
    }

    public void UnRegistTrail(BulletTrail trail) => trails.Remove(trail);

    /// <summary>Creates the object that draws the mesh.</summary>
    protected override void OnStarted()
    {
        // IndexOf returns -1 if there is no such layer. Then use the layer 0.
        var ribbons = new GameObject("trailObj") { Layer = Math.Max(0, Layers.IndexOf("GroundFx")) };
        ribbons.Transform.SetParent(Transform, keepWorld: true);
        var renderer = ribbons.Add<MeshRenderer>();
        renderer.Mesh = trailMesh = new() { Name = "[BulletTrail]", Dynamic = true };
        renderer.SharedMaterial = trailMat;
    }

    protected override void OnLateFrame()
    {
        if (trailMesh is null || Camera.Main == null) return;
        vertices.Clear();
        foreach (var trail in trails) trail!.CustomUpdate(vertices);
        vertices.Fill(trailMesh);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Destroy(trailMesh);
    }

    /// <summary>A list in which each trail knows its own index, so that it is removed without a search.</summary>
    sealed class BulletTrailList() : AdvancedList<BulletTrail>(128)
    {
        protected override void SetItemIndex(BulletTrail item, int idx) => item.idxInList = idx;
        protected override int GetItemIndex(BulletTrail item) => item.idxInList;
    }
}
