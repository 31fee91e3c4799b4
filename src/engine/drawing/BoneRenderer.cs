namespace Trelm.Engine;

/// <summary>Base class of renderers whose mesh is deformed by bones. A mesh without bones follows the transform of its object.</summary>
public abstract class BoneRenderer : Renderer
{
    /// <summary>
    /// The largest number of bones that can deform a mesh. The array <c>boneRows</c> in shaders/prelude.glsl has three rows for each of
    /// them.
    /// </summary>
    const int MostBones = 160;

    static readonly int boneRows = ShaderProperty.Id("boneRows");

    /// <summary>Number of the frame in which the bone matrices were last computed.</summary>
    int posedFrame = -1;

    private protected BoneRenderer() { }

    /// <summary>The bones, in the order of <see cref="Mesh.BindPoses"/>. The object itself takes the place of a missing bone.</summary>
    [Serialised] public Transform?[] Bones { get; set; } = [];

    /// <summary>Number of bones that deform the mesh, or 0 for a mesh without bones.</summary>
    int PosedBoneCount
    {
        get
        {
            var mesh = Geometry;
            return mesh == null ? 0 : Math.Min(Math.Min(Bones.Length, mesh.BindPoses.Length), MostBones);
        }
    }

    private protected override bool IsSkinned => PosedBoneCount > 0;

    // The bone matrices already lead from mesh space to world space, so the object's own transform must not be applied again.
    private protected override Matrix Place => IsSkinned ? Matrix.Identity : base.Place;

    /// <summary>
    /// Computes the bone matrices once in each frame, and stores the first three rows of each for the shader. The fourth row is always the
    /// same.
    /// </summary>
    private protected override void Prepare(Camera? camera)
    {
        var boneCount = PosedBoneCount;
        if (boneCount == 0) return;
        // SetBlock can remove the matrices from the values, so check whether they are still there.
        var isUpToDate = posedFrame == Clock.Frame && values.Contains(boneRows);
        if (isUpToDate) return;

        posedFrame = Clock.Frame;
        var rows = values.Resize(boneRows, boneCount * 3);
        var bindPoses = Geometry!.BindPoses;
        for (var i = 0; i < boneCount; i++)
        {
            // A bind pose converts from the mesh to the space of its bone. The object itself takes the place of a missing bone.
            var bone = Bones[i];
            var boneToWorld = (bone == null ? Transform : bone).LocalToWorld;
            var meshToWorld = boneToWorld * bindPoses[i];
            rows[i * 3] = meshToWorld.GetRow(0);
            rows[i * 3 + 1] = meshToWorld.GetRow(1);
            rows[i * 3 + 2] = meshToWorld.GetRow(2);
        }
    }
}
