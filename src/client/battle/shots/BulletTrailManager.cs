using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Draws the ribbons of all projectiles as a single mesh. This component is part of the scene, which also sets the material.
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

    protected override void OnStarted()
    {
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

    sealed class BulletTrailList() : AdvancedList<BulletTrail>(128)
    {
        protected override void SetItemIndex(BulletTrail item, int idx) => item.idxInList = idx;
        protected override int GetItemIndex(BulletTrail item) => item.idxInList;
    }
}
