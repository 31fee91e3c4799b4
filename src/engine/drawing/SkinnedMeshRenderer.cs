namespace Trelm.Engine;

/// <summary>Shows a mesh that follows bones.</summary>
public sealed class SkinnedMeshRenderer : Renderer
{
    /// <summary>As many as the shader prelude has rows for.</summary>
    const int MostBones = 160;

    static readonly int boneRows = ShaderProperty.Id("boneRows");

    int posedIn = -1;

    [Serialised] public Mesh? Mesh { get; set; }

    /// <summary>In the order of the mesh's bind poses.</summary>
    [Serialised] public Transform?[] Bones { get; set; } = [];

    private protected override Mesh? Geometry => Mesh;

    // the pose leads from the mesh straight into the world
    private protected override Matrix Place => Matrix.Identity;
    private protected override bool IsSkinned => true;

    private protected override void Prepare(Camera? camera)
    {
        if (Mesh is not { } mesh || mesh == null || posedIn == Clock.Frame && values.Contains(boneRows)) return;
        posedIn = Clock.Frame;
        var count = Math.Min(Math.Min(Bones.Length, mesh.BindPoses.Length), MostBones);
        var rows = values.Resize(boneRows, Math.Max(1, count) * 3);
        rows.Clear();
        for (var i = 0; i < count; i++)
        {
            var bone = Bones[i];
            var pose = (bone == null ? Transform : bone).LocalToWorld * mesh.BindPoses[i];
            (rows[i * 3], rows[i * 3 + 1], rows[i * 3 + 2]) = (pose.GetRow(0), pose.GetRow(1), pose.GetRow(2));
        }
    }
}
