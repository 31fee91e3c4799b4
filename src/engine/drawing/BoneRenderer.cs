namespace Trelm.Engine;

/// <summary>Base class of renderers whose mesh is deformed by bones. A mesh without bones follows the transform of its object.</summary>
public abstract class BoneRenderer : Renderer
{
    /// <summary>Most bones of a mesh. The array <c>boneRows</c> in shaders/prelude.glsl has three rows for each of them.</summary>
    const int MostBones = 160;

    static readonly int boneRows = ShaderProperty.Id("boneRows");

    int posedIn = -1;

    private protected BoneRenderer() { }

    /// <summary>The bones, in the order of <see cref="Mesh.BindPoses"/>. The object itself takes the place of a missing bone.</summary>
    [Serialised] public Transform?[] Bones { get; set; } = [];

    int PosedBones => Geometry is { } mesh && mesh != null ? Math.Min(Math.Min(Bones.Length, mesh.BindPoses.Length), MostBones) : 0;

    private protected override bool IsSkinned => PosedBones > 0;

    // The bone matrices already lead from mesh space to world space, so the object's own transform must not be applied again.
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
