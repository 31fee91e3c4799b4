namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>Arrays with the values of one draw call, one element per figure.</summary>
    public sealed class RenderProperty
    {
        public readonly Matrix[] matrices = new Matrix[MAX_INSTANCED_COUNT];
        public readonly Vector4[] parameters0 = new Vector4[MAX_INSTANCED_COUNT];
        public readonly Vector4[] parameters1 = new Vector4[MAX_INSTANCED_COUNT];
        public readonly Vector4[] parameters2 = new Vector4[MAX_INSTANCED_COUNT];
        public readonly Vector4[] parameters3 = new Vector4[MAX_INSTANCED_COUNT];
        public readonly Vector4[] parameterColors = new Vector4[MAX_INSTANCED_COUNT];

        public PropertyBlock matProps => field ??= new();

        /// <summary>Copies the poses, which figures and their shadows both need, to the property block.</summary>
        internal void SetPoses(int count)
        {
            matProps.SetVectors(UnitShader.InstanceParam0, parameters0.AsSpan(0, count));
            matProps.SetVectors(UnitShader.InstanceParam1, parameters1.AsSpan(0, count));
            matProps.SetVectors(UnitShader.InstanceParam2, parameters2.AsSpan(0, count));
        }
    }
}
