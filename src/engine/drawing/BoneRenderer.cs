namespace Trelm.Engine;

/// <summary>Base of what shows a mesh that follows bones; without bones it follows its object.</summary>
public abstract class BoneRenderer : Renderer
{
    /// <summary>As many as the shader prelude has rows for.</summary>
    const int MostBones = 160;

    static readonly int boneRows = ShaderProperty.Id("boneRows");

    int posedIn = -1;

    private protected BoneRenderer() { }

    /// <summary>In the order of the mesh's bind poses.</summary>
    [Serialised] public Transform?[] Bones { get; set; } = [];

    int PosedBones => Geometry is { } mesh && mesh != null ? Math.Min(Math.Min(Bones.Length, mesh.BindPoses.Length), MostBones) : 0;

    private protected override bool IsSkinned => PosedBones > 0;

    // a pose leads from the mesh straight into the world
    private protected override Matrix Place => IsSkinned ? Matrix.Identity : base.Place;

    private protected override void Prepare(Camera? camera)
    {
        var count = PosedBones;
        if (count == 0 || posedIn == Clock.Frame && values.Contains(boneRows)) return;
        posedIn = Clock.Frame;
        var rows = values.Resize(boneRows, count * 3);
        for (var i = 0; i < count; i++)
        {
            var bone = Bones[i];
            var pose = (bone == null ? Transform : bone).LocalToWorld * Geometry!.BindPoses[i];
            (rows[i * 3], rows[i * 3 + 1], rows[i * 3 + 2]) = (pose.GetRow(0), pose.GetRow(1), pose.GetRow(2));
        }
    }
}
